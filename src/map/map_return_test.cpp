/*
 * Plays through the return from a level on a whole map and checks what is seen, heard and started
 * at given moments. MapVisit runs the map; Won brings it to the moment when a level has just been
 * won, and passTo then counts from there. Many checks come in pairs, shortly before and shortly
 * after a step is due, so a change to the times in MapReturn has to be followed here.
 */
#include "map/map_return.h"

#include "engine/silent_audio.h"
#include "support/map_visit.h"

#include <doctest/doctest.h>

#include <algorithm>

using namespace ravoz;
using test::MapVisit;

namespace {

// A level has been won, with the host behind it asleep or awake.
struct Won {
    // The next host is woken while the level is open, because the return reads whether it is awake
    // as soon as the level closes.
    explicit Won(MapVisit::Options options, bool nextAwake = false) : v(std::move(options)) {
        v.tap();
        v.pass(1s);
        REQUIRE(v.entered() == 1);
        const int next = v.centre() + 1;
        if (nextAwake) v.game.packs.levels.wake(v.shown().row.at(next).place);
        v.closeLevel(Outcome::Won);
        closed = v.t.world->now();
    }
    // The moment counts from the closing of the level, not from the last call: after 1550 ms,
    // passTo(1650ms) lets 100 ms go by. So moments have to be given in rising order.
    void passTo(Millis moment) { v.pass(closed + moment - v.t.world->now()); }
    double star() { return v.t.world.find("Images/UI/selectionStar.png") ? 1 : 0; }

    MapVisit v;
    Millis closed{0};
};

}  // namespace

TEST_CASE("after a first win the star pops, the next host wakes and its level starts") {
    Won w({.finished = 1});
    MapVisit& v = w.v;
    CHECK(v.game.packs.levels.completed(v.at(2)));
    // The progress is saved at once, while on the map the host sleeps on until the sequence
    // reaches it.
    CHECK(v.game.packs.levels.awake(v.at(3)));
    // The star is due at 1600 ms, between these two looks.
    w.passTo(1550ms);
    CHECK(v.centre() == 1);
    CHECK(w.star() == 0);
    w.passTo(1650ms);
    CHECK(w.star() == 1);
    CHECK(v.game.layers.explosions->children().size() == 1);
    // The step is due at 1600 + 1500 = 3100 ms.
    w.passTo(3050ms);
    CHECK(v.centre() == 1);
    w.passTo(3550ms);
    CHECK(v.centre() == 2);
    CHECK_FALSE(v.t.world->audio().busy(11));  // it does not snore into its name
    // Waking begins 500 ms after the step, at 3600 ms, but the lids stay closed until the letters
    // have gone.
    w.passTo(3800ms);
    CHECK(v.shown().item(2)->eyelids->alpha == 1);
    w.passTo(4300ms);
    CHECK(v.shown().item(2)->eyelids->alpha == 0);
    CHECK_FALSE(v.usable());
    CHECK(v.game.layers.backButton->alpha == 0);  // it would be deaf
    CHECK(v.entered() == 1);
    // The sum is 5750 ms. In it, 3100 ms lead to the step, 500 are kBeforeWake and 1000 are
    // kStartWoken.
    w.passTo(3100ms + 500ms + 350ms + 1000ms + 700ms + 100ms);
    REQUIRE(v.entered() == 2);
    CHECK(v.t.screens.entered[1].place == v.at(3));
}

TEST_CASE("a level won again moves on at once, and an awake host does not wake twice") {
    Won w({.finished = 3, .before = [](Game& game) { game.packs.levels.wake(MapVisit::at(5)); }},
          true);
    MapVisit& v = w.v;
    v.pass(6s);
    REQUIRE(v.entered() == 2);
    v.closeLevel(Outcome::Left);
    v.pass(2s);
    v.tap(10);  // back to the level that has been won
    v.pass(1s);
    v.tap();
    v.pass(1s);
    REQUIRE(v.entered() == 3);
    v.closeLevel(Outcome::Won);
    w.closed = v.t.world->now();
    w.passTo(1300ms);
    // This is before the 1600 ms at which a star would pop: it is there already, from the first
    // win.
    CHECK(w.star() == 1);
    // With a popping star the step would not come before 3100 ms.
    w.passTo(2500ms);
    CHECK(v.centre() == 4);
    CHECK_FALSE(v.t.world->audio().busy(16));
    w.passTo(2200ms + 850ms + 700ms + 100ms);
    CHECK(v.entered() == 4);
}

