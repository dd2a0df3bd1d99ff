#include "minigames/counting/floater.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kPop{100};
constexpr double kPopGrowth = 0.4;

}  // namespace

Floater::Floater(NodeRef what, Spot where, int phase)
    : node(std::move(what)), rest(where), frame(phase) {
    node->place(rest.place);
    node->rotation = rest.rotation;
    node->scale(rest.scale);
}

void Floater::popIn(Scope& scope, Millis delay, Action grown) const {
    const auto shrink = [&scope, thing = node, scale = rest.scale, grown = std::move(grown)] {
        scope.move(thing, {.xScale = scale, .yScale = scale, .time = kPop, .ease = Ease::outExpo});
        grown();
    };
    node->alpha = 0;
    scope.move(node, {.xScale = rest.scale + kPopGrowth,
                      .yScale = rest.scale + kPopGrowth,
                      .alpha = 1,
                      .time = kPop,
                      .ease = Ease::inExpo,
                      .delay = delay,
                      .done = shrink});
}

void Floater::settle(Scope& scope) const {
    scope.still(node);
    node->alpha = 1;
    node->scale(rest.scale);
}

void Floater::bob(double height) { node->y = rest.place.y + height * std::sin(++frame / 30.0); }

std::optional<std::size_t> touchedOf(std::span<const NodeRef> things, Vec2 onStage, Vec2 middle) {
    std::optional<std::size_t> found;
    double least = 0;
    for (std::size_t i = 0; i < things.size(); ++i) {
        const Rect box = things[i]->bounds();
        const Vec2 own = things[i]->fromStage(onStage);
        if (things[i]->alpha <= 0 || !box.contains(own)) continue;
        const Vec2 off = own - middle;
        const double distance = std::hypot(off.x / box.w, off.y / box.h);
        if (!found || distance <= least) found = i, least = distance;
    }
    return found;
}

void standApart(std::vector<Spot>& spots, Size size) {
    double most = spots.front().scale;
    for (std::size_t i = 0; i < spots.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const Vec2 way = spots[i].place - spots[j].place;
            most = std::min(most, std::hypot(way.x / size.w, way.y / size.h));
        }
    for (Spot& spot : spots) spot.scale = most;
}

Vec2 handPoint(Size size, double scale, Vec2 share) {
    constexpr double edge = 0.48;
    return {size.w * std::min(share.x * scale, edge), size.h * std::min(share.y * scale, edge)};
}

}  // namespace ravoz
