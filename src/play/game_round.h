#pragma once

#include "play/hand_cursor.h"
#include "play/level_stage.h"
#include "play/voice_chain.h"

#include <functional>
#include <memory>
#include <optional>

namespace ravoz {

class GameIcon;

// One game of a level, from its first card to its reset: the game itself, its written and spoken
// instruction and the hand. Destroying it is the reset. Owned by the level.
class GameRound final : public LevelStage {
public:
    struct Lends {
        const GameEntry& record;
        const PackTraits& traits;
        RunMemory& run;
        LevelMemory& level;
        Effects& effects;
        const GameEntry* next = nullptr;
        int number = 1;
        Action answered;  // for the last time, and rightly; it may be shown for many seconds
        Colour questionColour = Colour::bytes(5, 78, 124);
        bool whiteChart = false;
        GameIcon* host = nullptr;  // where it is alive
        double questionRim = 0;
    };
    GameRound(Game& game, Lends lends, std::function<void(GameResult)> ended);
    ~GameRound() override;

    // Builds the game. Fails when the record can't be played.
    Dealt<void> start(const GameFactories& factories);
    LevelGame& play() { return *play_; }

    void writeQuestion(const Lines& lines) override;
    void fadeQuestion(Millis time) override;
    bool whiteChart() const override { return whiteChart_; }
    void instruct(Instruction instruction) override;
    void say(const Speech& speech) override;
    void stopSaying() override { voice_.stop(); }
    Millis toSay() const override { return voice_.left(); }
    void answered() override;
    void gameIconChangeFace() override;
    void hideHand() override { hand_.hide(); }
    void showHand(Millis fade) override;
    HandSpot hand() const override { return hand_.spot(); }

private:
    void end(GameResult result) override;
    void listen();
    bool repeatQuestion();  // says the instruction again
    bool key(const KeyEvent& event);
    void readInstruction(bool replay);

    const Colour questionColour_;
    const double questionRim_;
    const bool whiteChart_;
    const Action answered_;
    GameIcon* const host_;
    std::function<void(GameResult)> ended_;
    Scope scope_;
    VoiceChain voice_;
    HandCursor hand_;
    std::optional<Instruction> instruction_;
    Lines question_;
    bool questionShown_ = false;
    bool repeating_ = false;           // the voice's last speech is the question, said again
    std::unique_ptr<LevelGame> play_;  // ends first
};

}  // namespace ravoz
