/*
 * Checks the plan on a small hand-made pack, once with a fixed level and once with a random one.
 * Records are compared by address, which shows that the plan hands out the pack's own entries and
 * not copies. The second case then edits the random level and builds new plans from it, because a
 * plan merges its introduction when it is constructed.
 */
#include "play/level_plan.h"

#include <doctest/doctest.h>

using namespace ravoz;
using namespace std::chrono_literals;

namespace {

// One fixed level of four games, the host of a ring, and a random level that it plays.
PackContent smallPack() {
    PackContent pack;
    pack.levels = {{.character = "Chip"},
                   {.character = "Bella",
                    .levelIntroVO = "own",
                    .levelIntroTextLine1 = "Own first",
                    .levelIntroTextLine2 = "Own second",
                    .levelIntroTextSpacing = 30,
                    .levelIntroShowTime = 1500ms}};
    pack.gameDetails.resize(1);
    // Games 1 and 3 lead on, which gives four games but two waypoints.
    for (const bool moves : {true, false, true, false})
        pack.gameDetails[0].push_back({.nextWaypoint = moves});
    pack.randomGameDetails["pool"].resize(30);
    // The skips add up to the games after which the host moves: 1, 1 + 2 = 3 and 3 + 1 = 4. That
    // makes four games and three waypoints.
    pack.randomLevelDetails.push_back(
        {.category = "pool", .chooseRandom = numbersIn({1, 30}), .waypointSkip = {1, 2, 1}});
    return pack;
}

}  // namespace

TEST_CASE("a fixed level plays its games; some of them let the host stay") {
    const PackContent pack = smallPack();
    Rng rng(1);
    // Without a random level `charLevel` is ignored, so the host is that of level 1.
    LevelPlan plan(pack, {.level = 1, .charLevel = 2});
    CHECK(plan.level().character == "Chip");
    CHECK(plan.numGames() == 4);
    CHECK(plan.numWaypoints() == 2);
    CHECK_FALSE(plan.movesHost(2));
    CHECK(&plan.record(3, rng) == &pack.gameDetails[0][2]);
}

TEST_CASE("a random level draws each game once, and says only what it has to say itself") {
    PackContent pack = smallPack();
    // Now `charLevel` chooses the host, and `randomLevel` the recipe of the games.
    const LevelStart start{.level = 1, .charLevel = 2, .randomLevel = 1};
    Rng rng(1);
    LevelPlan plan(pack, start);
    CHECK(plan.level().character == "Bella");
    CHECK(plan.numGames() == 4);
    CHECK(plan.numWaypoints() == 3);
    std::vector<bool> moves;
    std::vector<const GameEntry*> games;
    for (int game = 1; game <= 4; ++game) {
        moves.push_back(plan.movesHost(game));
        games.push_back(&plan.record(game, rng));
    }
    CHECK(moves == std::vector{true, false, true, true});
    // Asked in reverse order, so that equal records come from what was kept and not from a
    // repeated order of draws.
    for (int game = 4; game >= 1; --game)
        CHECK(&plan.record(game, rng) == games[std::size_t(game - 1)]);

    CHECK(plan.intro().line1 == "Own first");
    CHECK(plan.intro().ownVoice);
    CHECK(plan.intro().spacing == 30);

    pack.randomLevelDetails[0].line1 = "Surprise!";
    pack.randomLevelDetails[0].voID = "surprise";
    pack.randomLevelDetails[0].spacing = 20;
    const LevelPlan other(pack, start);
    CHECK(other.intro().line1 == "Surprise!");
    // The new first line stands alone, since the random level sets no `line3`.
    CHECK(other.intro().line2.empty());
    CHECK(other.intro().voice == "surprise");
    CHECK_FALSE(other.intro().ownVoice);
    CHECK(other.intro().spacing == 40);  // it counts twice
    // The random level names no time of its own, so the host's stays.
    CHECK(other.intro().showTime == 1500ms);

    pack.id = PackId::PreK;  // whose bubble keeps the words of the host
    const LevelPlan youngest(pack, start);
    CHECK(youngest.intro().line1 == "Own first");
    CHECK(youngest.intro().voice == "surprise");
}
