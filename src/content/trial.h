#pragma once

#include "content/tables/mini_game_tables.h"
#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/image_sets.h"
#include "rules/pack_id.h"

namespace ravoz {

// Enough for what comes by turns, such as adding and taking away.
constexpr int kTrialDeals = 4;

// Deals a game a few times, as a level of the pack would. So the rules alone know what can be
// played, and what they refuse is told when the pack loads, not skipped in front of a child.
Dealt<void> tryOut(const GameEntry& record, PackId pack, const ImageSets& sets,
                   const MiniGameTables& tables);

}  // namespace ravoz
