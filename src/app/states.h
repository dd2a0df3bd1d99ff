#pragma once

#include "engine/device.h"
#include "progress/level_progress.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace ravoz {

enum class ScreenState : std::uint8_t {
    title,
    select,
    game,
    parentsMenu,
    parentalGate,
    calendar,
    calendarInfo
};
// Inside `select`: the grade chooser, or the map.
enum class SelectState : std::uint8_t { grades, select };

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

// A day of the calendar, as it was when its page was made: midnight may pass while it is played.
struct CalendarDay {
    LocalDate date;
    int offset = 0;           // from today
    int dayNum = 1;           // day 1 is the day of the first run
    int randomChallenge = 0;  // played unless the day has a challenge of its own

    bool isCurrentDay() const { return offset == 0; }
    bool isNextDay() const { return offset == 1; }
};

// What the map or the calendar hands over when a level starts.
struct LevelStart {
    MapPlace place;                  // the card, for saving
    int level = 1;                   // whose games are played
    int charLevel = 1;               // the row whose host, ground, path and music are used
    std::optional<int> randomLevel;  // the recipe that a slot of the ring plays
    bool skipsIntro = false;         // `sceneSkip` has led here
    std::optional<CalendarDay>
        day;  // its challenge is played in `level`, and `place` means nothing

    bool playingRandomGame() const { return randomLevel.has_value(); }
};

// How a level was left.
enum class Outcome { Won, Left };

}  // namespace ravoz
