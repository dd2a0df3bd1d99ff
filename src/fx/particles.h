#pragma once

#include "app/game.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace ravoz {

// From the first to the last value, in either order.
struct Spread {
    double first = 0, last = 0;
};

// One burst of small pictures that all move the same way. Speeds are units a frame, sizes units.
struct Emitter {
    std::string type;   // how they move: "fireworks", "dust", "snow"; see particle_motions.cpp
    std::string image;  // "Images/starParticle.png"
    Size size;
    int count = 1;
    Vec2 at;
    Spread xSpeed, ySpeed;
    std::optional<Colour> tint;
    double groundDistance = 0;  // from `at` down to the ground, for what lands on it
};

// Stars or confetti, thrown up to all sides.
inline Emitter fireworks(std::string image, double side, int count, Vec2 at, Colour tint) {
    return {.type = "fireworks",
            .image = std::move(image),
            .size = {side, side},
            .count = count,
            .at = at,
            .xSpeed = {-4, 4},
            .ySpeed = {-16, 6},
            .tint = tint};
}

// All bursts of one screen. A burst is thrown and forgotten: it moves, fades and goes by itself, as
// a whole, and at the latest with the screen's scope.
class Particles {
public:
    Particles(Game& game, Scope& scope);
    ~Particles();

    // Into the layer over everything that is played, or into a group of the caller's, in its
    // coordinates.
    void newEmitter(const Emitter& emitter) { newEmitter(game_.layers.explosions, emitter); }
    void newEmitter(const std::shared_ptr<Group>& parent, const Emitter& emitter);

    int particleCount() const;

private:
    struct Burst;
    void updateParticles();

    Game& game_;
    Scope& scope_;
    std::vector<std::unique_ptr<Burst>> bursts_;
    Handle updater_;
};

}  // namespace ravoz
