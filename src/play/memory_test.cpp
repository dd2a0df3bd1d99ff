#include "play/memory.h"

#include "support/test_game.h"

#include <doctest/doctest.h>

#include <algorithm>

using namespace ravoz;

TEST_CASE("everything that the mini-games say and sound exists") {
    test::TestGame t;
    t.game.packs.choose(PackId::Second);
    const MiniGameTables& tables = t.game.packs.content().miniGames;
    const auto hear = [&](const std::string& key) { t.game.sounds.gameSounds(key); };
    for (const auto* items : {&tables.countingImageOptions, &tables.basketItemOptions})
        for (const CountingItem& item : *items)
            for (const auto& key :
                 {item.name, item.pluralVO, item.animation.sound, item.animation.soundTwo})
                hear(key);
    std::ranges::for_each(tables.randomRewardSounds, hear);
    CHECK(t.world->problems() == std::vector<std::string>{});
}

TEST_CASE("every level shows the same jigsaws in an order of its own") {
    Mistakes mistakes;
    const MiniGameTables tables =
        readMiniGameTables(test::source() / "content", "grade2", mistakes);
    Rng rng(5);
    const auto order = [&] {
        std::vector<std::string> images;
        for (const PuzzleSet& set : LevelMemory(tables, rng).tables.objectSets)
            images.push_back(set.image);
        return images;
    };
    auto one = order(), other = order();
    CHECK(one != other);
    std::ranges::sort(one);
    std::ranges::sort(other);
    CHECK(one == other);
}
