/*
 * Runs a whole Game on a headless engine and puts a log where its screens would be. A test drives
 * the game through the world, and then reads from the log what the game asked for and in which
 * order. Level starts and outcomes are also kept in lists of their own, because the log of calls
 * holds only text.
 */
#pragma once

#include "app/game.h"
#include "engine/testing/headless.h"
#include "support/paths.h"

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

namespace ravoz::test {

// Writes down which screen was asked for, instead of showing it.
class ScreenLog : public Screens {
public:
    std::vector<std::string> calls;
    // Grows together with "enterLevel" in the calls, so the n-th start belongs to the n-th such
    // call.
    std::vector<LevelStart> entered;
    std::vector<Outcome> outcomes;

    void buildMenus() override { calls.emplace_back("buildMenus"); }
    void title() override { calls.emplace_back("title"); }
    void countOpening() override { calls.emplace_back("countOpening"); }
    void showChooser() override { calls.emplace_back("showChooser"); }
    void leaveMap() override { calls.emplace_back("leaveMap"); }
    void buildMap() override { calls.emplace_back("buildMap"); }
    void openParentalGate(const std::string& next) override { calls.push_back("gate " + next); }
    void openRatePopup() override { calls.emplace_back("openRatePopup"); }
    // Logs the call and then reports that the calendar has opened.
    bool openCalendar() override { return calls.emplace_back("openCalendar"), true; }
    void leaveCalendar() override { calls.emplace_back("leaveCalendar"); }
    void enterLevel(const LevelStart& start) override {
        calls.emplace_back("enterLevel");
        entered.push_back(start);
    }
    void leaveLevel() override { calls.emplace_back("leaveLevel"); }
    void levelClosed(const LevelStart&, Outcome outcome) override {
        calls.emplace_back("levelClosed");
        outcomes.push_back(outcome);
    }
    bool countsBalloons() const override { return false; }
};

// A game of one's own, without a window, in virtual time.
struct TestGame {
    explicit TestGame(HeadlessOptions options = {}, Version version = {}, std::uint64_t seed = 7,
                      std::filesystem::path content = source() / "content")
        : world(withAssets(std::move(options))),
          game(world.engine(),
               {.content = std::move(content), .version = std::move(version), .seed = seed}) {
        // The game keeps the address of this member, so a TestGame has to stay where it was built.
        game.screens = &screens;
    }

    // Declared before the game, which is built on its engine and must be destroyed first.
    Headless world;
    Game game;
    ScreenLog screens;

private:
    static HeadlessOptions withAssets(HeadlessOptions options) {
        // Only an empty path is filled in: a test that names its own resources keeps them.
        if (options.resources.empty()) options.resources = assets();
        return options;
    }
};

}  // namespace ravoz::test
