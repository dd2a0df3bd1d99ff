/*
 * Runs hosts, the friends they find and the presenter in a test game, and judges them by what
 * stands in the scene: pictures, positions and rotations. Living builds a walked path for one
 * level row. The tests then make its host walk, hop or change its face, let time pass and look
 * again. Short events such as blinks are counted frame by frame as changes, since a single glance
 * could miss them. The presenter tests need no path and make their own game and scope.
 */
#include "fx/game_icon.h"

#include "content/pack_loading.h"
#include "fx/presenter.h"
#include "support/test_game.h"
#include "support/walked_path.h"

#include <doctest/doctest.h>

#include <utility>

#include <set>

using namespace ravoz;

namespace {

struct Living {
    // One name serves as host and as move style: "Pete" gives the character PeteV2 that moves as
    // Pete does. Tests that mix the two pass a whole row instead.
    explicit Living(const std::string& host, const std::string& finds = "meadow")
        : Living({.character = host + "V2",
                  .levelSetting = "playMeadow",
                  .levelMoveStyle = host,
                  .collectItems = finds}) {}
    explicit Living(LevelEntry row) : path(t.game, scope, std::move(row)) {
        t.game.sounds.loadGameSounds(t.game.run);
        t.game.menu.enter(ScreenState::game);
    }

    NodeRef picture(const std::string& name) { return t.world.find("Images/UI/" + name + ".png"); }

    // The face layers that show, without what is common to all.
    bool shows(const std::string& layer) {
        // Relies on the host's node holding groups of pictures only, one group for each view; the
        // casts are not checked. A hidden view is left out, even if its layers have alpha 1. The
        // name is matched at its end, so "Smile" would also find BigSmile, which is why the tests
        // ask for "15Smile".
        for (const NodeRef& node : path.host.node()->children())
            for (const NodeRef& part : std::dynamic_pointer_cast<Group>(node)->children())
                if (node->visible && part->alpha > 0 &&
                    std::dynamic_pointer_cast<Picture>(part)->file().ends_with(layer + ".png"))
                    return true;
        return false;
    }

    // Members are built in this order: scope needs the engine of t, and path needs both. They end
    // in reverse, so the game outlives what runs in it.
    test::TestGame t;
    Scope scope{t.game.engine};
    test::LivingWalk path;
};

}  // namespace

TEST_CASE("a host is glad in its own way and then stands where it stood") {
    for (const char* hopSpinOrWiggle : {"Ralphie", "Pinkie", "Pete"})
        for (const std::string host : {"RalphieV2", "BessieV2"}) {
            CAPTURE(hopSpinOrWiggle);
            CAPTURE(host);
            Living living({.character = host,
                           .levelSetting = "playMeadow",
                           .levelMoveStyle = hopSpinOrWiggle,
                           .collectItems = "meadow"});
            const Node& icon = *living.path.host.node();
            const Vec2 place = icon.position();
            living.path.host.gameIconStartJump();
            // The second call comes while the first move still runs, and must not spoil the return
            // to the resting place.
            living.path.host.gameIconStartJump();  // glad already
            double moved = 0;
            for (int frame = 0; frame < 60; ++frame) {
                living.t.world.pass(kFrame);
                // A hop shows in y, a spin or a wiggle in the rotation; taking the larger lets one
                // check serve every move style.
                moved = std::max({moved, std::abs(icon.y - place.y), std::abs(icon.rotation)});
            }
            CHECK(moved > 8);
            CHECK(icon.x == place.x);
            // The tolerance is relative: at y = 300 it is 0.02 * (1 + 300), about 6 units.
            CHECK(icon.y == doctest::Approx(place.y).epsilon(0.02));  // Bessie hovers
            // Whole turns count as upright: 720 leaves a remainder of 0, and 359.5 leaves -0.5.
            CHECK(std::abs(std::remainder(icon.rotation, 360)) < 1);
            CHECK(icon.anchorY == 0.5);
        }
}

TEST_CASE("a face laughs for a moment, and blinks on afterwards") {
    Living living("Ralphie");
    IconFace& face = living.path.host.face();
    CHECK(living.shows("15Smile"));
    face.gameIconChangeFace(IconFace::Look::happy);
    living.t.world.pass(800ms);
    CHECK(living.shows("BigSmile"));
    // This look starts at 800 ms, before the first one would end at 900. Its own 900 ms run to
    // 1700, so the face is still surprised at 1600 and normal at 1800. Had the first timer not
    // been cancelled, the face would be normal at 1600 already.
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
        // Exactly one eye layer shows in each frame: the closed eyes or one of the three gazes,
        // never both and never none.
        CHECK(now + living.shows("LookOut") + living.shows("LookRight") +
                  living.shows("LookLeft") ==
              1);
        // Counts only the frame in which the eyes close, so a blink that lasts several frames
        // counts once.
        blinks += now > closed;
        closed = now;
    }
    CHECK(blinks >= 5);
}

