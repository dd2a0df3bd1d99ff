#include "content/random_level.h"

#include <numeric>

namespace ravoz {

ChooseRandom ChooseRandom::range(int low, int high) {
    ChooseRandom choice;
    for (int index = low; index <= high; ++index) choice.indexes.push_back(index);
    return choice;
}

int RandomLevelEntry::numGames() const {
    return std::accumulate(waypointSkip.begin(), waypointSkip.end(), 0);
}

bool RandomLevelEntry::movesHost(int game) const {
    int last = 0;
    for (const int group : waypointSkip) {
        last += group;
        if (last >= game) return last == game;
    }
    return false;
}

const GameEntry& drawGame(const RandomLevelEntry& level, int game, const RandomGamePools& pools,
                          const std::vector<std::string>& options, Rng& rng) {
    const auto index = static_cast<std::size_t>(game) - 1;
    const RandomLevelEntry::Game* own = index < level.games.size() ? &level.games[index] : nullptr;
    const ChooseRandom& choice = own && own->chooseRandom ? *own->chooseRandom : level.chooseRandom;
    const std::string& named = own && !own->category.empty() ? own->category : level.category;
    const std::string& category = named.empty() ? rng.pick(options) : named;
    return pools.find(category)->second.at(rng.pick(choice.indexes) - 1);
}

}  // namespace ravoz
