#pragma once

#include "play/level_game.h"

namespace ravoz {

// The games of cards: pairs, equations, rows with a gap, grids and all questions.
void addBuiltInGames(GameFactories& factories);

}  // namespace ravoz
