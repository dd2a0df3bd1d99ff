#pragma once

#include "minigames/motions.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace ravoz {

// A thing that pops in and then bobs at its spot until it is touched. Part of a mini-game, whose
// scope moves it.
struct Floater {
    Floater(NodeRef what, Pose where, int phase);

    // Ends every motion, and it stands there in its size.
    void settle(Scope& scope) const;
    void bob(double height = kBob);  // one frame

    NodeRef node;
    Pose rest;
    int frame;
};

// Which of the things a finger means. Their boxes overlap at the corners, where nothing is painted:
// so it is the one whose `middle` is nearest, of all that it touches.
std::optional<std::size_t> touchedOf(std::span<const NodeRef> things, Vec2 onStage,
                                     Vec2 middle = {});

// The hand's point on a thing: shares of its shown size from its middle, but never beside it.
Vec2 handPoint(Size size, double scale, Vec2 share);

}  // namespace ravoz
