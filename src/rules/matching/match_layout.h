#pragma once

#include <vector>

#include "geometry/geometry.h"
#include "rules/card_traits.h"
#include "rules/game_entry.h"

namespace ravoz {

// How many cards a layout has: 0 two, 1 to 4 four, 5 to 8 six, 9 to 12 eight, 13 to 17 ten. No
// other layout has any.
int matchCardCount(int layout);
std::vector<int> matchLayoutsOf(int cards);

// The places of a layout's cards, from the middle of them all, before the group is scaled. The
// hand of a remote control begins at the first. The record's spacing, if any, is that of the
// plain rows and the pyramid.
std::vector<Vec2> matchLayout(int layout, const CardOptions& cards, const CardTraits& traits);

inline constexpr Size kMatchCard{69, 86};  // before it is scaled

// Lets the record's cards lie in this layout, as large as they fit below the question and above the
// host on every screen.
void layMatchCards(GameEntry& record, int layout, const CardTraits& traits);
// Whether a record with a size or a place of its own keeps to that room.
bool matchCardsFit(const GameEntry& record, const CardTraits& traits);

}  // namespace ravoz
