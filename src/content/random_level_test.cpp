/*
 * Checks by example which games of a level move the host, and from which pool and numbers each
 * game is drawn.
 */
#include "content/random_level.h"

#include <doctest/doctest.h>

#include <set>

using namespace ravoz;

TEST_CASE("the last game of each group moves the host") {
    RandomLevelEntry level;
    // The running totals of these groups are the games expected below; the last of them, 11, is
    // also `numGames()`.
    level.waypointSkip = {2, 2, 1, 2, 1, 2, 1};
    std::set<int> moving;
    for (int game = 1; game <= level.numGames(); ++game)
        if (level.movesHost(game)) moving.insert(game);
    CHECK(moving == std::set<int>{2, 4, 5, 7, 8, 10, 11});
}

TEST_CASE("a game is drawn from its own pool and numbers, else from the level's") {
    RandomGamePools pools;
    for (const char* name : {"a", "b"})
        for (int number = 1; number <= 4; ++number) {
            GameEntry game;
            game.question.line1 = name + std::to_string(number);
            pools[name].push_back(game);
        }
    RandomLevelEntry level;
    level.category = "a";
    level.chooseRandom = {2, 3, 4};
    // Game 1 takes pool and numbers from the level, game 2 neither, game 3 only the pool. Game 4
    // has no entry here.
    level.games = {{"", {}}, {"b", ChooseRandom{1}}, {"", ChooseRandom{1, 3}}};
    RandomLevelEntry surprise = level;
    surprise.category = "";
    Rng rng(3);
    const auto drawn = [&](const RandomLevelEntry& from, int game) {
        std::set<std::string> types;
        // Many draws, so that the set can be compared with the whole range of possible results.
        for (int i = 0; i < 200; ++i)
            types.insert(drawGame(from, game, pools, {"a", "b"}, rng).question.line1);
        return types;
    };
    using Types = std::set<std::string>;
    CHECK(drawn(level, 1) == Types{"a2", "a3", "a4"});  // both ends are included
    CHECK(drawn(level, 2) == Types{"b1"});
    CHECK(drawn(level, 3) == Types{"a1", "a3"});
    CHECK(drawn(level, 4) == Types{"a2", "a3", "a4"});
    CHECK(drawn(surprise, 1) == Types{"a2", "a3", "a4", "b2", "b3", "b4"});
}
