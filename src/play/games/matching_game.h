#pragma once

#include "play/games/card_game.h"
#include "rules/matching/match_round.h"

namespace ravoz {

// Pairs to be found, face up or face down.
class MatchingGame : public CardGame {
public:
    static Dealt<std::unique_ptr<LevelGame>> make(LevelStage& stage);
    MatchingGame(LevelStage& stage, MatchDeal deal);

    CursorField cursorField() override;
    void pick(std::size_t card) override;
    bool isRight(std::size_t card) const override { return round_.isRight(int(card)); }

protected:
    bool pickable(std::size_t card) const override { return round_.pickable(int(card)); }

private:
    bool faceUp() const { return round_.deal().faceUp; }

    void refuse(std::size_t card);
    void turnUp(std::size_t card, bool first);  // of a game that lies face down
    void lift(std::size_t card, bool first);    // of one that lies face up
    void wait(std::size_t card);                // floating, for its partner
    void settled(std::size_t card);
    void found(const MatchRound::Verdict& pair);
    void notFound(const MatchRound::Verdict& pair);
    void turnDown(std::size_t card, Millis delay);
    void ask(const MatchPrompt* prompt);

    void countTime();
    void hint(std::size_t card);
    void endHint();

    MatchRound round_;
    IdleHint idle_;
    std::optional<std::size_t> waiting_;  // the first card of a pair
    std::optional<std::size_t> shown_;    // turned up for a while, as a hint
    Handle hintOver_;
};

}  // namespace ravoz
