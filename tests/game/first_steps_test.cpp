/*
 * The test walks a headless game from the logo over title, chooser and map into a level, touching
 * what a child would touch. Each step waits with a time limit until the next screen takes input.
 * With RAVOZ_PICTURES set it also draws and saves a picture at each stop.
 */
#include "engine/testing/headless.h"
#include "game/ravoz_math.h"
#include "support/paths.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("from the logo to the first game of the first level, by touch") {
    const char* pictures = std::getenv("RAVOZ_PICTURES");
    Headless world({.drawing = pictures != nullptr, .resources = test::assets()});
    RavozMath math(world.engine(), {.content = test::source() / "content", .seed = 5});
    int number = 0;
    // Numbers start at 10, so the names sort in order: 10logo.png, 11title.png.
    const auto shoot = [&](const std::string& name) {
        if (pictures)
            world.screenshot(std::string(pictures) + "/" + std::to_string(10 + number++) + name +
                             ".png");
    };
    // The state alone is not enough: the buttons must be active too before a touch is sent.
    const auto ready = [&](ScreenState state) {
        return [&math, state] {
            return math.game.menu.currentState() == state && math.game.menu.buttonsActive();
        };
    };
    world.pass(1000ms);
    shoot("logo");
    REQUIRE(world.passUntil(ready(ScreenState::title), 10s));
    world.pass(1500ms);
    shoot("title");
    const NodeRef play = world.find("play");
    REQUIRE(play);
    world.touch(play->stageBounds().centre());
    REQUIRE(world.passUntil(ready(ScreenState::select), 5s));
    world.pass(2s);
    shoot("chooser");
    const NodeRef grade = world.find("Second");
    REQUIRE(grade);
    world.touch(grade->stageBounds().centre());
    world.pass(500ms);
    REQUIRE(world.passUntil(
        [&] { return math.map() && math.game.menu.onMap() && math.game.menu.buttonsActive(); },
        5s));
    world.pass(2s);
    shoot("map");
    world.touch({256, 192});
    REQUIRE(world.passUntil([&] { return math.play().playing(); }, 5s));
    // Seven seconds pass in half-second steps, with a picture after every second one, seven in
    // all.
    for (int i = 0; i < 14; ++i) {
        world.pass(500ms);
        if (i % 2 == 1) shoot("level");
    }
    CHECK(math.play().currentGame());
    for (const auto& problem : world->problems()) FAIL_CHECK(problem);
}
