/*
 * Builds one container and moves it, with path, times, sounds and burst taken from a table with a
 * row for each kind. The group glides and sways while skin and things bob inside it, so the
 * motions add up. `drift` advances all of this by one frame at a call. Bursting, scattering and
 * lifting start from where it last left the group.
 */
#include "minigames/counting/containers.h"

#include <array>
#include <cmath>
#include <string>
#include <utility>

namespace ravoz {

namespace {

struct Manner {
    Vec2 from;             // where it starts, seen from its rest
    double least, spread;  // frames of the glide: for all, and so many more for the last
    double sway;
    Millis arrived;
    const char *arrivalSound, *popSound;  // bubbles pop like everything else
    Ease burst;
};
// In the order of the kinds.
constexpr std::array kManners{
    Manner{{800, 700}, 30, 100, 1, 1800ms, "bubbleSound", "", Ease::inExpo},
    Manner{{0, 400}, 70, 100, 1, 2100ms, "balloonSound", "balloonPop", Ease::inExpo},
    Manner{{800, 0}, 50, 30, 0.5, 1500ms, "cloudSound", "poof", Ease::outQuart},
};

constexpr Colour kMist{0.92, 0.97, 1, 0.75};
constexpr double kMistRadius = 0.455;  // of the picture's height

// The kind is the index, so a new kind needs its row at the same place in `kManners`.
const Manner& mannerOf(Container kind) { return kManners[std::size_t(kind)]; }

NodeRef addSkin(Group& group, const BubbleOption& option, Rng& rng) {
    const auto skin = group.add<Group>();
    // A car that drives by behind a bubble is nothing to count.
    if (option.kind == Container::bubble) skin->add<Circle>(kMistRadius * option.size.h, kMist);
    skin->add<Picture>(option.picture(rng.between(1, option.numColors)), option.size);
    return skin;
}

// One drop of a bubble or one puff of a cloud, which is `scale` of its size.
Emitter shred(Container kind, Vec2 centre, double scale, Rng& rng) {
    const double off = rng.between(-40, 40);
    const Vec2 at = centre + Vec2{off, off};
    if (kind == Container::bubble) {
        // One addition for both sides: a drop measures from 3 by 10 to 15 by 22 before scaling.
        const double more = rng.between(-6, 6);
        return {.type = "splash",
                .image = "Images/Particles/bubble.png",
                .size = Size{9 + more, 16 + more} * scale,
                .at = at,
                .xSpeed = {-9, 9},
                .ySpeed = {-12, -1}};
    }
    const double side = rng.between(15, 55) * scale;
    return {.type = "sloMoExplode2",
            .image = "Images/popCloud.png",
            .size = {side, side},
            .at = at,
            .xSpeed = {-3.5, 3.5},
            .ySpeed = {-6.5, -1},
            .groundDistance = 384};
}

}  // namespace

// The skin is added to the group before `inside_`, so the things are drawn over it. The order of
// the members in the class decides this.
FloatingContainer::FloatingContainer(Group& layer, BubbleOption option, Pose rest, double lateness,
                                     Rng& rng)
    : option_(std::move(option)),
      rest_(rest),
      group_(layer.add<Group>()),
      skin_(addSkin(*group_, option_, rng), {}, bobPhase(rng)),
      inside_(group_->add<Group>()),
      frame_(bobPhase(rng)) {
    const Manner& manner = mannerOf(kind());
    inside_->place(option_.offset * -1);
    start_ = rest.at + manner.from;
    // In frames: the last bubble takes 30 + 100 = 130, and the second of four takes 80.
    duration_ = manner.least + manner.spread * lateness;
    group_->scale(rest.scale);
    if (kind() == Container::bubble) {  // no two are alike
        group_->scale(rest.scale - 0.01 * rng.between(0, 5));
        group_->rotation = 0.1 * rng.between(-10, 10);
        start_.y += rng.between(0, 100);
    }
    // Placed at once, so it isn't seen at the group's origin before the first `drift`.
    group_->place(float_ = start_);
}

void FloatingContainer::hold(NodeRef thing, Pose spot, int phase) {
    spot.at.y += option_.thingsLower;
    things_.emplace_back(std::move(thing), spot, phase);
}

Millis FloatingContainer::soundArrival(SoundBank& sounds) const {
    const SoundRef sound = sounds.gameSounds(mannerOf(kind()).arrivalSound);
    sounds.playInGame(sound);
    return sounds.heardFor(sound);
}

void FloatingContainer::drift() {
    // Fast at first, then slow: after half the frames 97% of the way is done. The curve itself
    // ends at 1 - 1/1024, and the factor 1.001 makes up for that. Once the time is over, `float_`
    // keeps its last value.
    if (++currentTime_ < duration_)
        float_ = start_ +
                 (rest_.at - start_) * (1.001 * (1 - std::exp2(-10 * currentTime_ / duration_)));
    ++frame_;
    // Up to 12 sideways and 4 up or down, and half of that for a cloud. It is added when the group
    // is placed and never stored in `float_`, so it can't pile up.
    const Vec2 sway{12 * std::sin(frame_ / 120.0), 4 * std::sin(frame_ / 80.0)};
    group_->place(float_ + sway * mannerOf(kind()).sway);
    if (kind() == Container::bubble) {  // it breathes
        skin_.node->xScale += 0.0003 * std::sin(skin_.frame / 25.0);
        skin_.node->yScale += 0.0003 * std::sin(skin_.frame / 20.0);
    }
    skin_.bob();
    for (Floater& thing : things_) thing.bob();
}

Millis FloatingContainer::arrived() const { return mannerOf(kind()).arrived; }

void FloatingContainer::burstSkin(Scope& scope, SoundBank& sounds) const {
    const Manner& manner = mannerOf(kind());
    sounds.playInGame(sounds.gameSounds(manner.popSound));
    const double scale = rest_.scale + kPopGrowth;
    scope.move(skin_.node,
               {.xScale = scale, .yScale = scale, .alpha = 0, .time = 100ms, .ease = manner.burst});
}

void FloatingContainer::scatter(Scope& scope, Effects& effects) const {
    const Vec2 centre = inside_->toStage();
    if (kind() == Container::balloon)
        return effects.particles.newEmitter({.type = "fireworksOffscreen",
                                             .image = "Images/Particles/confettiParticle.png",
                                             .size = {60, 60},
                                             .count = 9,
                                             .at = centre - Vec2{0, 6},
                                             .xSpeed = {-6, 6},
                                             .ySpeed = {-14, 6}});
    // Centre and scale are copied now, because the shreds of later frames come while the group is
    // still changing size. `effects` is held by reference and must last until the final one.
    const auto fling = [&effects, what = kind(), centre, scale = group_->xScale] {
        effects.particles.newEmitter(shred(what, centre, scale, effects.game.rng));
    };
    // One shred at once, then 9 more for a bubble or 7 for a cloud, a frame apart.
    fling();
    scope.every(kFrame, fling, kind() == Container::bubble ? 9 : 7);
}

std::vector<NodeRef> FloatingContainer::liftInto(Group& layer) const {
    std::vector<NodeRef> lifted;
    for (const Floater& thing : things_) {
        const NodeRef& node = thing.node;
        // Read before `insert` gives the thing a new parent, since its place on the stage depends
        // on the old one.
        const Vec2 place = layer.fromStage(node->toStage());
        layer.insert(node);
        node->place(place);
        // The group's scale no longer applies in the layer: a thing of 0.5 in a container of 0.6
        // becomes 0.3.
        node->scale(node->xScale * group_->xScale);
        lifted.push_back(node);
    }
    return lifted;
}

// In unscaled units: for a size of 280 by 361 it lies 112 to the right and about 101 down.
Vec2 FloatingContainer::handPoint() const { return {0.4 * option_.size.w, 0.28 * option_.size.h}; }

}  // namespace ravoz
