#pragma once

#include "app/game.h"
#include "app/title_background.h"

namespace ravoz {

// The world behind the map: its ground and what is in its sky. World 1 is a valley and world 2 a
// bay, both by day; world 3 lies under the stars, where the moon has the place of the sun.
class MapScenery {
public:
    MapScenery(Game& game, Sky& sky);

    void showSky(bool shown);  // the title and the grade chooser have none
    void changeBackground(int world);
    void keepReady();  // in every frame, so that no world's border holds the map up
    int currentWorld() const { return currentWorld_; }
    bool night() const { return currentWorld_ == 3; }

private:
    void showGround();

    Game& game_;
    Sky& sky_;
    Scope scope_;
    Handle behind_;  // hides what the new ground covers
    int currentWorld_ = 1;
};

}  // namespace ravoz
