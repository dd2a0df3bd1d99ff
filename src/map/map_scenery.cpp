/*
 * Changes the sky and the ground behind the map when the world or the time of day asks for it.
 * changeBackground chooses the pictures, fades the parts of the sky in or out and leaves the
 * grounds to showGround. All fades run on scope_, and currentWorld_ keeps a repeated call for the
 * same world from starting them again.
 */
#include "map/map_scenery.h"

#include <array>

namespace ravoz {

namespace {

constexpr Millis kFade{500}, kSkyFade{700};
constexpr const char *kSun = "Images/UI/bgSun.png", *kMoon = "Images/UI/bgMoon.png";
constexpr const char *kPage = "Images/UI/bgWhite.png", *kNightPage = "Images/UI/bgWhiteNight.png";

}  // namespace

MapScenery::MapScenery(Game& game, Sky& sky) : game_(game), sky_(sky), scope_(game.engine) {}

// Asks for the one that is not in use now, so that it is there when day and night change.
void MapScenery::keepReady() { game_.engine.stage().preload(night() ? kSun : kMoon); }

void MapScenery::showSky(bool shown) {
    const DisplayLayers& layers = game_.layers;
    for (const auto& group : {layers.bgSunGroup, layers.bgBirdGroup, layers.bgCloudsOneGroup}) {
        const bool there = shown && !(night() && group == layers.bgCloudsOneGroup);
        scope_.move(group, {.alpha = there ? 1 : 0, .time = kSkyFade});
    }
}

void MapScenery::changeBackground(int world) {
    if (world == currentWorld_) return;
    currentWorld_ = world;
    const auto show = [this](const NodeRef& node, bool shown) {
        scope_.move(node, {.alpha = shown ? 1 : 0, .time = kFade, .ease = Ease::outExpo});
    };
    // In world 2 the other sun takes over, and this one keeps its picture while it fades out.
    if (world != 2) sky_.sun->show(night() ? kMoon : kSun);
    for (const auto& page : {game_.layers.bgWhite, game_.layers.bgWhiteTwo})
        page->show(night() ? kNightPage : kPage);
    show(sky_.sun, world != 2);
    show(sky_.sunTwo, world == 2);
    show(game_.layers.bgCloudsOneGroup, !night());
    show(sky_.bird, !night());
    show(sky_.ufo, night());
    showGround();
}

// One ground always covers the screen; those in front of it come or go. So no fade lets the black
// behind them through.
void MapScenery::showGround() {
    const std::array grounds{game_.layers.bgThree, game_.layers.bgTwo, game_.layers.bg};
    // The grounds stand from back to front: world 1 gives index 2, bg, and world 3 gives 0,
    // bgThree. Any world outside 1 to 3 would point past the array.
    const std::size_t shown = grounds.size() - static_cast<std::size_t>(currentWorld_);
    // An earlier change may still be waiting to hide grounds that are needed now.
    behind_.cancel();
    for (std::size_t i = shown + 1; i < grounds.size(); ++i)
        scope_.move(grounds[i], {.alpha = 0, .time = kFade, .ease = Ease::outExpo});

    bool covered = false;
    for (std::size_t i = 0; i < shown; ++i) {
        scope_.still(grounds[i]);
        covered |= grounds[i]->alpha == 1;
    }
    scope_.still(grounds[shown]);
    // Nothing behind is opaque, so the ground appears at once, under whatever still fades out in
    // front of it. From world 1 to 2, bgTwo is there in full while bg goes.
    if (!covered) {
        grounds[shown]->alpha = 1;
        return;
    }
    scope_.move(grounds[shown], {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    // Those behind are hidden only when the fade is over and the new ground covers them.
    behind_ = scope_.after(kFade + kFrame, [grounds, shown] {
        for (std::size_t i = 0; i < shown; ++i) grounds[i]->alpha = 0;
    });
}

}  // namespace ravoz
