#pragma once

#include "rules/rng.h"

#include <string_view>

namespace ravoz {

// One small picture of a burst. Speeds are units a frame.
struct Particle {
    double x = 0, y = 0, rotation = 0, alpha = 1, xScale = 1, yScale = 1;
    double particleXSpeed = 0, particleYSpeed = 0;
    double initX = 0, initY = 0;
    double distanceToGround = 0;
    double life = 30;

    double ground() const { return initY + distanceToGround; }
};

// Moves a particle on by one frame. True: it has come to its end, and its burst with it.
using ParticleMotion = bool (*)(Particle&, Rng&);

// The motion of that name; null when there is none.
ParticleMotion particleMotion(std::string_view type);

}  // namespace ravoz
