/*
 * Checks the switches of a version that open the game at a chosen place: straight in a level, or
 * on the map at a chosen card. Each test starts a game with such a switch, waits for the screen it
 * should lead to, and then looks at the layers, the saved progress, the reported problems or the
 * test label.
 */
#include "game/child.h"
#include "game/opened.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// Empty both when the label is missing and when it has no words.
std::string labelOf(test::Opened& game) { return game.written("inTestModeText"); }

Version skipping(int level) { return {.sceneSkip = level, .ravozMathSkip = PackId::Second}; }

}  // namespace

TEST_CASE(
    "sceneSkip opens a level without title and introduction, and Back leads all the way home") {
    test::Opened game(skipping(12));
    REQUIRE(game.world.passUntil([&] { return game.math.play().playing(); }, 4s));
    CHECK(game.math.play().currentLevel()->level == 12);
    CHECK(game.math.game.layers.backButton->alpha == 1);
    CHECK(game.math.game.layers.instructions->empty());
    // A level can be playing while its buttons still rest, so this waits until Back can be
    // touched.
    REQUIRE(game.comesTo(ScreenState::game));
    for (const char* ofTheTitle : {"play", "titleGameLogo", "Images/UI/bgWideTitle.png"})
        CHECK_FALSE(game.world.find(ofTheTitle));
    CHECK(labelOf(game).empty());

    game.touch("back");
    REQUIRE(game.comesTo(ScreenState::select));
    // Items count from 0, so level 12 is item 11.
    CHECK(game.math.map()->shown()->shownItemIndex() == 11);
    // The map and the chooser of packs share the state select: this touch leads from one to the
    // other, and the next one to the title.
    game.touch("back");
    REQUIRE(game.comesTo(ScreenState::select));
    game.touch("back");
    CHECK(game.comesTo(ScreenState::title));
    CHECK(game.world->problems().empty());
}

TEST_CASE("a level that was skipped to is saved when it is won, and the map leads on from there") {
    const test::TemporaryFolder documents;
    test::Child child(PackId::Second, test::Played::byTouch, documents.path(), 3);
    // Two levels played from 7 on are 7 and 8. The loop below also asks for 6 and 9, to show that
    // neither the levels before nor the one after were marked.
    child.sceneSkip = 7;
    child.play(2);
    for (const std::string& fault : child.faults()) FAIL_CHECK(fault);

    // A second game on the same folder, so what it knows of levels 7 and 8 can only come from what
    // was saved.
    test::Opened again(skipping(1), {.documents = documents.path()});
    REQUIRE(again.comesTo(ScreenState::game));
    for (int level = 6; level <= 9; ++level)
        CHECK(again.math.game.packs.levels.completed({.number = level}) ==
              (level == 7 || level == 8));
}

TEST_CASE("a number that is no level is reported, and the title comes") {
    test::Opened game(skipping(99));
    REQUIRE(game.comesTo(ScreenState::title));
    CHECK(game.world->problems() == std::vector<std::string>{"sceneSkip: Second has no level 99"});
}

TEST_CASE("selectSkip opens the map at its card, and inTestMode names what is played") {
    // Unlike sceneSkip, selectSkip counts from 0: card 9 is the one labelled "Level: 10" below.
    test::Opened game({.inTestMode = true, .selectSkip = 9});
    REQUIRE(game.comesTo(ScreenState::title));
    game.touch("play");
    REQUIRE(game.comesTo(ScreenState::select));
    game.touch("Second");
    REQUIRE(game.comesTo(ScreenState::select));
    for (int touches = 0; touches < 2; ++touches) {  // the host wakes, its level starts
        game.world.pass(1s);
        game.world.touch({256, 192});
    }
    REQUIRE(game.comesTo(ScreenState::game));
    CHECK(labelOf(game) == "Grade: Second\nLevel: 10\nGame: 1");
    game.touch("back");
    CHECK(labelOf(game).starts_with("Test text is enabled\n"));
}