// The next host is awake, so only the short pause of 850 ms comes before the start, and the wait
// for the voice has to do the rest.
TEST_CASE("a host with a long name says all of it before its level starts") {
    Won w({.finished = 33}, true);
    auto& audio = dynamic_cast<SilentAudio&>(w.v.t.world->audio());
    audio.keepHeard = true;
    w.v.pass(7s);
    CHECK(w.v.entered() == 2);
    const auto name =
        std::ranges::find(audio.heard(), "Audio/percival.mp3", &SilentAudio::Heard::file);
    REQUIRE(name != audio.heard().end());
    CHECK_FALSE(name->cut);
}

TEST_CASE("a level that was left brings its card back, and saves nothing") {
    MapVisit v({.finished = 1});
    v.tap();
    v.pass(1s);
    v.closeLevel(Outcome::Left);
    // The map takes input again between 1150 and 1250 ms after the closing.
    v.pass(1150ms);
    CHECK_FALSE(v.usable());
    v.pass(100ms);
    CHECK(v.usable());
    CHECK(v.centre() == 1);
    // Long enough for a whole return, had one been started.
    v.pass(10s);
    CHECK(v.centre() == 1);
    CHECK(v.entered() == 1);
    CHECK_FALSE(v.game.packs.levels.completed(v.at(2)));
    CHECK(v.game.currentLevelPlayedNum == 0);
}

// The card for parents behind the last level stops the return, and the map takes input while the
// star is still to come. What the child does then must not be disturbed by the rest of it.
TEST_CASE("nothing of a return goes on under a new level, or under a child that goes its own way") {
    for (const std::string act : {"nothing", "start", "step", "back"}) {
        CAPTURE(act);
        MapVisit v({.finished = 36});
        // The two steps back lead over the parents' card at 36 to the last level before it, at 35.
        for (int i = 0; i < 2; ++i) v.tap(10), v.pass(1s);
        REQUIRE(v.centre() == 35);
        v.tap();
        v.pass(1s);
        v.closeLevel(Outcome::Won);
        // Still before the star at 1600 ms and the music at 2800 ms, so that both are pending when
        // the child acts.
        v.pass(1300ms);
        REQUIRE(v.usable());
        if (act == "start") {
            v.tap();
            v.pass(8s);
            CHECK(v.entered() == 2);
            CHECK(v.shown().itemIndex() == 35);
            CHECK(v.game.layers.explosions->empty());
            // The music that was due at 2800 ms must not begin under the level.
            CHECK(v.t.world->audio().volume(1) == 0);
            v.closeLevel(Outcome::Left);
            v.pass(8s);
            CHECK(v.entered() == 2);
            CHECK(v.centre() == 35);
        } else if (act == "step") {
            v.tap(10);
            v.pass(8s);
            CHECK(v.centre() == 34);
            // The child's step ends the return, but the map must not stay without its music.
            CHECK(v.t.world->audio().volume(1) == 1);
        } else if (act == "back") {
            v.map.leave();
            v.pass(8s);
            CHECK(v.t.screens.calls.back() == "showChooser");
            CHECK(v.t.world->audio().volume(1) == 1);
        } else {
            v.pass(8s);
            CHECK(v.centre() == 36);
            CHECK(v.usable());
            CHECK(v.entered() == 1);
            CHECK(v.t.world->audio().volume(1) == 1);
        }
    }
}

TEST_CASE(
    "the fifth win of the second opening asks for a review, and the next level waits for a touch") {
    // Declared before the visit, which keeps a pointer to it, and so destroyed after it.
    struct Prompt : ReviewPrompt {
        void open() override {}
    } prompt;
    HeadlessOptions world;
    world.device = {.platform = "ios", .platformVersion = "15.0"};
    world.services.reviewPrompt = &prompt;
    Won w({.finished = 1,
           .world = std::move(world),
           .version = {.appStore = "iTunes"},
           .before = [](Game& game) {
               // The win adds one to the four levels played, which makes the fifth.
               game.savedData().appOpenNum = 2;
               game.currentLevelPlayedNum = 4;
           }});
    MapVisit& v = w.v;
    v.pass(20s);
    CHECK(v.t.screens.calls.back() == "openRatePopup");
    CHECK(v.entered() == 1);
    // The touch lands in a corner, far from any card: any place will do.
    v.tap(10, 10);
    v.pass(1s);
    CHECK(v.entered() == 2);
}
