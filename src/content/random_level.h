#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/game_entry.h"
#include "rules/rng.h"

namespace ravoz {

// Games from which random levels draw, counted from 1 where a recipe names them.
using RandomGamePool = std::vector<GameEntry>;
using RandomGamePools = std::map<std::string, RandomGamePool, std::less<>>;

// The games of its pool of which a random level takes one, counted from 1.
using ChooseRandom = std::vector<int>;

// A level of the ring behind the fixed levels: not a list of games, but a recipe that draws
// each of its games from a pool. An absent text, size or time leaves the introduction of the
// host's own row as it is.
struct RandomLevelEntry {
    // What one game of the level chooses for itself.
    struct Game {
        std::string category;                      // "": the level's
        std::optional<ChooseRandom> chooseRandom;  // absent: the level's
    };

    std::string text;      // the level's title on the map
    int character = 1;     // a fixed level of the pack, whose number the level goes by in play
    std::string category;  // pool of all games; "": a new pool of the pack's choice for each game
    ChooseRandom chooseRandom;
    std::string voID, line1, line3;
    std::optional<double> scale, spacing, offsetX;
    std::optional<std::chrono::milliseconds> showTime;
    std::vector<int> waypointSkip;  // entry w - 1: how many games lead to waypoint w's end
    std::vector<Game> games;        // may be shorter than the level

    // Where it and its choice of games are written, for messages: "grade2/random.txt:57".
    struct Places {
        std::string level, games;
    } written;

    int numWaypoints() const { return static_cast<int>(waypointSkip.size()); }
    int numGames() const;
    // Whether winning game `game` (from 1) moves the host: the last one of each group does.
    bool movesHost(int game) const;
    // What it is drawn from: its own pool, else the level's, else one of the `surprises`.
    std::vector<std::string> poolsOf(int game, const std::vector<std::string>& surprises) const;
    const ChooseRandom& choiceOf(int game) const;
};

// Draws game `game` (from 1) of `level`. `surprises` are the pools for levels without one.
const GameEntry& drawGame(const RandomLevelEntry& level, int game, const RandomGamePools& pools,
                          const std::vector<std::string>& surprises, Rng& rng);

}  // namespace ravoz
