#pragma once

#include <chrono>
#include <string>

namespace ravoz {

// One level of a pack as the map and the introduction show it: its host, its texts and voices, and
// the world, ground, path and music it is played with. Row i of a pack's list is level i; its
// games are found by the same number. Offsets are content units, to the right and down.
struct LevelEntry {
    std::string character;  // the host's key among the characters of the map

    std::string selectScreenNameText;
    double selectScreenNameTextXOffset = 0, selectScreenNameTextYOffset = 0;
    double selectScreenNameTextSizeOffset = 0;  // points
    std::string selectScreenSubtitleText;       // what the level practises
    double selectScreenSubtitleTextXOffset = 0, selectScreenSubtitleTextYOffset = 0;
    double selectScreenSubtitleTextSizeOffset = 0;
    std::string selectScreenNameVO;  // the voice that says the host's name
    bool flipChar = false;           // the map shows the host mirrored (Kindergarten)

    std::string levelIntroVO;
    std::string levelIntroTextLine1, levelIntroTextLine2;  // may hold line breaks
    double levelIntroTextSpacing = 0;                      // from the first text to the second
    double levelIntroTextXOffset = 0, levelIntroTextYOffset = 0;
    double levelIntroTextSize = 22;  // points
    std::chrono::milliseconds levelIntroShowTime{1800};

    int world = 1;
    std::string levelSetting;    // key of `backgroundOptions`
    std::string levelMoveStyle;  // key of `waypoints` and `moveOptions`
    std::string collectItems;    // key of `collectItemOptions`
    std::string music;

    // Where the level and what it names are written, for messages: "grade2/levels.txt:57 level12".
    struct Places {
        std::string level, host, ground, walk, finds;
    } written;
};

}  // namespace ravoz
