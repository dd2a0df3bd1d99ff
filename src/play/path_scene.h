#pragma once

#include "fx/celebration.h"
#include "play/level_plan.h"
#include "play/scene_traits.h"

#include <memory>
#include <vector>

namespace ravoz {

// The ground of a level with the path, a marker at every waypoint, the star above its end and the
// host at its start; where the host collects things, a living path instead of host and markers.
// Everything ends with the level's scope.
class PathScene {
public:
    PathScene(Effects& effects, const LevelPlan& plan, const SceneTraits& traits);

    void show();  // the path fades in over the ground
    const LevelPath& path() const { return path_; }

private:
    void addHost(const CharacterEntry& host, const std::vector<PathAnimation>& walks);
    void addMarkers(const std::vector<PathAnimation>& walks, int waypoints, Colour tint);
    void worldStarFloat();
    void castShadow();

    Game& game_;
    Scope& level_;
    LevelPath path_;
    const bool showsGoal_;
    double starY_ = 0;
    std::shared_ptr<Picture> starGlow_, shadow_;
    std::vector<Vec2> stops_;  // of the host, from left to right
    int frame_ = 0;
};

}  // namespace ravoz
