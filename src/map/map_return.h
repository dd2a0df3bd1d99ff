#pragma once

#include "map/pack_map.h"

#include <functional>

namespace ravoz {

// What the map shows after a won level: the star pops, the next host comes into the middle, wakes
// if it sleeps, and its level begins. It is one sequence, from the moment when the level begins to
// close, and ends whole with this object: when a level starts, when the child goes its own way,
// when the map is left.
class MapReturn {
public:
    // Reads what it needs of the progress: to be made before the won level is saved.
    MapReturn(Game& game, PackMap& map, const LevelStart& won,
              std::function<void()> startNextLevel);
    ~MapReturn();
    MapReturn(const MapReturn&) = delete;
    MapReturn& operator=(const MapReturn&) = delete;

    // No level follows by itself: behind the won one stands a card for parents, or nothing.
    bool stops() const { return stops_; }
    // The music of the map is still to come.
    bool musicToCome() const { return music_.active(); }

private:
    void starStep();
    void stepOn();
    void wakeNext();
    void finish(Millis pause);
    void startWhenNamed();
    bool allSaid() const;
    bool reviewDue() const;

    Game& game_;
    PackMap& map_;
    Scope scope_;
    std::function<void()> startNextLevel_;
    const int next_;
    const bool starPops_, stops_, isNextLevelLocked_;
    Handle music_;
};

}  // namespace ravoz
