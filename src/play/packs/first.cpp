/*
 * Lists one pack's five lighter levels and keeps the other defaults.
 */
#include "play/packs/packs.h"

namespace ravoz {

SceneTraits firstScene() { return {.lighterLevels = {1, 8, 22, 25, 27}}; }

}  // namespace ravoz
