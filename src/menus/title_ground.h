#pragma once

#include "app/game.h"

namespace ravoz {

class TitleDots;

// The warm ground with its drifting dots on which the title and the grade chooser stand. It covers
// the world of the map; the screens bring it back and send it away.
class TitleGround {
public:
    TitleGround(Game& game, TitleDots& dots);

    void show();
    void hide();

private:
    void fade(double alpha);

    Game& game_;
    TitleDots& dots_;
    Scope scope_;
};

}  // namespace ravoz
