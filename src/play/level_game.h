#pragma once

#include "app/game.h"
#include "engine/scope.h"
#include "play/cursor_field.h"
#include "rules/dealt.h"
#include "rules/game_type.h"

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace ravoz {

class LevelStage;

// What a finished game tells its level. It tells it once.
enum class GameResult {
    Won,
    TaughtOnly,  // a teaching step: the host stays, the next game follows
    PlayAgain,   // after a wrong touch-the-number answer: the same game once more
};

// One thing to one place, in a game in which things are moved.
struct Move {
    NodeRef thing, grip, zone;
    // What a remote picks for it, one after the other: items of the cursor field.
    std::vector<std::size_t> picks;
    bool right = false;
    bool held = false;  // by a finger, now
};

// How a game's end is greeted: the host is glad, and a voice says so.
enum class Cheer { none, quietly, aloud };

// One game of a level on the screen, built-in games and mini-games alike. Its level makes it,
// owns it, and ends it by destroying it: whatever it showed and started ends with its scope. It
// listens to touches by itself; keys reach it through `pick`.
class LevelGame {
public:
    virtual ~LevelGame() = default;

    // What the hand walks over now; asked anew at every key. Empty: nothing yet, or nothing at all.
    virtual CursorField cursorField() { return {}; }
    // The select key on one of the items of the cursor field.
    virtual void pick(std::size_t item) { (void)item; }
    // An arrow key or the stick, before the hand is moved. True: it means something else now.
    virtual bool takes(Direction direction) { return (void)direction, false; }
    // Whether a child who knows the answer would pick this item now. The players of the tests ask
    // it.
    virtual bool isRight(std::size_t item) const { return (void)item, false; }
    // The same for games in which things are dragged: all that could be tried now.
    virtual std::vector<Move> moves() const { return {}; }
    // The child wants to hear the instruction again. Only asked of games that speak it themselves
    // and leave nothing to LevelStage::instruct.
    virtual void repeatInstruction() {}
};

// Makes the game of the stage's record, or tells why the record can't be played.
using GameFactory = std::function<Dealt<std::unique_ptr<LevelGame>>(LevelStage&)>;

// Every kind of game, by the `gameType` of its records. `addBuiltInGames` and the mini-games fill
// it; whoever makes the play scene hands it over.
using GameFactories = std::map<GameType, GameFactory>;

}  // namespace ravoz
