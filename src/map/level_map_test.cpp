/*
 * Drives the map in a headless world and checks what taps, swipes, keys and remotes do to the
 * centred card, the saved progress and the screens that get called. A MapVisit begins with the map
 * open and a given number of levels won; the tests then act, let simulated time pass and read the
 * state. The passes matter, because slides and the hand-over run on timers. Cards are counted from
 * 0 and levels from 1, so without a card for parents before it, level 3 stands at index 2.
 */
#include "map/level_map.h"

#include "app/remote_keys.h"
#include "support/map_visit.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::MapVisit;

TEST_CASE("the map opens at the first host that has not been won, also on the ring") {
    // finished counts the levels won from the first on, ofRing the places won behind the last
    // level. With 36 and 15 the map opens at 37 + 15 = 52.
    struct Case {
        int finished, opensAt, ofRing = 0;
    };
    // Behind the 36 levels stands the card for parents.
    for (const auto& [finished, opensAt, ofRing] :
         {Case{0, 0}, {4, 4}, {33, 33}, {35, 35}, {36, 37}, {36, 52, 15}}) {
        CAPTURE(finished);
        CAPTURE(ofRing);
        // The ring places are completed before the map opens, or the opening place could not
        // depend on them. For 15 these are slots 37 to 51, which leaves 52 as the first one not
        // won.
        MapVisit v({.finished = finished, .before = [ofRing](Game& game) {
                        for (int slot = 37; slot < 37 + ofRing; ++slot)
                            game.packs.levels.complete(MapVisit::slot(slot));
                    }});
        CHECK(v.usable());
        CHECK(v.centre() == opensAt);
        CHECK(v.shown().resting());
        const LevelProgress& levels = v.game.packs.levels;
        // Awake are the won levels and the one after them: with 4 won, levels 1 to 5.
        for (int level = 1; level <= 36; ++level)
            CHECK(levels.awake(v.at(level)) == (level <= finished + 1));
        // The first ring place follows the same rule, as it wakes with the win of level 36.
        CHECK(levels.awake(v.slot(37)) == (finished == 36));
        CHECK(v.t.world->problems().empty());
    }
}

TEST_CASE("a tap wakes a sleeping host for good, and the next one starts its level") {
    MapVisit v({.finished = 1});
    // One win leaves level 2 in the middle and awake. The tap near the right edge brings in level
    // 3, which still sleeps.
    v.tap(500);
    v.pass(1s);
    REQUIRE(v.centre() == 2);
    CHECK(v.shown().item(2)->asleep());

    v.tap();
    v.pass(1s);
    CHECK(v.entered() == 0);
    CHECK(v.shown().item(2)->eyelids->alpha == 0);
    CHECK(v.shown().item(2)->letters[0].picture->alpha == 0);
    CHECK(v.usable());
    v.game.packs.choose(PackId::Second);  // as stored
    CHECK(v.game.packs.levels.awake(v.at(3)));
    CHECK_FALSE(v.game.packs.levels.completed(v.at(3)));

    v.tap();
    // The hand-over takes 700 ms: after 650 the level is not entered yet, but the map is already
    // shut off, and at 750 the level has begun.
    v.pass(650ms);
    CHECK(v.entered() == 0);
    CHECK_FALSE(v.usable());
    v.pass(100ms);
    REQUIRE(v.entered() == 1);
    const LevelStart& start = v.t.screens.entered[0];
    CHECK(start.place == v.at(3));
    CHECK(start.level == 3);
    CHECK(start.charLevel == 3);
    CHECK_FALSE(start.playingRandomGame());
    CHECK(v.game.layers.bgWhite->alpha == 1);
    CHECK(v.game.layers.mainContainer->alpha == 0);
}

