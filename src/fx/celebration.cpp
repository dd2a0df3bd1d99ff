#include "fx/celebration.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Colour kReached = Colour::bytes(254, 237, 44);

}  // namespace

Celebration::Celebration(Game& game, Scope& level, LevelPath path)
    : game_(game), level_(level), path_(std::move(path)), effects_(game, level) {}

void Celebration::gameWon(Won won) {
    SoundBank& sounds = game_.sounds;
    const int voice = game_.rng.between(1, std::max(1, sounds.count("goodJobSounds")));
    if (won.praise) sounds.playReservedChannel(sounds.get("goodJobSounds", voice), 22);
    if (!won.nextWaypoint) return;

    const auto& walks = game_.details.waypoints.find(path_.level.levelMoveStyle)->second;
    const auto w = static_cast<std::size_t>(currentWaypoint_ - 1);
    effects_.pathPlayer.animateCharacter(path_.gameIcon, walks.at(w));
    path_.gamePathText.at(w)->tint = kReached;
    ++currentWaypoint_;
}

void Celebration::levelWon(Action done) { level_.after(5s, std::move(done)); }

}  // namespace ravoz
