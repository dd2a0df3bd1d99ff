#include "fx/game_icon.h"

#include "fx/presenter.h"
#include "support/test_game.h"
#include "support/walked_path.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

struct Living {
    explicit Living(const std::string& host, const std::string& joy = "hop",
                    const std::string& nest = "")
        : path(t.game, scope, host, joy, "meadow", nest) {}

    // The face layers that show, without what is common to all.
    bool shows(const std::string& layer) {
        for (const NodeRef& node : path.icon->node()->children())
            for (const NodeRef& part : std::dynamic_pointer_cast<Group>(node)->children())
                if (node->visible && part->alpha > 0 &&
                    std::dynamic_pointer_cast<Picture>(part)->file().ends_with(layer + ".png"))
                    return true;
        return false;
    }

    test::TestGame t;
    Scope scope{t.game.engine};
    test::LivingPath path;
};

}  // namespace

TEST_CASE("a host is glad in its own way and then stands where it stood") {
    for (const char* joy : {"hop", "spin", "wiggle"})
        for (const char* host : {"Ralphie", "Bessie"}) {
            CAPTURE(joy);
            CAPTURE(host);
            Living living(host, joy);
            const Node& icon = *living.path.icon->node();
            const Vec2 place = icon.position();
            living.path.icon->gameIconStartJump(false);
            living.path.icon->gameIconStartJump(false);  // glad already
            double moved = 0;
            for (int frame = 0; frame < 60; ++frame) {
                living.t.world.pass(kFrame);
                moved = std::max({moved, std::abs(icon.y - place.y), std::abs(icon.rotation)});
            }
            CHECK(moved > 8);
            CHECK(icon.x == place.x);
            CHECK(icon.y == doctest::Approx(place.y).epsilon(0.02));  // Bessie hovers
            CHECK(std::abs(std::remainder(icon.rotation, 360)) < 1);
            CHECK(icon.anchorY == 0.5);
        }
}

TEST_CASE("a face laughs for a moment, and blinks on afterwards") {
    Living living("Ralphie");
    IconFace& face = living.path.icon->face();
    CHECK(living.shows("15Smile"));
    face.gameIconChangeFace(IconFace::Look::happy);
    living.t.world.pass(800ms);
    CHECK(living.shows("BigSmile"));
    face.gameIconChangeFace(IconFace::Look::surprised);
    living.t.world.pass(800ms);
    CHECK(living.shows("OpenMouth"));
    CHECK(living.shows("LookOut"));
    living.t.world.pass(200ms);
    CHECK(living.shows("15Smile"));
    CHECK_FALSE(living.shows("OpenMouth"));

    int blinks = 0;
    for (int frame = 0, closed = 0; frame < 3600; ++frame) {
        living.t.world.pass(kFrame);
        const int now = living.shows("Blink");
        CHECK(now + living.shows("LookOut") + living.shows("LookRight") +
                  living.shows("LookLeft") ==
              1);
        blinks += now > closed;
        closed = now;
    }
    CHECK(blinks >= 5);
}

TEST_CASE("the youngest hosts find a friend at every stop, and a pair builds its nest") {
    Living living("Bella", "hop", "birdGoal");
    auto nestOf = [&](const char* stage) {
        return bool(living.t.world.find(std::string("Images/UI/birdGoal") + stage + ".png"));
    };
    CHECK(nestOf("5"));
    CHECK(living.shows("Front"));
    const char* friends[] = {"findChick", "findButterfly", "findLadybug"};
    for (int stop = 0; stop < 4; ++stop) {
        CAPTURE(stop);
        living.path.celebration->gameWon({});
        living.t.world.pass(1500ms);
        CHECK_FALSE(living.shows("Front"));  // seen from the side while it walks
        living.t.world.pass(3s);
        CHECK(living.shows("Front"));
        const auto& walk = living.t.game.details.waypoints.at("ralphie")[std::size_t(stop + 1)];
        CHECK(living.path.icon->node()->x == doctest::Approx(walk.start->x));
        if (stop < 3)
            CHECK(living.t.world.find(std::string("Images/UI/") + friends[stop] + ".png"));
    }
    CHECK(nestOf("7"));
    CHECK_FALSE(nestOf("5"));
    living.t.world.pass(60s);  // the friends live on
    CHECK(living.t.world->problems().empty());
}

TEST_CASE("the presenter waves, lowers its arm, blinks, and leaves at any moment") {
    test::TestGame t;
    Scope scope(t.game.engine);
    Presenter presenter(t.game, scope);
    for (const auto how : {Presenter::Exit::down, Presenter::Exit::fade})
        for (const Millis after : {200ms, 1000ms, 20000ms}) {
            presenter.startCharAnim(Presenter::Mode::intro);
            t.world.pass(after);
            const bool waves = bool(t.world.find("Images/UI/rightArm.png"));
            CHECK(waves == (after < 5s));
            presenter.removeCharAnim(how);
            presenter.removeCharAnim(how);
            t.world.pass(600ms);
            CHECK(t.game.layers.aboveWhite->empty());
        }
    presenter.startCharAnim(Presenter::Mode::title);
    int blinks = 0;
    for (int frame = 0, closed = 0; frame < 3600; ++frame) {
        t.world.pass(kFrame);
        const int now = bool(t.world.find("Images/UI/eyelids.png"));
        blinks += now > closed;
        closed = now;
    }
    CHECK(blinks >= 5);
    CHECK(t.world->problems().empty());
}
