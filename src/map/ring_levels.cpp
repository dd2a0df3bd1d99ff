/*
 * Draws a slot's random level when it is first asked for and keeps it in the saved data, which
 * save() then stores.
 */
#include "map/ring_levels.h"

#include <algorithm>
#include <vector>

namespace ravoz {

namespace {

constexpr int kEnoughToVary = 5, kUnlikeNeighbours = 3, kAhead = 10;

}  // namespace

int RingLevels::of(int slot) {
    const PackId pack = game_.packs.active();
    const int count = static_cast<int>(game_.packs.content().randomLevelDetails.size());
    auto& drawn = game_.savedData().randomLevelSelect;
    // A saved number beyond the pack's present count is not used but drawn anew.
    if (const auto old = drawn.find({pack, slot});
        old != drawn.end() && old->second >= 1 && old->second <= count)
        return old->second;

    std::vector<int> choices;
    for (int level = 1; level <= count; ++level) choices.push_back(level);
    // Up to six neighbours are struck out, but one choice is left standing.
    if (count >= kEnoughToVary)
        for (int away = 1; away <= kUnlikeNeighbours; ++away)
            for (const int neighbour : {slot - away, slot + away})  // the map may draw that first
                if (const auto other = drawn.find({pack, neighbour});
                    other != drawn.end() && choices.size() > 1)
                    std::erase(choices, other->second);
    unsaved_ = slot;
    return drawn[{pack, slot}] = game_.rng.pick(choices);
}

void RingLevels::save() {
    if (!unsaved_) return;
    // of() changes unsaved_, so `last` is fixed beforehand and the reset comes at the end. After
    // slot 7, slots 8 to 17 follow.
    for (int slot = *unsaved_ + 1, last = *unsaved_ + kAhead; slot <= last; ++slot) of(slot);
    game_.save();
    unsaved_.reset();
}

}  // namespace ravoz
