#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/level_entry.h"
#include "content/random_level.h"
#include "content/tables/mini_game_tables.h"
#include "rules/game_entry.h"
#include "rules/pack_id.h"

namespace ravoz {

// Everything that a pack of levels is made of. The swap loads it whole when a pack is chosen;
// after that it is only read. Lists start at 0 here: level 1 is `levels[0]`, and its games
// are `gameDetails[0]`.
struct PackContent {
    PackId id = PackId::Second;

    std::vector<LevelEntry> levels;                   // the fixed levels, then the ring's hosts
    std::vector<std::vector<GameEntry>> gameDetails;  // the games of the fixed levels
    RandomGamePools randomGameDetails;
    std::vector<RandomLevelEntry> randomLevelDetails;  // "random1" is the first
    std::vector<std::string> randomLevelOptions;       // pools for random levels that name none
    MiniGameTables miniGames;

    int numFixedLevels() const { return static_cast<int>(gameDetails.size()); }
    // How many hosts at the end of the list make up the ring; 0: the pack has none.
    int numRingHosts() const { return static_cast<int>(levels.size() - gameDetails.size()); }

    // Level and game numbers start at 1.
    const LevelEntry& level(int number) const { return levels.at(number - 1); }
    const std::vector<GameEntry>& gamesOf(int level) const { return gameDetails.at(level - 1); }
    const RandomLevelEntry& randomLevel(int number) const {
        return randomLevelDetails.at(number - 1);
    }
    // How many games of a fixed level move the host one waypoint.
    int numWaypoints(int level) const;
};

// The folder of a pack's content, such as "grade2".
std::string_view packFolder(PackId id);
std::optional<PackId> packOfFolder(std::string_view folder);

}  // namespace ravoz
