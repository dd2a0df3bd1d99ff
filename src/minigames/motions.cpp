/*
 * Turns poses and timings into the motions that the mini-games share. nudge and popIn are pulses
 * with their own numbers, and pulse chains two moves: the end of the way to the peak starts the
 * way to rest. The moves belong to the scope that is passed in, so stilling a node there cuts the
 * chain.
 */
#include "minigames/motions.h"

#include <cmath>
#include <string>
#include <utility>

namespace ravoz {

void Pose::put(Node& node) const {
    node.place(at);
    node.scale(scale);
    node.rotation = rotation;
}

Motion Pose::reached(Millis time, Ease ease) const {
    return {.x = at.x,
            .y = at.y,
            .rotation = rotation,
            .xScale = scale,
            .yScale = scale,
            .time = time,
            .ease = ease};
}

void pulse(Scope& scope, const NodeRef& node, Pulse how) {
    // The scope is held by reference and has to outlive the pulse. The way back is set up before
    // atPeak is called, so atPeak can still the node and end that too.
    const auto settle = [&scope, node, how] {
        scope.move(node, {.xScale = how.rest,
                          .yScale = how.rest,
                          .time = how.step,
                          .ease = Ease::outExpo,
                          .delay = how.stays,
                          .done = how.done});
        if (how.atPeak) how.atPeak();
    };
    scope.move(node, {.xScale = how.peak,
                      .yScale = how.peak,
                      .alpha = 1,
                      .time = how.step,
                      .ease = Ease::inExpo,
                      .delay = how.delay,
                      .done = settle});
}

void nudge(Scope& scope, const NodeRef& node, double rest) {
    pulse(scope, node, {.peak = rest + 0.2, .rest = rest, .step = 50ms, .stays = 50ms});
}

void popIn(Scope& scope, const NodeRef& node, double scale, int turn, Action popped) {
    node->alpha = 0;
    // The delay stops one step short, so that the peak falls on poppedIn(turn): turn 3 starts at
    // 400 ms and peaks at 500.
    pulse(scope, node,
          {.peak = scale + kPopGrowth,
           .rest = scale,
           .delay = poppedIn(turn - 1),
           .atPeak = std::move(popped)});
}

double bobbed(int frame, double height, double frames) { return height * std::sin(frame / frames); }

// The digits are searched one by one: 16 and 90 may not spin, 10 may.
bool maySpin(int number) { return std::to_string(number).find_first_of("69") == std::string::npos; }

void whirl(Scope& scope, const NodeRef& node, Whirl how) {
    node->toFront();
    // Starts 360 ahead of its goal, so that the flight to how.to.rotation makes the turn.
    node->rotation = how.to.rotation + 360;
    Motion flight = how.to.reached(how.time, Ease::inOutQuad);
    flight.alpha = 1;
    flight.delay = how.delay;
    flight.done = std::move(how.done);
    scope.move(node, std::move(flight));
    if (how.shadow)
        scope.move(
            how.shadow,
            {.alpha = kShadowAlpha, .time = how.time, .ease = Ease::inExpo, .delay = how.delay});
}

}  // namespace ravoz
