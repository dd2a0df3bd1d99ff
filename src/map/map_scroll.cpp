/*
 * Steps a damped spring once a frame until the row stands exactly on its card.
 */
#include "map/map_scroll.h"

#include <cmath>

namespace ravoz {

namespace {

constexpr double kStill = 2, kKept = 0.82, kPull = 0.04;

}  // namespace

void MapScroll::positionCards() {
    const double offset = target() - springX_;
    // Both must be small, since the speed alone also passes 0 where a swing turns. Setting the
    // exact target lets resting() compare with ==.
    if (std::abs(mapScrollVelocity_) < kStill && std::abs(offset) < kStill) {
        mapScrollVelocity_ = 0;
        springX_ = target();
    } else {
        mapScrollVelocity_ = kKept * mapScrollVelocity_ + kPull * offset;
        springX_ += mapScrollVelocity_;
    }
}

void MapScroll::letGo() {
    // x() includes the finger's offset, so it is read before that is cleared; otherwise the row
    // would jump.
    springX_ = x();
    dragOffsetX = 0;
}

void MapScroll::jumpTo(int index) {
    itemIndex = index;
    standAt(target());
}

void MapScroll::standAt(double x) {
    springX_ = x;
    dragOffsetX = mapScrollVelocity_ = 0;
}

int MapScroll::shownItemIndex() const {
    // From x = -153 on, card 1 is nearest: 0.5 + 0.5 gives 1.
    return static_cast<int>(std::floor(-x() / itemSpacing + 0.5));
}

}  // namespace ravoz
