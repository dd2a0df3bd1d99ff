/*
 * Looks up the scene traits of a pack for the rest of the program.
 */
#include "play/packs/scene_traits.h"

#include "play/packs/packs.h"

namespace ravoz {

const SceneTraits& sceneTraits(PackId pack) {
    // Built once, at the first call, so the references returned stay valid until the program ends.
    static const SceneTraits starter = starterScene(), preK = preKScene(),
                             kindergarten = kindergartenScene(), first = firstScene(),
                             second = secondScene();
    switch (pack) {
        case PackId::Starter: return starter;
        case PackId::PreK: return preK;
        case PackId::Kindergarten: return kindergarten;
        case PackId::First: return first;
        case PackId::Second: break;
    }
    return second;
}

}  // namespace ravoz
