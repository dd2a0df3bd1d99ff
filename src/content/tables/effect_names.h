#pragma once

#include <algorithm>
#include <span>
#include <string>
#include <string_view>

namespace ravoz {

// The names of one kind of effect that content can ask for. `fx` has the effects, under the same
// names.
struct EffectNames {
    std::string_view kind;
    std::span<const std::string_view> all;

    // Why there is no such effect; "" when there is one, or when "none" or nothing is named.
    std::string faultOf(std::string_view name) const {
        if (name.empty() || name == "none" || std::ranges::find(all, name) != all.end()) return "";
        return "there is no " + std::string(kind) + " \"" + std::string(name) + "\"";
    }
};

inline constexpr std::string_view kMotionNames[]{
    // In place, growing and shrinking, to their rest
    "none", "hop", "float", "floatchar", "shake", "basketShake", "rustle", "smallrustle", "balloon",
    "springy", "toybox", "spin", "spinback", "disappear", "disappearloop", "popOutGrowIn",
    "jumptopos", "floattopos", "giftBounce",
    // Across the screen
    "walkleft", "walkright", "walkleftloop", "walkrightloop", "waddleleft", "waddleright",
    "waddleleftloop", "waddlerightloop", "waddlerightchar", "waddlerightchar2", "dartleft",
    "dartright", "dartleftloop", "dartrightloop", "flyleft", "flyright", "flyrightchar",
    "flyleftloop", "flyrightloop", "flyleftup", "flyrightup", "flyleft2", "flyright2",
    "flyrightchar2", "flyleftloop2", "flyrightloop2", "flyup", "flydown", "flyuploop",
    "flydownloop"};

inline constexpr std::string_view kTrailNames[]{
    "smoke",         "stars",         "bananaTrail",   "hearts",
    "dust",          "gallopDust",    "narrowDust",    "veryNarrowDust",
    "owlDust",       "smallGiftDust", "horseDust",     "nestDust",
    "starMagic",     "dropDust",      "fireSmoke",     "helicopterdust",
    "rocketSmoke",   "pepperSmoke",   "bubbles",       "bubbler",
    "splash",        "rightsplash",   "bigSplash",     "juice",
    "juiceSmall",    "foodSplash",    "puddleSplash",  "puddleHop",
    "lilypadSplash", "teethBrush",    "eggShell",      "eggShellNest",
    "mud",           "mudSplash",     "mudSplashLess", "sandSplash",
    "flowerPop",     "balloonPop",    "heartsFloat",   "moreLeaves",
    "fluffBurst",    "leafBurstTree", "leafBurstBush", "birds",
    "leaves",        "leaves2",       "buildANest",    "leavesHop",
    "monkeys",       "notes",         "apples",        "eggs",
    "acorns",        "pinecones",     "carrots",       "basketballs",
    "cupcakes",      "coins",         "strawberries",  "appleDrop",
    "barrelRandom",  "tentRandom",    "basketRandom",  "kiteClouds",
    "snow",          "lick",          "lickgame",      "largeGiftDust"};

inline constexpr std::string_view kIdleNames[]{
    "periodicShuffle", "periodicHop", "periodicRotateCW", "periodicRotateCCW", "float", "notes"};

// How a thing moves when it is touched, won or collected, the particles that it leaves behind, and
// what they do from then on who come out of it.
inline constexpr EffectNames kMotions{"motion", kMotionNames}, kTrails{"trail", kTrailNames},
    kIdles{"move", kIdleNames};

}  // namespace ravoz