TEST_CASE("what touches, keys and sticks do on the map") {
    // Each case gets a fresh map with four levels won, which stands at index 4. A centre of 5 is
    // then a step on and 3 a step back, and starts tells whether the level is entered too.
    struct Case {
        const char* what;
        std::function<void(MapVisit&)> act;
        int centre;
        bool starts = false;
    };
    SUBCASE("by touch") {
        // Several pairs enclose a limit. Heights 284 and 300 lie on either side of the host's
        // lower edge, and a swipe of 69 is too short where 72 steps. A tremble of 9 still counts
        // as a tap, and a swipe of 400 steps one card, not several.
        const std::vector<Case> cases{
            {"tap at the right edge", [](MapVisit& v) { v.tap(430); }, 5},
            {"tap at the left edge", [](MapVisit& v) { v.tap(82); }, 3},
            {"tap on the host", [](MapVisit& v) { v.tap(256, 284); }, 4, true},
            {"tap below it", [](MapVisit& v) { v.tap(256, 300); }, 4},
            {"tap above the right edge", [](MapVisit& v) { v.tap(480, 60); }, 4},
            {"small tremble", [](MapVisit& v) { v.swipe(9); }, 4, true},
            {"short swipe", [](MapVisit& v) { v.swipe(-69); }, 4},
            {"swipe on", [](MapVisit& v) { v.swipe(-72); }, 5},
            {"swipe back", [](MapVisit& v) { v.swipe(72); }, 3},
            {"swipe over the whole screen", [](MapVisit& v) { v.swipe(-400); }, 5},
            {"two fingers, one of them draws",
             [](MapVisit& v) {
                 // The resting finger is lifted first. That must neither end the other one's swipe
                 // nor count as a tap, which would start the level.
                 v.t.world.press({300, 200}, 0);
                 v.t.world.press({400, 200}, 1);
                 v.t.world.drag({200, 200}, 100ms, 0);
                 v.t.world.release(1);
                 v.t.world.release(0);
             },
             5},
            {"a swipe beside a resting wrist",
             [](MapVisit& v) {
                 // The wrist drifts 12 to the left and is never lifted, yet the swipe that follows
                 // must still take the map back.
                 v.t.world.press({350, 370}, 1);
                 v.t.world.drag({338, 370}, 100ms, 1);
                 v.swipe(72);
             },
             3},
            {"a finger that is lifted on a button",
             [](MapVisit& v) {
                 Scope scope(v.game.engine);
                 // The button answers each touch with true. The swipe began on the map at x = 200
                 // and ends over the button at 26, and must count as a step all the same.
                 scope.onTouch(v.game.layers.backButton, [](const TouchEvent&) { return true; });
                 v.t.world.press({200, 200});
                 v.t.world.drag({26, 26});
                 v.t.world.release();
             },
             5},
            {"the system takes the finger away",
             [](MapVisit& v) {
                 v.t.world.press({300, 200});
                 v.t.world.drag({100, 200});
                 // A cancelled touch is no release: although the finger has gone 200 to the left,
                 // the map must settle on the card it came from.
                 v.t.world->touch(TouchEvent::Phase::cancelled, 0, {100, 200});
             },
             4},
        };
        for (const Case& c : cases) {
            CAPTURE(c.what);
            MapVisit v({.finished = 4});
            c.act(v);
            // This outlasts both the slide and the 700 ms before a level is entered, so the checks
            // read the final state.
            v.pass(1500ms);
            CHECK(v.centre() == c.centre);
            CHECK(v.shown().resting());
            CHECK((v.entered() == 1) == c.starts);
        }
    }
    SUBCASE("by key and stick") {
        const auto key = [](const char* name) {
            return [name](MapVisit& v) { v.t.world.key(name); };
        };
        // The pushes of 0.69 and 0.7 enclose the point from which the stick steps.
        const std::vector<Case> cases{
            {"right", key("right"), 5},
            {"left", key("left"), 3},
            {"up", key("up"), 4},
            {"back, held since the level", [](MapVisit& v) { v.t.world.key("buttonB"); }, 4},
            {"main button", key("buttonA"), 4, true},
            {"any other", key("space"), 4, true},
            {"menu", key("menu"), 4},
            {"stick, weakly", [](MapVisit& v) { v.t.world.axis(1, 0.69); }, 4},
            {"stick", [](MapVisit& v) { v.t.world.axis(1, 0.7); }, 5},
            {"stick, held",
             [](MapVisit& v) {
                 // Five reports without a return to the middle make one step, not five.
                 for (int i = 0; i < 5; ++i) v.t.world.axis(1, -0.8), v.pass(20ms);
             },
             3},
        };
        for (const Case& c : cases) {
            CAPTURE(c.what);
            MapVisit v({.finished = 4, .version = {.appStore = "Ouya"}});
            c.act(v);
            v.pass(1500ms);
            CHECK(v.centre() == c.centre);
            CHECK((v.entered() == 1) == c.starts);
        }
    }
}

