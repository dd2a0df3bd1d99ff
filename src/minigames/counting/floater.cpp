/*
 * Holds a node to its resting pose while it bobs, and finds which thing a touch means.
 */
#include "minigames/counting/floater.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ravoz {

Floater::Floater(NodeRef what, Pose where, int phase)
    : node(std::move(what)), rest(where), frame(phase) {
    // Goes through the member, as `what` has been moved from.
    rest.put(*node);
}

void Floater::settle(Scope& scope) const {
    scope.still(node);
    node->alpha = 1;
    node->scale(rest.scale);
}

// Counts from the resting height each time, so the steps never add up to a drift.
void Floater::bob(double height) { node->y = rest.at.y + bobbed(++frame, height); }

std::optional<std::size_t> touchedOf(std::span<const NodeRef> things, Vec2 onStage, Vec2 middle) {
    std::optional<std::size_t> found;
    double least = 0;
    for (std::size_t i = 0; i < things.size(); ++i) {
        const Rect box = things[i]->bounds();
        const Vec2 own = things[i]->fromStage(onStage);
        if (things[i]->alpha <= 0 || !box.contains(own)) continue;
        const Vec2 off = own - middle;
        // Measured in shares of the box, so large and small things compare fairly; on a tie the
        // later one wins.
        const double distance = std::hypot(off.x / box.w, off.y / box.h);
        if (!found || distance <= least) found = i, least = distance;
    }
    return found;
}

Vec2 handPoint(Size size, double scale, Vec2 share) {
    constexpr double edge = 0.48;
    // A share of 0.4 at scale 1.5 would be 0.6 and is held at 0.48.
    return {size.w * std::min(share.x * scale, edge), size.h * std::min(share.y * scale, edge)};
}

}  // namespace ravoz
