/*
 * Throws bursts and trails in a test world and steps its clock, to check how long they last, that
 * they leave nothing behind, and which way they move. Thrower holds the world, a scope and the
 * particles; the tests pass single frames where the count matters and longer times where only the
 * result does.
 */
#include "fx/particles.h"

#include "content/tables/effect_names.h"
#include "fx/actors.h"
#include "fx/trails.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

#include <algorithm>

using namespace ravoz;

namespace {

struct Thrower {
    test::TestGame t;
    Scope scope{t.game.engine};
    Particles particles{t.game, scope};

    // The limit keeps a burst that does not end from hanging the test; the limit itself is then
    // returned and fails the checks on it.
    int framesUntilGone(int atMost = 100000) {
        int frames = 0;
        for (; particles.particleCount() > 0 && frames < atMost; ++frames) t.world.pass(kFrame);
        return frames;
    }
};

}  // namespace

TEST_CASE("a burst ends as a whole, after its own time") {
    Thrower thrower;
    struct Case {
        const char* type;
        int least, most;  // frames
    };
    // Motions that count life down have one exact length; those with chance in their speed or
    // fading get a range. The burst goes when its first particle is done, so ten particles tend
    // towards the short end.
    for (const auto& [type, least, most] :
         {Case{"fade", 30, 30}, Case{"objectBounce", 30, 30}, Case{"puddleSplash", 121, 121},
          Case{"sloMoExplode4", 25, 25}, Case{"pepperSmoke", 190, 200},
          Case{"sloMoExplode2", 100, 200}, Case{"fireworks", 100, 200}, Case{"notes", 60, 120},
          Case{"dust", 30, 100}}) {
        CAPTURE(type);
        thrower.particles.newEmitter({.type = type,
                                      .image = "Images/starParticle.png",
                                      .size = {20, 20},
                                      .count = 10,
                                      .at = {100, 100},
                                      .xSpeed = {-4, 4},
                                      .ySpeed = {-6, -6.2},
                                      .groundDistance = 10});
        CHECK(thrower.particles.particleCount() == 10);
        const int frames = thrower.framesUntilGone();
        CHECK(frames >= least);
        CHECK(frames <= most);
        // The count alone would not show a swarm left behind in the layer.
        CHECK(thrower.t.game.layers.explosions->empty());
    }
}

// After one second snow from rest has fallen only about 275 units and would end below 1000, so the
// layer can be empty only because the scope ended.
TEST_CASE("bursts end with their screen") {
    Thrower thrower;
    const Emitter snow{
        .type = "snow", .image = "Images/starParticle.png", .size = {9, 9}, .count = 80};
    thrower.particles.newEmitter(snow);
    thrower.particles.newEmitter(snow);
    thrower.scope.end();
    thrower.t.world.pass(1s);
    CHECK(thrower.t.game.layers.explosions->empty());
}

TEST_CASE("content can name each trail") {
    // Compares order and length too: a trail added to one list alone, or at another place, fails
    // here.
    CHECK(std::ranges::equal(kTrails.all, allTrails(), {}, {}, &Trail::name));
}

TEST_CASE("every trail shows something that exists, and all of it goes away") {
    Thrower thrower;
    Actors actors(thrower.t.game, thrower.scope, thrower.particles);
    const auto node = thrower.t.game.layers.cardGroup->add<Box>(Size{60, 60}, Colour{});
    for (const Trail& trail : allTrails()) {
        CAPTURE(trail.name);
        const auto actor = std::make_shared<AnimatedActor>(
            node, AnimationInfo{.id = "none",
                                .particles = std::string(trail.name),
                                .duration = 3s,
                                .particleDuration = 2s});
        actor->giftBounce = true;
        actors.animateStart(actor);
        // The highest count in 120 frames, since bursts come and go and a single frame may show
        // none.
        int most = 0;
        for (int frame = 0; frame < 120; ++frame) {
            thrower.t.world.pass(kFrame);
            most = std::max(most, thrower.particles.particleCount());
        }
        CHECK(most > 0);
        // Goes past the actor's 3 seconds: 120 frames are about 2, and 1.2 more follow.
        thrower.t.world.pass(1200ms);
        CHECK_FALSE(actor->animating());
        CHECK(thrower.framesUntilGone() < 6000);
    }
    CHECK(thrower.t.world->problems().empty());
}

TEST_CASE("what falls from a traveller falls behind it") {
    struct Case {
        const char* kind;
        double side;
    };
    for (const auto& [kind, side] : {Case{"dartright", -1}, Case{"dartleft", 1}}) {
        Thrower thrower;
        Actors actors(thrower.t.game, thrower.scope, thrower.particles);
        const auto node = thrower.t.game.layers.cardGroup->add<Box>(Size{60, 60}, Colour{});
        node->place({256, 100});
        actors.animateStart(std::make_shared<AnimatedActor>(
            node, AnimationInfo{.id = kind, .particles = "hearts", .duration = 60s}));
        // The first frame throws the burst, and the second moves it, so only then is there a way
        // to measure.
        thrower.t.world.pass(kFrame);
        const NodeRef burst = thrower.t.game.layers.explosions->children().front();
        const auto x = [&] { return std::dynamic_pointer_cast<Swarm>(burst)->items.front().x; };
        const double before = x();
        thrower.t.world.pass(kFrame);
        // The sign folds both directions into one check: for dartright a change of -4 gives 4 and
        // passes, while +4 gives -4 and fails.
        CHECK((x() - before) * side >= 3);
    }
}
