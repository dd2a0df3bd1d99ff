#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/minigames/slot_round.h"
#include "rules/minigames/slot_sets.h"
#include "rules/rng.h"

namespace ravoz {

// What the puzzle slots remember for the whole run.
struct SlotRunMemory {
    std::optional<int> prevSlotNum, prevSlotsEquationAnswer;
};

// The numbers that have been built in a level.
struct SlotLevelMemory {
    std::vector<int> usedSlotPuzzleNums;
};

struct PuzzleSlotsDeal {
    SlotSet set;
    SlotDeal board;
    int puzzleNumber = 0;  // whose digits are the slots, in the sets that build a number
    // By piece, the slot that it is shown in; none for those that fit nowhere.
    std::vector<std::optional<std::size_t>> hasSlot{};
    bool asksForNext = false;  // of a run with one blank; else for what is missing
};

struct PuzzleSlotsDraw {
    const GameEntry& record;
    const SlotTraits& traits;
    int numShapes;  // in the pack's list
    SlotRunMemory& run;
    SlotLevelMemory& level;
    Rng& rng;
    bool remote = false;
};

// A record is refused always or never: of all that it allows, what can be shown is dealt.
Dealt<PuzzleSlotsDeal> dealPuzzleSlots(const PuzzleSlotsDraw& draw);

}  // namespace ravoz
