#pragma once

#include "fx/particles.h"

#include <cmath>
#include <memory>
#include <optional>
#include <vector>

namespace ravoz {

struct ActorKind;
struct Trail;
struct TrailBurst;

// A thing on the screen that hops, spins, shakes or walks off when it is touched, won or collected.
// Whoever shows the thing keeps the actor with it; `animationInfo` may change from start to start.
struct AnimatedActor : std::enable_shared_from_this<AnimatedActor> {
    explicit AnimatedActor(NodeRef what) : node(std::move(what)) { restHere(); }
    AnimatedActor(NodeRef what, AnimationInfo info) : AnimatedActor(std::move(what)) {
        animationInfo = std::move(info);
    }

    NodeRef node;
    AnimationInfo animationInfo;

    // Its rest, to which it returns after a motion.
    double initX = 0, initY = 0, initR = 0;
    double initScale = 1;
    void restHere();  // as it stands now

    bool path = false;  // walks on a path, which places it: the motion leaves its anchor alone
    bool slow = false;  // rocks slowly while it jumps
    NodeRef shadow;     // on the ground below it: smaller while it is in the air
    double shadowOffsetX = 0;
    double particleDistToGround = 40;  // for the leaves that fall from a tree

    bool animating() const { return animation != nullptr; }

    // The rest belongs to the motion that runs. Speeds are units, degrees and shares of the scale a
    // millisecond.
    const ActorKind* animation = nullptr;
    const Trail* particles = nullptr;
    std::optional<Millis> particleDuration;
    Millis startTime{0}, animTime{0}, tDelta{0};
    double xv = 0, yv = 0, rv = 0, sv = 0;
    double tx = 0, ty = 0, tr = 0;  // what the springs pull to; `ty` is also the ground
    double trackScale = 1, startX = 0, animY = 0;
    int frame = 0;
    bool giftBounce = false, giftBouncePause = false;
    Handle stickerAnim, stickerTimer;

    // What a spring does to the speed `v` of something that is `off` its rest, in one frame.
    double spring(double v, double damping, double stiffness, double off) const {
        return 30 / tDelta.count() * damping * v - stiffness * off;
    }
    void shadowFollows();
};
// The higher a thing is above its ground, the smaller its shadow.
inline void fitShadow(Node& shadow, double height) { shadow.scale(1 - std::abs(height) / 60); }

using ActorRef = std::shared_ptr<AnimatedActor>;

// Moves all actors of one screen and leaves their trails of particles. Ends with the screen's
// scope.
class Actors {
public:
    Actors(Game& game, Scope& scope, Particles& particles);
    ~Actors();

    // Plays the sounds of the actor's record and, unless it is still in motion, its animation.
    void animateStart(const ActorRef& actor);
    // Ends the motion at once and returns the actor to its rest.
    void resetItemAnim(const ActorRef& actor);
    // Ends the motion and leaves the actor as it is.
    void stop(const ActorRef& actor);

    Game& game() { return game_; }
    Scope& scope() { return scope_; }

private:
    void animateActorsItemAnimations();
    void animate(const ActorRef& actor);
    void endMotion(const ActorRef& actor);
    void leave(const ActorRef& actor);
    static void rest(AnimatedActor& actor);
    void leaveTrail(AnimatedActor& actor, Vec2 origin);
    Vec2 startOf(const TrailBurst& burst, Vec2 origin) const;
    void emit(const AnimatedActor& actor, const std::vector<TrailBurst>& bursts, Vec2 origin);

    Game& game_;
    Scope& scope_;
    Particles& particles_;
    std::vector<ActorRef> activeActors_;
    Handle frames_;
    Vec2 lickPoint_;
};

}  // namespace ravoz
