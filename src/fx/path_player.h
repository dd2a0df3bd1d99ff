#pragma once

#include "content/tables/level_details.h"
#include "engine/scope.h"

#include <functional>
#include <vector>

namespace ravoz {

// The points that a walk shows, one a frame: smoothed and retimed.
std::vector<Vec2> preparePath(const PathAnimation& animation);

// Moves things along recorded paths. What it plays ends with the scope.
class PathPlayer {
public:
    explicit PathPlayer(Scope& scope) : scope_(scope) {}

    // `done` is called once, in the frame after the last point.
    Handle animateCharacter(const NodeRef& who, const PathAnimation& animation, Action done = {});

private:
    struct Playback;
    Scope& scope_;
};

}  // namespace ravoz
