#pragma once

#include "app/states.h"
#include "content/calendar_content.h"
#include "content/pack_content.h"
#include "rules/rng.h"

#include <chrono>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace ravoz {

// What a level is made of, whether its games stand in the content or are drawn by the recipe of a
// random level or of a day's challenge. Games and waypoints count from 1.
class LevelPlan {
public:
    // A day needs the `calendar`.
    LevelPlan(const PackContent& content, const LevelStart& start,
              const CalendarContent* calendar = nullptr);

    const LevelEntry& level() const { return level_; }  // host, ground, path and music
    int numGames() const;
    int numWaypoints() const;
    bool movesHost(int game) const;  // winning it leads to the next waypoint
    // A game is drawn once, and stays the same when it is played again.
    const GameEntry& record(int game, Rng& rng);

    // The introduction: the host's, but for what a random level says itself.
    struct Intro {
        std::string voice, line1, line2;
        bool ownVoice = true;  // not the voice of a random level
        double size = 22;      // of the letters
        double spacing = 0;    // from the first text to the second
        double xOffset = 0, yOffset = 0;
        std::chrono::milliseconds showTime{1800};
    };
    const Intro& intro() const { return intro_; }

private:
    const RandomGamePools& pools_;
    const std::vector<std::string>& surprises_;
    const LevelEntry& level_;
    std::span<const GameEntry> games_;  // of a fixed level
    const RandomLevelEntry* random_ = nullptr;
    Intro intro_;
    std::map<int, const GameEntry*> drawn_;
};

}  // namespace ravoz
