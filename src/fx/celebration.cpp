#include "fx/celebration.h"

#include "content/level_details.h"

#include <algorithm>
#include <utility>

namespace ravoz {

Celebration::Celebration(Game& game, Scope& level, LevelPath path)
    : game_(game), level_(level), path_(std::move(path)) {}

void Celebration::gameWon(Won won) {
    SoundBank& sounds = game_.sounds;
    const int voice = game_.rng.between(1, std::max(1, sounds.count("goodJobSounds")));
    if (won.praise) sounds.playReservedChannel(sounds.get("goodJobSounds", voice), 22);
    if (!won.nextWaypoint) return;

    const auto& walks = game_.details.waypoints.find(path_.level.levelMoveStyle)->second;
    const auto& walk = walks.at(std::size_t(currentWaypoint_ - 1));
    const Point finish = walk.finish.value_or(walk.origpath.back());
    level_.move(path_.gameIcon, {.x = finish.x, .y = finish.y, .time = 1s});
    path_.gamePathText.at(std::size_t(currentWaypoint_ - 1))->tint = Colour::bytes(254, 237, 44);
    ++currentWaypoint_;
}

void Celebration::levelWon(Action done) { level_.after(5s, std::move(done)); }

}  // namespace ravoz
