/*
 * Builds the label, the shadow and the unseen box; each helper adds its node to the given group
 * and returns it, so that the caller can move, mask or fade it.
 */
#include "minigames/props.h"

#include "app/screen_layout.h"

namespace ravoz {

NodeRef addLabel(Group& group, const std::string& text, double size) {
    constexpr Colour darkBrown = Colour::bytes(84, 40, 20);
    const auto label =
        group.add<Text>(text, Text::Style{.font = ScreenLayout::dynamicFont, .size = size});
    label->rim = {3.5, darkBrown};
    return label;
}

std::shared_ptr<Picture> addShadow(Group& group, const std::string& file, Size size, Vec2 at) {
    const auto shadow = group.add<Picture>(file, size, at);
    shadow->tint = {0, 0, 0};
    // Starts clear; whoever animates the piece brings it up.
    shadow->alpha = 0;
    return shadow;
}

NodeRef addUnseenBox(Group& group, Size size, Vec2 centre) {
    const NodeRef box = group.add<Box>(size, Colour{});
    box->place(centre);
    box->visible = false;
    return box;
}

}  // namespace ravoz
