#pragma once

#include "fx/effects.h"
#include "play/level_game.h"
#include "play/memory.h"
#include "rules/game_entry.h"
#include "rules/instruction.h"
#include "rules/questions/question_round.h"
#include "rules/traits.h"

#include <memory>

namespace ravoz {

// What a level lends to the game that is being played. It exists as long as the game.
class LevelStage {
public:
    virtual ~LevelStage() = default;
    LevelStage(const LevelStage&) = delete;
    LevelStage& operator=(const LevelStage&) = delete;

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
    virtual void writeQuestion(const Lines& lines) = 0;
    virtual void fadeQuestion(Millis time) = 0;
    virtual bool whiteChart() const = 0;  // the hundred chart is written in white on the sky

    // What the child is told to do: spoken now, and again whenever it is asked for.
    virtual void instruct(Instruction instruction) = 0;
    // Reads something aloud. One speech at a time: a new one cuts off what the last one had still
    // to say, and so does `stopSaying`, which a pick calls to silence the instruction.
    virtual void say(const Speech& speech) = 0;
    virtual void stopSaying() = 0;
    virtual Millis toSay() const = 0;  // how long it reads on if it is let

    // At a right answer a living host looks happy or surprised for a moment. Others don't stir.
    virtual void gameIconChangeFace() = 0;

    // The hand of remotes and controllers: away when a pick is taken, and back on the first thing
    // that can take it when the game goes on. It comes by itself 700 ms after the start if the game
    // has a cursor field by then. On touch screens there is only the hint, which `hideHand` ends.
    virtual void hideHand() = 0;
    virtual void showHand(Millis fade = 100ms) = 0;
    virtual HandSpot hand() const = 0;

    // Picks count only while this is true, keys and touches alike. Closed by every pick, opened by
    // the game when it is ready and whenever it goes on.
    bool inputOpen() const {
        return game.menu.buttonsActive() && game.menu.currentState() == ScreenState::game;
    }
    void closeInput() { game.menu.closeButtons(); }
    void openInput() {
        if (over_ || show_ == Show::finale) return;
        show_ = Show::none;
        game.menu.makeButtonsActive();
    }
    bool remote() const { return game.flags.hasCursor(); }
    void buzz() { game.sounds.play("wrongSound", game.sounds.currentWrongChannel.take()); }

    // While a mini-game shows something, the child looks on: the hand goes and input is closed.
    // After an interlude the game opens it again; a finale follows the win and leads to `finished`.
    enum class Show { none, interlude, finale };
    Show show() const { return show_; }
    void beginInterlude() { begin(Show::interlude); }
    void beginFinale() {
        begin(Show::finale);
        answered();
    }
    // The last right answer has been judged: what is won is kept from now on, however long the game
    // still shows it.
    virtual void answered() = 0;

    // The game is over. It may go on with its last motions until it is destroyed.
    void finished(GameResult result) {
        finished(result, result == GameResult::Won ? Cheer::aloud : Cheer::none);
    }
    void finished(GameResult result, Cheer cheer) {
        if (over_) return;
        over_ = true;
        cheer_ = cheer;
        closeInput();
        end(result);
    }
    bool over() const { return over_; }
    Cheer cheer() const { return cheer_; }

protected:
    LevelStage(Game& g, const GameEntry& r, const GameEntry* n, int place, const PackTraits& t,
               RunMemory& run, LevelMemory& level, Effects& e)
        : game(g),
          record(r),
          next(n),
          number(place),
          traits(t),
          runMemory(run),
          levelMemory(level),
          effects(e),
          layer_(g.layers.cardGroup->add<Group>()) {}

    virtual void end(GameResult result) = 0;

private:
    void begin(Show show) {
        if (show_ != Show::finale) show_ = show;
        closeInput();
        hideHand();
    }

    std::shared_ptr<Group> layer_;
    Show show_ = Show::none;
    bool over_ = false;
    Cheer cheer_ = Cheer::none;
};

}  // namespace ravoz
