/*
 * Measures both rows of a board, shrinks them to the room there is, and turns them into a position
 * and scales for each slot and piece. Boards of cards take a short path with fixed sizes. Puzzle
 * boards go through PuzzleLayout, which takes scales, gaps and heights from the SlotSet, fits the
 * rows by width and then by height, and settles how high they stand. It writes the slots before
 * the pieces, because a held piece may take its scale from a slot already laid out.
 */
#include "rules/minigames/slot_layout.h"

#include <algorithm>
#include <cstddef>
#include <utility>

namespace ravoz {

namespace {

// From the middle of the screen: below a question of two lines, and above the host.
constexpr double kTop = -125, kBottom = 75;
constexpr double kBetweenRows = 14;
constexpr double kBetweenButtons = 400;  // Back and Replay reach down to the slots
constexpr double kOnCard = 0.86;         // of a card, at most, is covered by the picture on it

constexpr double kHighestDigit = 180;
constexpr Size kFlatDigit{75.6, 92.4};

// Things side by side around the middle.
struct Row {
    // The width starts at minus one gap, so that the gap added before the first thing cancels out.
    // Two things 50 wide with a gap of 10 get 25 and 85 in a row 110 wide, which become -30 and 30
    // once half the width is taken off.
    Row(const std::vector<Size>& things, double gap) {
        size.w = -gap;
        for (const Size& thing : things) {
            x.push_back(size.w + gap + thing.w / 2);
            size = {size.w + gap + thing.w, std::max(size.h, thing.h)};
        }
        for (double& one : x) one -= size.w / 2;
    }

    void shrink(double scale) {
        // Rows only ever get smaller. Gaps shrink with the things, and fit gathers the product of
        // all calls.
        if (scale >= 1) return;
        for (double& one : x) one *= scale;
        size = size * scale;
        fit *= scale;
    }

    void shift(double aside) {
        // A row 376 wide has 50 free on either side, so an aside of 80 becomes 50. The lower bound
        // of 0 keeps the limits of the clamp in order. Shrink first, as the free room depends on
        // the final width.
        const double free = std::max((SlotLayout::kRoom - size.w) / 2, 0.0);
        for (double& one : x) one += std::clamp(aside, -free, free);
    }

    std::vector<double> x;
    Size size;
    double fit = 1;  // the scale to which it has shrunk
};

// The first step that reaches the count wins, so steps must ascend and the last must cover the
// longest row. The result refers into the vector, which has to outlive it.
const RowStep& stepFor(const std::vector<RowStep>& steps, std::size_t count) {
    return *std::ranges::find_if(steps,
                                 [&](const RowStep& step) { return step.upTo >= int(count); });
}

// Serves for one make(): it keeps references to its arguments and gives its layout away at the
// end.
class PuzzleLayout {
public:
    PuzzleLayout(const PuzzleSlotsDeal& deal, const GameEntry& record, const SlotTraits& traits,
                 const PuzzleSets& pictures)
        : set_(deal.set),
          board_(deal.board),
          cards_(record.cards),
          traits_(traits),
          pictures_(pictures),
          slotStep_(stepFor(set_.slots.row, board_.slots.size())),
          pieceStep_(stepFor(set_.pieces.row,
                             board_.slots.size() + std::size_t(record.puzzle->incorrectChoices))) {}

