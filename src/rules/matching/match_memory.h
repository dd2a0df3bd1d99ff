#pragma once

#include <chrono>
#include <optional>

#include "rules/card_traits.h"
#include "rules/draw.h"

namespace ravoz {

// What matching games remember of earlier ones. One for the run, owned by the game.
struct MatchMemory {
    // How long a lifted card of a face-up game waits to be judged: as long as the last wrong pair
    // stayed up.
    std::chrono::milliseconds showCardsDelay{0};
    std::optional<int> lastHinted;
    Cycle<int> backs;

    // Every level shows the card backs in a new order.
    void startLevel(const CardTraits& traits) { backs = Cycle(traits.cardBacks); }
};

}  // namespace ravoz
