// deal-bench: how long each pack takes to load, and which of its games takes longest to deal, among
// the shipped ones and the largest that can be written. Fails when a goal is missed.
#include "content/notation/game_notation.h"
#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "content/trial.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <iomanip>
#include <iostream>
#include <stdexcept>
#include <string>
#include <vector>

using namespace ravoz;

namespace {

using Duration = std::chrono::duration<double, std::milli>;

// Both limits are strict: a load of exactly 50 ms misses its goal.
constexpr Duration kLoad{50}, kDeal{2};
constexpr std::array kLargest{"?±?=? 1-999 /10", "a+b+c=? 1-999 /10", "a±b=? 100-999 /10",
                              "trio 80-99 /6"};

// The middle one of a few runs: other programs may hold up some.
Duration timeOf(const auto& work) {
    // After sorting, index 4 of the nine is taken, so up to four runs may be held up without
    // spoiling the result.
    std::array<Duration, 9> times;
    for (Duration& time : times) {
        const auto begun = std::chrono::steady_clock::now();
        work();
        time = std::chrono::steady_clock::now() - begun;
    }
    std::ranges::sort(times);
    return times[times.size() / 2];
}

// Gathers the games of the levels and of the random pools into one list. The lines of kLargest
// join only PackId::Second, so they are measured once and not again for each pack.
std::vector<GameEntry> gamesOf(PackId pack) {
    const PackContent content = loadPack(RAVOZ_CONTENT, pack);
    std::vector<GameEntry> all;
    const auto add = [&](const auto& games) { all.insert(all.end(), games.begin(), games.end()); };
    for (const auto& level : content.gameDetails) add(level);
    for (const auto& [name, pool] : content.randomGameDetails) add(pool);
    if (pack != PackId::Second) return all;
    Mistakes mistakes;
    const GameNotation notation(RAVOZ_CONTENT, pack, mistakes);
    for (const char* line : kLargest) {
        std::vector<std::string> reasons;
        add(notation.read(line, reasons));
        // The brackets make a string of the right part first, as two bare character pointers
        // cannot be added. A line that cannot be read ends the bench, or its games would be
        // missing from the measurement unnoticed.
        if (!reasons.empty()) throw std::runtime_error(line + (": " + reasons.front()));
    }
    return all;
}

// Answers whether the goals are held.
bool measure(PackId pack, const ImageSets& sets) {
    Mistakes mistakes;
    const MiniGameTables tables = readMiniGameTables(RAVOZ_CONTENT, packFolder(pack), mistakes);
    const Duration load = timeOf([&] { loadPack(RAVOZ_CONTENT, pack); });
    Duration slowest{0};
    GameType type{};
    for (const GameEntry& game : gamesOf(pack)) {
        // The median run is divided by kTrialDeals below to give the time of one deal. A failed
        // trial throws through timeOf up to main, which ends with 1.
        const Duration time = timeOf([&] {
            if (const auto tried = tryOut(game, pack, sets, tables); !tried)
                throw std::runtime_error(tried.error().why);
        });
        if (time / kTrialDeals <= slowest) continue;
        slowest = time / kTrialDeals;
        type = game.gameType;
    }
    std::cout << packFolder(pack) << " loads in " << load.count() << " ms; its slowest deal ("
              << wordOf(type) << ") takes " << slowest.count() << " ms\n";
    return load < kLoad && slowest < kDeal;
}

}  // namespace

int main() try {
    std::cout << std::setprecision(2) << "goals: " << kLoad.count() << " ms and " << kDeal.count()
              << " ms\n";
    const LevelDetails details = loadLevelDetails(RAVOZ_CONTENT);
    bool held = true;
    // With &= and not &&, each pack is measured and printed even after an earlier one has missed a
    // goal.
    for (const PackId pack : kAllPacks) held &= measure(pack, details.imageSets);
    return held ? 0 : 1;
} catch (const std::exception& problem) {
    std::cerr << problem.what() << "\n";
    return 1;
}
