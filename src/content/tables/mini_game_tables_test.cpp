#include "content/tables/mini_game_tables.h"

#include <doctest/doctest.h>

#include <fstream>

#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;
namespace fs = std::filesystem;

namespace {

const fs::path kContent = test::source() / "content";

}  // namespace

TEST_CASE("the mini-games find their pictures, things and plan") {
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(kContent, "grade2", mistakes);
    CHECK(mistakes.found() == std::vector<std::string>{});
    CHECK(tables.objectSets.size() == 14);
    CHECK(tables.colorSets.at(0).voices == std::vector<std::string>{"orange", "ballVO"});
    CHECK(tables.shapeSets.size() == 10);
    CHECK(tables.colorfulNumbers.size() == 10);
    CHECK(tables.randomRewardSounds.size() == 4);

    const CountingItem& melon = tables.basketItemOptions.at(1);
    CHECK(melon.plural == "watermelon slices");
    CHECK(melon.pluralVO == "watermelonSlices");
    CHECK(melon.size == Size{156, 143});
    CHECK(tables.countingImageOptions.at(3).numColors == 2);

    const auto& plan = tables.touchTheNumberOptions;
    REQUIRE(plan.size() == 21);
    using enum TouchNumberStep::Mode;
    CHECK(plan[0].mode == TeachChoose);
    CHECK(plan[1].mode == Teach);
    CHECK(plan[8].numbers == std::vector<std::optional<int>>{5, 3});
    CHECK(plan[8].choicesRange == Range{1, 5});
    CHECK(plan[8].randomOrder);
    CHECK(plan[20].numChoices == Range{3, 4});
    CHECK_FALSE(plan[20].choicesRange);
}

TEST_CASE("a pack's own lists take the place of the shared ones, and mistakes are named") {
    const test::TemporaryFolder folder;
    fs::copy(kContent / "shared", folder.path() / "shared");
    fs::create_directory(folder.path() / "own");
    std::ofstream(folder.path() / "own/minigames.txt") << R"(find
    touch 6 of 2 in 6-7
    touch 6 of 3 in 6-7
    touch 9 of 2 in 6-7
    touch 6 7 of 1 in 6-7
    touch of 2
    teach 11
    touch ? of 5
objects
    Egg 160 slot 168x216 cuts 11 says egg
    Hen 160x212 slot 168x216 says egg
toys
containers
    Box 200x200
bubbles
)";
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(folder.path(), "own", mistakes);
    CHECK(tables.touchTheNumberOptions.size() == 7);
    CHECK(tables.shapeSets.size() == 10);
    const std::string wrong = ": cannot be played like this", plan = "own/minigames.txt:";
    CHECK(mistakes.found() ==
          std::vector{plan + "10 objects" + wrong, plan + "11 objects" + wrong,
                      plan + "12: there is no list \"toys\"", plan + "14 containers" + wrong,
                      plan + "15 bubbles: is empty",
                      plan + "3 find: 3 pictures, but only 2 numbers in 6..7",
                      plan + "4 find: 9 is not in 6..7",
                      plan + "5 find: show the asked numbers, and at most four",
                      plan + "6 find: ask for one number or two",
                      plan + "7 find: 11 is not in 1..10",
                      plan + "8 find: show the asked numbers, and at most four"});
}
