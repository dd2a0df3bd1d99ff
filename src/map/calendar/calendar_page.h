#pragma once

#include "app/game.h"

#include <memory>
#include <string>

namespace ravoz {

// One day of the calendar, like a leaf to tear off: its challenge, and a gold check when that is
// done. Tomorrow's shows only its date. The strip owns it.
class CalendarPage : public Group {
public:
    CalendarPage(const Game& game, const CalendarDay& shown);

    const CalendarDay day;

    bool checked() const { return checked_; }
    void showCheck(bool done);  // at once
    // The check falls onto the picture; `landed` is called when it has.
    void stamp(Scope& scope, Action landed);
    Vec2 checkPlace() const { return calendarCompleted_->toStage(); }

private:
    void showChallenge(const CalendarContent& calendar);
    void showTomorrow();
    std::shared_ptr<Picture> picture(const std::string& file, Size size, Vec2 place = {});
    std::shared_ptr<Text> write(const std::string& words, const char* font, double size, Vec2 place,
                                Colour colour = {});

    std::shared_ptr<Picture> calendarCompletedDark_, calendarCompleted_;
    bool checked_ = false;
};

}  // namespace ravoz
