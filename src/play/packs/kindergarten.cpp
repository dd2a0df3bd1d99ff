/*
 * Lists one pack's lighter levels and gives its markers and its question the same cream colour.
 */
#include "play/packs/packs.h"

namespace ravoz {

SceneTraits kindergartenScene() {
    constexpr Colour cream = Colour::bytes(255, 254, 240);
    return {.lighterLevels = {2, 5, 6, 7, 8, 10, 14, 15, 18, 19, 24, 25, 26, 30, 41, 49, 51, 57},
            .markerTint = cream,
            .questionColour = cream};
}

}  // namespace ravoz