TEST_CASE("a level in the night begins before a page in the night") {
    // Three wins put level 4 in the middle and thirty put level 31 there, the first by day and the
    // second by night.
    for (const auto& [finished, page] :
         {std::pair{3, "Images/UI/bgWhite.png"}, std::pair{30, "Images/UI/bgWhiteNight.png"}}) {
        MapVisit v({.finished = finished});
        v.tap();
        v.pass(1s);
        CHECK(v.entered() == 1);
        CHECK(v.game.layers.bgWhite->alpha == 1);
        CHECK(v.game.layers.bgWhite->file() == page);
    }
}

TEST_CASE("on a wide screen a tap on a neighbour brings it in, wherever it is touched") {
    // This screen is wider than the stage, so x = -60 is still a place on it, left of the stage's
    // zero.
    MapVisit v({.finished = 4, .world = {.screen = {1366, 768}}});
    v.tap(440);
    v.pass(1s);
    CHECK(v.centre() == 5);
    v.tap(-60);
    v.pass(1s);
    CHECK(v.centre() == 4);
    CHECK(v.entered() == 0);
}

TEST_CASE("one press wakes a host and starts its level, but takes two on the Apple TV") {
    for (const bool appleTV : {false, true}) {
        CAPTURE(appleTV);
        HeadlessOptions world;
        if (appleTV) world.device.model = "Apple TV";
        MapVisit v({.finished = 1,
                    .world = std::move(world),
                    .version = {.appStore = appleTV ? "iTunes" : "Ouya"}});
        // The step leads from index 1 to index 2, whose level 3 is still asleep after a single
        // win.
        v.t.world.key("right");
        v.pass(1s);
        v.t.world.key("buttonA");
        v.pass(1s);
        CHECK(v.game.packs.levels.awake(v.at(3)));
        CHECK(v.entered() == (appleTV ? 0 : 1));
        if (!appleTV) continue;
        v.t.world.key("buttonA");
        v.pass(1s);
        CHECK(v.entered() == 1);
    }
}

TEST_CASE("a remote steps with its arrows and picks with any other key but Back") {
    HeadlessOptions world;
    world.device.model = "AFTS";
    MapVisit v({.finished = 4, .world = std::move(world), .version = {.appStore = "Amazon"}});
    mapRemoteKeys(v.game.run);
    const auto press = [&](int code) {
        v.t.world.key("", code);
        v.pass(1s);
    };
    // These are Android key codes.
    constexpr int up = 19, right = 22, back = 4, playPause = 85;
    for (const int key : {right, up, back}) press(key);
    CHECK(v.centre() == 5);
    CHECK(v.entered() == 0);
    // Level 6 stands at index 5 and sleeps after four wins, so the first press wakes it and the
    // second starts it.
    press(playPause);
    CHECK(v.game.packs.levels.awake(v.at(6)));
    CHECK(v.entered() == 0);
    press(playPause);
    CHECK(v.entered() == 1);
}

TEST_CASE("behind the last level the hosts go round, each place with a level of its own") {
    MapVisit v({.finished = 36});
    const auto& drawn = v.game.savedData().randomLevelSelect;
    // The map opens at 37, so twenty steps reach 57. The bound of 50 ends the loop if a tap fails
    // to step, and the REQUIRE below then reports it.
    for (int i = 0; v.centre() < 57 && i < 50; ++i) {
        v.tap(500);
        v.pass(700ms);
    }
    REQUIRE(v.centre() == 57);
    CHECK(v.shown().row.at(37).levelID == v.shown().row.at(37 + 14).levelID);
    for (int slot = 37; slot <= 37 + 20; ++slot) {
        CAPTURE(slot);
        REQUIRE(drawn.contains({PackId::Second, slot}));
        // A drawn level must differ from those of the three places before it: slot 40 is held
        // against 39, 38 and 37. Slots without a draw are passed over.
        for (int before = 1; before <= 3; ++before)
            if (const auto other = drawn.find({PackId::Second, slot - before});
                other != drawn.end())
                CHECK(other->second != drawn.at({PackId::Second, slot}));
    }
    // A copy is needed, because drawn refers to the saved data itself and would change along with
    // it. Walking back over the ring must not draw anything anew.
    const auto kept = drawn;
    CHECK(v.shown().item(57)->asleep());
    v.tap();
    v.pass(1s);
    v.tap();
    v.pass(1s);
    REQUIRE(v.entered() == 1);
    // On the ring the numbers part: place is the slot, charLevel belongs to the host standing
    // there, and level comes from the surprise drawn for the slot.
    const LevelStart& start = v.t.screens.entered[0];
    CHECK(start.place == v.slot(57));
    CHECK(start.charLevel == v.shown().row.at(57).levelID);
    CHECK(start.randomLevel == kept.at({PackId::Second, 57}));
    CHECK(start.level == v.game.packs.content().randomLevel(*start.randomLevel).character);

    v.closeLevel(Outcome::Left);
    v.pass(2s);
    for (int i = 0; i < 20; ++i) {
        v.tap(10);
        v.pass(700ms);
    }
    CHECK(v.centre() == 37);
    CHECK(drawn == kept);
    CHECK(v.t.world->problems().empty());
}

