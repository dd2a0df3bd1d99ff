#pragma once

#include "app/game.h"

namespace ravoz {

// How long the map and the grade chooser take to come and to go.
inline constexpr Millis kScreenSlides{700};

// Brings the map or the grade chooser onto the screen, from wherever its layer stands. `arrived`
// may let it take input.
void slideIn(Scope& scope, const NodeRef& layer, Action arrived);
// On a screen that is about to take input.
void showBackButton(Game& game, Scope& scope);
// The screen takes input from now on.
void letChoose(Game& game);

}  // namespace ravoz
