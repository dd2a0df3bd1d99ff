#pragma once

#include "play/games/card_game.h"
#include "rules/questions/question_round.h"

namespace ravoz {

// A grid of cards, picked in order, or all that fit a rule.
class GridGame : public CardGame {
public:
    GridGame(LevelStage& stage, QuestionRound round);

    CursorField cursorField() override;
    void pick(std::size_t card) override;
    bool isRight(std::size_t card) const override { return round_.isRight(card); }

protected:
    bool pickable(std::size_t card) const override { return round_.pickable(card); }

private:
    void finale();

    QuestionRound round_;
};

}  // namespace ravoz
