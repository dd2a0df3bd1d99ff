#pragma once

#include "play/games/card_game.h"
#include "rules/questions/question_round.h"

namespace ravoz {

// A question, or a row with a gap: something on the band, a row of cards below, and one of them is
// right, sometimes several.
class AnswerRowGame : public CardGame {
public:
    AnswerRowGame(LevelStage& stage, QuestionRound round, std::shared_ptr<BoardView> kept);

    void pick(std::size_t card) override;
    bool isRight(std::size_t card) const override { return round_.isRight(card); }

protected:
    bool pickable(std::size_t card) const override { return round_.pickable(card); }

private:
    Size cardSize() const;
    void letItemsSpeak();
    std::vector<std::optional<Vec2>> places() const;

    void wrong(std::size_t card);
    void right(std::size_t card, bool won);
    void end(std::size_t last);
    void finish();

    QuestionRound round_;
    double pitch_ = 0;
    CardMotion::Cards found_;
    Handle closingUp_;
};

}  // namespace ravoz
