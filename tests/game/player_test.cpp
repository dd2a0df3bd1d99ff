/*
 * Plays the packs as children would and checks that levels can be won, that progress is kept and
 * that nothing goes wrong on the way. One path lets a child play through a pack and compares the
 * kinds of games it met with those in the pack's own content. The other sets up a single record
 * and plays it until there is a result. Both take the way of playing and fix the seed of their
 * random numbers.
 */
#include "app/remote_keys.h"
#include "content/pack_loading.h"
#include "game/child.h"
#include "support/paths.h"
#include "support/played_game.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <array>
#include <set>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

using namespace ravoz;
using test::Played;

namespace {

// Every kind of game and question that stands in the levels of the pack's map.
std::set<std::string> kindsOfLevels(const PackContent& content) {
    // A set, so a kind that stands in several levels is asked for once.
    std::set<std::string> kinds;
    for (const auto& level : content.gameDetails)
        for (const GameEntry& game : level) kinds.insert(test::kindOf(game));
    return kinds;
}

// With a mistake first, where one can be made.
void winAlone(const GameEntry& record, PackId pack, Played how) {
    INFO(test::kindOf(record), " ", std::string(test::nameOf(how)));
    test::TestGame t(test::machineOf(how, 0), test::editionOf(how));
    if (t.game.flags.isFireTV) mapRemoteKeys(t.game.run);  // as start-up does
    test::PlayedGame played(t, allGames(), record, pack);
    Rng rng(1);
    const auto way = test::wayOf(how, t.world, rng);
    // Starting as true means that no mistake is made at all.
    bool mistaken = record.gameType == GameType::touchTheNumber;  // a miss would end it
    // Measured on the engine's clock. A game that cannot be won ends the loop here and fails at
    // the REQUIRE below.
    const Millis end = t.world->now() + 5min;
    while (!played.result && t.world->now() < end) {
        t.world.pass(700ms);
        if (!played.stage.inputOpen()) continue;
        LevelGame& game = played.stage.play();
        // The exchange runs only when a try is really made: the first one passes false, and all
        // later ones pass true.
        if (!test::tries(game, true).empty())
            test::tryOne(*way, game, std::exchange(mistaken, true));
    }
    REQUIRE(played.result);
    CHECK(played.result != GameResult::PlayAgain);
    CHECK(t.world->problems() == std::vector<std::string>{});
}

void playThrough(PackId pack, Played how, std::uint64_t seed) {
    const std::string way = std::string(packFolder(pack)) + " " + test::nameOf(how);
    CAPTURE(way);
    CAPTURE(seed);
    const PackContent content = loadPack(test::source() / "content", pack);
    // Declared before the child, so the folder is still there while the child is being destroyed.
    const test::TemporaryFolder documents;
    test::Child child(pack, how, documents.path(), seed);
    child.playAll(8);
    // The expected kinds come from the content, not from the child, so a game that was passed over
    // shows up here.
    for (const std::string& kind : kindsOfLevels(content)) {
        CAPTURE(kind);
        CHECK(child.met().contains(kind));
    }
    // FAIL_CHECK goes on after a failure, so all the faults are listed and not just the first.
    for (const std::string& fault : child.faults()) FAIL_CHECK(fault);
}

// The small hand is not among these; the tests that want it name it themselves.
constexpr std::array kWays{Played::byTouch, Played::byRemote, Played::byController,
                           Played::byKeyboard};

}  // namespace

TEST_CASE("every pack is played from its first level to the ring behind the last one" *
          doctest::test_suite("packs")) {
    for (const PackId pack : kAllPacks) {
        // Doctest enters one subcase per run of the test case and tells them apart by name and
        // place, so in this loop each pack needs a name of its own.
        SUBCASE(packFolder(pack).data()) {
            for (const Played how : kWays) playThrough(pack, how, 1);
        }
    }
}

// Which of them a child meets in the ring is a matter of luck.
TEST_CASE("every kind of game in the pools behind the map is won in every way" *
          doctest::test_suite("packs")) {
    for (const PackId pack : kAllPacks) {
        SUBCASE(packFolder(pack).data()) {
            const PackContent content = loadPack(test::source() / "content", pack);
            std::set<std::string> won = kindsOfLevels(content);
            for (const auto& [name, pool] : content.randomGameDetails)
                for (const GameEntry& record : pool) {
                    // The set begins with the kinds on the map, which the test above covers. A
                    // kind from the map is skipped, and one that stands in two pools is won only
                    // at its first record.
                    if (!won.insert(test::kindOf(record)).second) continue;
                    for (const Played how : kWays) winAlone(record, pack, how);
                    winAlone(record, pack, Played::bySmallHand);
                }
        }
    }
}

TEST_CASE("a small, clumsy hand wins all that is meant for the youngest" *
          doctest::test_suite("packs")) {
    for (const PackId pack : {PackId::PreK, PackId::Kindergarten}) {
        SUBCASE(packFolder(pack).data()) { playThrough(pack, Played::bySmallHand, 1); }
    }
}

TEST_CASE("two siblings share a device, and the progress of each pack stays its own") {
    for (const auto& [younger, older, how] :
         {std::tuple{PackId::PreK, PackId::Second, Played::byTouch},
          std::tuple{PackId::Kindergarten, PackId::First, Played::byRemote}}) {
        // A new folder for each pair, so that neither child finds progress from the pair before.
        const test::TemporaryFolder documents;
        test::Child little(younger, how, documents.path(), 1), big(older, how, documents.path(), 2);
        big.play(3);
        little.takeTurns(big, 2);
        big.play(1);
        little.play(1);
        // Little wins 2 levels in turns and 1 alone; big wins 3, then 2 in turns, then 1. Progress
        // that leaked between the packs would change these sets.
        CHECK(little.won() == std::set{1, 2, 3});
        CHECK(big.won() == std::set{1, 2, 3, 4, 5, 6});
        for (const test::Child* child : {&little, &big})
            for (const std::string& fault : child->faults()) FAIL_CHECK(fault);
    }
}

TEST_CASE("many children play every pack" * doctest::skip()) {
    // Seeds 2 to 11, since the test of every pack already plays with seed 1.
    for (std::uint64_t seed = 2; seed < 12; ++seed)
        for (const PackId pack : kAllPacks)
            for (const Played how : kWays) playThrough(pack, how, seed);
}
