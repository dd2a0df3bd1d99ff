#pragma once

#include "app/game.h"
#include "content/level_entry.h"
#include "fx/balloons.h"
#include "fx/effects.h"
#include "fx/living_path.h"
#include "fx/victory_star.h"

#include <memory>
#include <utility>
#include <vector>

namespace ravoz {

// The path of the level that is played, as the play scene has laid it out.
struct LevelPath {
    const LevelEntry& level;                             // names the path, the host and their moves
    NodeRef gameIcon;                                    // the host, at the first waypoint
    std::vector<std::shared_ptr<Picture>> gamePathText;  // what stands at the waypoints
    std::shared_ptr<Picture> worldStar;                  // above the path's end

    // For the youngest the host is alive and collects things on its way.
    std::shared_ptr<LivingPath> living{};
};

// What the child sees and hears for what it has won. One for each level; all that it has started
// ends with the level's scope. It only shows: the play scene counts the waypoints and goes on.
class Celebration {
public:
    Celebration(Effects& effects, LevelPath path);

    struct Won {
        bool nextWaypoint = true;  // the host walks on to the next waypoint
        bool praise = true;        // a voice says so
        Millis praiseAfter{0};
        bool taught = false;  // only a teaching step: the host does not react
    };
    // A game that is not the level's last has been won.
    void gameWon(Won won);
    // From the next praise until the find that a living host then walks to has been heard.
    Millis untilFound() const;

    // The last one has been won: the star flies, balloons rise, the good-job bar comes. `done` is
    // called when the bar has been read.
    void levelWon(Action done);
    // They may rise on when the level closes. Null before its end.
    std::unique_ptr<Balloons> releaseBalloons() { return std::move(balloons_); }

private:
    void keepReady();  // the pictures of a won level
    void sayGoodJob();
    void walk();
    void gameIconGoalHop();
    void showGoodJob(Action done);
    void praise();

    Game& game_;
    Scope& level_;
    LevelPath path_;
    Effects& effects_;
    int currentWaypoint_ = 1;  // where the host stands
    Handle walk_;
    VictoryStar victoryStar_;
    std::unique_ptr<Balloons> balloons_;
};

}  // namespace ravoz
