#pragma once

#include "app/game.h"
#include "engine/scope.h"
#include "rules/game_entry.h"
#include "rules/traits.h"

#include <functional>
#include <memory>
#include <vector>

namespace ravoz {

class LevelStage;

// What a finished game tells its level. It tells it once.
enum class GameResult {
    Won,
    TaughtOnly,  // a teaching step: the host stays, the next game follows
    PlayAgain,   // after a wrong touch-the-number answer: the same game number again
};

// What the hand of a remote or a controller can walk over, in reading order.
struct CursorItem {
    NodeRef node;
    Vec2 point;             // where the hand points, in the node's own units
    bool available = true;  // can take the hand now
    Vec2 place;             // for telling rows and columns; equal y is one row
};
struct CursorField {
    std::vector<CursorItem> items;
    double rowTolerance = 0.5, columnTolerance = 0.5;
    bool upAndDown = true;
    std::size_t first = 0;  // where the hand starts
};

// One game of a level on the screen, built-in games and mini-games alike. Its level makes it,
// owns it, and ends it by destroying it: whatever it showed and started ends with its scope. It
// listens to touches by itself; keys reach it through `pick`.
class LevelGame {
public:
    virtual ~LevelGame() = default;

    // What the hand walks over now; asked anew at every key. Empty: the game has no use for it.
    virtual CursorField cursorField() { return {}; }
    // The select key on the hand's item, an index of the last cursor field.
    virtual void pick(std::size_t item) { (void)item; }
    // True when the game reads its instruction itself, the first time too.
    virtual bool speaksForItself() const { return false; }
    virtual void repeatInstruction() {}
};

using GameFactory = std::function<std::unique_ptr<LevelGame>(LevelStage&)>;

}  // namespace ravoz
