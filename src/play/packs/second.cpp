/*
 * Lists one pack's two lighter levels and keeps the other defaults.
 */
#include "play/packs/packs.h"

namespace ravoz {

SceneTraits secondScene() { return {.lighterLevels = {22, 29}}; }

}  // namespace ravoz
