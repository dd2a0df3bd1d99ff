#pragma once

#include "play/level_game.h"

namespace ravoz {

void addMiniGames(GameFactories& factories);

}  // namespace ravoz
