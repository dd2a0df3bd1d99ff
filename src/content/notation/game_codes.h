#pragma once

#include "content/notation/game_parts.h"
#include "rules/game_entry.h"
#include "rules/pack_id.h"

namespace ravoz {

// Fills `game` as the code of `parts` wants it, and takes what stands behind the code from it into
// the suffix. How the game looks is not its business. What is wrong goes into `reasons`.
void makeGame(GameParts& parts, PackId pack, GameEntry& game, Reasons& reasons);

// Whether a line can begin with this word, or have it as its kind, as in "name shape".
bool isCode(std::string_view word);
bool isKind(std::string_view word);

}  // namespace ravoz
