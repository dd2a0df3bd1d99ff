#pragma once

#include "content/notation/game_parts.h"
#include "rules/game_entry.h"
#include "rules/pack_id.h"

namespace ravoz {

// Fills `game` as the code of `parts` wants it, and takes what stands behind the code from it into
// the suffix. How the game looks is not its business. What is wrong goes into `reasons`.
void makeGame(GameParts& parts, PackId pack, GameEntry& game, Reasons& reasons);

}  // namespace ravoz
