/*
 * Checks the content tables of the mini-games and the two memories that choose from them.
 * RunMemory gives the turn to whatever has rested longest, and LevelMemory shuffles its own copy
 * of the tables, so the cases differ in which of the two lives on between levels. The random
 * generator starts from a fixed seed, which makes each run repeat the same orders.
 */
#include "play/memory.h"

#include "support/test_game.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <set>
#include <string>

using namespace ravoz;

TEST_CASE("everything that the mini-games say and sound exists") {
    test::TestGame t;
    t.game.packs.choose(PackId::Second);
    const MiniGameTables& tables = t.game.packs.content().miniGames;
    // Asking for a sound is enough: one that does not exist turns up in the problems checked at
    // the end.
    const auto hear = [&](const std::string& key) { t.game.sounds.gameSounds(key); };
    for (const auto* items : {&tables.countingImageOptions, &tables.basketItemOptions})
        for (const CountingItem& item : *items)
            for (const auto& key :
                 {item.name, item.pluralVO, item.animation.sound, item.animation.soundTwo})
                hear(key);
    std::ranges::for_each(tables.randomRewardSounds, hear);
    CHECK(t.world->problems() == std::vector<std::string>{});
}

TEST_CASE("a child who plays one level a day counts something else each time") {
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(test::source() / "content", "prek", mistakes);
    Rng rng(5);
    std::set<std::string> touched, carried;
    for (int day = 0; day < 30; ++day) {
        // Both memories are new each day, so all turns are 0 and nextImage takes the first of the
        // shuffled list. The variety comes from the generator alone, which must therefore live
        // outside the loop.
        RunMemory run;
        LevelMemory level(tables, rng);
        touched.insert(run.nextImage(level.tables.countingImageOptions).name);
        carried.insert(run.nextImage(level.tables.basketItemOptions).name);
    }
    CHECK(touched.size() == tables.countingImageOptions.size());
    CHECK(carried.size() == tables.basketItemOptions.size());
}

TEST_CASE("nothing is counted again before all else has been, from level to level") {
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(test::source() / "content", "prek", mistakes);
    const std::size_t kinds = tables.countingImageOptions.size();
    Rng rng(5);
    // One memory for all rounds. With three kinds the turns become 1, 2 and 3, and the next round
    // starts with the kind that holds 1, whatever order the level has shuffled them into.
    RunMemory run;
    for (int round = 0; round < 10; ++round) {
        std::set<std::string> counted;
        for (std::size_t turn = 0; turn < kinds; ++turn) {
            const LevelMemory level(tables, rng);
            counted.insert(run.nextImage(level.tables.countingImageOptions).name);
        }
        CHECK(counted.size() == kinds);
    }
}

TEST_CASE("every level shows the same jigsaws in an order of its own") {
    Mistakes mistakes;
    const MiniGameTables tables =
        readMiniGameTables(test::source() / "content", "grade2", mistakes);
    Rng rng(5);
    // LevelMemory takes the tables by value, so the shuffle leaves the shared ones as they were
    // read.
    const auto order = [&] {
        std::vector<std::string> images;
        for (const PuzzleSet& set : LevelMemory(tables, rng).tables.objectSets)
            images.push_back(set.image);
        return images;
    };
    auto one = order(), other = order();
    CHECK(one != other);
    // Sorted, both lists must agree: the order differs, but no image is lost or doubled.
    std::ranges::sort(one);
    std::ranges::sort(other);
    CHECK(one == other);
}
