#pragma once

#include <vector>

#include "geometry/geometry.h"
#include "rules/game_entry.h"
#include "rules/minigames/puzzle_set.h"
#include "rules/minigames/puzzle_slots.h"

namespace ravoz {

// Where the slots and the pieces of a board stand, and how large. A row that would leave the
// narrowest screen, or reach into the question or the other row, is made smaller.
struct SlotLayout {
    static constexpr double kRoom = 476;

    struct Slot {
        double x = 0;  // from the middle of its row
        Size size;
        double scale = 1;
        Size piece;         // that belongs in it
        double filled = 1;  // the scale of that piece there
    };
    struct Piece {
        Vec2 at;  // from the middle of the screen
        Size size;
        double home = 1, held = 1;  // scales
    };
    std::vector<Slot> slots;
    std::vector<Piece> pieces;
    double slotRowY = 0;  // from the middle of the screen
    Size slotRow;
};

// The slot row stands on the message band, which gives it its place and fits it.
SlotLayout layOutCardSlots(const SlotDeal& deal, const GameEntry& record, const SlotTraits& traits);

SlotLayout layOutPuzzleSlots(const PuzzleSlotsDeal& deal, const GameEntry& record,
                             const SlotTraits& traits, const PuzzleSets& pictures);

// The colourful picture of a number or a shape, with its outline.
PuzzleSet pictureOf(const SlotSet& set, const SlotValue& value, const PuzzleSets& pictures);

}  // namespace ravoz
