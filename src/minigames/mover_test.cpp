/*
 * Plays a small game of three blocks and two places through a Mover in a headless world, and
 * checks where blocks end up, what was placed and where the hand points. A case builds a Table,
 * which starts the game and lets its opening pass, then sends touches or keys and reads back
 * positions, `placed` and `taps`. Input and checks are kept apart by passing time, since things
 * follow and fly over many frames. Numbers of things are indices into `kHomes`, numbers of places
 * into `kPlaces`.
 */
#include "minigames/mover.h"
#include "support/played_game.h"
#include "support/way.h"

#include <doctest/doctest.h>

#include <array>
#include <cmath>

using namespace ravoz;
using Keys = Mover::Keys;

namespace {

constexpr std::array kHomes{Vec2{100, 300}, Vec2{250, 300}, Vec2{400, 300}};
constexpr std::array kPlaces{Vec2{150, 130}, Vec2{350, 130}};

// Thing 0 belongs on place 1, thing 1 on place 0, and thing 2 nowhere.
class Blocks : public MovingGame {
public:
    Blocks(LevelStage& stage, Mover::Feel feel)
        : MovingGame(stage, std::move(feel),
                     {.fits = [](ThingId t, PlaceId p) { return int(t) + int(p) == 1; },
                      .placed = [this](ThingId t, PlaceId, bool) { take(t); },
                      .tapped = [this](ThingId) { ++taps; }}) {
        // The box is 60 wide, so a middle up to 30 units left or right of the centre still counts
        // as on the place.
        for (const Vec2 place : kPlaces)
            mover_.addPlace({addUnseenBox(*stage.layer(), {60, 60}, place)});
        // Added in the order of `kHomes`, so that an index into `things` is also the ThingId.
        for (const Vec2 home : kHomes) {
            things.push_back(stage.layer()->add<Box>(Size{60, 60}, Colour{}));
            things.back()->place(home);
            mover_.addThing({.node = things.back(), .home = {home}});
        }
        mover_.open();
    }
    using MovingGame::mover_;

    std::vector<NodeRef> things;
    std::vector<int> placed;
    int taps = 0;

private:
    // The second placement wins: the first leaves `placed` at size 1 and returns, the next reaches
    // 2. Closing happens inside the Mover's callback, as it asks; the result comes two seconds
    // later.
    void take(ThingId thing) {
        placed.push_back(int(thing));
        if (placed.size() < kPlaces.size()) return;
        mover_.close();
        scope_.after(2s, [this] { clapAndFinish(); });
    }
};

// Members are built in the order in which they are declared, and that order matters: `world`,
// `back` and `played` need `t`, and `game` refers into `played`. Drift is zero by default, so a
// dragged thing comes to rest right under the finger.
struct Table {
    explicit Table(Mover::Feel feel = {.drift = {}}, test::Played how = test::Played::byTouch,
                   HeadlessOptions machine = {})
        : t(std::move(machine), test::editionOf(how)),
          played(t,
                 {{GameType::basket,
                   [feel](LevelStage& stage) -> Dealt<std::unique_ptr<LevelGame>> {
                       // The cast that sets `game` relies on this factory making nothing but
                       // Blocks.
                       return std::make_unique<Blocks>(stage, feel);
                   }}},
                 "basket 1-3"),
          game(static_cast<Blocks&>(played.stage.play())) {
        world.pass(1300ms);
    }
    // Near is enough, because a follower covers a share of the remaining way in each frame and
    // does not quite arrive. At 0.25 a frame, 200 units shrink to about 0.6 in 20 frames.
    bool at(int thing, Vec2 place) const {
        const Vec2 way = game.things[std::size_t(thing)]->position() - place;
        return std::hypot(way.x, way.y) < 2;
    }
    // The extra 400 ms let the thing catch up with the finger.
    void dragTo(Vec2 place, int finger = 0) {
        world.drag(place, 200ms, finger);
        world.pass(400ms);
    }
    std::size_t hand() const { return played.stage.hand().item; }
    // The pause outlasts the 200 ms for which keys rest after a placement, so the next key counts.
    void key(const char* name) {
        world.key(name);
        world.pass(300ms);
    }

