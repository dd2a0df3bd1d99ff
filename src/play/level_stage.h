#pragma once

#include "fx/effects.h"
#include "play/hand_cursor.h"
#include "play/level_game.h"
#include "play/memory.h"
#include "play/voice_chain.h"
#include "rules/game_entry.h"
#include "rules/instruction.h"
#include "rules/questions/question_round.h"
#include "rules/traits.h"

#include <functional>
#include <memory>
#include <optional>

namespace ravoz {

class GameIcon;

// One game of a level, from its first card to its reset: the game itself, its written and spoken
// instruction, the hand, and what the level lends to the game. Destroying it is the reset. Owned by
// the level.
class LevelStage {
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
    LevelStage(Game& game, Lends lends, std::function<void(GameResult)> ended);
    ~LevelStage();
    LevelStage(const LevelStage&) = delete;
    LevelStage& operator=(const LevelStage&) = delete;

    // Builds the game. Fails when the record can't be played.
    Dealt<void> start(const GameFactories& factories);
    LevelGame& play() { return *play_; }

    Game& game;
    const GameEntry& record;
    const GameEntry* const next;  // what is played after it; null: nothing
    const int number;             // of the game in its level, from 1
    const PackTraits& traits;
    RunMemory& runMemory;      // draws that are not to come again soon, for the whole run
    LevelMemory& levelMemory;  // the same for one level, and the tables of the mini-games
    Effects& effects;          // the level's: a burst may outlast its game

    // The game's own layer, in front of the ground and the path, behind the particles. It stands at
    // the content's origin and is removed with all that is in it.
    const std::shared_ptr<Group>& layer() const { return layer_; }

    // The written instruction. The first one slides in from the right, at the place and the size
    // that the record gives it; later ones are written over it.
    void writeQuestion(const Lines& lines);
    void fadeQuestion(Millis time);
    bool whiteChart() const { return whiteChart_; }  // the hundred chart is white on the sky

    // What the child is told to do: spoken now, and again whenever it is asked for.
    void instruct(Instruction instruction);
    // Reads something aloud. One speech at a time: a new one cuts off what the last one had still
    // to say, and so does `stopSaying`, which a pick calls to silence the instruction.
    void say(const Speech& speech);
    void stopSaying() { voice_.stop(); }
    Millis toSay() const { return voice_.left(); }  // how long it reads on if it is let

    // At a right answer a living host looks happy or surprised for a moment. Others don't stir.
    void gameIconChangeFace();

    // The hand of remotes and controllers: away when a pick is taken, and back on the first thing
    // that can take it when the game goes on. It comes by itself 700 ms after the start if the game
    // has a cursor field by then. On touch screens there is only the hint, which `hideHand` ends.
    void hideHand() { hand_.hide(); }
    void showHand(Millis fade = 100ms);
    HandSpot hand() const { return hand_.spot(); }

    // Picks count only while this is true, keys and touches alike. Closed by every pick, opened by
    // the game when it is ready and whenever it goes on.
    bool inputOpen() const;
    void closeInput() { game.menu.closeButtons(); }
    void openInput();
    bool remote() const { return game.flags.hasCursor(); }
    void buzz() { game.sounds.play("wrongSound", game.sounds.currentWrongChannel.take()); }

    // While a mini-game shows something, the child looks on: the hand goes and input is closed.
    // After an interlude the game opens it again; a finale follows the win and leads to `finished`.
    enum class Show { none, interlude, finale };
    Show show() const { return show_; }
    void beginInterlude() { begin(Show::interlude); }
    void beginFinale();
    // The last right answer has been judged: what is won is kept from now on, however long the game
    // still shows it, and can't be left any more.
    void answered();

    // The game is over. It may go on with its last motions until it is destroyed.
    void finished(GameResult result);
    void finished(GameResult result, Cheer cheer);
    bool over() const { return over_; }
    Cheer cheer() const { return cheer_; }

private:
    void begin(Show show);
    void listen();
    bool repeatQuestion();  // says the instruction again
    bool key(const KeyEvent& event);
    void readInstruction(bool replay);
    void fitQuestion();
    void layTouchArea();

    const Colour questionColour_;
    const double questionRim_;
    const bool whiteChart_;
    const Action answered_;
    GameIcon* const host_;
    const std::function<void(GameResult)> ended_;
    Scope scope_;
    const std::shared_ptr<Group> layer_;
    VoiceChain voice_;
    HandCursor hand_;
    std::optional<Instruction> instruction_;
    Lines question_;
    bool questionShown_ = false;
    bool repeating_ = false;  // the voice's last speech is the question, said again
    Show show_ = Show::none;
    bool won_ = false, over_ = false;
    Cheer cheer_ = Cheer::none;
    std::unique_ptr<LevelGame> play_;  // ends first
};

}  // namespace ravoz
