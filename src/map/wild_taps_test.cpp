/*
 * Plays random but repeatable sessions on the map of the second grade and checks that it comes to
 * rest in order. WildChild acts at random while goAlong() ends levels and opens the map again.
 * After every 30 acts the fingers are lifted and time passes; then the map must stand on a card
 * and take input, unless a level has come between.
 */
#include "support/map_visit.h"

#include <doctest/doctest.h>

#include <cmath>
#include <set>

using namespace ravoz;
using test::MapVisit;

namespace {

// A child of four with both hands on the screen, and a game that goes along: levels end, won or
// not, and a chooser that was asked for brings the map again.
class WildChild {
public:
    // Choices come from the seed alone, so a failing seed can be played again.
    WildChild(MapVisit& visit, std::uint64_t seed) : v_(visit), rng_(seed) {}

    void act() {
        const int finger = rng_.between(0, 3);
        // Of ten equal chances, four are taps and two are drags; a drag needs that finger to be
        // down already.
        switch (rng_.between(0, 9)) {
            case 0:
            case 1:
            case 2:
            case 3: v_.tap(x(), y()); break;
            case 4: press(finger); break;
            case 5:
            case 6:
                if (down_.contains(finger))
                    v_.t.world.drag({x(), y()}, Millis(rng_.between(20, 200)), finger);
                break;
            case 7: release(finger); break;
            case 8: v_.map.leave(); break;
            case 9: v_.pass(Millis(rng_.between(0, 900))); break;
        }
        // Opens the map again after leave() in the same act, so the next act finds one.
        goAlong();
    }
    void handsOff() {
        for (int finger = 0; finger < 4; ++finger) release(finger);
    }
    bool levelRuns() const { return v_.entered() > closed_; }
    void goAlong() {
        // A running level ends in one of three calls on average, won or left with equal chance.
        if (levelRuns() && rng_.oneIn(3)) {
            v_.closeLevel(rng_.coin() ? Outcome::Won : Outcome::Left);
            ++closed_;
        }
        if (!v_.map.shown()) v_.map.open();
    }

private:
    double x() { return rng_.real(0, 512); }
    double y() { return rng_.coin() ? rng_.real(0, 384) : rng_.real(100, 290); }
    void press(int finger) {
        // The set keeps the presses paired: no finger comes down twice or lifts without having
        // been down.
        if (down_.insert(finger).second) v_.t.world.press({x(), y()}, finger);
    }
    void release(int finger) {
        if (down_.erase(finger)) v_.t.world.release(finger);
    }

    MapVisit& v_;
    Rng rng_;
    std::set<int> down_;
    std::size_t closed_ = 0;
};

}  // namespace

TEST_CASE("wild taps never leave the map between two cards, without a host or without input") {
    for (std::uint64_t seed = 1; seed <= 30; ++seed) {
        CAPTURE(seed);
        // Seed 6 starts with 35 levels finished, seed 7 with 2.
        MapVisit v(
            {.finished = seed % 3 == 0 ? 35 : int(seed % 5), .pack = PackId::Second, .seed = seed});
        WildChild child(v, seed);
        for (int round = 0; round < 12; ++round) {
            for (int i = 0; i < 30; ++i) child.act();
            child.handsOff();
            // Left alone, the map either stands still and can be used, or a level begins.
            const std::size_t entered = v.entered();
            // Read before the time passes, since a level that was already running also keeps the
            // map from being checked.
            const bool running = child.levelRuns();
            v.pass(7s);
            if (!v.map.shown() || running || v.entered() > entered) {
                // Ends the level for the next round. The bound keeps the loop finite, as each try
                // has only one chance in three.
                for (int i = 0; i < 20 && child.levelRuns(); ++i) child.goAlong();
                continue;
            }
            REQUIRE(v.usable());
            const int centre = v.centre();
            CHECK(v.shown().resting());
            CHECK(v.shown().itemIndex() == centre);
            const auto item = v.shown().item(centre);
            REQUIRE(item);
            // Without its own offset, the card must stand at 256, the middle of a screen 512 wide.
            CHECK(std::abs(item->toStage().x - item->offset.x - 256) < 1e-6);
            CHECK(item->stageAlpha() == 1);
            // A sleeping host breathes between 0.95 and 1, so its size need not be exactly 1.
            CHECK(item->xScale > 0.94);
            CHECK(item->xScale <= 1);
            CHECK(v.game.layers.bgWhite->alpha == 0);
            for (int beside : {-1, 1})
                if (v.shown().row.contains(centre + beside)) CHECK(v.shown().item(centre + beside));
            // It really takes input.
            v.tap(480);
            v.pass(1s);
            CHECK(v.centre() == centre + 1);
        }
        CHECK(v.t.world->problems().size() <= 1);
    }
}
