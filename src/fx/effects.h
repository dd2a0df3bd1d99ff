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

    Game& game;
    Scope& scope;
    Particles particles;
    PathPlayer pathPlayer;
    Actors actors;
};

}  // namespace ravoz
