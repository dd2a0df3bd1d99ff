#pragma once

#include "engine/display.h"
#include "rules/face.h"

#include <memory>

namespace ravoz {

// The digits on cards and the writing beside them.
inline constexpr Colour kCardInk = Colour::bytes(64, 63, 84);

// "plus", in "Images/".
const char* signPicture(Sign sign);

// Draws what a card shows into `card`, around its middle; the picture of the card itself is part of
// it. A card that is wider than high lies on its side.
void drawFace(Group& card, const Face& face, Size size);

}  // namespace ravoz