    SlotLayout make() {
        Row slots = slotRow(), pieces = pieceRow();
        // Width comes before height, since shrinking to the width also lowers the rows, and the
        // height left over decides the next scale.
        slots.shrink(kBetweenButtons / slots.size.w);
        pieces.shrink(SlotLayout::kRoom / pieces.size.w);
        // Both rows shrink by the same factor here. The path leaves 186 for them together, so
        // heights that add up to 248 are scaled by 0.75.
        const double both = (kBottom - kTop - kBetweenRows) / (slots.size.h + pieces.size.h);
        slots.shrink(both);
        pieces.shrink(both);
        // A row of one blank slides in, and the record may move it aside.
        if (set_.oneOpen) pieces.shift(cards_.offsetX);

        // The question pushes the slots down and they the pieces, as far as the path lets them.
        const double apart = (slots.size.h + pieces.size.h) / 2 + kBetweenRows;
        const double slotRowY = std::max(set_.slots.y, kTop + slots.size.h / 2);
        const double pieceRowY =
            std::min(std::max(set_.pieces.y, slotRowY + apart), kBottom - pieces.size.h / 2);
        // If the bottom stopped the pieces, the slots move back up. Slots 60 high and pieces 126
        // high, wanted at -80 and 50, end at -95 and 12. The slots can't pass kTop, because both
        // heights and the gap were fitted above.
        layout_.slotRowY = std::min(slotRowY, pieceRowY - apart);
        layout_.slotRow = slots.size;
        // placed() multiplies by this, so it has to be set before the slots are written.
        slotFit_ = slots.fit;

        for (std::size_t i = 0; i < board_.slots.size(); ++i) {
            const SlotValue& value = board_.slots[i].value;
            layout_.slots.push_back({slots.x[i], slotSize(value),
                                     scale(set_.slots.scale, value, slotStep_) * slotFit_,
                                     pieceSize(value), placed(value)});
        }
        // With Keys::Slot all pieces share the middle, yet their scale still comes from the full
        // row.
        const bool oneAtATime = set_.keys == SlotSet::Keys::Slot;
        for (std::size_t i = 0; i < board_.pieces.size(); ++i) {
            // atHome is left out of pieceRow(), so it makes the pieces smaller without drawing
            // them closer together.
            const SlotValue& value = board_.pieces[i];
            const double home =
                scale(set_.pieces.scale, value, pieceStep_) * set_.pieces.atHome * pieces.fit;
            layout_.pieces.push_back({{oneAtATime ? 0 : pieces.x[i], pieceRowY},
                                      pieceSize(value),
                                      home,
                                      held(value, home)});
        }
        return std::move(layout_);
    }

private:
    Row slotRow() const {
        std::vector<Size> shown;
        for (const SlotDeal::Slot& slot : board_.slots)
            shown.push_back(slotSize(slot.value) * scale(set_.slots.scale, slot.value, slotStep_));
        return {shown, slotStep_.gap + set_.slots.moreGap};
    }

    Row pieceRow() const {
        std::vector<Size> shown;
        for (const SlotValue& value : board_.pieces)
            shown.push_back(pieceSize(value) * scale(set_.pieces.scale, value, pieceStep_));
        return {shown, pieceStep_.gap + set_.pieces.moreGap};
    }

    // Signs count as 0 and so take the small scale; 10 to 19 take the large one, and 20 and up the
    // third. Only Row and Shape use the factor of the step.
    double scale(const SlotScale& wanted, const SlotValue& value, const RowStep& step) const {
        const int number = std::holds_alternative<int>(value) ? std::get<int>(value) : 0;
        const double own = number < 10 ? wanted.small : number < 20 ? wanted.large : wanted.twenty;
        switch (wanted.times) {
            case SlotScale::Times::One: break;
            case SlotScale::Times::Cards: return own * cards_.scale;
            case SlotScale::Times::Row: return own * step.factor;
            case SlotScale::Times::Shape:
                return own * step.factor * pictureOf(set_, value, pictures_).puzzleSlotsScale;
        }
        return own;
    }

    double placed(const SlotValue& value) const {
        const double slot = scale(set_.slots.scale, value, slotStep_);
        // Without a scale of its own, a placed piece takes that of its slot.
        if (!set_.pieces.placed) return slot * slotFit_;
        double piece = scale(*set_.pieces.placed, value, pieceStep_);
        if (set_.pieces.placedGrowsWithSlot) piece *= slot;
        if (set_.slots.picture == SlotSet::Slots::Picture::Card) {
            // On a card 108 by 132 at scale 0.5, the room is 46.44 by 56.76. A picture 100 by 180
            // is then held to 0.315 by its height. The row's fit comes afterwards, as it shrinks
            // card and picture alike.
            const Size room = set_.slots.size * (slot * kOnCard), size = pieceSize(value);
            piece = std::min({piece, room.w / size.w, room.h / size.h});
        }
        return piece * slotFit_;
    }

    double held(const SlotValue& value, double home) const {
        using Held = SlotSet::Pieces::Held;
        const int* number = std::get_if<int>(&value);
        if (set_.pieces.held == Held::AsAtHome || (number && *number > set_.pieces.growsUpTo))
            return home;
        if (set_.pieces.held == Held::AsPlaced) return set_.pieces.heldTimes * placed(value);
        // A piece that belongs to no slot grows as if for the first one, so its size when held
        // doesn't depend on its being wrong. This reads layout_.slots, which make() has filled by
        // then.
        const auto own = std::ranges::find(board_.slots, value, &SlotDeal::Slot::value);
        const auto slot = own == board_.slots.end() ? 0 : own - board_.slots.begin();
        return set_.pieces.heldTimes * layout_.slots[std::size_t(slot)].scale;
    }

