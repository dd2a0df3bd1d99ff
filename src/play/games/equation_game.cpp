/*
 * Plays a level in which picked cards fill the blanks of an equation or add up to a total. pick
 * lets round_ judge the card, and then a wrong one falls, while a right one flies to its blank on
 * the board or floats in its row. The steps are timers counted from the pick, so their delays have
 * to fit the lengths of the motions. A pick that doesn't complete the equation ends in goOn, set
 * later than its other timed steps there; one that completes it leads to win instead.
 */
#include "play/games/equation_game.h"

#include "app/tunables.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr double kPopped = 1.5, kLifted = 1.15;
// From the pick on.
constexpr Millis kRise{200}, kFly{350}, kLand{500};

}  // namespace

Dealt<std::unique_ptr<LevelGame>> EquationGame::make(LevelStage& stage) {
    Game& game = stage.game;
    auto deal = dealEquation(stage.record, stage.traits, game.details.imageSets,
                             stage.runMemory.equations, game.rng);
    if (!deal) return std::unexpected(deal.error());
    auto made = std::make_unique<EquationGame>(stage, std::move(*deal));
    // The deal has been moved into the game, so the equation is read back from its round.
    const Equation& equation = made->round_.equation();
    stage.writeQuestion(equationLines(stage.record, equation));
    stage.instruct(equationInstruction(equation, stage.traits.questions));
    return made;
}

// The question comes first, because its total and numbers are what the cards are dealt for. If
// either step fails, its error is returned before a game is made or anything is written.
Dealt<std::unique_ptr<LevelGame>> EquationGame::makeSum(LevelStage& stage) {
    Game& game = stage.game;
    const ImageSets& sets = game.details.imageSets;
    auto question = makeSumQuestion(
        {stage.record, stage.traits, sets, stage.runMemory.questions, game.rng, stage.remote()});
    if (!question) return std::unexpected(question.error());
    auto deal = dealSum(question->total, question->numbers, stage.record, stage.traits, sets,
                        stage.runMemory.equations, game.rng);
    if (!deal) return std::unexpected(deal.error());
    auto made = std::make_unique<EquationGame>(stage, std::move(*deal));
    stage.writeQuestion(question->lines);
    stage.instruct(std::move(question->instruction));
    return made;
}

// The order of the members in the class matters: stayInRow_ must be read from the deal before
// round_ takes it over, and blanks_ needs a finished round_.
EquationGame::EquationGame(LevelStage& stage, EquationDeal deal)
    : CardGame(stage, Touches::AtAnyTime),
      stayInRow_(deal.picksStayInRow),
      round_(std::move(deal), stage.traits.cards),
      blanks_(round_.equation().blanks()) {
    if (!stayInRow_) {
        board_ = std::make_shared<BoardView>(stage);
        const bool dotted = stage.record.cards.category == CardKind::NumbersDots;
        board_->draw(round_.equation(), dotted ? &stage.game.details.imageSets.dotImages : nullptr);
    }
    const Size size = kCard * stage.record.cards.scale;
    pitch_ = pitch(size);
    const auto places = round_.places(pitch_, rowPitch());
    for (std::size_t i = 0; i < places.size(); ++i)
        lay(size, *places[i]).drawFace(round_.cards()[i].face);
    enter();
}

void EquationGame::pick(std::size_t index) {
    const ChoiceRound::Judgement judgement = round_.pick(int(index));
    using enum ChoiceRound::Judgement::Kind;
    if (judgement.kind == Ignored) return;
    beginPick();
    stage_.closeInput();  // the instruction waits, further touches don't
    stage_.game.sounds.play("flipSound", channel::kFlip);
    switch (judgement.kind) {
        case Right: return right(index, judgement);
        case Wrong:
            stage_.buzz();
            motion_.fall(card(index));
            // The row closes up when the fall is over, 500 ms after the pick, and the game goes on
            // 150 ms later.
            scope_.after(CardMotion::kFall, [this] { closeUp(); });
            return goOn(CardMotion::kFall + 150ms);
        default: return goOn(150ms);  // it fits a later blank
    }
}

void EquationGame::closeUp() { CardGame::closeUp(round_.places(pitch_, rowPitch())); }

void EquationGame::right(std::size_t index, ChoiceRound::Judgement judgement) {
    card(index).node().toFront();
    card(index).castShadow();
    motion_.grow(card(index), kPopped, Ease::inExpo);
    // A sum that is shown nowhere is read to everybody.
    const bool readsAll =
        judgement.completes && (stayInRow_ || stage_.traits.questions.readsEquations);
    scope_.after(kSpeak, [this, index, readsAll] {
        stage_.stopSaying();
        stage_.say(readsAll ? speakEquation(round_.equation()) : round_.cards()[index].speech);
        motion_.grow(card(index), kLifted, Ease::outExpo);
    });
    if (stayInRow_) {
        keep(index, judgement.completes);
    } else {
        // Turns a place in the equation into the number of its blank on the board: with blanks_
        // {0, 4}, place 4 is blank 1. blanks_ dates from the start, so the numbers hold however
        // many have been filled since.
        const auto blank = std::ranges::find(blanks_, judgement.place) - blanks_.begin();
        fly(index, std::size_t(blank), judgement.completes);
    }
    if (!judgement.completes) return;
    stage_.answered();
    // This too counts from the pick, not from the moment the card lands.
    scope_.after(tunables::timeToShowWin, [this] { win(stayInRow_); });
}

// The times interlock: the card rises from 200 to 350 ms, flies from 350 to 500 ms, and the blank
// is filled at 500 ms, just as it arrives. Changing kHalfHop means changing kFly and kLand as
// well.
void EquationGame::fly(std::size_t index, std::size_t blank, bool completes) {
    scope_.after(kRise, [this, index] {
        stage_.game.sounds.play("cardHopSound", channel::kHop);
        motion_.rise(card(index));
    });
    scope_.after(kFly, [this, index, blank] { motion_.flyTo(card(index), board_->blank(blank)); });
    scope_.after(kLand, [this, index, blank, completes] {
        board_->fill(blank);
        card(index).dropShadow();
        stage_.effects.starBurst(card(index).node().toStage());
        stage_.game.sounds.play("explodeSound", channel::kBurst);
        stage_.game.sounds.play("shortClapSound", channel::kClap);
        completes ? fadeOthers(150ms) : closeUp();
    });
    if (!completes) goOn(kLand + 150ms);
}

void EquationGame::keep(std::size_t index, bool completes) {
    found_.push_back(&card(index));
    if (!completes) {
        scope_.after(kRise, [this, index] {
            // Asked when the timer fires, not at the pick, so that no card starts to float once
            // the blanks are filled.
            if (!round_.equation().blanks().empty()) motion_.startFloat(card(index));
        });
        return goOn(kRise + 50ms);
    }
    // The hop starts at 200 ms and takes 300 ms, so the burst at kLand comes as the cards are down
    // again. The hop also ends their floating.
    scope_.after(kRise, [this] { motion_.hop(found_); });
    scope_.after(kLand, [this] {
        motion_.burst(found_);
        fadeOthers(150ms);
    });
}

}  // namespace ravoz
