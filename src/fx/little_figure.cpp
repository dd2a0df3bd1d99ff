/*
 * Lets a figure come out with its own motion and then live on beside the path. appear() starts
 * that motion and a step in each frame; settle() later ends it and takes the spot reached as home.
 * From then on the idle move works out a target in tx_ and ty_, and step() moves the node there,
 * with shadow and eyelids following. The timers and the frame step hold a bare pointer to this
 * object, so it must stay in place as long as the scope runs them.
 */
#include "fx/little_figure.h"

#include "content/tables/effect_names.h"
#include "fx/blinking.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

namespace ravoz {

namespace {

constexpr double kMoveChance = 0.003, kEndChance = 0.1;  // in each frame; at each landing
constexpr double kStrength = 0.5, kPull = 0.3;           // units a frame
constexpr double kNoteChance = 0.02;                     // few enough to leave a child to its game
constexpr Millis kSettles{875};

}  // namespace

LittleFigure::LittleFigure(Effects& effects, NodeRef figure, std::shared_ptr<Group> eyelids,
                           NodeRef shadow, Vec2 shadowOffset)
    : effects_(effects),
      actor_(std::make_shared<AnimatedActor>(std::move(figure))),
      eyelids_(std::move(eyelids)),
      shadow_(std::move(shadow)),
      shadowOffset_(shadowOffset) {
    actor_->node->alpha = 0;
    if (eyelids_) eyelids_->alpha = 0;
}

void LittleFigure::appear(const AnimationInfo& appearing,
                          const CollectItemOption::SwitchAnim& idle) {
    Node& node = *actor_->node;
    // Brought to the front in turn, so that the shadow lies under the figure and the eyelids over
    // it.
    shadow_->toFront();
    // Half the scaled height below the middle: at y = 200, with height 40, scale 0.5 and offset 2,
    // the shadow lies at 212.
    shadow_->place({node.x + shadowOffset_.x,
                    node.y + node.height * std::abs(node.yScale) / 2 + shadowOffset_.y});
    node.alpha = 1;
    node.toFront();
    if (eyelids_) {
        eyelids_->place(node.position());
        eyelids_->toFront();
    }
    actor_->restHere();
    actor_->animationInfo = appearing;
    effects_.actors.animateStart(actor_);
    effects_.scope.eachFrame([this] { step(); });
    // Without an id the figure never settles: it keeps to its first motion, makes no idle move and
    // does not blink. `idle` is copied, because the call comes after the caller's reference may be
    // gone.
    if (!idle.id.empty()) effects_.scope.after(kSettles, [this, idle] { settle(idle); });
}

void LittleFigure::settle(const CollectItemOption::SwitchAnim& idle) {
    effects_.actors.stop(actor_);
    const Node& node = *actor_->node;
    ox_ = tx_ = node.x;
    oy_ = ty_ = actor_->initY = node.y;
    minX_ = idle.minX;
    maxX_ = idle.maxX;
    facing_ = node.xScale < 0 ? -1 : 1;
    // A random start keeps floating figures from rising and sinking in step.
    animateFrame_ = effects_.game.rng.between(0, 30);
    idle_ = idleOf(idle.id);
    settled_ = true;
    if (eyelids_) gameIconSwitchOpenEyes();
}

LittleFigure::Idle LittleFigure::idleOf(std::string_view id) {
    static constexpr std::pair<std::string_view, Idle> kMoves[] = {
        {"periodicShuffle", &LittleFigure::shuffle},
        {"periodicHop", &LittleFigure::hop},
        {"periodicRotateCW", &LittleFigure::turnRight},
        {"periodicRotateCCW", &LittleFigure::turnLeft},
        {"float", &LittleFigure::floats},
        {"notes", &LittleFigure::sing},
    };
    constexpr auto name = &std::pair<std::string_view, Idle>::first;
    // Names and order must both match the list that content is checked against. An id that is not
    // found gives null, and step() then makes no move.
    static_assert(std::ranges::equal(kIdles.all, kMoves, {}, {}, name),
                  "content can name each of them");
    const auto* found = std::ranges::find(kMoves, id, name);
    return found == std::end(kMoves) ? nullptr : found->second;
}

void LittleFigure::step() {
    Node& node = *actor_->node;
    if (!settled_) {  // still coming out
        if (node.y < actor_->initY) fitShadow(*shadow_, actor_->initY - node.y);
        return;
    }
    if (idle_) (this->*idle_)();
    node.place({tx_, ty_});
    // Only x follows the figure, so the shadow stays on the ground during a hop.
    shadow_->x = node.x + shadowOffset_.x;
    fitShadow(*shadow_, node.y - actor_->initY);
    if (!eyelids_) return;
    eyelids_->place(node.position());
    eyelids_->xScale = node.xScale;
}

bool LittleFigure::begins() {
    // No number is drawn while a move runs. At 0.003 a frame, a rest lasts about 333 frames on
    // average.
    if (animateActive_ || effects_.game.rng.real() >= kMoveChance) return false;
    return animateActive_ = true;
}

// Down to the ground and up again, until it has had enough.
void LittleFigure::bounce() {
    ty_ += yv_;
    yv_ += kPull;
    // From a start at -0.5 the height runs -0.5, -0.7, -0.6, -0.2 and then 0.5, which is past the
    // ground. So it lands in the fifth frame with a speed of 1.0 and leaves again with -0.9. Each
    // landing ends the move with a chance of 0.1, after ten landings on average.
    if (ty_ <= oy_) return;
    ty_ = oy_;
    yv_ *= -0.9;
    if (effects_.game.rng.real() >= kEndChance) return;
    xv_ = yv_ = 0;
    animateActive_ = false;
}

void LittleFigure::shuffle() {
    Rng& rng = effects_.game.rng;
    if (begins()) {
        animateDirection_ = rng.coin() ? 1 : -1;
        xv_ = 2 * rng.real() * animateDirection_;
        yv_ = -kStrength;
    }
    if (!animateActive_) return;
    Node& node = *actor_->node;
    // The size is taken from yScale, so mirroring never changes it. facing_ makes up for a figure
    // that was mirrored when it settled.
    node.xScale = node.yScale * animateDirection_ * facing_;  // it faces the way it moves
    tx_ += xv_;
    if (tx_ > ox_ + maxX_ || tx_ < ox_ - minX_) {
        // The limits are distances from home, not coordinates: with home at 100 and maxX_ 12, a
        // step to 113 ends at 112 and the figure turns back.
        tx_ = std::clamp(tx_, ox_ - minX_, ox_ + maxX_);
        xv_ = -xv_;
        animateDirection_ = -animateDirection_;
    }
    // Comes last, as it may end the move and clear the speed.
    bounce();
}

void LittleFigure::hop() {
    if (begins()) yv_ = -kStrength;
    if (animateActive_) bounce();
}

void LittleFigure::floats() { ty_ = oy_ + kStrength * std::sin(++animateFrame_ / 30.0); }

// Twice around in 72 frames.
void LittleFigure::turn(double way) {
    if (begins()) animateFrame_ = 720;
    if (!animateActive_) return;
    animateFrame_ -= 10;
    // The first frame gives 10 degrees, the last 720, which looks the same as the 0 set at the
    // end.
    actor_->node->rotation = way * (720 - animateFrame_);
    if (animateFrame_ > 0) return;
    actor_->node->rotation = 0;
    animateActive_ = false;
}

void LittleFigure::sing() {
    Rng& rng = effects_.game.rng;
    if (rng.real() >= kNoteChance) return;
    const Node& node = *actor_->node;
    effects_.particles.newEmitter({.type = "notes",
                                   .image = "Images/Particles/note.png",
                                   .size = {14, 14},
                                   .at = node.toStage() + Vec2{0, -node.height / 2},
                                   .xSpeed = {-6, 6},
                                   .ySpeed = {0, 6},
                                   .tint = Colour::bytes(255, 110, 160)});
}

void LittleFigure::gameIconSwitchOpenEyes() {
    eyelids_->alpha = 0;
    // When settle() calls this no move is active, so a figure with eyelids takes up shuffling at
    // once, whatever its id. Later a running move is left to finish first.
    if (!animateActive_) idle_ = &LittleFigure::shuffle;  // with open eyes it walks about
    effects_.scope.after(untilBlink(effects_.game.rng), [this] { gameIconSwitchBlinkEyes(); });
}

void LittleFigure::gameIconSwitchBlinkEyes() {
    eyelids_->alpha = 1;
    effects_.scope.after(blinkTime(effects_.game.rng), [this] { gameIconSwitchOpenEyes(); });
}

}  // namespace ravoz
