#include "game/ravoz_math.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("every type of game that a level can name has something that plays it") {
    const GameFactories factories = allGames();
    for (const GameTypeRow& row : kGameTypes) {
        CAPTURE(row.word);
        CHECK(factories.contains(row.type));
    }
}
