#pragma once

#include "app/game.h"
#include "content/level_entry.h"
#include "fx/effects.h"

#include <memory>
#include <vector>

namespace ravoz {

// The path of the level that is played, as the play scene has laid it out.
struct LevelPath {
    const LevelEntry& level;  // names the path and the host
    int numGames = 0;         // waypoint games: winning the last of them wins the level
    NodeRef gameIcon;         // the host, at the first waypoint
    std::vector<std::shared_ptr<Picture>> gamePathText;  // what stands at the waypoints
    std::shared_ptr<Picture> worldStar;                  // above the path's end
};

// What the hand-off has the level do when its turn has come.
struct LevelSteps {
    Action callResetGameItems;  // the finished game goes
    Action nextGame;            // game number `curGame` starts
    Action closeGameScreen;     // the level is won and leaves the screen
};

// What follows on every finished game: praise, the host's walk to the next waypoint, and the level
// goes on to its next game; after the last waypoint game the star flies, balloons rise and the
// level closes. One for each level, owned by it. All that is still to come ends with it, so a level
// that is left destroys it at once.
class Celebration {
public:
    Celebration(Effects& effects, LevelPath path, LevelSteps steps);
    ~Celebration();

    struct Ended {
        bool nextWaypoint = true;  // the host walks on to the next waypoint
        bool praise = true;        // a voice says so
        bool taught = false;       // only a teaching step: the host does not react
        bool again = false;        // the same game is played once more
        bool lastGame = false;     // no game follows: the level is won, whatever waypoints are left
    };
    // A game has ended. Call it once for each.
    void goodJobSequence(Ended game);

    int curGame() const { return curGame_; }                  // from 1
    int numGamesLeft() const { return numGamesLeft_; }        // waypoint games still to be won
    int currentWaypoint() const { return currentWaypoint_; }  // where the host stands, from 1

private:
    void walk();
    void levelEnd();
    void goodJobSequenceClose(bool again);

    Effects& effects_;
    Game& game_;
    LevelPath path_;
    LevelSteps steps_;
    Scope scope_;
    int curGame_ = 1, numGamesLeft_, currentWaypoint_ = 1;
};

}  // namespace ravoz