    Size slotSize(const SlotValue& value) const {
        return set_.slots.picture == SlotSet::Slots::Picture::Outline
                   ? pictureOf(set_, value, pictures_).slot
                   : set_.slots.size;
    }

    Size pieceSize(const SlotValue& value) const {
        using Picture = SlotSet::Pieces::Picture;
        // Only this picture differs in size from value to value, and its value must be a number:
        // pictureOf() can't look up a sign.
        if (set_.pieces.picture == Picture::Colourful)
            return pictureOf(set_, value, pictures_).size;
        return set_.pieces.picture == Picture::FlatDigit ? kFlatDigit : traits_.card;
    }

    const SlotSet& set_;
    const SlotDeal& board_;
    const CardOptions& cards_;
    const SlotTraits& traits_;
    const PuzzleSets& pictures_;
    // Declared after set_ and board_, which their initialisers read.
    const RowStep &slotStep_, &pieceStep_;
    double slotFit_ = 1;
    SlotLayout layout_;
};

}  // namespace

SlotLayout layOutCardSlots(const SlotDeal& deal, const GameEntry& record,
                           const SlotTraits& traits) {
    constexpr Size kSlot{65, 79}, kSign{50, 50};
    constexpr double kCardGap = 10, kCardRowY = 35, kPlaced = 0.9;
    const bool many = std::ranges::count(deal.slots, true, &SlotDeal::Slot::open) > 5;
    const double slotScale = many ? 0.9 : 1;
    const Size card = traits.card * slotScale;

    SlotLayout layout;
    std::vector<Size> shown;
    // Signs that are shown from the start keep their size even when many open slots are made
    // smaller.
    for (const SlotDeal::Slot& slot : deal.slots)
        shown.push_back(slot.open ? kSlot * slotScale : kSign);
    const Row slots(shown, many ? 10 : 15);
    layout.slotRow = slots.size;
    // The sizes are already scaled, hence the scale of 1. The filled scale falls once the equation
    // is scaled above 0.9: at 1.2 it is 0.75 of slotScale.
    for (std::size_t i = 0; i < shown.size(); ++i)
        layout.slots.push_back({slots.x[i], shown[i], 1, card,
                                slotScale * kPlaced / std::max(record.equation.scale, kPlaced)});

    const double cardScale = deal.pieces.size() > 3 ? 0.85 : 0.95;
    Row cards(std::vector(deal.pieces.size(), card * cardScale), kCardGap);
    // Eight cards 69 wide at 0.85 would take 539.2 with their gaps, so they shrink to about 0.88.
    // Only then is it known how far the row may move aside.
    cards.shrink(SlotLayout::kRoom / cards.size.w);
    cards.shift(record.cards.offsetX);
    for (const double x : cards.x)
        layout.pieces.push_back(
            {{x, kCardRowY}, card, cardScale * cards.fit, slotScale * cards.fit});
    return layout;
}

SlotLayout layOutPuzzleSlots(const PuzzleSlotsDeal& deal, const GameEntry& record,
                             const SlotTraits& traits, const PuzzleSets& pictures) {
    // record.puzzle must be present, since the piece row counts its incorrectChoices.
    return PuzzleLayout(deal, record, traits, pictures).make();
}

PuzzleSet pictureOf(const SlotSet& set, const SlotValue& value, const PuzzleSets& pictures) {
    const auto number = std::size_t(std::get<int>(value));
    // Shapes count from 1, numbers from 0.
    if (set.task == SlotSet::Task::Shapes) return pictures.shapeSets.at(number - 1);
    // A jigsaw may be larger than a digit that stands among others.
    PuzzleSet picture = pictures.puzzleNumberPictures.at(number);
    // Picture and outline shrink together, or the piece would no longer match its slot. One 240
    // high gets 0.75. The pack's own picture is left as it was, since this is a copy.
    const double fit = std::min(1.0, kHighestDigit / picture.size.h);
    picture.size = picture.size * fit;
    picture.slot = picture.slot * fit;
    return picture;
}

}  // namespace ravoz
