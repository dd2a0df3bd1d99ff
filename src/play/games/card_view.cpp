/*
 * Builds one card as a group holding a sheet, with the face, back, cross and shadow inside the
 * sheet. Turning can so squeeze the sheet while the outer group keeps its own place and scale.
 */
#include "play/games/card_view.h"

#include "app/tunables.h"
#include "play/games/card_face.h"

#include <algorithm>
#include <string>

namespace ravoz {

namespace {

constexpr Size kCross{59, 50};
constexpr double kShadow = 1.2;  // as large as the card, with its soft edge

}  // namespace

CardView::CardView(Group& table, Size size, Vec2 at)
    : rest(at), node_(table.add<Group>()), size_(size) {
    node_->place(at);
    node_->name = "card";
    sheet_ = node_->add<Group>();
    face_ = sheet_->add<Group>();
}

void CardView::drawFace(const Face& face) { ravoz::drawFace(*face_, face, size_); }

void CardView::drawBack(int back) {
    back_ = sheet_->add<Picture>("Images/cardBG" + std::to_string(back) + ".png", size_);
    show(false);
    // A finger that comes while it turns finds the whole card.
    const auto grip = node_->add<Box>(size_, Colour{});
    // The grip hangs on the node, not the sheet, so it keeps its width while the sheet narrows.
    grip->visible = false;
    grip->touchableWhenInvisible = true;
}

void CardView::show(bool face) {
    // Without a back there is nothing to change to, so the face stays visible even for
    // show(false).
    if (!back_) return;
    back_->visible = !face;
    face_->visible = face;
}

void CardView::showCross() {
    if (cross_) return;
    cross_ = sheet_->add<Picture>("Images/UI/cardX.png", kCross);
    // A card whose shorter side is 79 gets the cross at 59 by 50; one of 158 gets it twice as
    // large.
    cross_->scale(std::min(size_.w, size_.h) / 79);
}

void CardView::castShadow() {
    if (shadow_) return;
    shadow_ = sheet_->add<Picture>("Images/cardShadow.png", size_ * kShadow,
                                   Vec2{tunables::shadowOffsetX, tunables::shadowOffsetY});
    shadow_->alpha = 0.75;
    shadow_->toBack();
}

void CardView::dropShadow() {
    if (!shadow_) return;
    shadow_->remove();
    shadow_.reset();
}

}  // namespace ravoz
