#include "content/pack_loading.h"
#include "game/child.h"
#include "play/games/built_in_games.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <array>

using namespace ravoz;
using test::Played;

namespace {

// Every kind of game and question that stands in the pack's levels and in the pools behind them.
std::set<std::string> writtenKinds(const PackContent& content) {
    GameFactories factories;
    addBuiltInGames(factories);
    std::set<std::string> kinds;
    const auto add = [&](const std::vector<GameEntry>& games) {
        for (const GameEntry& game : games)
            if (factories.contains(game.gameType)) kinds.insert(test::kindOf(game));
    };
    for (const auto& level : content.gameDetails) add(level);
    for (const auto& [name, pool] : content.randomGameDetails) add(pool);
    return kinds;
}

void playThrough(Played how, std::uint64_t seed) {
    const std::string way = test::nameOf(how);
    CAPTURE(way);
    CAPTURE(seed);
    const PackContent content = loadPack(test::source() / "content", PackId::Second);
    constexpr int kRingLevels = 12, kLevelsADay = 8;
    const int levels = content.numFixedLevels() + kRingLevels;
    const test::TemporaryFolder documents;
    test::Child child(how, documents.path(), seed);
    for (int left = levels; left > 0; left -= kLevelsADay) child.play(std::min(left, kLevelsADay));
    CHECK(int(child.won().size()) == levels);
    for (const std::string& kind : writtenKinds(content)) {
        CAPTURE(kind);
        CHECK(child.met().contains(kind));
    }
    for (const std::string& fault : child.faults()) FAIL_CHECK(fault);
}

constexpr std::array kWays{Played::byTouch, Played::byRemote, Played::byController,
                           Played::byKeyboard};

}  // namespace

TEST_CASE("the second grade is played from its first level to the ring behind the last one") {
    for (const Played how : kWays) playThrough(how, 1);
}

TEST_CASE("many children play the second grade" * doctest::skip()) {
    for (std::uint64_t seed = 2; seed < 12; ++seed)
        for (const Played how : kWays) playThrough(how, seed);
}
