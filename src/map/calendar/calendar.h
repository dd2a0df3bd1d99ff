#pragma once

#include "fx/particles.h"
#include "map/calendar/calendar_info.h"
#include "map/calendar/calendar_strip.h"
#include "map/map_input.h"
#include "map/map_scenery.h"

#include <memory>

namespace ravoz {

// The calendar of daily challenges from screen to screen: it comes in over the title's ground,
// hands over to a day's level in the first grade's scene, takes over from it again, and goes. It
// lives as long as the game, from its first visit on.
class Calendar : private MapMoves {
public:
    Calendar(Game& game, Sky& sky);

    // From the title. False, with the reasons reported, when its challenges cannot be played.
    bool open();
    // Back: only its own part.
    void leave();
    // The day's level begins to close. A won one has been saved, and gets its check here.
    void levelClosed(Outcome outcome);

    const CalendarStrip* shown() const { return strip_.get(); }

private:
    bool takesInput() const override;
    void step(int pages) override;
    bool pick(Vec2 fromMiddle) override;
    void drag(double offset) override;
    void letGo() override;

    bool chooseFirstGrade();
    void loadCalendarScreen();
    void openCalendarScreen(Millis untilInput);
    void watchDate();
    void startDay(const CalendarDay& day);
    void stamp(CalendarPage& page);
    void endVisit();

    Game& game_;
    MapScenery scenery_;  // hidden by the title's ground until a day is played in it
    std::unique_ptr<CalendarInfo> info_;
    std::unique_ptr<CalendarStrip> strip_;
    Scope scope_;
    Particles particles_;
    Scope visit_;           // what it has started since it last came onto the screen
    Handle music_;          // still to come after a won day
    bool stepsOn_ = false;  // the child has not gone its own way since
    MapInput input_;
};

}  // namespace ravoz
