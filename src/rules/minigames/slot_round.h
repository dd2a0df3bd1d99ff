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

// The board of both slot games: a row of slots, and below it the pieces for the open ones, with
// some that fit nowhere.
struct SlotDeal {
    struct Slot {
        SlotValue value;
        std::optional<SlotValue> secondID{};  // fits as well: 3 + 5 may be built as 5 + 3
        bool open = true;                     // else it shows its value from the start

        bool fits(const SlotValue& piece) const { return piece == value || piece == secondID; }
    };
    std::vector<Slot> slots;
    std::vector<SlotValue> pieces;  // from left to right
};

// The five slots of a true equation, all open. The two parts of the total may change places.
std::vector<SlotDeal::Slot> equationSlots(const Calculation& calculation);

// If the first of `pieces` fits `slot`, it changes places with one that doesn't.
void keepFromFront(std::vector<SlotValue>& pieces, const SlotDeal::Slot& slot, Rng& rng);

// One game on such a board. It judges fingers and remotes alike.
class SlotRound {
public:
    explicit SlotRound(SlotDeal deal);

    const SlotDeal& deal() const { return deal_; }

    bool isFree(std::size_t slot) const { return deal_.slots[slot].open && !pieceIn_[slot]; }
    bool fits(std::size_t piece, std::size_t slot) const;
    void place(std::size_t piece, std::size_t slot);  // it must fit
    bool complete() const;

    // What the row reads, as the child has built it.
    std::vector<SlotValue> row() const;

private:
    SlotDeal deal_;
    std::vector<std::optional<std::size_t>> pieceIn_;  // by slot
};

}  // namespace ravoz
