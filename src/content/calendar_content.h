#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "content/random_level.h"
#include "rules/pack_id.h"

namespace ravoz {

class Mistakes;
struct PackContent;

// One challenge of the daily calendar: a random level with a calendar page of its own.
struct CalendarDayEntry : RandomLevelEntry {
    std::string image;
};

// The challenges and the games they draw from. Shared by all packs.
struct CalendarContent {
    // The level that a challenge borrows belongs to the first grade, whose scene plays it.
    static constexpr PackId kPack = PackId::First;

    struct LevelDetails {
        std::vector<std::string> randomLevelOptions;
        std::vector<CalendarDayEntry> random;  // "random1" is the first
        std::map<int, CalendarDayEntry> day;   // day 1 is the day of the first run
    } calendarLevelDetails;
    RandomGamePools calendarGameDetails;

    // The day's own challenge, else the random one with this number, else the first day's.
    const CalendarDayEntry& challenge(int dayNum, int randomChallenge) const;
    bool empty() const { return calendarLevelDetails.day.empty(); }
};

CalendarContent loadCalendar(const std::filesystem::path& contentFolder);

// Whether the pack has the levels that the challenges borrow, with paths of their length.
void checkChallenges(const CalendarContent& calendar, const PackContent& pack, Mistakes& mistakes);

}  // namespace ravoz
