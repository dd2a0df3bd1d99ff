#pragma once

#include "play/level_game.h"

namespace ravoz {

// Things pop up on the ground, and the child puts them into a basket: all of them, counting, or
// those whose numbers are even, odd, greater or less than another.
Dealt<std::unique_ptr<LevelGame>> makeBasketGame(LevelStage& stage);

}  // namespace ravoz
