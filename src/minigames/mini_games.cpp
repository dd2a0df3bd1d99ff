#include "minigames/mini_games.h"

namespace ravoz {

void addMiniGames([[maybe_unused]] GameFactories& factories) {}

}  // namespace ravoz
