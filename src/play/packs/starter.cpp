/*
 * Sets one pack's star height and keeps the other defaults.
 */
#include "play/packs/packs.h"

namespace ravoz {

SceneTraits starterScene() { return {.starHeight = 10}; }

}  // namespace ravoz
