/*
 * Reckons which card stands at an index and, the other way round, at which index a level or ring
 * slot stands. Nothing is stored but the plan.
 */
#include "map/map_row.h"

#include <algorithm>

namespace ravoz {

namespace {

constexpr int kRateCardAfter = 3;  // levels

}  // namespace

int MapRow::rateIndex() const {
    return plan_.rateCard ? std::min(plan_.levels, kRateCardAfter) : -1;
}

MapCard MapRow::at(int index) const {
    const int rate = rateIndex(), ring = plan_.levels + cardsBeforeRing();
    if (index == rate) return {.kind = MapCard::Kind::rate};
    if (plan_.promotionCard && index == ring - 1) return {.kind = MapCard::Kind::promotion};
    // With 5 levels, 3 ring hosts and both parents' cards the ring begins at 7. Index 10 then
    // gives row 6 + 3 % 3 = 6 again, but slot 10 + 1 - 2 = 9.
    if (index >= ring)
        return {.levelID = plan_.levels + 1 + (index - ring) % std::max(plan_.ringHosts, 1),
                .place = {MapPlace::Kind::ringSlot, index + 1 - cardsBeforeRing()}};
    const int level = index + 1 - (rate >= 0 && index > rate);
    return {.levelID = level, .place = {MapPlace::Kind::level, level}};
}

int MapRow::indexOf(MapPlace place) const {
    const int index = place.number - 1;
    if (place.kind == MapPlace::Kind::ringSlot) return index + cardsBeforeRing();
    // With the rate card at 3, level 4 moves from index 3 to 4.
    return index + (rateIndex() >= 0 && index >= rateIndex());
}

int MapRow::nearest(int index) const {
    const int last = plan_.levels + cardsBeforeRing() - 1;
    return std::max(0, endless() ? index : std::min(index, last));
}

}  // namespace ravoz
