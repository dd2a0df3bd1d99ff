#pragma once

#include "play/level_game.h"

#include <memory>

namespace ravoz {

// Number cards go into the slots on the message band: an equation, an order or a run.
Dealt<std::unique_ptr<LevelGame>> makeCardSlots(LevelStage& stage);

}  // namespace ravoz
