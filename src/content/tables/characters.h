#pragma once

#include "content/tables/level_details.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace ravoz {

// What flies up where a host lands.
enum class Landing { dust, leaves, wool, water };
constexpr std::string_view wordOf(Landing landing) {
    switch (landing) {
        case Landing::dust: return "-";
        case Landing::leaves: return "leaves";
        case Landing::wool: return "wool";
        case Landing::water: return "water";
    }
    return "";
}

enum class Gait {
    plain,
    slow,     // rocks slowly while it jumps
    floats,   // never stands; its moves carry it
    between,  // passes behind some things of its path and in front of others
};
constexpr std::string_view wordOf(Gait gait) {
    switch (gait) {
        case Gait::plain: return "-";
        case Gait::slow: return "slow";
        case Gait::floats: return "floats";
        case Gait::between: return "between";
    }
    return "";
}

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

    // Only of those whose icon is a blank head with a layer for every look.
    bool hasFaces = false;
    std::string correctSound;  // a game sound; "" for none
    Landing landsIn = Landing::dust;
    Gait gait = Gait::plain;
};

// By the name that a level's row has for its host.
using Characters = std::map<std::string, CharacterEntry, std::less<>>;

// Reads the table of hosts that is built with their pictures ("hosts.tsv"). Throws ContentError
// when anything in it is wrong.
Characters loadCharacters(const std::filesystem::path& table);

}  // namespace ravoz
