#pragma once

#include "app/game.h"

#include <string>

namespace ravoz {

// Tells an author in a corner of the screen what is being played. Without `inTestMode` there is
// nothing to see. The play scene owns it.
class TestLabel {
public:
    explicit TestLabel(Game& game) : game_(game), scope_(game.engine) {}

    void showGame(int level, int game);
    void showNotice();  // between the levels

private:
    void write(const std::string& text);

    Game& game_;
    Scope scope_;
};

}  // namespace ravoz
