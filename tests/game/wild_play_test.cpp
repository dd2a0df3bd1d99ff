#include "engine/headless.h"
#include "game/ravoz_math.h"
#include "support/paths.h"

#include <doctest/doctest.h>

#include <map>

using namespace ravoz;

// A child of four with both hands on the screen, for hours.
TEST_CASE("wherever wild taps lead, the game goes on from there") {
    std::map<std::string, int> reached;
    for (std::uint64_t seed = 1; seed <= 8; ++seed) {
        CAPTURE(seed);
        Headless world({.resources = test::assets()});
        RavozMath math(world.engine(), {.content = test::source() / "content", .seed = seed});
        const MenuState& menu = math.game.menu;
        Rng rng(seed);
        const auto anywhere = [&] { return Vec2{rng.real(0, 512), rng.real(0, 384)}; };
        world.pass(8s);
        for (int round = 0; round < 60; ++round) {
            for (int i = rng.between(5, 60); i > 0; --i) {
                const int finger = rng.between(0, 2);
                world.press(anywhere(), finger);
                if (rng.oneIn(3)) world.drag(anywhere(), Millis(rng.between(20, 200)), finger);
                world.release(finger);
                if (rng.coin()) world.pass(Millis(rng.between(0, 400)));
            }
            if (rng.oneIn(3)) world.touch(math.game.layers.backButton->position());
            // Left alone for a moment, every screen takes input again; so does a level, unless it
            // is just being won.
            const bool ready = world.passUntil([&] { return menu.buttonsActive; }, 40s);
            CAPTURE(round);
            CAPTURE(menu.currentState);
            CAPTURE(menu.currentSelectState);
            REQUIRE(ready);
            ++reached[menu.onMap() ? "map" : menu.currentState];
            if (!menu.onMap()) continue;
            world.pass(1s);
            if (!menu.onMap()) continue;
            const PackMap& map = *math.map()->shown();
            CHECK(map.resting());
            CHECK(map.itemIndex() == map.shownItemIndex());
            REQUIRE(map.item(map.shownItemIndex()));
            CHECK(map.item(map.shownItemIndex())->stageAlpha() == 1);
        }
        for (const auto& problem : world->problems()) FAIL_CHECK(problem);
    }
    for (const char* state : {"title", "select", "map", "game"}) {
        CAPTURE(state);
        CHECK(reached[state] > 2);
    }
}
