/*
 * Keeps one record for each calendar day in the saved data and does the date arithmetic behind it.
 * recordDay ties it together: getCurrentDate prepares today's record and its challenge, then the
 * first and current dates are set, and the day is marked as opened. Of these functions only
 * recordDay saves; the others change the data in memory and leave saving to the caller.
 */
#include "app/day_records.h"

#include "app/game.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace ravoz {

namespace {

constexpr int kMostChallenges = 100;

std::chrono::sys_days dayOf(const LocalDate& date) {
    using namespace std::chrono;
    // Counted from the first of the month, a day past its end runs into the next month: 31 April
    // gives 1 May. The time of day plays no part.
    return sys_days(year(date.year) / month(unsigned(date.month)) / 1) + days(date.day - 1);
}

// A clock that was ahead when the game was first opened, and is right now. One that has lost the
// time is older than the game.
bool clockWasAhead(const LocalDate& start, const LocalDate& today) {
    return today.year > 2010 && dayOf(today) < dayOf(start);
}

}  // namespace

std::string dayKey(const LocalDate& date) {
    // Without the zero, 1, 2 and 3 November would read like 11, 21 and 31 January, and 1 and 2
    // December like 11 and 21 February. 3 December needs none, as there is no 31 February.
    const bool twin = (date.month == 11 && date.day <= 3) || (date.month == 12 && date.day <= 2);
    return (twin ? "0" : "") + std::to_string(date.day) + std::to_string(date.month) +
           std::to_string(date.year);
}

LocalDate daysLater(const LocalDate& date, int days) {
    if (days == 0) return date;
    // Noon is there on every day.
    LocalDate later = localDate(fromLocalDate(
        {.year = date.year, .month = date.month, .day = date.day + days, .hour = 12}));
    later.hour = date.hour, later.min = date.min, later.sec = date.sec;
    return later;
}

LocalDate getNewDate(const Game& game, int offset) {
    return daysLater(game.engine.today(), offset + game.version.calendarDayNumTest);
}

int daysBetween(const LocalDate& first, const LocalDate& second) {
    // Negative when the second date is the earlier one.
    return static_cast<int>((dayOf(second) - dayOf(first)).count());
}

int randomChallengeOf(Game& game, const LocalDate& date) {
    const int count =
        std::min(kMostChallenges, int(game.calendar.calendarLevelDetails.random.size()));
    if (count == 0) return 0;
    auto& days = game.savedData().days;
    std::optional<int>& stored = days[dayKey(date)].randomLevel;
    // A stored pick past the end of the list, as after the list has shrunk, is drawn again.
    if (stored && *stored <= count) return *stored;

    std::vector<int> choices;
    for (int challenge = 1; challenge <= count; ++challenge) choices.push_back(challenge);
    for (const int beside : {-1, 1}) {
        const auto neighbour = days.find(dayKey(daysLater(date, beside)));
        // One choice must be left for the pick. With two challenges and neighbours holding 1 and
        // 2, only 1 is struck out and 2 is drawn, although the next day has it. A neighbour
        // without a pick strikes out nothing.
        if (neighbour != days.end() && choices.size() > 1)
            std::erase(choices, neighbour->second.randomLevel);
    }
    return *(stored = game.rng.pick(choices));
}

LocalDate getCurrentDate(Game& game) {
    const LocalDate today = getNewDate(game, 0);
    randomChallengeOf(game, today);
    SavedData::Day& record = game.savedData().days[dayKey(today)];
    // Only unset marks are filled in, so a later call on the same day does not wipe out a win.
    if (!record.played) record.played = false;
    if (!record.daysInRow) record.daysInRow = false;
    return today;
}

void getNumDaysOpenedInRow(Game& game) {
    if (const auto& date = game.savedData().currentDate)
        game.savedData().days[dayKey(*date)].opened = true;
}

void recordDay(Game& game) {
    SavedData& data = game.savedData();
    const LocalDate today = getCurrentDate(game);
    if (!data.startDate || clockWasAhead(*data.startDate, today)) {
        data.startDateTime = today;
        data.startDate = today;
        data.startDate->hour = data.startDate->min = data.startDate->sec = 0;
    }
    // Has to come before the next call, which finds the record to mark through currentDate.
    data.currentDate = today;
    getNumDaysOpenedInRow(game);
    game.save();
}

}  // namespace ravoz
