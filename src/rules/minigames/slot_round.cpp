#include "rules/minigames/slot_round.h"

#include <cassert>
#include <utility>

#include "rules/draw.h"

namespace ravoz {

std::vector<SlotDeal::Slot> equationSlots(const Calculation& calculation) {
    const bool plus = calculation.sign == Sign::Plus;
    std::vector<SlotDeal::Slot> slots{{calculation.first},
                                      {plus ? SlotSign::Plus : SlotSign::Minus},
                                      {calculation.second},
                                      {SlotSign::Equals},
                                      {calculation.result()}};
    SlotDeal::Slot &part = slots[2], &otherPart = slots[plus ? 0 : 4];
    part.secondID = otherPart.value;
    otherPart.secondID = part.value;
    return slots;
}

void keepFromFront(std::vector<SlotValue>& pieces, const SlotDeal::Slot& slot, Rng& rng) {
    std::vector<std::size_t> others;
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (!slot.fits(pieces[i])) others.push_back(i);
    if (!others.empty() && slot.fits(pieces.front()))
        std::swap(pieces.front(), pieces[rng.pick(others)]);
}

SlotRound::SlotRound(SlotDeal deal) : deal_(std::move(deal)), pieceIn_(deal_.slots.size()) {}

bool SlotRound::fits(std::size_t piece, std::size_t slot) const {
    return isFree(slot) && !contains(pieceIn_, piece) &&
           deal_.slots[slot].fits(deal_.pieces[piece]);
}

void SlotRound::place(std::size_t piece, std::size_t slot) {
    assert(fits(piece, slot));
    pieceIn_[slot] = piece;
}

bool SlotRound::complete() const {
    for (std::size_t slot = 0; slot < pieceIn_.size(); ++slot)
        if (isFree(slot)) return false;
    return true;
}

std::vector<SlotValue> SlotRound::row() const {
    std::vector<SlotValue> values;
    for (std::size_t slot = 0; slot < pieceIn_.size(); ++slot)
        values.push_back(pieceIn_[slot] ? deal_.pieces[*pieceIn_[slot]] : deal_.slots[slot].value);
    return values;
}

}  // namespace ravoz
