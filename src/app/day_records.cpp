#include "app/day_records.h"

#include "app/game.h"

#include <chrono>

namespace ravoz {

namespace {

constexpr std::chrono::seconds kDay{86400};
constexpr int kMostChallenges = 100;

}  // namespace

std::string dayKey(const LocalDate& date) {
    return std::to_string(date.day) + std::to_string(date.month) + std::to_string(date.year);
}

LocalDate getNewDate(const Game& game, int offset) {
    return localDate(game.engine.wallClock() + offset * kDay);
}

LocalDate getCurrentDate(Game& game) {
    const LocalDate today = getNewDate(game, 0);
    auto& days = game.savedData().days;
    SavedData::Day& record = days[dayKey(today)];
    if (!record.played) record.played = false;
    if (!record.randomLevel) {
        const int count = std::min<int>(
            kMostChallenges, static_cast<int>(game.calendar.calendarLevelDetails.random.size()));
        const auto yesterday = days.find(dayKey(getNewDate(game, -1)));
        std::vector<int> choices;
        for (int challenge = 1; challenge <= count; ++challenge)
            if (count < 2 || yesterday == days.end() || yesterday->second.randomLevel != challenge)
                choices.push_back(challenge);
        if (!choices.empty()) record.randomLevel = game.rng.pick(choices);
    }
    if (!record.daysInRow) record.daysInRow = false;
    return today;
}

int getCurrentDayNum(const LocalDate& first, const LocalDate& second) {
    const auto passed = fromLocalDate(second) - fromLocalDate(first);
    return static_cast<int>(
        std::chrono::floor<std::chrono::duration<int, std::ratio<86400>>>(passed).count());
}

void getNumDaysOpenedInRow(Game& game) {
    if (const auto& date = game.savedData().currentDate)
        game.savedData().days[dayKey(*date)].opened = true;
}

void recordDay(Game& game) {
    SavedData& data = game.savedData();
    const LocalDate today = getCurrentDate(game);
    if (!data.startDate) {
        data.startDateTime = today;
        data.startDate = today;
        data.startDate->hour = data.startDate->min = data.startDate->sec = 0;
    }
    data.currentDate = today;
    getNumDaysOpenedInRow(game);
    game.save();
}

}  // namespace ravoz
