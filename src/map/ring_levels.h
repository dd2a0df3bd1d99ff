#pragma once

#include "app/game.h"

namespace ravoz {

// Which random level a slot of the active pack's ring plays. It is drawn once, unlike those of the
// three slots before where the pack has enough of them, and stays for good.
int ringLevel(Game& game, int slot);

}  // namespace ravoz
