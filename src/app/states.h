#pragma once

#include "progress/level_progress.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace ravoz {

enum class ScreenState : std::uint8_t { title, select, game, parentsMenu, parentalGate };
// Inside `select`: the grade chooser, or the map.
enum class SelectState : std::uint8_t { selectMainGames, select };

std::string_view wordOf(ScreenState state);

// Which screen is shown, and whether it takes input. A screen that begins to change closes the
// buttons, so that nothing is touched twice; the one that has come makes them active.
class MenuState {
public:
    ScreenState currentState() const { return currentState_; }
    SelectState currentSelectState() const { return currentSelectState_; }
    bool buttonsActive() const { return buttonsActive_; }
    bool onMap() const {
        return currentState_ == ScreenState::select && currentSelectState_ == SelectState::select;
    }

    void enter(ScreenState state) { currentState_ = state; }
    void enter(SelectState state) { currentSelectState_ = state; }
    void makeButtonsActive() { buttonsActive_ = true; }
    void closeButtons() { buttonsActive_ = false; }

    bool playingTitleStart = false;  // the title's entrance is under way
    bool showRateInline = true;      // the map may still offer its rate card
    bool appStart = true;            // until the title's first entrance begins

private:
    ScreenState currentState_ = ScreenState::title;
    SelectState currentSelectState_ = SelectState::select;
    bool buttonsActive_ = false;
};

// What the map hands over when a host's level starts.
struct LevelStart {
    MapPlace place;                  // the card, for saving
    int level = 1;                   // whose games are played
    int charLevel = 1;               // the row whose host, ground, path and music are used
    std::optional<int> randomLevel;  // the recipe that a slot of the ring plays
    bool skipsIntro = false;         // `sceneSkip` has led here

    bool playingRandomGame() const { return randomLevel.has_value(); }
};

// How a level was left.
enum class Outcome { Won, Left };

}  // namespace ravoz
