#include "rules/lines.h"

#include <string_view>
#include <utility>

namespace ravoz {

std::string forRemote(std::string line) {
    for (auto [touch, pick] :
         {std::pair<std::string_view, std::string_view>{"Touch", "Pick"}, {"touch", "pick"}})
        for (auto at = line.find(touch); at != std::string::npos; at = line.find(touch, at))
            line.replace(at, touch.size(), pick);
    return line;
}

}  // namespace ravoz
