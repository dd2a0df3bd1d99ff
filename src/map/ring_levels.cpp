#include "map/ring_levels.h"

#include <algorithm>
#include <vector>

namespace ravoz {

namespace {

constexpr int kEnoughToVary = 5, kUnlikeThoseBefore = 3;

}  // namespace

int ringLevel(Game& game, int slot) {
    const PackId pack = game.packs.currentRavozMath();
    const int count = static_cast<int>(game.packs.content().randomLevelDetails.size());
    auto& drawn = game.savedData().randomLevelSelect;
    if (const auto old = drawn.find({pack, slot});
        old != drawn.end() && old->second >= 1 && old->second <= count)
        return old->second;

    std::vector<int> choices;
    for (int level = 1; level <= count; ++level) choices.push_back(level);
    if (count >= kEnoughToVary)
        for (int before = 1; before <= kUnlikeThoseBefore; ++before)
            if (const auto other = drawn.find({pack, slot - before}); other != drawn.end())
                std::erase(choices, other->second);
    const int level = game.rng.pick(choices);
    drawn[{pack, slot}] = level;
    game.save();
    return level;
}

}  // namespace ravoz
