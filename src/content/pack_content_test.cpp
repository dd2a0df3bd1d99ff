/*
 * Loads the second grade's pack, shows how many milliseconds that took, checks it against the
 * level details and loads the calendar; a ContentError on the way fails the test with its text.
 */
#include <doctest/doctest.h>

#include <chrono>

#include "content/calendar_content.h"
#include "content/check.h"
#include "content/level_details.h"
#include "content/pack_content.h"
#include "support/paths.h"

using namespace ravoz;

TEST_CASE("load") {
    const auto content = test::source() / "content";
    try {
        const auto start = std::chrono::steady_clock::now();
        const PackContent pack = loadPack(content, PackId::Second);
        MESSAGE(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
                    .count());
        const LevelDetails details = loadLevelDetails(content);
        Mistakes mistakes;
        checkPack(pack, details, mistakes);
        // checkPack just collects, so this is what makes a finding fail the test.
        mistakes.throwIfAny();
        loadCalendar(content);
    } catch (const ContentError& e) {
        FAIL(e.what());
    }
}
