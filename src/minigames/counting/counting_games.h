#pragma once

#include "play/level_game.h"

#include <memory>

namespace ravoz {

// The games by which the youngest learn to count.
Dealt<std::unique_ptr<LevelGame>> makeTouchCounting(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeBubbleCounting(LevelStage& stage);
Dealt<std::unique_ptr<LevelGame>> makeTouchTheNumber(LevelStage& stage);

}  // namespace ravoz
