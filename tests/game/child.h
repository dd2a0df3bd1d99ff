#pragma once

#include "game/watcher.h"
#include "support/game_kind.h"
#include "support/way.h"

#include <filesystem>
#include <functional>
#include <set>
#include <string>

namespace ravoz::test {

// A child who knows its sums. It opens the game day after day, plays its pack from
// where it left off, mistakes a card now and then, leaves a level by Back and comes again. Its
// progress lies in a folder of its own, as on a family's tablet.
class Child {
public:
    Child(PackId pack, Played how, std::filesystem::path documents, std::uint64_t seed);

    bool patient = false;  // hears everything out before it touches anything
    int sceneSkip = 0;     // its days begin in this level, without title and chooser

    // One day: the game is opened, played until so many levels more have been won, and quit.
    void play(int levels);
    // Day after day through all levels of the pack and a dozen of its ring. Any that it has not
    // won then is a fault.
    void playAll(int levelsADay);
    // One day on which the two hand the device to and fro without closing the game: each wins so
    // many levels of its own pack, one at a time. Their faults are this child's.
    void takeTurns(Child& sibling, int levels);
    // Opens the game at this time and wins the challenges of the days that lie so far back. It
    // shows the calendar when that has come, and after each win.
    void visitCalendar(const LocalDate& when, const std::vector<int>& daysAgo,
                       const std::function<void(const CalendarStrip&, Headless&)>& show);

    const std::set<int>& won() const { return won_; }          // places on the map, the ring's too
    const std::set<std::string>& met() const { return met_; }  // kinds of games and questions
    const std::vector<std::string>& faults() const { return faults_; }
    const std::string& score() const { return score_; }  // all that it has heard, to read

private:
    struct Day;

    void live(const std::function<void(Day&)>& what);
    void live(Day&& day, const std::function<void(Day&)>& what);

    PackId pack_;
    const Played how_;
    const std::filesystem::path documents_;
    Rng rng_;
    int days_ = 0;
    std::set<int> won_;
    std::set<std::string> met_;
    std::vector<std::string> faults_;
    std::string score_;
};

}  // namespace ravoz::test