TEST_CASE(
    "every host of the youngest walks from stop to stop without a jump, and finds its friends") {
    std::set<std::string> seen;
    for (const LevelEntry& row : loadHosts(test::source() / "content", PackId::PreK)) {
        const bool newHost = seen.insert(row.character).second;
        // One set holds the names of hosts and of collections. A row is skipped only if neither is
        // new. The collection is inserted first in the condition, so it is noted even when the
        // host is new.
        if (!seen.insert(row.collectItems).second && !newHost) continue;
        INFO(row.character, " ", row.collectItems);
        Living living(row);
        const LevelDetails& details = living.t.game.details;
        const Node &icon = *living.path.host.node(), &shadow = *living.path.host.shadow();
        for (std::size_t stop = 1; stop < 5; ++stop) {
            CAPTURE(stop);
            living.path.celebration.gameWon({});
            living.t.world.pass(1050ms);
            double farthest = 0, highestShadow = shadow.y;
            for (int frame = 0; frame < 90; ++frame) {
                const Vec2 was = icon.position();
                living.t.world.pass(kFrame);
                // The longest way covered within one frame; a host that was set down elsewhere
                // instead of walking there would show up here.
                farthest = std::max(farthest, std::hypot(icon.x - was.x, icon.y - was.y));
                highestShadow = std::min(highestShadow, shadow.y);
            }
            const PathAnimation& walked = details.walkOf(row)->at(stop - 1);
            CHECK(farthest < 9);
            CHECK(std::abs(icon.x - walked.finish->x) < 3);
            CHECK(std::abs(std::remainder(icon.rotation, 360)) < 2);
            // y grows downwards, so the smallest y is the highest point. For a stretch from y =
            // 300 to 260 the shadow must stay below 280, even while the host hops.
            CHECK_MESSAGE(highestShadow > std::min(walked.start->y, walked.finish->y) + 20,
                          "the shadow stays on the ground");
            const CollectItemOption& find =
                details.collectItemOptions.at(row.collectItems)[stop - 1];
            if (!find.switchTo.empty()) CHECK(living.picture(find.switchTo));
        }
        living.t.world.pass(10s);  // the friends live on
        CHECK(living.t.world->problems() == std::vector<std::string>{});
    }
}

TEST_CASE("a friend that walks about stays beside the path where it came out") {
    Living living("Pete", "eggs");
    living.path.celebration.gameWon({});
    living.t.world.pass(5s);
    const Node& chick = *living.picture("findChick");
    const double home = chick.x;
    double farthest = 0;
    // A resting friend starts a move with a chance of 0.003 in each frame, so it takes this many
    // frames for its widest reach to show.
    for (int frame = 0; frame < 60 * 600; ++frame) {
        living.t.world.pass(kFrame);
        farthest = std::max(farthest, std::abs(chick.x - home));
    }
    CHECK(farthest > 6);
    CHECK(farthest <= 12.001);
}

TEST_CASE("a pair builds its nest on the branch, and the nest stays when they are there") {
    Living living("Bella", "birdNest");
    CHECK(living.picture("branch"));
    CHECK(living.shows("Front"));
    // The stage is checked before each walk: three wins lead to birdGoal6, and the fourth to
    // birdGoal7.
    for (const std::string stage : {"birdGoal5", "birdGoal5", "birdGoal5", "birdGoal6"}) {
        CHECK(living.picture(stage));
        CHECK_FALSE(living.picture("birdGoal7"));
        living.path.celebration.gameWon({});
        living.t.world.pass(1500ms);
        CHECK_FALSE(living.shows("Front"));  // seen from the side while it walks
        living.t.world.pass(3s);
        CHECK(living.shows("Front"));
    }
    CHECK(living.picture("birdGoal7"));
    CHECK_FALSE(living.picture("birdGoal6"));
    CHECK_FALSE(living.picture("findTwig"));
}

TEST_CASE("the hedgehog's hops shake the leaves that it has reached") {
    Living living("Jiri", "leaves");
    living.path.celebration.gameWon({});
    living.t.world.pass(4s);
    // Without a next waypoint the host stays and is glad on the spot. It stands at waypoint 2 by
    // now, so its landings reach the first find.
    living.path.celebration.gameWon({.nextWaypoint = false});
    double turned = 0;
    for (int frame = 0; frame < 60; ++frame) {
        living.t.world.pass(kFrame);
        for (const NodeRef& thing : living.path.host.node()->parent()->children())
            if (const auto heap = std::dynamic_pointer_cast<Picture>(thing);
                heap && heap->file().ends_with("findLeaves.png"))
                turned = std::max(turned, std::abs(heap->rotation));
    }
    CHECK(turned > 0.5);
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
            // The arm is there after 200 ms and 1000 ms, and gone after 20 s.
            CHECK(waves == (after < 5s));
            presenter.removeCharAnim(how);
            // A second removal, while the first is under way or done, must change nothing.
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

TEST_CASE("the presenter's mouth moves while a voice is heard, and only then") {
    test::TestGame t;
    Scope scope(t.game.engine);
    Presenter presenter(t.game, scope);
    presenter.startCharAnim(Presenter::Mode::title);
    const auto movesIn = [&](int frames) {
        int moves = 0;
        for (bool open = false; frames-- > 0;) {
            t.world.pass(kFrame);
            const bool now = bool(t.world.find("Images/UI/headSpeaks.png"));
            CHECK(now != bool(t.world.find("Images/UI/head.png")));
            // Counts changes, not open frames: closed, open, open, closed makes 2. Each call
            // starts from a closed mouth.
            moves += std::exchange(open, now) != now;
        }
        return moves;
    };
    CHECK(movesIn(60) == 0);
    t.game.sounds.play("hiSoundFirst", channel::kGreeting);
    CHECK(movesIn(60) >= 4);
    t.world.pass(10s);
    CHECK(movesIn(60) == 0);
    // Same channel as the greeting, yet the mouth stays shut: it is the sound that decides, not
    // the channel alone.
    t.game.sounds.play("wrongSound", channel::kGreeting);
    CHECK(movesIn(20) == 0);
}
