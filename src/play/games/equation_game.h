#pragma once

#include "play/games/card_game.h"
#include "rules/equations/choice_round.h"
#include "rules/questions/questions.h"

namespace ravoz {

// An equation with blanks that cards fill, or a question for numbers that add up. Those float in
// their row until the last one is found.
class EquationGame : public CardGame {
public:
    static Dealt<std::unique_ptr<LevelGame>> make(LevelStage& stage);
    static Dealt<std::unique_ptr<LevelGame>> makeSum(LevelStage& stage);

    EquationGame(LevelStage& stage, EquationDeal deal);

    void pick(std::size_t card) override;
    bool isRight(std::size_t card) const override { return round_.isRight(int(card)); }

protected:
    bool pickable(std::size_t card) const override { return round_.pickable(int(card)); }

private:
    void right(std::size_t card, ChoiceRound::Judgement judgement);
    void fly(std::size_t card, std::size_t blank, bool completes);
    void keep(std::size_t card, bool completes);
    void closeUp();

    const bool stayInRow_;
    ChoiceRound round_;
    double pitch_ = 0;
    std::vector<int> blanks_;  // the places of the equation that were blank at first
    CardMotion::Cards found_;  // that wait in their row
};

}  // namespace ravoz
