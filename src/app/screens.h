#pragma once

#include "app/states.h"

#include <string>

namespace ravoz {

// The ways from one screen to the next. A screen does its own part and calls the other one here, so
// that no screen needs to know another. The whole game implements them; a test of one screen writes
// down what it is asked.
class Screens {
public:
    virtual ~Screens() = default;

    // Start-up.
    virtual void buildMenus() = 0;    // the title, the parents' area, the chooser: hidden
    virtual void title() = 0;         // the title enters
    virtual void countOpening() = 0;  // the rating step, and the opening with it

    // The chooser and the map.
    virtual void showChooser() = 0;  // the title or the map begins to leave; it comes after them
    virtual void leaveMap() = 0;     // Back, on the map: it leaves and calls for the chooser
    virtual void buildMap() = 0;     // of the active pack; it slides in
    virtual void openParentalGate(const std::string& nextScene) = 0;
    virtual void openRatePopup() = 0;

    // The calendar of daily challenges, from the title and back.
    virtual bool openCalendar() = 0;  // false: it cannot be played, and the title stays
    virtual void leaveCalendar() = 0;

    // A level: the white layer covers the map; the level closes; the map takes over.
    virtual void enterLevel(const LevelStart& start) = 0;
    virtual void leaveLevel() = 0;  // Back, while a level is played
    // At the moment when the level begins to close. The play scene clears itself away during the
    // next 500 ms, under a white layer.
    virtual void levelClosed(const LevelStart& start, Outcome outcome) = 0;
    // Popped balloons of the level before are still to be counted, over the map.
    virtual bool countsBalloons() const = 0;
};

}  // namespace ravoz
