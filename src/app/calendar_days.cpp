/*
 * Lists the calendar's days around today, reads and writes the marks that tell how each day went,
 * and renews the daily reminders. The marks live in the saved data under dayKey, so every function
 * here finds the same record for a date. Today comes from the day records and includes the
 * version's test shift.
 */
#include "app/calendar_days.h"

#include "app/day_records.h"
#include "app/game.h"

#include <algorithm>
#include <chrono>

namespace ravoz {

namespace {

constexpr int kPastDays = 14, kReminders = 30;

// A missing record and a mark that was never set both count as no. The lookup uses find, so asking
// about a day creates no record.
bool marked(Game& game, const LocalDate& date, std::optional<bool> SavedData::Day::*mark) {
    const auto& days = game.savedData().days;
    const auto record = days.find(dayKey(date));
    return record != days.end() && record->second.*mark == true;
}

}  // namespace

std::vector<CalendarDay> calendarDays(Game& game) {
    const LocalDate today = getCurrentDate(game);
    // A clock that was set back knows no day before the first.
    const int currentDay =
        std::max(0, daysBetween(game.savedData().startDate.value_or(today), today)) + 1;
    const int shift = game.version.calendarDayNumTest;
    // The list never reaches back before day 1: on day 4 past is 3, offsets run from -3 to 1 and
    // day numbers from 1 to 5. A positive test shift replaces the limit of fourteen.
    const int past = std::min(currentDay - 1, shift > 0 ? shift : kPastDays);
    std::vector<CalendarDay> days;
    for (int offset = -past; offset <= 1; ++offset) {
        const LocalDate date = daysLater(today, offset);
        days.push_back({.date = date,
                        .offset = offset,
                        .dayNum = currentDay + offset,
                        .randomChallenge = randomChallengeOf(game, date)});
    }
    return days;
}

bool isDone(Game& game, const CalendarDay& day) {
    return marked(game, day.date, &SavedData::Day::played);
}

void stampDay(Game& game, const CalendarDay& day) {
    SavedData::Day& record = game.savedData().days[dayKey(day.date)];
    record.played = true;
    // A past day that is won later counts as played but does not mend a broken run.
    if (day.isCurrentDay()) record.daysInRow = true;
    game.save();
}

int daysInRow(Game& game) {
    const LocalDate today = getNewDate(game, 0);
    const auto counts = [&](int ago) {
        return marked(game, daysLater(today, -ago), &SavedData::Day::daysInRow);
    };
    // Counts back from yesterday to the first day without the mark. With yesterday and the day
    // before marked the result is 2, and 3 once today is marked too.
    int before = 0;
    while (counts(before + 1)) ++before;
    return before + counts(0);
}

void setupNotifications(Game& game) {
    Notifications* const service = game.engine.services().notifications;
    if (!service || game.savedData().enabledNotifications != true) return;
    service->setBadge(0);
    // The old reminders go first, so that a repeated call does not leave two for the same day.
    service->cancelAll();
    for (int day = 1; day <= kReminders; ++day)
        service->schedule(std::chrono::days(day), "Today's challenge is now available!", day);
}

}  // namespace ravoz
