#pragma once

#include <string>
#include <vector>

#include "content/content_file.h"
#include "content/pack_content.h"
#include "content/tables/characters.h"
#include "content/tables/level_details.h"

namespace ravoz {

// Whether a game may stand in a pool: some only make sense at their place in a level.
bool canBeDrawn(const GameEntry& game);

// Whether a random level finds every game that it could draw.
void checkDraws(const RandomLevelEntry& level, const RandomGamePools& pools,
                const std::vector<std::string>& surprises, Mistakes& mistakes);

// Whether the levels and the random levels of a pack hold together.
void checkPack(const PackContent& pack, Mistakes& mistakes);

// Whether the shared tables and the hosts' table have all that a pack's levels name.
void checkPack(const PackContent& pack, const LevelDetails& details, const Characters& hosts,
               Mistakes& mistakes);

}  // namespace ravoz
