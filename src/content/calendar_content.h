#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "content/random_level.h"

namespace ravoz {

// One challenge of the daily calendar: a random level with a calendar page of its own.
struct CalendarDayEntry : RandomLevelEntry {
    std::string image;
};

// The challenges and the games they draw from. Shared by all packs.
struct CalendarContent {
    struct LevelDetails {
        std::vector<std::string> randomLevelOptions;
        std::vector<CalendarDayEntry> random;  // "random1" is the first
        std::map<int, CalendarDayEntry> day;   // day 1 is the day of the first run
    } calendarLevelDetails;
    RandomGamePools calendarGameDetails;
};

CalendarContent loadCalendar(const std::filesystem::path& contentFolder);

}  // namespace ravoz
