#pragma once

#include "fx/actors.h"
#include "fx/particles.h"
#include "fx/path_player.h"

namespace ravoz {

// All that moves on one screen. A level, the map, the title each make one and lend it to what they
// show; what it has set in motion ends with the scope.
struct Effects {
    Effects(Game& g, Scope& s)
        : game(g), scope(s), particles(g, s), pathPlayer(s), actors(g, s, particles) {}

    // Yellow stars fly up where something was right.
    static constexpr int kStars = 10;
    void starBurst(Vec2 onStage, int stars = kStars) {
        particles.newEmitter(
            fireworks("Images/starParticle.png", 32, stars, onStage, Colour::bytes(252, 234, 27)));
    }

    Game& game;
    Scope& scope;
    Particles particles;
    PathPlayer pathPlayer;
    Actors actors;
};

}  // namespace ravoz
