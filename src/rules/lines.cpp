/*
 * Swaps touch wording for pick wording in a copy of the line.
 */
#include "rules/lines.h"

#include <string_view>
#include <utility>

namespace ravoz {

std::string forRemote(std::string line) {
    // The last one follows the voice.
    using Words = std::pair<std::string_view, std::string_view>;
    // The order matters: "Touch an item, then another" must become "Pick an item, ..." first, or
    // the third pair would not find it.
    for (auto [touch, pick] : {Words{"Touch", "Pick"},
                               {"touch", "pick"},
                               {"Pick an item, then another", "Pick a color, then another"}})
        for (auto at = line.find(touch); at != std::string::npos; at = line.find(touch, at))
            line.replace(at, touch.size(), pick);
    return line;
}

}  // namespace ravoz
