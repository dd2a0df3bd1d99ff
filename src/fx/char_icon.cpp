/*
 * Builds a small figure from stacked pictures and keeps it lively in two ways: a chain of timers
 * opens and shuts the eyes, and a step on each frame moves the whole group. showFace() alone
 * decides which pictures are seen, from the view, the gaze and the state of the eyes, so it has to
 * follow a change of any of these. Hop and wiggle are played frame by frame, while the spin is a
 * timed move. Timers, moves and the group hang on scope_.
 */
#include "fx/char_icon.h"

#include "engine/pixels.h"

#include <cmath>

namespace ravoz {

namespace {

constexpr std::array<std::string_view, 11> kLooks{"Smile",   "BigSmile",  "OpenMouth", "LookLeft",
                                                  "LookOut", "LookRight", "Lids",      "Blink",
                                                  "Hair",    "Eyebrows",  "EyebrowsUp"};
constexpr std::string_view kBody = "";
constexpr std::string_view kFlies = "worldIcon70";  // the bee does not stand

constexpr Millis kJoy{850};
constexpr int kHops = 3;

}  // namespace

CharIcon::CharIcon(Game& game, const std::shared_ptr<Group>& layer,
                   const CharacterEntry::Icon& icon, const std::string& ending, double scale)
    : game_(game), scope_(game.engine), floating_(icon.image == kFlies) {
    gameIcon_ = scope_.own(layer->add<Group>());
    gameIcon_->name = "gameIcon";
    gameIcon_->anchorChildren = true;
    gameIcon_->anchor(icon.anchor.x, icon.anchor.y);
    for (const char* side : {"", "Front"}) {
        const Size size = Size{icon.width, icon.height} * scale;
        if (View view = build(icon.image, side + ending, size); !view.empty())
            views_.push_back(std::move(view));
    }
    view_ = views_.size() - 1;  // who has a front is met face to face
    showFace();
    scope_.eachFrame([this] { gameIconAnim(); });
}

CharIcon::View CharIcon::build(const std::string& stem, const std::string& ending, Size size) {
    View view;
    const auto add = [&](std::string_view look) {
        const std::string file = "Images/UI/" + stem + std::string(look) + ending + ".png";
        const bool there = pictureFile(game_.engine.files(), file, Folder::Resources, true).found;
        if (there) view[look] = gameIcon_->add<Picture>(file, size);
        return there;
    };
    // Without a body the view stays empty and the constructor drops it. Any other look may be
    // missing; it is then not in the map and showFace() passes over it.
    if (!add(kBody)) return view;
    for (const std::string_view look : kLooks) add(look);
    return view;
}

void CharIcon::showFace() {
    for (std::size_t i = 0; i < views_.size(); ++i)
        for (const auto& [look, picture] : views_[i]) {
            // With open eyes and the gaze "LookOut", the figure shows Smile, Hair, Eyebrows,
            // LookOut and Lids; when they shut, Blink replaces the last two.
            const bool shown = look == kBody || look == "Smile" || look == "Hair" ||
                               look == "Eyebrows" ||
                               (eyesOpen_ ? look == gaze_ || look == "Lids" : look == "Blink");
            picture->alpha = i == view_ && shown ? 1 : 0;
        }
}

void CharIcon::turn(bool front) {
    view_ = front ? views_.size() - 1 : 0;
    showFace();
}

// This and gameIconOpenEyes() start each other by timer without end, so one call from outside is
// enough; a second would add another chain.
void CharIcon::gameIconBlinkEyes() {
    eyesOpen_ = false;
    showFace();
    scope_.after(Millis(game_.rng.between(140, 240)), [this] { gameIconOpenEyes(); });
}

void CharIcon::gameIconOpenEyes() {
    eyesOpen_ = true;
    gaze_ = game_.rng.coin() ? "LookRight" : "LookOut";
    showFace();
    scope_.after(Millis(game_.rng.between(1000, 10000)), [this] { gameIconBlinkEyes(); });
}

void CharIcon::gameIconStartJump(std::string_view inPlaceAnim) {
    if (inPlaceAnim == "wiggle") {
        joy_ = Joy::wiggle;
        joyStart_ = game_.engine.now();
        gameIcon_->rotation = 0;
        rv_ = -0.4;
    } else if (inPlaceAnim == "hop" && joy_ != Joy::hop) {
        joy_ = Joy::hop;
        initY = gameIcon_->y;
        hops_ = 0;
        ySpeed_ = -4;
    } else if (inPlaceAnim == "spin" && !spin_.active()) {
        // About its middle, wherever it stands otherwise.
        const double anchorY = gameIcon_->anchorY, y = gameIcon_->y;
        gameIcon_->anchorY = 0.5;
        // Moving the anchor alone would shift the figure. With an anchor of 1 and a height of 60,
        // y goes up by 30 and the picture stays where it was.
        gameIcon_->y -= (anchorY - 0.5) * gameIcon_->bounds().h;
        spin_ = scope_.move(
            gameIcon_,
            {.rotation = -720, .time = kJoy, .ease = Ease::inOutQuad, .done = [this, anchorY, y] {
                 gameIcon_->anchorY = anchorY;
                 gameIcon_->y = y;
                 gameIcon_->rotation = 0;
             }});
    }
}

// Speeds are units and degrees a frame and a millisecond.
void CharIcon::gameIconAnim() {
    Group& icon = *gameIcon_;
    if (joy_ == Joy::hop) {
        icon.y += ySpeed_;
        // y grows downwards: a speed of -4 becomes (-4 + 0.5) * 0.99 = -3.465, and so on until the
        // figure falls below initY and bounces.
        ySpeed_ = (ySpeed_ + 0.5) * 0.99;
        if (icon.y <= initY) return;
        ySpeed_ = -ySpeed_;
        if (++hops_ < kHops) return;
        icon.y = initY;
        joy_ = Joy::none;
    } else if (joy_ == Joy::wiggle) {
        icon.rotation += rv_ * kFrame.count();
        rv_ = 15 / kFrame.count() * rv_ - 0.005 * icon.rotation;
        if (game_.engine.now() - joyStart_ <= kJoy) return;
        icon.rotation = 0;
        joy_ = Joy::none;
    } else if (floating_ && !spin_.active()) {
        ++frame_;
        // The height is set from initY, not added up, so whoever places a floating figure must set
        // initY too. It sways 3 units either way, in about 188 frames.
        icon.y = initY + 3 * std::sin(frame_ / 30.0);
        icon.rotation += 0.02 * std::cos(frame_ / 40.0);
    }
}

}  // namespace ravoz
