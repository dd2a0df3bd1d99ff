/*
 * Runs the celebration in a simulated world, where a test lets time pass by hand and then reads
 * what a player would see and hear. Pictures are found by file or node name, touched or answered
 * with keys, and checked for place, tint and sound. The fixture wins a whole level as it is built,
 * so the tests that use it only choose how long to wait. The walk test wins single games on the
 * same kind of path instead.
 */
#include "fx/celebration.h"

#include "content/tables/number_words.h"
#include "engine/silent_audio.h"
#include "support/test_game.h"
#include "support/walked_path.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// The callback given to levelWon() keeps `this`, so a Won has to stay where it was built. The path
// uses the game and the scope, so it is declared after both and destroyed before them.
struct Won {
    explicit Won(Version version = {}, HeadlessOptions options = {})
        : t(std::move(options), std::move(version)), scope(t.game.engine), path(t.game, scope) {
        path.celebration->levelWon([this] { ended = t.world->now(); });
    }
    std::vector<std::shared_ptr<Picture>> balloons() {
        std::vector<std::shared_ptr<Picture>> found;
        for (const NodeRef& node : t.world.findAll("Images/balloon.png"))
            found.push_back(std::dynamic_pointer_cast<Picture>(node));
        return found;
    }

    test::TestGame t;
    Scope scope;
    test::NumberPath path;
    std::optional<Millis> ended;
};

}  // namespace

TEST_CASE(
    "the host walks a waypoint for each game that counts, and the stone that it leaves lights up") {
    test::TestGame t;
    Scope scope(t.game.engine);
    test::NumberPath path(t.game, scope);
    const double start = path.icon->x;
    path.celebration->gameWon({.nextWaypoint = false});
    t.world.pass(2s);
    CHECK(path.icon->x == start);
    CHECK(path.stones[0]->tint == Colour{});

    const auto& walks = *t.game.details.walkOf(path.level);
    // Win number `game` lights stone game - 1 and leads to the start of walks[game]. After the
    // first win stones[0] is lit, stones[1] is still plain, and 1500 ms later the host is near
    // walks[1].start.
    for (int game = 1; game < 6; ++game) {
        path.celebration->gameWon({});
        CHECK(path.stones[std::size_t(game - 1)]->tint != Colour{});
        CHECK(path.stones[std::size_t(game)]->tint == Colour{});
        t.world.pass(1500ms);
        CHECK(path.icon->x == doctest::Approx(walks[std::size_t(game)].start->x).epsilon(0.03));
    }
}

TEST_CASE(
    "a won level ends with the star in the middle, a bar that can be read, and then the map") {
    Won won;
    won.t.world.pass(700ms);
    const NodeRef star = won.t.world.find("victoryStar");
    REQUIRE(star);
    CHECK(star->position().x == doctest::Approx(248));
    CHECK(star->position().y == doctest::Approx(160).epsilon(0.05));
    won.t.world.pass(1800ms);
    const NodeRef words = won.t.world.find("Images/UI/goodJob.png");
    REQUIRE(words);
    CHECK(words->x == doctest::Approx(256));
    // The star may have turned any number of times: the remainder is 0 after each whole turn, so
    // 720 passes and 90 does not.
    CHECK(std::remainder(star->rotation, 360) == doctest::Approx(0));
    CHECK(won.t.world.passUntil([&] { return won.ended.has_value(); }, 10s));
    CHECK(won.ended->count() == doctest::Approx(5230).epsilon(0.01));
    CHECK(won.t.world->problems().empty());
}

TEST_CASE("balloons are popped by touch, each once, and are gone when none is left") {
    Won won;
    const auto all = won.balloons();
    CHECK(all.size() >= 10);
    CHECK(all.size() <= 20);
    std::size_t popped = 0;
    won.t.world.passUntil(
        [&] {
            for (const auto& balloon : all) {
                // Time passes inside this loop, so a balloon on the list may by now be popped, be
                // gone or still be too low to touch.
                if (balloon->alpha < 1 || !balloon->parent() || balloon->y > 370) continue;
                won.t.world.touch(balloon->position());
                won.t.world.touch(balloon->position());
                won.t.world.pass(120ms);
                ++popped;
            }
            return won.balloons().empty();
        },
        20s);
    CHECK(popped > all.size() / 2);  // some hide others
    CHECK(won.balloons().empty());
}

