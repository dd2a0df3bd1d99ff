/*
 * Steps the spring frame by frame, without a screen, and pins down its timing, its overshoot and
 * the handing over between finger and spring.
 */
#include "map/map_scroll.h"

#include <doctest/doctest.h>

#include <algorithm>

using namespace ravoz;

TEST_CASE("the row swings to the next card and stands still there") {
    MapScroll scroll;
    scroll.itemIndex = 1;
    int frames = 0, changed = 0;
    double farthest = 0;
    while (!scroll.resting() && frames < 200) {
        scroll.positionCards();
        ++frames;
        if (!changed && scroll.shownItemIndex() == 1) changed = frames;
        farthest = std::min(farthest, scroll.x());
    }
    // The first frames bring x to about -12, -34, -63, -96, -132 and -168; the sixth is the first
    // beyond -153, half way between the cards.
    CHECK(changed == 6);
    CHECK(frames == 44);
    CHECK(scroll.x() == -306);
    // It overshoots by 57 units, too little for card 2 to become the nearest.
    CHECK(farthest == doctest::Approx(-306 - 57).epsilon(0.01));
}

TEST_CASE("the row follows a finger from where it is, also when it still swings") {
    MapScroll scroll;
    scroll.itemIndex = 1;
    for (int i = 0; i < 5; ++i) scroll.positionCards();
    const double before = scroll.x();
    scroll.dragOffsetX = -20;
    CHECK(scroll.x() == before - 20);
    scroll.positionCards();
    const double drawn = scroll.x();
    scroll.letGo();
    // Exact equality holds because letGo() moves the offset into the spring and leaves the sum
    // alone.
    CHECK(scroll.x() == drawn);
    for (int i = 0; i < 100; ++i) scroll.positionCards();
    CHECK(scroll.x() == -306);
}
