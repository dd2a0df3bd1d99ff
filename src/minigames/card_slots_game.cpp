/*
 * Plays the game in which number cards fill a row of slots on the band. `makeCardSlots` deals
 * first and passes on the error if that fails; otherwise the constructor builds the row and the
 * cards, and then lets touch and hand in by timers. `SlotGame` is the base for the placing, while
 * this class supplies the names of the values and the finale, in which an equation is read aloud
 * before the band leaves.
 */
#include "minigames/mini_games.h"
#include "minigames/slot_game.h"
#include "play/games/board_view.h"
#include "rules/minigames/card_slots.h"
#include "rules/minigames/slot_words.h"

#include <string>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kTouches{500}, kFull{1000}, kAdmired{1200};
constexpr std::chrono::milliseconds kBreath{250};  // between the last number and the whole equation
constexpr Vec2 kHand{0.37, 0.5};
constexpr double kPickedGrows = 1.5, kPickedStays = 1.15;

// A number gets the blank card whatever its value, so the row doesn't tell which card belongs
// where.
std::string pictureOf(const SlotValue& value) {
    const auto* sign = std::get_if<SlotSign>(&value);
    if (!sign) return "UI/blankCard";
    return *sign == SlotSign::Plus ? "plus" : *sign == SlotSign::Minus ? "minus" : "equals";
}

// "Build the equation." "Put the numbers in order." Number cards slide in below a row of empty
// slots on the band.
class CardSlotsGame final : public SlotGame {
public:
    CardSlotsGame(LevelStage& stage, const SlotDeal& deal)
        : SlotGame(stage, {.keys = Mover::Keys::ThingThenPlace, .drift = {-8, -2}},
                   {.time = 350ms, .landing = 0ms}, deal,
                   layOutCardSlots(deal, stage.record, slotTraits(stage.traits.pack))),
          options_(*stage.record.questions),
          band_(stage) {
        buildCardSlots();
        showCardSlots();
    }

private:
    void buildCardSlots() {
        const SlotDeal& deal = round_.deal();
        Group& row = band_.room(layout_.slotRow);
        for (std::size_t i = 0; i < deal.slots.size(); ++i) {
            const auto picture = std::make_shared<Picture>(
                "Images/" + pictureOf(deal.slots[i].value) + ".png", layout_.slots[i].size);
            addSlot(row, picture, kHand).covered = {picture};
        }
        // Pieces have to be numbers: `std::get<int>` throws on a sign.
        for (const SlotValue& value : deal.pieces)
            addPiece(NumberFace{std::get<int>(value)}, kHand, kPickedGrows, kPickedStays);
    }

    void showCardSlots() {
        for (std::size_t card = 0; card < pieces_.size(); ++card) slideIn(card);
        stage_.writeQuestion(cardSlotsQuestion(options_));
        stage_.instruct(cardSlotsInstruction(options_));
        scope_.after(kTouches, [this] { mover_.open(); });
        scope_.after(kSlide, [this] { mover_.bringHand(); });
    }

    Speech nameOf(const SlotValue& value) const override { return speakValue(value); }

    void finale() override {
        // An order or a run is over 1000 + 1200 ms after this call. An equation also waits for
        // quiet and for its reading, and `toSay` is asked after `say` so that it counts that
        // reading.
        scope_.after(kFull, [this] {
            if (!options_.isEquation) return finishCardSlots(0ms);
            whenQuiet([this] {
                stage_.say(afterPause(kBreath, readFullEquation(round_.row())));
                finishCardSlots(stage_.toSay());
            });
        });
    }

    void finishCardSlots(Millis wait) {
        scope_.after(wait + kAdmired, [this] {
            band_.leave();
            clapAndFinish();
        });
    }

    // A reference and no copy: the record must have its questions, and they must outlive the game.
    const QuestionsOptions& options_;
    BoardView band_;
};

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeCardSlots(LevelStage& stage) {
    const Dealt<SlotDeal> deal = dealCardSlots(stage.record, stage.game.rng);
    if (!deal) return std::unexpected(deal.error());
    return std::make_unique<CardSlotsGame>(stage, *deal);
}

}  // namespace ravoz
