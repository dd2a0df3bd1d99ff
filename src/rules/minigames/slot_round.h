#pragma once

#include <cstddef>
#include <optional>
#include <variant>
#include <vector>

#include "rules/calculation.h"
#include "rules/rng.h"

namespace ravoz {

enum class SlotSign { Plus, Minus, Equals };

// What a slot asks for and a piece carries: a number, a shape's place in its list (from 1), or a
// sign of an equation.
using SlotValue = std::variant<int, SlotSign>;
using SlotRow = std::vector<SlotValue>;

// The board of both slot games: a row of slots, and below it the pieces for the open ones, with
// some that fit nowhere.
struct SlotDeal {
    struct Slot {
        SlotValue value;
        bool open = true;  // else it shows its value from the start
    };
    std::vector<Slot> slots;
    std::vector<SlotValue> pieces{};   // from left to right
    std::vector<SlotRow> alsoRight{};  // rows that may be built as well as the slots' own
};

// The five slots of a true equation, all open. 3 + 5 = 8 may also be built as 5 + 3 = 8, 8 = 3 + 5
// and 8 = 5 + 3.
SlotDeal equationSlots(const Calculation& calculation);

// If the first piece fits the first slot, it changes places with one that doesn't.
void keepFromFront(SlotDeal& deal, Rng& rng);

// One game on such a board. It judges fingers and remotes alike.
class SlotRound {
public:
    explicit SlotRound(SlotDeal deal);

    const SlotDeal& deal() const { return deal_; }

    bool isFree(std::size_t slot) const { return deal_.slots[slot].open && !pieceIn_[slot]; }
    bool fits(std::size_t piece, std::size_t slot) const;
    void place(std::size_t piece, std::size_t slot);  // it must fit
    bool complete() const;

    // What the row reads once it is complete, as the child has built it.
    const SlotRow& row() const { return possible_.front(); }

private:
    void keepThoseWith(const SlotValue& value, std::size_t slot);

    SlotDeal deal_;
    std::vector<SlotRow> possible_;                    // the right rows that can still be built
    std::vector<std::optional<std::size_t>> pieceIn_;  // by slot
};

}  // namespace ravoz
