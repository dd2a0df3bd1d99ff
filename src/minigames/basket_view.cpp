/*
 * Draws the basket as two groups, a back that holds the heap and a front that holds the caption,
 * so that a thing can be drawn between them. Moves, pulses and animations go to both halves, which
 * keeps them together. Both `onStage` and the resting scale of a pulse are reckoned from the pose
 * in `rest_`, so that pose has to change whenever the basket settles in a new place.
 */
#include "minigames/basket_view.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kStep{100}, kEmptied{150};
constexpr Vec2 kCaption{4, 25};
constexpr double kCaptionScale = 1 / 1.4, kBounce = 0.3;

}  // namespace

BasketView::BasketView(Group& layer, Scope& scope, Actors& actors, Pose rest)
    : scope_(scope),
      actors_(actors),
      rest_(rest),
      back_(layer.add<Group>()),
      front_(layer.add<Group>()) {
    back_->add<Picture>("Images/basket3BG.png", kSize);
    heap_ = back_->add<Group>();
    heap_->name = "heap";
    front_->add<Picture>("Images/basket3.png", kSize);
    front_->name = "basket";
    for (const auto& half : {back_, front_}) rest.put(*half);
    // The back comes first: `animate` gives the whole animation to the first entry and a bare one
    // to the second.
    halves_ = {std::make_shared<AnimatedActor>(back_), std::make_shared<AnimatedActor>(front_)};
    for (const auto& half : {back_, front_}) {
        half->scale(0.01);
        half->alpha = 0;
    }
}

BasketView::~BasketView() {
    for (const ActorRef& half : halves_) actors_.stop(half);
}

void BasketView::move(const Motion& motion) {
    for (const ActorRef& half : halves_) scope_.move(half->node, motion);
}

void BasketView::popUp(Millis delay, double overshoot, Action popped) {
    pulse(scope_, back_, {.peak = overshoot, .rest = rest_.scale, .delay = delay});
    // Only the front's pulse carries `popped`, so it runs once and not once for each half.
    pulse(scope_, front_,
          {.peak = overshoot, .rest = rest_.scale, .delay = delay, .atPeak = std::move(popped)});
}

void BasketView::rest() {
    for (const ActorRef& half : halves_) {
        scope_.still(half->node);
        actors_.resetItemAnim(half);
        half->node->alpha = 1;
    }
}

void BasketView::around(Node& thing) {
    back_->toFront();
    thing.toFront();
    front_->toFront();
}

// With the basket at (100, 200) and scale 0.5, a spot at (20, -10) of scale 0.8 comes out at (110,
// 195) with scale 0.4.
Pose BasketView::onStage(const Pose& spot) const {
    return {rest_.at + spot.at * rest_.scale, spot.scale * rest_.scale, spot.rotation};
}

// What lies higher lies further back.
void BasketView::take(const NodeRef& thing, const Pose& spot) {
    // The heap stays sorted by y: among things at 10 and 30, one for 20 gets index 1.
    std::size_t behind = 0;
    for (const NodeRef& other : heap_->children()) behind += other->y < spot.at.y;
    heap_->insert(thing, behind);
    spot.put(*thing);
}

void BasketView::write(const std::string& caption, double size) {
    if (caption_) caption_->remove();
    caption_ = addLabel(*front_, caption, size);
    caption_->place(kCaption);
    caption_->scale(kCaptionScale);
}

void BasketView::spring() { animate({.id = "springy", .duration = 800ms}); }

void BasketView::bounceTo(Vec2 place) {
    rest();
    // At scale 1 the height of 164 loses a fifth, so the middle sinks by 16.4.
    const double scale = rest_.scale;
    // Its bottom stays on the ground.
    move({.y = rest_.at.y + 0.2 * scale * kSize.h / 2,
          .xScale = 1.2 * scale,
          .yScale = 0.8 * scale,
          .time = kSquash});
    move({.y = rest_.at.y,
          .xScale = 0.9 * scale,
          .yScale = 1.1 * scale,
          .time = kStep,
          .delay = kSquash});
    // Set only now, as the squash and the stretch above start from the old place.
    rest_ = {place, scale + kBounce};
    Motion up = rest_.reached(kStep, Ease::linear);
    up.delay = kSquash + kStep;
    up.done = [this] {
        for (const ActorRef& half : halves_) half->restHere();
    };
    move(up);
}

// Sounds and trail come once, from the back.
void BasketView::animate(AnimationInfo animation) {
    for (const ActorRef& half : halves_) {
        half->animationInfo = animation;
        actors_.animateStart(half);
        animation = {.id = animation.id, .duration = animation.duration};
    }
}

void BasketView::emptyOut() {
    scope_.move(heap_, {.alpha = 0, .time = kEmptied, .ease = Ease::outExpo});
}

}  // namespace ravoz
