#pragma once

#include <chrono>
#include <cstddef>
#include <vector>

#include "rules/instruction.h"
#include "rules/lines.h"
#include "rules/minigames/puzzle_set.h"
#include "rules/minigames/puzzle_slots.h"

// What the slot games write and say, and when.
namespace ravoz {

// A number, or a sign.
Speech speakValue(const SlotValue& value);

// ---- Number cards

Lines cardSlotsQuestion(const QuestionsOptions& options);
Instruction cardSlotsInstruction(const QuestionsOptions& options);
Speech readFullEquation(const std::vector<SlotValue>& row);

// ---- Puzzle slots

Lines puzzleSlotsQuestion(const PuzzleSlotsDeal& deal);
// `firstPlay`: the long instruction is still to be heard.
Instruction puzzleSlotsInstruction(const PuzzleSlotsDeal& deal, bool firstPlay);

// What a piece is called. Once placed, a digit of several is followed by what it counts: "three"
// "hundreds".
Speech speakPiece(const PuzzleSlotsDeal& deal, const SlotValue& value, const PuzzleSets& pictures);
Speech speakPlaced(const PuzzleSlotsDeal& deal, const SlotValue& value, std::size_t slot,
                   const PuzzleSets& pictures);

// When each slot pops up, and what is said as they have.
struct SlotShow {
    static constexpr std::chrono::milliseconds kPop{100};
    std::vector<std::chrono::milliseconds> pops;
    Speech speech;
};
SlotShow showOf(const PuzzleSlotsDeal& deal, const PuzzleSets& pictures);  // at the start
SlotShow readRow(const SlotDeal& board);                                   // of numbers, at the end

}  // namespace ravoz
