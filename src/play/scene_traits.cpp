/*
 * Keeps one constant set of traits for each pack and hands out a reference to it. A set names only
 * what differs from the defaults in SceneTraits, in the order in which the fields are declared
 * there, as designated initializers require.
 */
#include "play/scene_traits.h"

namespace ravoz {

namespace {

constexpr Colour kCream = Colour::bytes(255, 254, 240);

const SceneTraits kSecond{.lighterLevels = {22, 29}};

const SceneTraits kFirst{.lighterLevels = {1, 8, 22, 25, 27}};

const SceneTraits kKindergarten{
    .lighterLevels = {2, 5, 6, 7, 8, 10, 14, 15, 18, 19, 24, 25, 26, 30, 41, 49, 51, 57},
    .markerTint = kCream,
    .questionColour = kCream,
    .questionRim = 2.2,
    .road = true,
    .sunBelowNotch = true,
    .backTint = kCream,
};

const SceneTraits kPreK{
    .introVoiceChannel = channel::kInstruction,
    .lighterLevels = {3, 7, 9, 12, 14, 15, 17, 18, 19, 21, 23, 25, 26, 27, 28, 29, 33, 34},
    .showsGoal = false,
    .introOnGround = true,
    .closeAfterWalk = 1000ms,
    .closeAfter = 100ms,
};

const SceneTraits kStarter{.starHeight = 10, .whiteChartByNight = true};

}  // namespace

const SceneTraits& sceneTraits(PackId pack) {
    switch (pack) {
        case PackId::Starter: return kStarter;
        case PackId::PreK: return kPreK;
        case PackId::Kindergarten: return kKindergarten;
        case PackId::First: return kFirst;
        // Leaves the switch for the return below. Without a default, a compiler can warn when a
        // new pack has no case.
        case PackId::Second: break;
    }
    return kSecond;
}

}  // namespace ravoz
