/*
 * Judges a board by elimination: a round holds the rows that can still be built, and each placed
 * piece strikes out those that disagree. A piece may go wherever a remaining row wants its value,
 * so place() after fits() leaves at least one row for row() to return.
 */
#include "rules/minigames/slot_round.h"

#include <algorithm>
#include <cassert>
#include <utility>

#include "rules/draw.h"

namespace ravoz {

SlotDeal equationSlots(const Calculation& c) {
    const bool plus = c.sign == Sign::Plus;
    // A difference swaps what is taken away with the result: 8 - 3 = 5 gives 8 - 5 = 3.
    const Calculation twin =
        plus ? Calculation{c.second, c.sign, c.first} : Calculation{c.first, c.sign, c.result()};
    const SlotValue sign = plus ? SlotSign::Plus : SlotSign::Minus, equals = SlotSign::Equals;
    SlotDeal deal;
    for (const Calculation& way : {c, twin}) {
        deal.alsoRight.push_back({way.first, sign, way.second, equals, way.result()});
        deal.alsoRight.push_back({way.result(), equals, way.first, sign, way.second});
    }
    for (const SlotValue& value : deal.alsoRight.front()) deal.slots.push_back({value});
    return deal;
}

void keepFromFront(SlotDeal& deal, Rng& rng) {
    const SlotRound round(deal);
    std::vector<std::size_t> others;
    for (std::size_t i = 0; i < deal.pieces.size(); ++i)
        if (!round.fits(i, 0)) others.push_back(i);
    // If all pieces fit the first slot, the order stays.
    if (!others.empty() && round.fits(0, 0))
        std::swap(deal.pieces.front(), deal.pieces[rng.pick(others)]);
}

SlotRound::SlotRound(SlotDeal deal) : deal_(std::move(deal)), pieceIn_(deal_.slots.size()) {
    SlotRow own;
    for (const SlotDeal::Slot& slot : deal_.slots) own.push_back(slot.value);
    possible_.push_back(std::move(own));
    possible_.insert(possible_.end(), deal_.alsoRight.begin(), deal_.alsoRight.end());
    // Values shown from the start rule out rows too: a fixed plus in the second slot drops 8 = 3 +
    // 5.
    for (std::size_t slot = 0; slot < deal_.slots.size(); ++slot)
        if (!deal_.slots[slot].open) keepThoseWith(deal_.slots[slot].value, slot);
}

void SlotRound::keepThoseWith(const SlotValue& value, std::size_t slot) {
    // Rows are read by slot, so each must be as long as the board.
    std::erase_if(possible_, [&](const SlotRow& row) { return row[slot] != value; });
}

bool SlotRound::fits(std::size_t piece, std::size_t slot) const {
    // A piece can be used once, but another of the same value still counts.
    return isFree(slot) && !contains(pieceIn_, piece) &&
           std::ranges::any_of(
               possible_, [&](const SlotRow& row) { return row[slot] == deal_.pieces[piece]; });
}

void SlotRound::place(std::size_t piece, std::size_t slot) {
    assert(fits(piece, slot));
    pieceIn_[slot] = piece;
    keepThoseWith(deal_.pieces[piece], slot);
}

bool SlotRound::complete() const {
    for (std::size_t slot = 0; slot < pieceIn_.size(); ++slot)
        if (isFree(slot)) return false;
    return true;
}

}  // namespace ravoz
