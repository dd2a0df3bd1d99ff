#pragma once

#include "fx/particles.h"

namespace ravoz {

// The way into a level and back, which the map and the calendar share.

inline constexpr Millis kWhiteComes{700};
inline constexpr Millis kLevelGone{500};  // after it has begun to close

// The harp with which a level begins.
void ringForLevel(Game& game, bool touched);
// The music fades and a white layer covers the screen. Then `covered` hides what lies under it,
// `visit` ends, and the level is entered.
void handOver(Game& game, Scope& visit, const LevelStart& start, Action covered);
// Thrown where a won level gets its mark.
Emitter confettiAt(Vec2 place);

}  // namespace ravoz
