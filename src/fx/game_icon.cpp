/*
 * Shows the host on its path or in the chooser and moves it with its shadow. The waypoint set by
 * standAt() picks the move option, which decides both the reaction to a right answer and the way
 * of walking. Timed motions run through the actor, the path player or the scope, while hopping and
 * floating are worked out on each frame in gameIconAnim(). That method also decides who leads the
 * shadow. The rest height in actor_->initY is shared by hops, floating and walks, so it has to be
 * right before any of them starts.
 */
#include "fx/game_icon.h"

#include <algorithm>
#include <cmath>

namespace ravoz {

namespace {

constexpr int kHops = 3;
constexpr Millis kReaction{850}, kFirstBlink{2000};
constexpr Size kShadow{72, 12};
constexpr double kHovers = 3;      // a host that floats, above the ground
constexpr int kLooksBackFrom = 3;  // the waypoint from which it looks left, back over its path

Vec2 near(Vec2 at, Range right, Range down, Rng& rng) {
    return at + Vec2{double(rng.between(right.low, right.high)),
                     double(rng.between(down.low, down.high))};
}

// What flies up where a host lands, in three puffs or in one of leaves.
Emitter leaves(Vec2 at, Rng& rng) {
    // One divisor for both sides keeps the leaf's shape: 20 drawn gives 2.0 and a leaf of 12.5 by
    // 6.5.
    const double part = rng.between(15, 23) / 10.0;
    return {.type = "flutter2",
            .image = "Images/Particles/leaf.png",
            .size = {25 / part, 13 / part},
            .count = 2,
            .at = near(at, {10, 50}, {29, 32}, rng),
            .xSpeed = {-2, 2},
            .ySpeed = {-6, -1},
            .groundDistance = double(rng.between(4, 8))};
}

Emitter wool(Vec2 at, int puff, Rng& rng) {
    const double side = rng.between(10, 25);
    return {.type = "sloMoExplode2",
            .image = "Images/Particles/wool.png",
            .size = {side, side},
            .at = near(at, {-18, 40}, {0, 0}, rng),
            .xSpeed = {-2, 2},
            .ySpeed = {-6, -1},
            .groundDistance = double(rng.between(25, puff ? 34 : 37))};
}

Emitter water(Vec2 at, int puff, int shade, Rng& rng) {
    const double width = rng.between(4, puff == 2 ? 9 : 8);
    return {.type = "puddleSplash",
            .image = "Images/Particles/water1.png",
            .size = {width, width + 4},
            .at = near(at, {13, 27}, {30, 30}, rng),
            .xSpeed = {-2, 2},
            .ySpeed = {-5, puff == 2 ? -1.0 : -2.0},
            .tint = Colour::bytes(shade, shade, shade),
            .groundDistance = double(rng.between(5, 16))};
}

Emitter dust(Vec2 ground, int puff, double scale, Rng& rng) {
    return {.type = "dust",
            .image = "Images/Particles/whiteTransparentParticle.png",
            .size = {rng.between(18, 28) * scale, rng.between(18, 28) * scale},
            .at = ground + Vec2{12.0 * (puff - 1), 0},
            .xSpeed = {-6, 6},
            .ySpeed = {-1, 1}};
}

}  // namespace

// Members are initialised in the order of their declaration, and some read others: shadowOffset_
// needs aboveGround_, and face_ needs scope_ and icon_. For a floating host the icon is raised by
// 3 and the shadow's offset grows by 3, so at a place of y = 200 the icon is at 197 and the shadow
// still lies at 200 plus its own offset.
GameIcon::GameIcon(Effects& effects, const CharacterEntry& host,
                   const std::shared_ptr<Group>& layer, Vec2 place, Options options)
    : effects_(effects),
      game_(effects.game),
      scope_(game_.engine),
      host_(host),
      options_(options),
      aboveGround_{0, host.gait == Gait::floats ? kHovers : 0},
      shadowOffset_(Vec2{host.icon.shadowOffsetX, host.icon.shadowOffsetY} + aboveGround_),
      shadow_(scope_.own(layer->add<Picture>(
          "Images/UI/worldShadow.png",
          Size{kShadow.w * host.icon.shadowScaleX, kShadow.h * host.icon.shadowScaleY}))),
      icon_(scope_.own(layer->add<Group>())),
      face_(game_, scope_, icon_, host.icon, options.large) {
    icon_->name = "gameIcon";
    icon_->anchorChildren = true;
    icon_->anchor(host.icon.anchor.x, host.icon.anchor.y);
    icon_->place(place - aboveGround_);
    actor_ = std::make_shared<AnimatedActor>(icon_);
    actor_->path = true;
    actor_->slow = host.gait == Gait::slow;
    actor_->shadow = shadow_;
    actor_->shadowOffsetX = shadowOffset_.x;
    shadow_->place(icon_->position() + shadowOffset_);
    scope_.eachFrame([this] { gameIconAnim(); });
    scope_.after(kFirstBlink, [this] { face_.gameIconBlinkEyes(); });
}

void GameIcon::standAt(int waypoint) {
    waypoint_ = waypoint;
    face_.looksLeft(waypoint >= kLooksBackFrom);
}

const MoveOption* GameIcon::move() const {
    if (!options_.moves || options_.moves->empty()) return nullptr;
    const auto index = std::size_t(waypoint_ - 1);
    // The last option serves all waypoints beyond the list: with 4 moves, waypoint 6 gives index
    // 5, which is cut to 3.
    return &(*options_.moves)[std::min(index, options_.moves->size() - 1)];
}

void GameIcon::gameIconStartJump() {
    // Outside a game, as in the menus, the host reacts without its voice.
    if (!host_.correctSound.empty() && game_.menu.currentState() == ScreenState::game)
        game_.sounds.playReservedChannel(game_.sounds.gameSounds(host_.correctSound),
                                         game_.sounds.currCharSoundChannel.take());
    const MoveOption* option = move();
    const std::string joy = option ? option->inPlaceAnim.id : "hop";
    if (joy == "spin") spin();
    if (joy == "hop") {
        // A new hop in mid-air starts the count again but keeps the old ground; resting there
        // would raise the ground to where the host is. jumping_ stays set after the third hop,
        // until the next walk.
        if (!jumping_) actor_->restHere();
        jumping_ = true;
        hops_ = 0;
        ySpeed_ = -4;
    }
    if (joy == "wiggle") {
        // Set upright first, so that a leftover tilt does not become part of its rest.
        icon_->rotation = 0;
        actor_->restHere();
        actor_->animationInfo = {.id = "shake", .duration = 850ms};
        effects_.actors.animateStart(actor_);
    }
}

// Twice backwards: on a path around its upper edge, in the chooser it rolls around its middle.
void GameIcon::spin() {
    if (spinAnim_.active()) return;
    const double anchorY = icon_->anchorY, rotation = icon_->rotation, y = icon_->y;
    icon_->anchorY = options_.large ? 0.5 : 0;
    // Makes up for the moved anchor. From an anchor of 1 and a height of 60, y goes up by 60 on a
    // path and by 30 in the chooser, and the host does not jump. The old values come back at the
    // end, as -720 degrees is two whole turns.
    icon_->y -= icon_->bounds().h * (anchorY - icon_->anchorY);
    spinAnim_ = scope_.move(icon_, {.rotation = -720,
                                    .time = kReaction,
                                    .ease = Ease::inOutQuad,
                                    .done = [this, anchorY, rotation, y] {
                                        icon_->anchorY = anchorY;
                                        icon_->rotation = rotation;
                                        icon_->y = y;
                                    }});
}

void GameIcon::walk(const PathAnimation& stretch, Vec2 finish) {
    finish = finish - aboveGround_;
    jumping_ = false;
    effects_.actors.stop(actor_);
    actor_->restHere();
    const MoveOption* option = move();
    actor_->animationInfo = option ? option->animation : AnimationInfo{.id = "none"};
    // Refers into the actor, so animationInfo must not be replaced before the last use of `id`
    // below.
    const std::string& id = actor_->animationInfo.id;
    const Millis duration = actor_->animationInfo.duration;
    if (id == "jumptopos" || id == "floattopos") {
        // These two moves head for the actor's rest place, so the finish is written there after
        // restHere() and before the start.
        actor_->initX = finish.x;
        actor_->initY = finish.y;
    }
    // The shadow moves along the ground by itself, while the host may rise and fall above it.
    scope_.move(shadow_, {.y = finish.y + shadowOffset_.y, .time = duration});
    // A pair shows its side while it walks and turns to the child again when it has arrived.
    face_.gameIconShowBaseView();
    scope_.after(duration, [this] { face_.gameIconShowFrontView(); });
    effects_.actors.animateStart(actor_);
    // These hosts are carried by the actor alone; following the stretch as well would have two
    // motions write the same position.
    if (id == "jumptopos" || host_.gait == Gait::floats) return;
    walk_ = effects_.pathPlayer.animateCharacter(icon_, stretch);
    actor_->initY = finish.y;  // the ground that its shadow lies on
}

void GameIcon::gameIconAnim() {
    // A shake happens on the spot, so it does not count as being carried and the shadow is still
    // placed here.
    const bool carried = actor_->animating() && actor_->animationInfo.id != "shake";
    if (jumping_ && hops_ < kHops)
        hop();
    else if (host_.gait == Gait::floats && !carried && !spinAnim_.active())
        floatOn();
    if (carried && !walk_.active()) return;  // the shadow goes with the move
    shadow_->x = icon_->x + shadowOffset_.x;
    // On a walk the difference is 0 when the host is on the ground and negative while it is above
    // it.
    if (walk_.active()) fitShadow(*shadow_, icon_->y + shadowOffset_.y - shadow_->y);
}

void GameIcon::hop() {
    icon_->y += ySpeed_;
    fitShadow(*shadow_, icon_->y - actor_->initY);
    ySpeed_ = (ySpeed_ + 0.5) * 0.99;
    // y grows downwards, so anything up to initY is still in the air. Each fall below it turns the
    // speed round and raises dust or the like, and the third puts the host exactly on the ground.
    if (icon_->y <= actor_->initY) return;
    ySpeed_ = -ySpeed_;
    if (++hops_ == kHops) {
        icon_->y = actor_->initY;
        shadow_->scale(1);
    }
    land();
}

void GameIcon::floatOn() {
    ++frame_;
    // Height and shadow share one sine: at the lowest point, 3 units down, the shadow is largest
    // at 1.1, and at the highest it is 0.9.
    icon_->y = actor_->initY + 3 * std::sin(frame_ / 30.0);
    icon_->rotation += 0.02 * std::cos(frame_ / 40.0);
    shadow_->scale(1 + 0.1 * std::sin(frame_ / 30.0));
    shadow_->y = actor_->initY + shadowOffset_.y;
}

void GameIcon::land() {
    Rng& rng = game_.rng;
    const Vec2 at = icon_->toStage();
    // Where it starts there is nothing to land in but dust.
    const bool onItsWay = waypoint_ != 1;
    // Leaves come as one puff, and only this branch calls onLanded. On the first waypoint such a
    // host goes on to the dust below.
    if (host_.landsIn == Landing::leaves && onItsWay) {
        effects_.particles.newEmitter(leaves(at, rng));
        if (onLanded) onLanded();
        return;
    }
    // Drawn once, so that the three splashes of one landing have the same grey.
    const int shade = rng.between(220, 255);
    for (int i = 0; i < 3; ++i)
        effects_.particles.newEmitter(host_.landsIn == Landing::wool ? wool(at, i, rng)
                                      : host_.landsIn == Landing::water && onItsWay
                                          ? water(at, i, shade, rng)
                                          : dust(shadow_->toStage(), i, icon_->yScale, rng));
}

}  // namespace ravoz
