#pragma once

#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/minigames/slot_round.h"
#include "rules/rng.h"

namespace ravoz {

// Number cards for an equation, for numbers in their order, or for a run whose first number lies
// in the record's range. The signs of an equation are slots that are not open.
Dealt<SlotDeal> dealCardSlots(const GameEntry& record, Rng& rng);

}  // namespace ravoz
