/*
 * Turns a random level's recipe into one concrete game. `drawGame` asks the level for the pool
 * names that come into question, picks one, then picks a number from the choice that holds for
 * this game.
 */
#include "content/random_level.h"

#include <numeric>

namespace ravoz {

int RandomLevelEntry::numGames() const {
    return std::accumulate(waypointSkip.begin(), waypointSkip.end(), 0);
}

bool RandomLevelEntry::movesHost(int game) const {
    int last = 0;
    // With groups {2, 2, 1} the total goes 2, 4, 5: game 4 meets it exactly, game 3 is passed by
    // it.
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
                          const std::vector<std::string>& surprises, Rng& rng) {
    const std::vector<std::string> names = level.poolsOf(game, surprises);
    const RandomGamePool& pool = pools.at(rng.pick(names));
    // Choices count from 1, the pool from 0. The result refers into `pools`, which must outlive
    // it.
    return pool.at(std::size_t(rng.pick(level.choiceOf(game))) - 1);
}

}  // namespace ravoz
