/*
 * Runs actors through their real start and frame code in a test game, where time goes on only when
 * a case passes it to the world. The cases walk through all kinds to see that they move, end and
 * can be broken off, and then look at single rules: the change of anchor, the second touch and the
 * way off the screen. Most of them compare the node with the rest that Scene gave it.
 */
#include "fx/actors.h"

#include "fx/actor_kinds.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

#include <set>

using namespace ravoz;

namespace {

// The order of the members matters: scope, particles and actors are each built from those above
// them and destroyed before them.
struct Scene {
    test::TestGame t;
    Scope scope{t.game.engine};
    Particles particles{t.game, scope};
    Actors actors{t.game, scope, particles};
    NodeRef node = t.game.layers.cardGroup->add<Box>(Size{100, 50}, Colour{});
    ActorRef actor;

    explicit Scene(AnimationInfo info) {
        node->place({200, 300});
        node->rotation = 10;
        // The actor takes its rest from the node when it is made, so the node must be placed and
        // turned first.
        actor = std::make_shared<AnimatedActor>(node, std::move(info));
    }
    void start() { actors.animateStart(actor); }
    bool rests() const {
        return node->position() == Vec2{200, 300} && node->rotation == 10 && node->xScale == 1 &&
               node->yScale == 1 && node->anchorX == 0.5 && node->anchorY == 0.5;
    }
};

}  // namespace

TEST_CASE("every motion moves its thing, ends in its time and leaves it as it was") {
    const std::set<std::string_view> still{"none"}, staysThere{"floatchar", "flyrightchar"};
    for (const ActorKind& kind : allActorKinds()) {
        CAPTURE(kind.id);
        Scene s({.id = std::string(kind.id), .duration = 500ms, .anchor = {0.5, 1}});
        // The rest was taken at 200 and stays there, so this start lies 100 units away from it.
        if (kind.id.ends_with("topos")) s.node->x = 100;
        // The second round shows that the first one left the actor fit to be started again.
        for (int round = 0; round < 2; ++round) {
            s.start();
            CHECK(s.actor->animating());
            bool moved = false;
            for (int frame = 0; frame < 20; ++frame) {
                const Transform before = s.node->local();
                const double alpha = s.node->alpha;
                s.t.world.pass(kFrame);
                const Transform now = s.node->local();
                // One point off the origin shows a change of place, rotation or scale alike; alpha
                // is no part of the transform and is compared by itself.
                moved =
                    moved || before.apply({9, 9}) != now.apply({9, 9}) || alpha != s.node->alpha;
            }
            CHECK(moved != still.contains(kind.id));
            s.t.world.pass(350ms);
            CHECK_FALSE(s.actor->animating());
            // rests() asks for the centred anchor, which such a kind doesn't bring back by itself.
            if (kind.keepsAnchor) s.node->anchor(0.5, 0.5);
            if (!kind.stays) CHECK(s.rests());
        }
    }
}

TEST_CASE("a motion can be ended at any moment, and so can the screen") {
    for (const ActorKind& kind : allActorKinds()) {
        CAPTURE(kind.id);
        Scene s({.id = std::string(kind.id), .duration = 500ms});
        s.start();
        s.t.world.pass(130ms);
        s.actors.resetItemAnim(s.actor);
        CHECK_FALSE(s.actor->animating());
        CHECK(s.rests());

        s.start();
        s.t.world.pass(130ms);
        s.scope.end();
        const Transform there = s.node->local();
        // Far longer than the motion, so a handler or timer that outlived the scope would show.
        s.t.world.pass(2s);
        CHECK(there.apply({9, 9}) == s.node->local().apply({9, 9}));
    }
}

TEST_CASE("a thing takes another anchor without a jump, mirrored or not") {
    struct Case {
        double xScale, x;
    };
    for (const auto& [xScale, x] : {Case{1, 150}, Case{-1, 250}}) {
        Scene s({.id = "hop", .anchor = {0, 1}});
        s.node->xScale = xScale;
        s.node->rotation = 0;
        // The constructor saw a rotation of 10 and no mirroring; the rest has to be taken again.
        s.actor->restHere();
        const Rect before = s.node->stageBounds();
        s.start();
        // Half the width of 100 is taken from 200, or added when mirrored, and half the height of
        // 50 is added to 300.
        CHECK(s.node->position() == Vec2{x, 325});
        CHECK(s.node->stageBounds() == before);
    }
}

TEST_CASE("a second touch only sounds again") {
    Scene s({.id = "hop", .duration = 500ms, .sound = "hop", .soundTwo = "chomp"});
    s.start();  // on channels 20 and 21
    s.t.world.pass(200ms);
    const Vec2 there = s.node->position();
    s.start();
    CHECK(s.node->position() == there);
    // The second start took channels 22 and 23, so the next one free is 24.
    CHECK(s.t.world->audio().busy(22));
    CHECK(s.t.game.sounds.currentGameChannel.take() == 24);
    // Together with the 200 ms above this passes 500 ms: the second touch has not begun the time
    // anew.
    s.t.world.pass(320ms);
    CHECK_FALSE(s.actor->animating());
}

TEST_CASE("who leaves the screen is gone, and who loops comes in again behind") {
    Scene gone({.id = "walkright", .duration = 1200ms}),
        looping({.id = "walkrightloop", .duration = 1200ms});
    for (Scene* s : {&gone, &looping}) {
        s->start();
        s->t.world.pass(600ms);
    }
    CHECK(gone.node->alpha == 0);
    CHECK(looping.node->alpha == 1);
    // It walks to the right, so it can be left of zero only after it was set back behind the
    // screen.
    CHECK(looping.node->x < 0);
}
