/*
 * Turns emitters into bursts and moves them until they end. newEmitter draws the start values of
 * all particles and starts one frame callback, shared by all bursts; that callback moves each
 * burst, copies it into its swarm, and stops itself when no burst is left. The next emitter starts
 * it again.
 */
#include "fx/particles.h"

#include "fx/particle_motions.h"

#include <algorithm>

namespace ravoz {

// Particle i is shown by item i of the swarm, so both lists must keep the same length and order.
// Destroying a burst takes its swarm off the screen, which needs the swarm to be set.
struct Particles::Burst {
    std::shared_ptr<Swarm> swarm;
    Size size;
    ParticleMotion motion;
    std::vector<Particle> particles;

    ~Burst() { swarm->remove(); }

    bool update(Rng& rng) {
        bool ends = false;
        // The motion is called first, so that every particle moves even when an earlier one has
        // already ended the burst.
        for (Particle& particle : particles) ends = motion(particle, rng) || ends;
        return ends;
    }
    void show() {
        for (std::size_t i = 0; i < particles.size(); ++i) {
            const Particle& p = particles[i];
            Swarm::Item& item = swarm->items[i];
            item.x = p.x;
            item.y = p.y;
            item.width = size.w * p.xScale;
            item.height = size.h * p.yScale;
            item.rotation = p.rotation;
            // Motions may take alpha a little below zero in their last step.
            item.alpha = std::clamp(p.alpha, 0.0, 1.0);
        }
    }
};

Particles::Particles(Game& game, Scope& scope) : game_(game), scope_(scope) {}
// The callback holds this object's address, and the scope may live longer than it.
Particles::~Particles() { updater_.cancel(); }

void Particles::newEmitter(const std::shared_ptr<Group>& parent, const Emitter& emitter) {
    if (!parent || emitter.count < 1) return;
    auto burst = std::make_unique<Burst>();
    burst->swarm = scope_.own(parent->add<Swarm>(emitter.image));
    burst->size = emitter.size;
    burst->motion = particleMotion(emitter.type);
    if (!burst->motion) {
        game_.engine.report("no particles move like \"" + emitter.type + "\"");
        // The burst is dropped here, and its destructor removes the swarm that was already added.
        return;
    }
    Rng& rng = game_.rng;
    for (int i = 0; i < emitter.count; ++i)
        burst->particles.push_back(
            {.x = emitter.at.x,
             .y = emitter.at.y,
             .rotation = 360 * rng.real(),
             .particleXSpeed = rng.real(emitter.xSpeed.first, emitter.xSpeed.last),
             .particleYSpeed = rng.real(emitter.ySpeed.first, emitter.ySpeed.last),
             .initX = emitter.at.x,
             .initY = emitter.at.y,
             .distanceToGround = emitter.groundDistance});
    burst->swarm->items.resize(burst->particles.size(), {.tint = emitter.tint.value_or(Colour{})});
    burst->show();
    bursts_.push_back(std::move(burst));
    if (!updater_.active()) updater_ = scope_.eachFrame([this] { updateParticles(); });
}

void Particles::updateParticles() {
    // One burst ends in a frame; the others that are due stay due.
    const Burst* ended = nullptr;
    for (const auto& burst : bursts_) {
        if (burst->update(game_.rng)) ended = burst.get();
        burst->show();
    }
    // Erased after the loop, because erasing inside it would invalidate the iteration. When
    // several are due, the one thrown last goes first.
    if (ended) std::erase_if(bursts_, [&](const auto& burst) { return burst.get() == ended; });
    if (bursts_.empty()) updater_.cancel();
}

int Particles::particleCount() const {
    int count = 0;
    for (const auto& burst : bursts_) count += static_cast<int>(burst->particles.size());
    return count;
}

}  // namespace ravoz
