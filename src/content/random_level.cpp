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

std::vector<std::string> RandomLevelEntry::poolsOf(
    int game, const std::vector<std::string>& surprises) const {
    const std::string& own =
        game <= std::ssize(games) ? games[std::size_t(game) - 1].category : category;
    const std::string& named = own.empty() ? category : own;
    return named.empty() ? surprises : std::vector{named};
}

const ChooseRandom& RandomLevelEntry::choiceOf(int game) const {
    if (game > std::ssize(games)) return chooseRandom;
    const std::optional<ChooseRandom>& own = games[std::size_t(game) - 1].chooseRandom;
    return own ? *own : chooseRandom;
}

const GameEntry& drawGame(const RandomLevelEntry& level, int game, const RandomGamePools& pools,
                          const std::vector<std::string>& options, Rng& rng,
                          const Playable& playable) {
    const ChooseRandom& choice = level.choiceOf(game);

    std::vector<const GameEntry*> records;
    const auto collect = [&](const std::vector<std::string>& categories) {
        for (const std::string& category : categories)
            for (const int number : choice.indexes) {
                // The numbers belong to the level's own pool: another one may be shorter.
                const RandomGamePool& pool = pools.find(category)->second;
                if (number > std::ssize(pool)) continue;
                const GameEntry& record = pool[static_cast<std::size_t>(number) - 1];
                if (!playable || playable(record)) records.push_back(&record);
            }
    };
    collect(level.poolsOf(game, options));
    if (records.empty()) collect(options);
    return records.empty() ? pools.find(options.front())->second.front() : *rng.pick(records);
}

}  // namespace ravoz
