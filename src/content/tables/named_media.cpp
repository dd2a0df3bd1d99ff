/*
 * Collects a message for each name that content uses but the finder does not know, with pictures
 * before sounds.
 */
#include "content/tables/named_media.h"

namespace ravoz {

std::vector<std::string> MediaFinder::missing(const NamedMedia& named) const {
    std::vector<std::string> mistakes;
    const auto look = [&](const NamedMedia::Places& places, const auto& has, const char* what) {
        // An empty function skips its whole kind, so a caller can check the pictures alone.
        for (const auto& [name, place] : places)
            if (has && !has(name))
                mistakes.push_back(place + ": there is no " + what + " \"" + name + "\"");
    };
    look(named.pictures, hasPicture, "picture");
    look(named.sounds, hasSound, "sound");
    return mistakes;
}

}  // namespace ravoz
