#pragma once

#include "engine/scope.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace ravoz {

// Where something rests, how it is turned and how large it is.
struct Spot {
    Vec2 place;
    double rotation = 0, scale = 1;
};

// A thing that pops in and then bobs at its spot until it is touched. Part of a mini-game, whose
// scope moves it.
struct Floater {
    Floater(NodeRef what, Spot where, int phase);

    // Unseen until then. `grown` is called as it begins to shrink back to its size.
    void popIn(Scope& scope, Millis delay, Action grown) const;
    // Ends every motion, and it stands there in its size.
    void settle(Scope& scope) const;
    void bob(double height = 1.5);  // one frame

    NodeRef node;
    Spot rest;
    int frame;
};

// Which of the things a finger means. Their boxes overlap at the corners, where nothing is painted:
// so it is the one whose `middle` is nearest, of all that it touches.
std::optional<std::size_t> touchedOf(std::span<const NodeRef> things, Vec2 onStage,
                                     Vec2 middle = {});

// The largest scale, up to their own, at which round things of this size don't touch each other.
void standApart(std::vector<Spot>& spots, Size size);

// The hand's point on a thing: shares of its shown size from its middle, but never beside it.
Vec2 handPoint(Size size, double scale, Vec2 share);

}  // namespace ravoz
