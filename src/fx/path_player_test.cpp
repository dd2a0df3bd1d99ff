/*
 * Checks how many points a prepared path has, and then plays walks in a headless world to see when
 * they call back, stop and turn.
 */
#include "fx/path_player.h"

#include "engine/testing/headless.h"

#include <doctest/doctest.h>

#include <cmath>

using namespace ravoz;

namespace {

// Both ends are included, so it needs at least two points to divide by.
std::vector<Vec2> line(int points, Vec2 from = {0, 0}, Vec2 to = {100, 50}) {
    std::vector<Vec2> path;
    for (int i = 0; i < points; ++i) {
        const double t = double(i) / (points - 1);
        path.push_back({from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t});
    }
    return path;
}

struct Walker {
    Headless world;
    Scope scope{world.engine()};
    PathPlayer player{scope};
    NodeRef who = world->stage().root().add<Box>(Size{10, 10}, Colour{});
};

}  // namespace

TEST_CASE("a walk takes the time it is given") {
    struct Case {
        int points;
        double seconds;
        std::size_t frames;
    };
    // 64 and 73 points are thinned out, 10 are stretched, 60 already fit, and a time of 0 leaves
    // the 40 as they are.
    for (const auto& [points, seconds, frames] :
         {Case{64, 1, 61}, Case{60, 1, 60}, Case{73, 0.5, 31}, Case{10, 1, 49}, Case{40, 0, 40}}) {
        CAPTURE(points);
        CHECK(preparePath({.origpath = line(points), .time = seconds}).size() == frames);
    }
}

TEST_CASE("a walk calls back once, after its last point") {
    Walker w;
    int calls = 0, frames = 0;
    w.player.animateCharacter(w.who, {.origpath = line(5)}, [&] { ++calls; });
    for (; frames < 100 && !calls; ++frames) w.world.pass(kFrame);
    w.world.pass(1s);
    CHECK(calls == 1);
    // Five frames show the points, and the sixth calls back.
    CHECK(frames == 6);
}

TEST_CASE("a walk ends with its scope") {
    Walker w;
    w.player.animateCharacter(w.who, {.origpath = line(100)});
    w.world.pass(500ms);
    w.scope.end();
    // A place off the path, so that a single further step would show.
    w.who->place({-1, -1});
    w.world.pass(1s);
    CHECK(w.who->position() == Vec2{-1, -1});
}

TEST_CASE("who follows a path turns by the shorter way when its heading crosses zero") {
    Walker w;
    PathAnimation loop;
    for (int i = 0; i < 120; ++i)  // two rounds
        loop.origpath.push_back({100 * std::cos(i * 0.105), 100 * std::sin(i * 0.105)});
    loop.charAnim = {.animType = "follow", .smoothing = 5};
    w.player.animateCharacter(w.who, loop);
    // Lets the first large turn, from 0 to the starting heading, die down before measuring.
    w.world.pass(300ms);
    for (int i = 0; i < 100; ++i) {
        const double before = w.who->rotation;
        w.world.pass(kFrame);
        // The heading moves about 6 degrees a frame. Going the long way round would turn about a
        // third of 350 in one.
        CHECK(std::abs(w.who->rotation - before) < 12);
    }
}
