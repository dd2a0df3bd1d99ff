#pragma once

#include <string>
#include <vector>

#include "content/content_file.h"
#include "content/pack_content.h"
#include "content/tables/characters.h"
#include "content/tables/level_details.h"

namespace ravoz {

// Why a game cannot be played in a pack; empty when it can. Looks at the record alone.
std::vector<std::string> mistakesOf(const GameEntry& game, PackId pack);

// Whether the levels and the random levels of a pack hold together.
void checkPack(const PackContent& pack, Mistakes& mistakes);

// Whether the shared tables and the hosts' table have all that a pack's levels name.
void checkPack(const PackContent& pack, const LevelDetails& details, const Characters& hosts,
               Mistakes& mistakes);

}  // namespace ravoz
