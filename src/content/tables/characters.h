#pragma once

#include "content/tables/level_details.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace ravoz {

// One host, as the map, the levels' paths and the grade chooser show it. Sizes and offsets are
// content units.
struct CharacterEntry {
    struct Placed {
        std::string image;  // on the map a path, "Images/UI/selection50.png"; for lids a name
        double width = 0, height = 0, x = 0, y = 0;
    };
    struct Icon {
        std::string image;  // "worldIcon50"; its faces have the same name and more
        double width = 0, height = 0;
        Vec2 anchor{0.5, 0.5};
        double shadowScaleX = 0.55, shadowScaleY = 0.55, shadowOffsetX = 0, shadowOffsetY = 0;
    };
    // The layer of a level's path is moved by this, for every host alike.
    static constexpr Vec2 kPathOffset{1, 19};

    Placed character;  // the picture on the map, and the card's shift from its place
    Icon icon;         // the small figure on the path
    Placed eyelids;    // closed, over the open eyes of the map's picture; "" for none
    Vec2 zOffset;      // where the sleep letters start
    Vec2 pathOffset = kPathOffset;
    bool hasFaces = false;     // its icon is a blank head with a layer for every look
    std::string correctSound;  // a game sound; "" for none
};

// By the name that a level's row has for its host.
using Characters = std::map<std::string, CharacterEntry, std::less<>>;

// Reads the table of hosts that is built with their pictures ("hosts.tsv"). Throws ContentError
// when anything in it is wrong.
Characters loadCharacters(const std::filesystem::path& table);

}  // namespace ravoz
