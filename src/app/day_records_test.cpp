/*
 * Tests the day records and the day numbers that the calendar derives from them. Tests that span
 * several openings build a new game on the same temporary folder with a shifted start time, so
 * what one opening saved is what the next one loads. The others work on keys or on records set by
 * hand.
 */
#include "app/day_records.h"

#include "app/calendar_days.h"

#include <doctest/doctest.h>

#include <set>

#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace ravoz;

const Version kWithCalendar{.appStore = "iTunes", .calendarEnabled = true};

TEST_CASE("every day draws a challenge of its own and keeps it") {
    const test::TemporaryFolder documents;
    std::optional<int> yesterday;
    for (int day = 0; day < 12; ++day) {
        std::optional<int> today;
        // The second opening of a day has another seed, so an equal challenge speaks for the
        // stored pick and not for a repeated draw.
        for (const std::uint64_t opening : {1, 2}) {
            test::TestGame t({.documents = documents.path(),
                              .startTime = HeadlessOptions{}.startTime + std::chrono::days(day)},
                             kWithCalendar, opening);
            recordDay(t.game);
            const SavedData::Day& record =
                t.game.savedData().days.at(dayKey(*t.game.savedData().currentDate));
            CHECK(record.opened);
            // On the first day yesterday is still empty, so this only checks that a pick was made.
            CHECK(record.randomLevel != yesterday);
            if (today) CHECK(record.randomLevel == today);
            today = record.randomLevel;
            CHECK(daysBetween(*t.game.savedData().startDate, *t.game.savedData().currentDate) ==
                  day);
        }
        yesterday = today;
    }
}

TEST_CASE("the first day is the day of the first opening, also when the clock was wrong then") {
    const auto opened = [](const test::TemporaryFolder& documents, int day) {
        test::TestGame t({.documents = documents.path(),
                          .startTime = HeadlessOptions{}.startTime + std::chrono::days(day)},
                         kWithCalendar);
        recordDay(t.game);
        return calendarDays(t.game).end()[-2].dayNum;  // today's; tomorrow's comes last
    };
    const test::TemporaryFolder documents;
    // The first opening sets the start at 500. At 0 the clock is behind that start, which moves
    // back to 0, and 3 is then day 4. At -18000, some 49 years earlier, the year is too old to be
    // believed: the start stays and the day number is held at 1. Day 5 at the end proves that the
    // start was kept.
    CHECK(opened(documents, 500) == 1);
    CHECK(opened(documents, 0) == 1);
    CHECK(opened(documents, 3) == 4);
    CHECK(opened(documents, -18000) == 1);  // the battery was empty
    CHECK(opened(documents, 4) == 5);
}

TEST_CASE("no two days of a year share a record") {
    std::set<std::string> keys;
    // 2028 is a leap year, hence 366 days.
    for (int day = 0; day < 366; ++day) keys.insert(dayKey(daysLater({.year = 2028}, day)));
    CHECK(keys.size() == 366);
    CHECK(dayKey({.year = 2028, .month = 1, .day = 11}) == "1112028");
    CHECK(dayKey({.year = 2028, .month = 11, .day = 1}) == "01112028");
    CHECK(dayKey({.year = 2028, .month = 12, .day = 3}) == "3122028");
}

TEST_CASE("a stored pick that names no challenge is drawn anew, unlike both neighbours") {
    for (std::uint64_t seed = 1; seed < 9; ++seed) {
        test::TestGame t({}, kWithCalendar, seed);
        // 77 is past the end of the list and forces a new draw, from which the neighbours remove 1
        // and 4. A fifth challenge in the calendar would make 5 a valid result too, and this check
        // would have to change.
        for (const auto& [offset, pick] : {std::pair{-1, 1}, {0, 77}, {1, 4}})
            t.game.savedData().days[dayKey(getNewDate(t.game, offset))].randomLevel = pick;
        const int drawn = randomChallengeOf(t.game, getNewDate(t.game, 0));
        CHECK((drawn == 2 || drawn == 3));
    }
}