    test::TestGame t;
    Headless& world = t.world;
    int backs = 0;
    Handle back = t.game.run.onTouch(t.game.layers.backButton, [this](const TouchEvent& touch) {
        backs += touch.began();
        return true;
    });
    test::PlayedGame played;
    Blocks& game;
};

using Placed = std::vector<int>;
constexpr auto kController = test::Played::byController;

}  // namespace

TEST_CASE("a thing follows from the frame of the touch on") {
    struct Case {
        const char* what;
        Mover::Feel feel;
        PixelSize screen;
        // With the default feel, the pull of a quarter of the way balances the drift of 8.2 a
        // frame at 8.2 / 0.25 = 32.8 units.
        Vec2 rests;  // from the finger
        int finger = 1;
    };
    for (const Case& c :
         {Case{"beside the finger", {}, {1024, 768}, {-32.8, 0}},
          Case{"under the mouse", {}, {1024, 768}, {}, 0},
          Case{"under it on a tablet", {}, {1280, 960}, {}},
          Case{"where it was gripped", {.keepsGrip = true}, {1280, 960}, {-20, -10}}}) {
        CAPTURE(c.what);
        Table table(c.feel, test::Played::byTouch, {.screen = c.screen});
        table.world.press(kHomes[0] + Vec2{20, 10}, c.finger);
        table.world.drag(kHomes[0] + Vec2{20, -30}, kFrame, c.finger);
        CHECK(!table.at(0, kHomes[0]));
        table.dragTo(kPlaces[1], c.finger);
        CHECK(table.at(0, kPlaces[1] + c.rests));
        table.world.release(c.finger);
        // Beside the finger, the thing's middle rests 32.8 units off and so outside the box, which
        // reaches only 30. It is placed because the finger's wish counts too.
        CHECK(table.game.placed == Placed{0});
    }
}

TEST_CASE("a thing that lags behind a quick hand is placed where it was brought") {
    for (const int finger : {0, 1}) {
        Table table({.keepsGrip = true});
        table.world.press(kHomes[0] + Vec2{20, 10}, finger);
        // In 50 ms the thing covers only part of the way, but less the grip of (20, 10) the finger
        // wants it right on the place.
        table.world.drag(kPlaces[1] + Vec2{20, 10}, 50ms, finger);
        CHECK(!table.at(0, kPlaces[1]));
        table.world.release(finger);
        CHECK(table.game.placed == Placed{0});
    }
}

TEST_CASE("a thing that is let go flies home, and can be caught on its way") {
    Table table;
    table.world.press(kHomes[0]);
    table.dragTo(kPlaces[0]);  // not its own
    table.world.release();
    const Vec2 caught = table.game.things[0]->position();
    table.world.press(caught);
    table.world.pass(1s);
    // A whole second is longer than the 400 ms way home, so the catch has ended the flight.
    CHECK(table.at(0, caught));
    table.world.release();
    table.world.pass(400ms);
    CHECK(table.at(0, kHomes[0]));
    CHECK(table.game.placed.empty());
    // Only the second release is a tap; before the first one the finger had moved.
    CHECK(table.game.taps == 1);
}

// Each subcase runs with a table of its own, and all of them share the last check: the thing is
// home again.
TEST_CASE("a held thing is never lost") {
    Table table;
    table.world.press(kHomes[2]);
    SUBCASE("beyond the screen") {
        table.dragTo({900, -200});
        CHECK(table.world->stage().metrics().safe.contains(table.game.things[2]->position()));
        table.world.release();
    }
    SUBCASE("over a button that takes all touches") {
        // The button's handler returns true for whatever reaches it, yet the drag must stay with
        // the thing.
        table.dragTo(table.t.game.layers.backButton->position());
        table.world.release();
    }
    SUBCASE("when the window changes and loses the pointer") {
        table.dragTo({300, 200});
        table.world->resize({1920, 1080});
        table.world->touch(TouchEvent::Phase::cancelled, 0, {300, 200});
    }
    SUBCASE("when the tablet falls asleep") {
        table.dragTo({300, 200});
        // No release or cancelled touch follows; falling asleep has to end the hold by itself.
        table.world->system({SystemEvent::Type::suspended});
    }
    table.world.pass(500ms);
    CHECK(table.at(2, kHomes[2]));
}

