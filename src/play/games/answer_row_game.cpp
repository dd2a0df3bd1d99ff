/*
 * Runs a question answered by picking from a row of cards under a board. The constructor draws the
 * board, unless one was handed over, lays the cards and has the question written and spoken. Each
 * pick is judged by the round, whose answer leads to wrong() or right(), and the last right card
 * goes on to end() and finish(). The steps in between are timers on the scope, counted from the
 * pick. On the way out the board may be left in the level's memory for the next question.
 */
#include "play/games/answer_row_game.h"

#include "rules/answer_row.h"
#include "rules/questions/questions.h"

#include <utility>

namespace ravoz {

namespace {

// From the pick on.
constexpr Millis kSettled{200}, kFly{350}, kLand{500};

}  // namespace

AnswerRowGame::AnswerRowGame(LevelStage& stage, QuestionRound round,
                             std::shared_ptr<BoardView> kept)
    : CardGame(stage, Touches::OneByOne), round_(std::move(round)) {
    board_ = std::move(kept);
    if (!board_) {
        board_ = std::make_shared<BoardView>(stage);
        board_->draw(round_.board);
    }
    const Size size = cardSize();
    const CardOptions& cards = stage.record.cards;
    pitch_ = round_.pitch && !cards.spacing ? *round_.pitch * cards.scale : pitch(size);
    // The places are read unchecked below, which relies on every choice still standing when the
    // game is built.
    const auto all = places();
    for (std::size_t i = 0; i < all.size(); ++i)
        lay(size, *all[i]).drawFace(round_.choices[i].face);
    letItemsSpeak();
    enter();
    stage.writeQuestion(round_.lines);
    stage.instruct(round_.instruction);
}

Size AnswerRowGame::cardSize() const {
    const double scale = stage_.record.cards.scale * round_.cardScale;
    if (round_.kind == QuestionKind::TrueFalse) {
        const auto& wide = stage_.traits.questions.trueFalse;
        return Size{wide.width, wide.height} * scale;
    }
    return (stage_.record.cards.rotation == 90 ? Size{kCard.h, kCard.w} : kCard) * scale;
}

// In some packs a touch on a thing in a row says what it is.
void AnswerRowGame::letItemsSpeak() {
    const auto* row = std::get_if<ItemRow>(&round_.board);
    if (!row) return;
    // The blank and items without speech get no touch handler. The speech is copied into the
    // handler, so it doesn't hang on the row.
    for (std::size_t i = 0; i < row->items.size(); ++i)
        if (i != row->blank && !row->items[i].speech.empty())
            scope_.onTouch(board_->item(i),
                           [this, speech = row->items[i].speech](const TouchEvent& touch) {
                               if (touch.began() && stage_.inputOpen()) stage_.say(speech);
                               return true;
                           });
}

std::vector<std::optional<Vec2>> AnswerRowGame::places() const {
    std::vector<bool> standing;
    // Only a wrong card that was taken gives up its place; a right one keeps it. With the second
    // of four taken wrongly, the list is true, false, true, true.
    for (const Choice& choice : round_.choices) standing.push_back(!choice.taken || choice.right);
    return answerPlaces(standing, pitch_, rowPitch());
}

void AnswerRowGame::pick(std::size_t index) {
    const Pick pick = round_.pick(index);
    if (pick == Pick::Ignored) return;
    if (pick == Pick::Wrong) return wrong(index);
    right(index, pick == Pick::Won);
}

void AnswerRowGame::wrong(std::size_t index) {
    // Here the card neither falls nor closes a gap, and the pick is never begun, so there is
    // nothing to go on from.
    if (round_.wrongStays) return stage_.buzz();
    beginPick();
    stage_.buzz();
    motion_.fall(card(index));
    const Millis closeUpAfter(stage_.traits.questions.closeUpAfter);
    // places() is worked out when the timer fires, so it takes in whatever has been taken by then.
    closingUp_ = scope_.after(closeUpAfter, [this] { closeUp(places()); });
    goOn(closeUpAfter + 150ms);
}

void AnswerRowGame::right(std::size_t index, bool won) {
    beginPick();
    found_.push_back(&card(index));
    if (round_.kind != QuestionKind::Sequence) stage_.gameIconChangeFace();
    readOut(index, round_);
    if (won) {
        stage_.answered();
        // A close-up still waiting from an earlier wrong pick would move the cards during the
        // ending.
        closingUp_.cancel();
        return end(index);
    }
    scope_.after(kSettled, [this, index] { motion_.startFloat(card(index)); });
    goOn(kSettled + 50ms);
}

// Counted from the pick: at 200 ms the card rises or all found cards hop, at 350 a flying card
// sets off, at 500 it lands or they burst, and winDelay later the game finishes.
void AnswerRowGame::end(std::size_t last) {
    const bool flies = round_.ending == Ending::FlyToBlank;
    scope_.after(kSettled, [this, flies, last] {
        if (!flies) return motion_.hop(found_);
        stage_.game.sounds.play("cardHopSound", channel::kHop);
        motion_.rise(card(last));
    });
    if (flies) scope_.after(kFly, [this, last] { motion_.flyTo(card(last), board_->blank()); });
    scope_.after(kLand, [this, flies, last] {
        if (flies) {
            // The blank is hidden as the card arrives, so that the card takes its place.
            board_->fill();
            stage_.effects.starBurst(card(last).node().toStage());
            stage_.game.sounds.play("explodeSound", channel::kBurst);
            if (round_.kind == QuestionKind::Sequence)
                stage_.game.sounds.play("shortClapSound", channel::kClap);
        } else {
            motion_.burst(found_);
            if (round_.ending == Ending::ShowHidden) board_->showHidden();
        }
        fadeOthers(150ms);
    });
    scope_.after(kLand + Millis(round_.winDelay), [this] { finish(); });
}

void AnswerRowGame::finish() {
    // The next question may be about the same things: then they stay where they are.
    if (stage_.next && keepsBoard(*stage_.next, stage_.runMemory.questions))
        stage_.levelMemory.board = std::move(board_);
    win(round_.kind != QuestionKind::Sequence);
}

}  // namespace ravoz