TEST_CASE("every popped balloon is counted aloud, in order, however quick the hand is") {
    for (const Millis pause : {30ms, 400ms, 1100ms}) {
        CAPTURE(pause.count());
        Won won;
        auto& audio = dynamic_cast<SilentAudio&>(won.t.world->audio());
        won.t.world.pass(1200ms);
        audio.keepHeard = true;
        won.t.world.passUntil(
            [&] {
                for (const auto& balloon : won.balloons())
                    if (balloon->alpha == 1 && balloon->y < 370) {
                        won.t.world.touch(balloon->position());
                        won.t.world.pass(pause);
                        // Only one balloon a round: the pause has moved the others, so the list is
                        // taken afresh before the next touch.
                        break;
                    }
                return won.balloons().empty();
            },
            20s);
        // With 30 ms between pops the voice falls behind the hand; the numbers that still wait
        // must be heard before they are counted.
        won.t.world.pass(12s);
        CHECK(won.ended);
        int pops = 0, numbers = 0;
        for (const SilentAudio::Heard& heard : audio.heard()) {
            if (heard.file.starts_with("Audio/pop")) ++pops;
            if (heard.channel != 24 && heard.channel != 25) continue;
            CHECK(heard.file == "Audio/" + numberWord(++numbers) + ".mp3");
            CHECK_FALSE(heard.cut);
        }
        // Without this, a run with no pops at all would pass the comparison below as 0 == 0.
        CHECK(pops > 3);
        CHECK(numbers == pops);
    }
}

TEST_CASE(
    "any key of a controller but the arrows pops a balloon in sight, until the level closes") {
    Won won({.appStore = "Ouya"});
    const auto all = won.balloons();
    const auto popped = [&] {
        // `all` keeps popped balloons alive, so the count does not drop when they leave their
        // layer.
        return std::ranges::count_if(all, [](const auto& balloon) { return balloon->alpha < 1; });
    };
    won.t.world.key("buttonA");
    won.t.world.pass(200ms);
    CHECK(popped() == 0);  // all are still below the screen
    won.t.world.pass(3s);
    // The numbers are running totals: "left" and "menu" leave the 1 of the first key unchanged.
    for (const auto& [key, pops] :
         {std::pair{"buttonA", 1}, std::pair{"left", 1}, std::pair{"menu", 1},
          std::pair{"buttonX", 2}, std::pair{"buttonA", 3}}) {
        CAPTURE(key);
        won.t.world.key(key);
        won.t.world.pass(200ms);
        CHECK(popped() == pops);
    }
    won.t.world->key({.keyName = "buttonA", .isRepeat = true});  // it is only held down
    won.t.world.passUntil([&] { return won.ended.has_value(); }, 10s);
    won.t.world.key("buttonA");
    won.t.world.pass(200ms);
    CHECK(popped() == 3);
}

TEST_CASE("a level that is left takes its celebration with it, at any moment") {
    // Steps of 230 ms up to 6900 ms try the moments before, during and after the end near 5230 ms.
    for (Millis moment{0}; moment < 7s; moment += 230ms) {
        CAPTURE(moment.count());
        Won won;
        won.t.world.pass(moment);
        const bool over = won.ended.has_value();
        won.scope.end();
        won.path.celebration.reset();
        won.t.world.pass(8s);
        CHECK(won.ended.has_value() == over);
        for (const auto& layer :
             {won.t.game.layers.balloonGroup, won.t.game.layers.explosions,
              won.t.game.layers.characterHopGroup, won.t.game.layers.gamePathGroup})
            CHECK(layer->empty());
    }
}