TEST_CASE("a thing beside the back button is taken, and the button still works") {
    Table table;
    const NodeRef back = table.t.game.layers.backButton;
    // The thing's box now spans 0 to 60 from the button's middle both ways, so both presses lie on
    // it. The one at 5 goes to the button, the one at 25 to the thing.
    table.game.things[2]->place(back->position() + Vec2{30, 30});
    table.world.press(back->position() + Vec2{5, 5});
    CHECK(!table.game.mover_.held());
    table.world.release();
    table.world.press(back->position() + Vec2{25, 25});
    CHECK(table.game.mover_.held());
    CHECK(table.backs == 1);
}

TEST_CASE("a wrist or a second finger neither blocks, moves nor drops a thing") {
    Table table;
    SUBCASE("the wrist lies beside the things") { table.world.press({480, 370}, 1); }
    SUBCASE("on another thing") { table.world.press(kHomes[2], 1); }
    SUBCASE("on the same thing") { table.world.press(kHomes[0], 1); }
    table.world.press(kHomes[0]);
    table.dragTo({200, 200});
    table.world.press(kHomes[1], 2);
    // This place fits thing 1, so a second grip that worked would show up in `placed`.
    table.dragTo(kPlaces[0], 2);
    table.world.release(2);
    table.world.release(1);
    CHECK(table.at(0, {200, 200}));
    CHECK(table.at(1, kHomes[1]));
    CHECK(table.at(2, kHomes[2]));
    table.dragTo(kPlaces[1]);
    table.world.release();
    CHECK(table.game.placed == Placed{0});
}

TEST_CASE("the winning drop closes input for good, and the level hears of it once") {
    Table table;
    Rng rng(1);
    const auto finger = test::wayOf(test::Played::byTouch, table.world, rng);
    while (test::tryOne(*finger, table.game, true)) {
    }
    // Opening the stage's input again must not undo the Mover's `close`.
    table.played.stage.openInput();
    CHECK(!table.played.stage.inputOpen());
    // Thing 2 fits nowhere and is still at home, so only the closed input can keep it from being
    // taken.
    table.world.press(kHomes[2]);
    CHECK(!table.game.mover_.held());
    CHECK(!table.played.result);
    table.world.pass(2100ms);
    CHECK(table.played.result == GameResult::Won);
}

TEST_CASE("a remote picks a thing and then its place") {
    Table table({.keys = Keys::ThingThenPlace, .downPutsBack = true}, kController);
    table.key("buttonA");
    CHECK(!table.world.find("cursor"));
    table.game.mover_.bringHand();
    table.key("right");
    table.key("buttonA");
    CHECK(table.game.mover_.handOn(PlaceId{0}) == doctest::Approx(1));
    SUBCASE("a wrong place puts it back") {
        table.key("right");
        table.key("buttonA");
    }
    SUBCASE("and so does down") { table.key("down"); }
    CHECK(table.hand() == 1);
    // Being picked had made it grow; putting it back has to undo that.
    CHECK(table.game.things[1]->yScale == 1);
    table.key("buttonA");
    table.key("buttonA");
    CHECK(table.game.placed == Placed{1});
    CHECK(table.hand() == 0);
    table.key("buttonA");
    CHECK(table.game.mover_.handOn(PlaceId{1}) > 0);  // the other one is taken
}

TEST_CASE("a remote picks only things, or only places") {
    SUBCASE("things") {
        Table table({.keys = Keys::Thing, .drift = {}}, kController);
        table.game.mover_.bringHand();
        // From the leftmost thing "left" leads round to the rightmost. It fits nowhere, so the
        // button leaves it there.
        table.key("left");
        table.key("buttonA");
        CHECK(table.hand() == 2);
        table.key("right");
        table.world.press(kHomes[0]);  // a mouse takes what the hand points at
        table.dragTo(kPlaces[1]);
        table.world.release();
        table.key("buttonA");
        CHECK(table.game.placed == Placed{0, 1});
    }
    SUBCASE("places") {
        Table table({.keys = Keys::Place}, kController);
        table.game.mover_.offer(ThingId{0});
        // The hand starts on place 0, which does not fit thing 0; the offer stays open for another
        // try.
        table.key("buttonA");
        CHECK(table.game.placed.empty());
        table.key("right");
        table.key("buttonA");
        CHECK(!table.played.stage.inputOpen());
        table.game.mover_.offer(ThingId{1});
        // No arrow is needed, as only place 0 is still free.
        table.key("buttonA");
        CHECK(table.game.placed == Placed{0, 1});
    }
}
