#pragma once

#include "play/packs/scene_traits.h"

namespace ravoz {

// One file each.
SceneTraits starterScene();
SceneTraits preKScene();
SceneTraits kindergartenScene();
SceneTraits firstScene();
SceneTraits secondScene();

}  // namespace ravoz
