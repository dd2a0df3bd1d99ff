/*
 * Loads the calendar's challenges and picks the one for a day. `loadCalendar` first reads all
 * lines and stops if there were mistakes; only then does it check the draws, as a challenge may
 * stand before the pools and surprises that it needs. `challenge` relies on the day 1 that the
 * loading insists on. `checkChallenges` is a step of its own, because it compares the challenges
 * with the levels of a pack.
 */
#include "content/calendar_content.h"

#include "content/check.h"
#include "content/notation/level_lines.h"

namespace ravoz {

namespace {

CalendarDayEntry readChallenge(const ContentFile& file, const Line& line, int number,
                               Mistakes& mistakes) {
    CalendarDayEntry entry;
    // Only the base part is assigned. The page's image comes through the pointer, into a field
    // that the assignment leaves alone.
    static_cast<RandomLevelEntry&>(entry) =
        readRandomLevel(file, line, number, mistakes, &entry.image);
    return entry;
}

}  // namespace

CalendarContent loadCalendar(const std::filesystem::path& contentFolder) {
    Mistakes mistakes;
    CalendarContent calendar;
    GameLines games(contentFolder, CalendarContent::kPack, mistakes);
    const ContentFile file(contentFolder, "calendar/challenges.txt", mistakes, 1);
    // These are bound by position, so the names must follow the order of the members in
    // `LevelDetails`.
    auto& [surprises, random, days] = calendar.calendarLevelDetails;
    for (const Line& line : file.lines()) {
        const std::string word = line.first();
        if (word == "day") {  // "day 1: Welcome!" is a challenge of its own for the first day
            const auto title = numberedTitle(line);
            const int day = title ? title->first : 0;
            days[day] = readChallenge(file, line, day, mistakes);
        } else if (word == "random") {
            // Numbers follow the order in the file, from 1: the third such line is 3, and
            // `challenge` finds it at index 2.
            random.push_back(readChallenge(file, line, int(random.size()) + 1, mistakes));
        } else if (word == "pool") {
            readPool(file, line, games, calendar.calendarGameDetails, mistakes);
        } else if (word == "surprises") {
            surprises = readSurprises(file, line, mistakes);
        } else {
            mistakes.add(file.place(line),
                         "expected a day, a random challenge, a pool or the surprises");
        }
    }
    mistakes.throwIfAny();
    if (!days.contains(1) || days.at(1).image.empty())
        mistakes.add("calendar/challenges.txt",
                     "needs day 1 with a page, which others fall back on");
    for (const auto& [day, entry] : days)
        checkDraws(entry, calendar.calendarGameDetails, surprises, mistakes);
    for (const CalendarDayEntry& entry : random)
        checkDraws(entry, calendar.calendarGameDetails, surprises, mistakes);
    mistakes.throwIfAny();
    return calendar;
}

const CalendarDayEntry& CalendarContent::challenge(int dayNum, int randomChallenge) const {
    const auto& [surprises, random, days] = calendarLevelDetails;
    if (const auto own = days.find(dayNum); own != days.end()) return own->second;
    // With two random challenges, 1 and 2 are found, while 0 or 3 falls back on day 1. `at` throws
    // if that is missing, as in an empty calendar.
    if (randomChallenge < 1 || randomChallenge > std::ssize(random)) return days.at(1);
    return random[std::size_t(randomChallenge - 1)];
}

void checkChallenges(const CalendarContent& calendar, const PackContent& pack, Mistakes& mistakes) {
    const auto check = [&](const CalendarDayEntry& entry) {
        const std::string level = "level " + std::to_string(entry.character);
        // The range is tested first, so that only a level that exists is asked for its steps.
        if (entry.character < 1 || entry.character > pack.numFixedLevels())
            mistakes.add(entry.written.level, "the first grade has no " + level);
        else if (const int steps = pack.numWaypoints(entry.character);
                 entry.numWaypoints() != steps)
            mistakes.add(entry.written.level,
                         "the path of " + level + " has " + std::to_string(steps) + " steps");
    };
    for (const auto& [day, entry] : calendar.calendarLevelDetails.day) check(entry);
    for (const CalendarDayEntry& entry : calendar.calendarLevelDetails.random) check(entry);
}

}  // namespace ravoz
