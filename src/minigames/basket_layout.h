#pragma once

#include "minigames/motions.h"
#include "play/cursor_field.h"
#include "rules/minigames/basket.h"

#include <vector>

namespace ravoz {

// Where the things of one basket game lie, before and after, and where its basket stands.
struct BasketLayout {
    BasketLayout(const BasketDeal& deal, const BasketTraits& traits, Vec2 middle, Rng& rng);

    std::vector<Pose> ground;  // in reading order
    Pose basket;
    std::vector<Pose> spots;  // in the basket's own units, in the order in which they are taken
    Passes passes;            // of the hand
};

}  // namespace ravoz
