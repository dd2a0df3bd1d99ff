/*
 * Sets up one level's walk: scenery, the host at its first stop and the finds at the later ones.
 * The stretches tie them together, as the start of each is a stop. walkOn() sends the host along
 * one stretch and has the find at its end collected after a delay.
 */
#include "fx/living_path.h"

namespace ravoz {

namespace {

constexpr double kFeet = 25;  // below a waypoint, which is the middle of a host

Vec2 stopOf(const PathAnimation& stretch) { return {stretch.start->x, stretch.start->y}; }

// Lays what the walk passes, and before it the layer of all that moves.
std::shared_ptr<Group> layScenery(Effects& effects, const LevelEntry& level) {
    const LevelDetails& details = effects.game.details;
    const auto& path = effects.game.layers.gamePathGroup;
    if (const auto found = details.walkScenery.find(level.levelMoveStyle);
        found != details.walkScenery.end()) {
        const WalkScenery& scenery = found->second;
        const Vec2 stop = stopOf(details.walkOf(level)->at(std::size_t(scenery.stop - 1)));
        // Added before the layer of the moving things, so it lies behind them. The offset counts
        // from the feet: for a stop at y = 200 and an offset of -10 it is placed at 215.
        const auto picture = effects.scope.own(path->add<Picture>(
            "Images/UI/" + scenery.image + ".png", Size{scenery.width, scenery.height},
            stop + Vec2{scenery.offset.x, kFeet + scenery.offset.y}));
        picture->rotation = scenery.rotation;
    }
    return effects.scope.own(path->add<Group>());
}

std::vector<Vec2> placesOfFinds(const std::vector<PathAnimation>& stretches, int waypoints) {
    std::vector<Vec2> places;
    // The first stop has no find: 5 waypoints give 4 places, from stretches 1 to 4. Too few
    // stretches make at() throw.
    for (int stop = 1; stop < waypoints; ++stop) {
        const PathAnimation& stretch = stretches.at(std::size_t(stop));
        places.push_back(stopOf(stretch) + stretch.textOffset);
    }
    return places;
}

}  // namespace

LivingPath::LivingPath(Effects& effects, const LevelEntry& level, int waypoints)
    : effects_(effects),
      stretches_(*effects.game.details.walkOf(level)),
      layer_(layScenery(effects, level)),
      host_(effects, effects.game.characterDetails.at(level.character), layer_,
            stopOf(stretches_.front()),
            {.moves = &effects.game.details.moveOptions.at(level.levelMoveStyle)}),
      items_(effects, layer_, effects.game.details.collectItemOptions.at(level.collectItems),
             placesOfFinds(stretches_, waypoints)) {
    // Find n lies at waypoint n + 1.
    host_.onLanded = [this] { items_.collectAgain(host_.waypoint() - 1); };
    if (effects.game.characterDetails.at(level.character).gait == Gait::between)
        effects.scope.eachFrame([this] { items_.sortAround(host_.node()); });
}

void LivingPath::walkOn() {
    const int w = host_.waypoint();
    host_.walk(stretches_.at(std::size_t(w - 1)), stopOf(stretches_.at(std::size_t(w))));
    // Only after walk(), which takes the move of the waypoint being left.
    host_.standAt(w + 1);
    items_.passBy(w, host_.node(), host_.shadow());
    // Uses the saved w, because the host already counts as standing at w + 1.
    effects_.scope.after(items_.collectDelay(w), [this, w] { items_.collectItemAnim(w); });
}

}  // namespace ravoz
