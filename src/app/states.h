#pragma once

#include "progress/level_progress.h"

#include <optional>
#include <string>

namespace ravoz {

// Which screen is shown and takes input.
struct MenuState {
    // "title", "select", "game", "parentsMenu", "parentalGate", "calendar" or "calendarInfo"
    std::string currentState = "title";
    // Inside "select": "selectMainGames" is the grade chooser, "select" the map.
    std::string currentSelectState = "select";
    bool buttonsActive = false;
    bool playingTitleStart = false;  // the title's entrance is under way
    bool showRateInline = true;      // the map may still offer its rate card
    bool appStart = true;            // until the title's first entrance begins

    bool onMap() const { return currentState == "select" && currentSelectState == "select"; }
};

// What the map hands over when a host's level starts.
struct LevelStart {
    MapPlace place;                  // the card, for saving
    int level = 1;                   // whose games are played
    int charLevel = 1;               // the row whose host, ground, path and music are used
    std::optional<int> randomLevel;  // the recipe that a slot of the ring plays

    bool playingRandomGame() const { return randomLevel.has_value(); }
};

// How a level was left.
enum class Outcome { Won, Left };

}  // namespace ravoz
