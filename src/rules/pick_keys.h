#pragma once

#include <string_view>

namespace ravoz {

// Whether a key of a remote or a controller picks the card under the hand. The others move the
// hand, leave the game or are the system's.
constexpr bool picksCard(std::string_view keyName) {
    for (std::string_view other : {"back", "left", "right", "up", "down", "buttonY",
                                   "mediaPlayPause", "buttonZ", "buttonX", "menu"})
        if (keyName == other) return false;
    return true;
}

}  // namespace ravoz
