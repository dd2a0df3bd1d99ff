#include "app/day_records.h"

#include <doctest/doctest.h>

#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace ravoz;

TEST_CASE("every day draws a challenge of its own and keeps it") {
    const test::TemporaryFolder documents;
    std::optional<int> yesterday;
    for (int day = 0; day < 12; ++day) {
        std::optional<int> today;
        for (const std::uint64_t opening : {1, 2}) {
            test::TestGame t({.documents = documents.path(),
                              .startTime = HeadlessOptions{}.startTime + std::chrono::days(day)},
                             {}, opening);
            recordDay(t.game);
            const SavedData::Day& record =
                t.game.savedData().days.at(dayKey(*t.game.savedData().currentDate));
            CHECK(record.opened);
            CHECK(record.randomLevel != yesterday);
            if (today) CHECK(record.randomLevel == today);
            today = record.randomLevel;
            CHECK(getCurrentDayNum(*t.game.savedData().startDate,
                                   *t.game.savedData().currentDate) == day);
        }
        yesterday = today;
    }
}
