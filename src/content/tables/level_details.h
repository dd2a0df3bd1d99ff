#pragma once

#include <chrono>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/level_entry.h"
#include "content/tables/named_media.h"
#include "geometry/geometry.h"
#include "rules/image_sets.h"

namespace ravoz {

// A walk along recorded points, one a frame, after smoothing and retiming them.
// As a stretch of a level's path it leads from waypoint w (`start`) to waypoint w + 1 (`finish`).
struct PathAnimation {
    struct CharAnim {
        std::string animType = "none";  // "none", "wobble", "hop" or "follow"
        double degrees = 0, height = 0;
        double frequency = 0;  // radians a second
        double smoothing = 0;  // of the turning of "follow"
    };

    std::vector<Vec2> origpath;
    std::optional<Vec2> start, finish;  // absent: the first and last recorded point
    Vec2 textOffset;                    // the waypoint's marker, from `start`
    double smoothing = 0;
    double time = 0;  // seconds; 0: one frame for every recorded point
    CharAnim charAnim;
};

// How a thing on the screen moves when it is touched, won or collected.
struct AnimationInfo {
    std::string id;         // the motion; "": none, only the sounds
    std::string particles;  // the trail behind it; "": none
    std::chrono::milliseconds duration{1000};
    std::optional<std::chrono::milliseconds> particleDuration;  // absent: as long as the motion
    Vec2 anchor{0.5, 0.5};
    Vec2 particleOffset;
    std::string sound, soundTwo;  // game sounds; "": none
};

// What the host does at waypoint w and on the way to the next one (Pre-K, and the figures that
// roam the grade chooser).
struct MoveOption {
    struct InPlaceAnim {
        std::string id;  // "wiggle", "hop" or "spin"
    } inPlaceAnim;
    AnimationInfo animation;
};

// A thing that stands at a waypoint and is collected on arrival (Pre-K). Sizes hold at scale 1.
struct CollectItemOption {
    struct SwitchAnim {
        std::string id;
        double minX = 0, maxX = 0;
    };

    std::string image;
    double width = 0, height = 0;
    double randSMin = 1, randSMax = 1;  // drawn at a scale between these
    double shadowScaleX = 1, shadowScaleY = 1, shadowOffsetX = 0, shadowOffsetY = 0;
    bool shadowOn = true;
    std::string switchTo;  // what it turns into; "": nothing
    double switchW = 0, switchH = 0, switchOffX = 0, switchOffY = 0;
    bool switchEyelids = false;
    AnimationInfo animation, switchAppearAnim;
    SwitchAnim switchAnim;
    std::string sound, soundTwo;
    std::chrono::milliseconds collectDelay{0};  // from the start of the walk
    bool behindChar = false;
    bool nest = false;  // grows with every find; its pictures are `image` with a number behind
};

// What lies behind a walk and belongs to it: a pond to wade through, a branch to land on.
struct WalkScenery {
    std::string image;
    double width = 0, height = 0;
    int stop = 1;  // the waypoint that it lies at
    Vec2 offset;   // of its middle, from the feet of the host who stands there
    double rotation = 0;
};

// The ground on which a level is played.
struct BackgroundOption {
    std::string image;
    double width = 0, height = 0;
    double xOffset = 0, yOffset = 0;  // from the standard place
};

// What all packs share: paths, moves, things to collect, grounds, and the pictures and words that
// the games deal. Loaded once at start-up and then only read.
struct LevelDetails {
    template <class T>
    using Table = std::map<std::string, T, std::less<>>;

    // The level's walk over its ground: stretch w is entry w - 1. Null when the ground has none of
    // that name.
    const std::vector<PathAnimation>* walkOf(const LevelEntry& level) const;

    Table<Table<std::vector<PathAnimation>>> waypoints;  // by `levelSetting`, `levelMoveStyle`
    Table<std::vector<MoveOption>> moveOptions;          // by `levelMoveStyle`
    Table<WalkScenery> walkScenery;                      // by `levelMoveStyle`
    Table<std::vector<CollectItemOption>> collectItemOptions;  // by `collectItems`
    Table<BackgroundOption> backgroundOptions;                 // by `levelSetting`
    ImageSets imageSets;

    // The voice file that names a picture. Most pictures and voices have one name.
    std::string voiceOf(std::string_view picture) const;
    Table<std::string> voices;  // the pictures whose voice is called otherwise
    NamedMedia named;           // by the shared lists
};

// Reads the shared tables from the content folder. Throws ContentError when anything is wrong.
LevelDetails loadLevelDetails(const std::filesystem::path& contentFolder);

}  // namespace ravoz
