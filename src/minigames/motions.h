#pragma once

#include "minigames/props.h"
#include "rules/rng.h"

// How the things of all mini-games stand, pop, bob and fly.
namespace ravoz {

// How a node stands in its group.
struct Pose {
    Vec2 at;
    double scale = 1, rotation = 0;

    void put(Node& node) const;
    Motion reached(Millis time, Ease ease) const;
};

// To the scale `peak` and on to `rest`. What was unseen is seen from the peak on.
struct Pulse {
    double peak, rest;
    Millis step{100};  // each way
    Millis delay{0}, stays{0};
    Action atPeak{}, done{};
};
// Stilling the node ends it, and nothing more is called.
void pulse(Scope& scope, const NodeRef& node, Pulse how);

inline constexpr double kPopGrowth = 0.4;  // so much larger is a thing for a moment as it appears

// A thing that is tapped, where it is to be dragged.
void nudge(Scope& scope, const NodeRef& node, double rest);

// One of several things appears: each `turn`, from 1, comes a step after the one before.
void popIn(Scope& scope, const NodeRef& node, double scale, int turn, Action popped);
constexpr Millis poppedIn(int turn) { return Millis{100} * (turn + 2); }

inline constexpr double kBob = 1.5;
// How far below its rest a floating thing is in this frame. A bob takes 2 pi times `frames`.
double bobbed(int frame, double height = kBob, double frames = 30);
// The frame to begin with, so that things don't bob in step.
inline int bobPhase(Rng& rng) { return rng.between(1, 300); }

// A 6 that spins is a 9 for a moment: such numbers only shake.
bool maySpin(int number);

// The wind takes a piece there, in front of the others and with one whole turn.
struct Whirl {
    Pose to;
    Millis delay, time;
    NodeRef shadow{};  // comes on the way
    Action done{};
};
void whirl(Scope& scope, const NodeRef& node, Whirl how);

}  // namespace ravoz
