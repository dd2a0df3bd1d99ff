/*
 * Runs the road alone, without a play scene, for twenty seconds on three screen shapes and looks
 * at each car after every frame. The scope stands in for the level and must outlive the road and
 * the particles.
 */
#include "play/road.h"

#include "support/test_game.h"

#include <doctest/doctest.h>

#include <set>

using namespace ravoz;

TEST_CASE("all six vehicles drive by on whole wheels, come and go unseen, and do not pile up") {
    for (const PixelSize size : {PixelSize{1024, 768}, {1152, 768}, {2436, 1125}}) {
        CAPTURE(size.w);
        test::TestGame t({.screen = size});
        const Rect screen = t.world->stage().metrics().screen;
        Scope level(t.game.engine);
        Particles particles(t.game, level);
        const Road road(t.game, level, particles);

        std::set<std::string> vehicles;
        std::set<NodeRef> shown;
        for (Millis time{0}; time < 20s; time += kFrame) {
            t.world.pass(kFrame);
            const auto cars = t.world.findAll("car");
            // Seven is the worst case: with a car every 700 ms and 4000 ms for each way, those
            // begun at 340, 700, 1400, 2100, 2800, 3500 and 4200 ms overlap.
            REQUIRE(cars.size() <= 7);
            for (const NodeRef& car : cars) {
                const Rect box = car->stageBounds();
                REQUIRE(box.bottom() <= screen.bottom() + 0.5);
                vehicles.insert(dynamic_cast<const Picture&>(*car).file());
                if (shown.insert(car).second)
                    REQUIRE((box.right() < screen.x + 3 || box.x > screen.right() - 3));
            }
        }
        CHECK(vehicles.size() == 6);
        CHECK(particles.particleCount() == 0);  // no dust before the games begin

        level.end();
        CHECK(t.game.layers.roadGroup->empty());
    }
}
