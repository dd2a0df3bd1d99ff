/*
 * Builds the layered pictures of a host's face and decides which of them show. A single Face value
 * holds mouth, gaze, lids and brows for both views; each change is written there first, and show()
 * then turns it into alphas for the view in front. Blinking is a chain of two timers that start
 * each other. A look other than normal pauses that chain, and a third timer ends the look and lets
 * the chain go on.
 */
#include "fx/icon_face.h"

#include "fx/blinking.h"

#include <array>
#include <filesystem>
#include <string>

namespace ravoz {

namespace {

constexpr Millis kLookStays{900};
// Kept in the order of Layer, because make() turns the index into a Layer; a name moved here alone
// would show the wrong picture.
constexpr std::array kLayerNames{"Smile",   "BigSmile",  "OpenMouth", "LookLeft",
                                 "LookOut", "LookRight", "Lids",      "Blink",
                                 "Hair",    "Eyebrows",  "EyebrowsUp"};

}  // namespace

IconFace::IconFace(Game& game, Scope& scope, const std::shared_ptr<Group>& icon,
                   const CharacterEntry::Icon& entry, bool large)
    : game_(game), scope_(scope), icon_(icon), image_("Images/UI/" + entry.image) {
    const Size size = Size{entry.width, entry.height} * (large ? 2 : 1);
    base_ = make(large ? "Title" : "", size);
    front_ = make("Front", size);
    // Works only after front_ is made, since isPair() asks for its group. A pair starts out facing
    // the child.
    showView(isPair());
}

IconFace::View IconFace::make(const std::string& ending, Size size) const {
    View view;
    const auto there = [&](const std::string& file) {
        return game_.engine.files().hasResource(file);
    };
    const std::string head = image_ + ending + ".png";
    // The missing group is what marks a host as no pair.
    if (ending == "Front" && !there(head)) return view;
    view.group = icon_->add<Group>();
    view.group->add<Picture>(head, size);
    // Layers without a file are left out. For an image "Foo" the closed eyes of the front view are
    // "FooBlinkFront.png".
    for (std::size_t i = 0; i < kLayerNames.size(); ++i)
        if (const std::string file = image_ + kLayerNames[i] + ending + ".png"; there(file))
            view.layers.emplace_back(Layer(i), view.group->add<Picture>(file, size));
    return view;
}

void IconFace::showView(bool front) {
    if (front != showsFront_ && face_.brows == Layer::eyebrowsUp) face_.brows = Layer::eyebrows;
    showsFront_ = front && isPair();
    base_.group->visible = !showsFront_;
    if (isPair()) front_.group->visible = showsFront_;
    // Only the view in front is kept up to date, so the one that now appears must catch up with
    // face_.
    show();
}

bool IconFace::shows(Layer layer) const {
    switch (layer) {
        case Layer::hair: return true;
        case Layer::lids: return face_.lids;
        case Layer::blink: return face_.blink;
        default:
            return layer == face_.mouth || layer == face_.brows ||
                   (layer == face_.gaze && !face_.blink);
    }
}

void IconFace::show() {
    for (const auto& [layer, picture] : (showsFront_ ? front_ : base_).layers)
        picture->alpha = shows(layer) ? 1 : 0;
}

void IconFace::gameIconChangeFace(Look look) {
    state_ = look;
    switch (look) {
        case Look::normal: face_ = {.gaze = ahead()}; break;
        case Look::happy:  // closed, laughing eyes
            // With blink as its brows, neither eyebrow picture matches, so both vanish.
            face_ = {.mouth = Layer::bigSmile, .lids = false, .blink = true, .brows = Layer::blink};
            break;
        case Look::surprised:
            face_ = {.mouth = Layer::openMouth,
                     .gaze = Layer::lookOut,
                     .lids = false,
                     .brows = Layer::eyebrowsUp};
            break;
    }
    show();
    resetStateTimer_.cancel();
    if (look == Look::normal) return;
    blinkEyesTimer_.pause();
    openEyesTimer_.pause();
    resetStateTimer_ = scope_.after(kLookStays, [this] { lookNormal(); });
}

void IconFace::lookNormal() {
    gameIconChangeFace(Look::normal);
    blinkEyesTimer_.resume();
    openEyesTimer_.resume();
}

void IconFace::gameIconBlinkEyes() {
    // Stopping both timers keeps a single chain, even if this is called in the middle of one.
    openEyesTimer_.cancel();
    blinkEyesTimer_.cancel();
    if (base_.layers.empty()) return;
    face_.lids = false;
    face_.blink = true;
    show();
    openEyesTimer_ = scope_.after(blinkTime(game_.rng), [this] { gameIconOpenEyes(); });
}

void IconFace::gameIconOpenEyes() {
    face_.gaze = game_.rng.coin() ? ahead() : Layer::lookOut;
    face_.blink = false;
    face_.lids = state_ != Look::surprised;
    show();
    blinkEyesTimer_ = scope_.after(untilBlink(game_.rng), [this] { gameIconBlinkEyes(); });
}

}  // namespace ravoz
