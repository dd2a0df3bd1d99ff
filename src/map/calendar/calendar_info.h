#pragma once

#include "app/game.h"

#include <memory>
#include <set>

namespace ravoz {

// Pages that explain the calendar at the first visit; where there is a service for reminders, a
// last one offers them. They come in by themselves, and call `done` when they begin to fade. Then
// the calendar ends them.
class CalendarInfo {
public:
    CalendarInfo(Game& game, Action done);

private:
    void place();
    double dotX(int page) const;
    bool touched(const TouchEvent& touch);
    void release(const TouchEvent& touch);
    void updateCalendarPage(int page);
    void showMarks();  // the dots, or the buttons of the last page
    void readPage();
    void close();

    Game& game_;
    Action done_;
    const bool remindersToOffer_;
    const int lastPage_;
    Scope scope_;
    std::shared_ptr<Group> calendarInfoGroup_, pages_, pageTextDots_, buttons_;
    std::shared_ptr<Circle> yellowDot_;
    std::shared_ptr<Picture> calInfoOkayButton_, calInfoNoButton_;
    std::set<int> fingers_;  // that came down on the pages
    int currentCalInfoPage_ = 1;
};

}  // namespace ravoz
