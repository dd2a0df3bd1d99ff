#pragma once

#include "map/calendar/calendar_page.h"
#include "map/map_scroll.h"

#include <memory>
#include <vector>

namespace ravoz {

// The calendar on the screen: a row of pages that scrolls like the map, the word "Play" under the
// page in the middle, and the days in a row in a corner. It is made anew for every visit, and
// stays, unseen, while a day is played. Pages are counted from 0.
class CalendarStrip {
public:
    explicit CalendarStrip(Game& game);

    const std::vector<std::shared_ptr<CalendarPage>>& pages() const { return pages_; }
    CalendarPage& shownPage() const;  // nearest to the middle
    bool resting() const { return scroll_.resting() && !slide_.active(); }

    void slideIn();   // from the right
    void comeBack();  // after a day's level
    void slideAway();
    void growAway(Millis time);  // the level of the shown page begins
    void vanish();

    void step(int pages);
    void drag(double offset) { scroll_.dragOffsetX = offset; }
    void letGo() { scroll_.letGo(); }

    void showRecords();  // checks and count, as they are saved
    void countDays();

private:
    int nearest(int index) const;
    void open();
    void positionCalendarMenu();
    void movePanel(bool shown);
    Vec2 panelPlace(bool shown) const;

    Game& game_;
    Scope scope_;
    std::shared_ptr<Picture> hill_;
    std::shared_ptr<Group> calendarContainer_;
    std::shared_ptr<Picture> playCaldrButton_;
    std::shared_ptr<Group> calendarGroup_, calGameNumRowGroup_;
    std::shared_ptr<Text> calGameNumRowText_;
    std::vector<std::shared_ptr<CalendarPage>> pages_;
    MapScroll scroll_;
    Handle frames_, slide_;
};

}  // namespace ravoz
