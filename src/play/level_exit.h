#pragma once

#include "app/game.h"

namespace ravoz {

// The way out of a level: the picture of it shrinks away behind a white flash, under which the
// level is cleared away and the map comes back.
class LevelExit {
public:
    explicit LevelExit(Game& game) : game_(game), scope_(game.engine) {}

    void run();

private:
    Game& game_;
    Scope scope_;
};

}  // namespace ravoz