// Without a card between them, the second slot is drawn as the child steps from the last level to
// the first.
TEST_CASE("the first two surprises behind a grade's end are never the same") {
    // The draw depends on the seed, so a clash that only some seeds bring would slip past a single
    // try.
    for (std::uint64_t seed = 1; seed <= 60; ++seed) {
        CAPTURE(seed);
        MapVisit v({.finished = 34,
                    .pack = PackId::PreK,
                    .version = {.appStore = "Windows"},
                    .seed = seed});
        v.tap(500);
        v.pass(1s);
        const auto& drawn = v.game.savedData().randomLevelSelect;
        CHECK(drawn.at({PackId::PreK, 36}) != drawn.at({PackId::PreK, 37}));
    }
}

TEST_CASE("the cards for parents stand on touch screens only, and open what they promise") {
    struct Prompt : ReviewPrompt {
        void open() override { ++opened; }
        int opened = 0;
    } prompt;
    const auto phone = [&] {
        HeadlessOptions world;
        world.device = {.platform = "ios", .platformVersion = "15.0"};
        world.services.reviewPrompt = &prompt;
        return world;
    };
    const auto fifth = [](Game& game) { game.savedData().appOpenNum = 5; };
    MapVisit v(
        {.finished = 3, .world = phone(), .version = {.appStore = "iTunes"}, .before = fifth});
    v.tap(10);
    v.pass(1s);
    REQUIRE(v.shown().row.at(v.centre()).kind == MapCard::Kind::rate);
    v.tap(256, 330);
    CHECK(prompt.opened == 0);  // below it
    v.tap(256, 240);
    CHECK(prompt.opened == 1);
    CHECK_FALSE(v.usable());
    // The map takes no input for 1000 ms after the rate card has been opened, and 1100 are just
    // past that.
    v.pass(1100ms);
    CHECK(v.usable());
    // The tap has saved that the card was used, so the row built by this opening has a host at
    // index 3.
    v.map.open();
    CHECK(v.shown().row.at(3).host());

    v.pass(2s);
    v.game.packs.levels = {};
    for (int level = 1; level <= 36; ++level) v.game.packs.levels.complete(v.at(level));
    v.map.open();
    v.pass(2s);
    v.tap(10);
    v.pass(1s);
    CHECK(v.centre() == 36);
    // The point (256, 240) hit the rate card but misses this one, since each card is measured by
    // its own offset and board.
    for (const Vec2 beside : {Vec2{256, 60}, {256, 240}, {120, 171}}) v.tap(beside.x, beside.y);
    CHECK(v.t.screens.calls.empty());
    v.tap(256, 200);
    CHECK(v.t.screens.calls.back() == "gate selectableChar");

    // On this device the card for parents is left out, so the ring begins at 36 instead of 37.
    MapVisit tv({.finished = 36, .version = {.appStore = "Ouya"}});
    CHECK(tv.shown().row.at(36).onRing());
}

TEST_CASE("Back takes the map away and leaves its pack") {
    MapVisit v({.finished = 27});
    // With 27 wins the map shows another background and the ufo, so leave has something to take
    // back.
    CHECK(v.game.layers.bgThree->alpha == 1);
    CHECK(v.sky.ufo->alpha == 1);
    v.map.leave();
    CHECK(v.t.screens.calls.back() == "showChooser");
    v.tap(500);
    v.pass(1s);
    CHECK(v.map.shown() == nullptr);
    CHECK(v.game.layers.mainContainer->empty());
    CHECK(v.game.layers.bg->alpha == 1);
    // The map is gone by now, so a second Back must not call the chooser again.
    v.map.leave();
    CHECK(v.t.screens.calls.size() == 1);
}
