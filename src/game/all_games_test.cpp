/*
 * Goes through each GameType value and checks that allGames() has a factory for it, naming the
 * failing type.
 */
#include "game/ravoz_math.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("every type of game that a level can name has something that plays it") {
    const GameFactories factories = allGames();
    for (const GameType type : kAllOf<GameType>) {
        CAPTURE(std::string(wordOf(type)));
        CHECK(factories.contains(type));
    }
}
