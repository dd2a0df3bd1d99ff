#pragma once

#include "play/level_game.h"

#include <memory>

namespace ravoz {

// Digits, numbers, shapes or cards go to the slots that they belong in, after a little show.
Dealt<std::unique_ptr<LevelGame>> makePuzzleSlots(LevelStage& stage);

}  // namespace ravoz
