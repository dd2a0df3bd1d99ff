#pragma once

#include "play/level_game.h"
#include "rules/speech.h"

#include <memory>
#include <string>
#include <vector>

namespace ravoz {

class RunMemory;
class LevelMemory;

// What a level lends to the game that is being played. It exists as long as the game.
class LevelStage {
public:
    virtual ~LevelStage() = default;

    Game& game;
    const GameEntry& record;
    const PackTraits& traits;
    RunMemory& runMemory;      // draws that are not to come again soon, for the whole run
    LevelMemory& levelMemory;  // the same for one level

    // The game's own layer, in front of the ground and the path, behind the particles. It stands at
    // the content's origin.
    const std::shared_ptr<Group>& layer() const { return layer_; }

    // The written instruction, one or two lines. They slide in from the right with the game and fade
    // when it is won. `place` changes the texts in place.
    virtual void writeQuestion(const std::string& line1, const std::string& line2) = 0;
    virtual void fadeQuestion(Millis time) = 0;

    // The instruction's voice, one chain at a time: a pick or the game's end stops it.
    virtual void say(const Speech& speech) = 0;
    virtual void stopSaying() = 0;

    // The hand of remotes and controllers: away when a pick is taken, back on the first thing that
    // can take it. Harmless on touch screens.
    virtual void hideHand() = 0;
    virtual void showHand() = 0;
    // On touch screens too: the hint on the first number of a counting grid.
    virtual void hintHand(std::size_t item) = 0;

    // Picks count only while this is true. Closed by every pick, opened by the game when it goes on.
    bool inputOpen() const { return game.menu.buttonsActive && game.menu.currentState == "game"; }
    void closeInput() { game.menu.buttonsActive = false; }
    void openInput() { game.menu.buttonsActive = true; }

    // The game is over. Called once; the game may go on with its last motions until it is destroyed.
    virtual void finished(GameResult result) = 0;

protected:
    LevelStage(Game& g, const GameEntry& r, const PackTraits& t, RunMemory& run, LevelMemory& level,
               std::shared_ptr<Group> layer)
        : game(g), record(r), traits(t), runMemory(run), levelMemory(level), layer_(std::move(layer)) {}

private:
    std::shared_ptr<Group> layer_;
};

}  // namespace ravoz
