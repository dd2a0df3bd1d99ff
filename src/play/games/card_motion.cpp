/*
 * Animates cards in two ways: tweens handed to the scope, and a bob that cardFloat writes anew
 * each frame for the cards in floaters_. The two would fight over y and rotation, so the methods
 * that send a card elsewhere while it may bob take it off that list first, through leaveFloat.
 * flyTo doesn't, and counts on a rise or the like before it.
 */
#include "play/games/card_motion.h"

#include "app/tunables.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr std::chrono::milliseconds kWiggle{700};
constexpr double kHopUp = 20, kHopDown = 25, kOutOfSight = 600, kNarrow = 0.01;
constexpr int kFallingTurn = 400;  // degrees, either way

}  // namespace

CardMotion::CardMotion(Game& game, Scope& scope, Effects& effects)
    : game_(game), scope_(scope), effects_(effects) {
    scope_.eachFrame([this] { cardFloat(); });
}

void CardMotion::grow(CardView& card, double scale, Ease ease) {
    scope_.move(card.ref(), {.xScale = scale, .yScale = scale, .time = kGrow, .ease = ease});
}

// Turns in two halves of timeToFlip each: the sheet narrows to 0.01 of its width, the side is
// changed while it is too thin to see, and it widens again. card.turning holds whichever half is
// running, so a cancel reaches either.
void CardMotion::turn(CardView& card, bool faceUp) {
    card.turning.cancel();
    const auto widen = [this, &card, faceUp] {
        card.show(faceUp);
        card.turning = scope_.move(
            card.sheet(), {.xScale = 1, .time = tunables::timeToFlip, .ease = Ease::outExpo});
    };
    card.turning = scope_.move(
        card.sheet(),
        {.xScale = kNarrow, .time = tunables::timeToFlip, .ease = Ease::outExpo, .done = widen});
    scope_.move(card.ref(),
                {.xScale = 1, .yScale = 1, .time = tunables::timeToFlip, .ease = Ease::outExpo});
}

// Cutting a turn short can leave the sheet narrow, so its width is put back by hand. The side is
// not set here; it must have been changed by then.
void CardMotion::pop(CardView& card) {
    card.turning.cancel();
    card.sheet()->xScale = 1;
    card.node().scale(1.5);
    grow(card, 1, Ease::inExpo);
}

void CardMotion::startFloat(CardView& card) {
    // A card listed twice would be moved on twice in each frame.
    if (card.floating) return;
    card.floating = true;
    card.frame = 0;
    card.node().rotation = 0;
    floaters_.push_back(&card);
}

void CardMotion::leaveFloat(CardView& card) {
    card.floating = false;
    std::erase(floaters_, &card);
}

void CardMotion::cardFloat() {
    for (CardView* card : floaters_) {
        ++card->frame;
        Node& node = card->node();
        // y is set from rest.y, not added to, so it can't drift. It counts frames: sin(47 / 30.0)
        // is about 1, the far end of the range, and one bob takes about 188 frames.
        node.y = card->rest.y + tunables::floatRange * std::sin(card->frame / 30.0);
        node.rotation += tunables::rotationRange * std::cos(card->frame / tunables::rotationRate);
    }
}

void CardMotion::settle(CardView& card) {
    leaveFloat(card);
    scope_.move(card.ref(),
                {.y = card.rest.y, .rotation = 0, .time = kGrow, .ease = Ease::outExpo});
}

void CardMotion::startWiggle(CardView& card) {
    stopWiggle();
    wiggler_ = std::make_shared<AnimatedActor>(card.ref(),
                                               AnimationInfo{.id = "shake", .duration = kWiggle});
    effects_.actors.animateStart(wiggler_);
}

void CardMotion::stopWiggle() {
    // The wiggle runs in effects_.actors, not in the scope, which is why the destructor comes here
    // too.
    if (wiggler_ && wiggler_->animating()) effects_.actors.resetItemAnim(wiggler_);
    wiggler_.reset();
}

void CardMotion::rise(CardView& card) {
    leaveFloat(card);
    scope_.move(
        card.ref(),
        {.y = card.node().y - kHopUp, .rotation = 0, .time = kHalfHop, .ease = Ease::outExpo});
}

void CardMotion::hop(const Cards& cards) {
    game_.sounds.play("cardHopSound", channel::kHop);
    for (CardView* card : cards) {
        rise(*card);
        // y is read now, before the card has risen: from 100 it goes to 80, then after the delay
        // to 100 - 20 + 25 = 105.
        scope_.move(card->ref(), {.y = card->node().y - kHopUp + kHopDown,
                                  .time = kHalfHop,
                                  .ease = Ease::inExpo,
                                  .delay = kHalfHop});
    }
}

void CardMotion::flyTo(CardView& card, const Node& place) {
    const Vec2 there = card.node().parent()->fromStage(place.stageBounds().centre());
    // Fits the height, and the width follows. A place 120 high on the stage, in a parent scaled by
    // 2, gives a card of height 50 the scale 120 / 2 / 50 = 1.2.
    const double scale = place.stageBounds().h / card.node().parent()->yScale / card.size().h;
    scope_.move(card.ref(), {.x = there.x,
                             .y = there.y,
                             .rotation = 0,
                             .xScale = scale,
                             .yScale = scale,
                             .time = kHalfHop,
                             .ease = Ease::inQuad});
}

void CardMotion::fall(CardView& card) {
    leaveFloat(card);
    card.showCross();
    // The callback keeps a reference, so the card must outlive the fall.
    scope_.move(card.ref(), {.y = card.rest.y + kOutOfSight,
                             .rotation = double(game_.rng.between(-kFallingTurn, kFallingTurn)),
                             .time = kFall,
                             .ease = Ease::inExpo,
                             .done = [&card] { card.vanish(); }});
}

void CardMotion::burst(const Cards& cards, int stars) {
    game_.sounds.play("explodeSound", channel::kBurst);
    for (CardView* card : cards) {
        effects_.starBurst(card->node().toStage(), stars);
        leaveFloat(*card);
        card->vanish();
    }
}

}  // namespace ravoz
