#include "map/ring_levels.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

constexpr int kEnoughToVary = 5, kUnlikeThoseBefore = 3;

}  // namespace

int RingLevels::of(int slot) {
    const PackId pack = game_.packs.currentRavozMath();
    const int count = static_cast<int>(game_.packs.content().randomLevelDetails.size());
    auto& drawn = game_.savedData().randomLevelSelect;
    if (const auto old = drawn.find({pack, slot});
        old != drawn.end() && old->second >= 1 && old->second <= count)
        return old->second;

    std::vector<int> choices;
    for (int level = 1; level <= count; ++level) choices.push_back(level);
    if (count >= kEnoughToVary)
        for (int before = 1; before <= kUnlikeThoseBefore; ++before)
            if (const auto other = drawn.find({pack, slot - before}); other != drawn.end())
                std::erase(choices, other->second);
    unsaved_ = true;
    return drawn[{pack, slot}] = game_.rng.pick(choices);
}

void RingLevels::save() {
    if (std::exchange(unsaved_, false)) game_.save();
}

}  // namespace ravoz
