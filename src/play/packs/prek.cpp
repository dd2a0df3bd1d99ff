/*
 * Sets one pack's voice channel, lighter levels and the pauses after a game.
 */
#include "play/packs/packs.h"

namespace ravoz {

SceneTraits preKScene() {
    return {.introVoiceChannel = 11,
            .lighterLevels = {3, 7, 9, 12, 14, 15, 17, 18, 19, 21, 23, 25, 26, 27, 28, 29, 33, 34},
            .closeAfterWalk = 1000ms,
            .closeAfter = 100ms};
}

}  // namespace ravoz
