/*
 * Builds the row of day pages with its hill, the Play button and the count of days, and places the
 * pages anew on each frame while it is open. scroll_ holds the position in the row and
 * positionCalendarMenu() passes it on to calendarGroup_; only during the opening slide does it go
 * the other way. The strip is built unseen, shown by slideIn() or comeBack(), and put away by
 * slideAway() or growAway(), which both stop the frames.
 */
#include "map/calendar/calendar_strip.h"

#include "app/calendar_days.h"
#include "app/tunables.h"
#include "map/slide_in.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace ravoz {

namespace {

constexpr double kOffScreen = 1000, kBelowScreen = 200;
constexpr double kRests = -17, kRises = 17, kSmallScale = 0.85;
constexpr double kGrowsWithin = 260;  // of the middle
constexpr int kSlideOver = 3;         // pages that pass while it opens
constexpr Size kHill{840, 100}, kPanel{160, 104};
constexpr double kPanelScale = 0.85, kWidestCount = 44;

}  // namespace

CalendarStrip::CalendarStrip(Game& game)
    : game_(game),
      scope_(game.engine),
      hill_(scope_.own(game.layers.titleGroup->add<Picture>("Images/UI/chooserHill.png", kHill))),
      calendarContainer_(scope_.own(game.layers.titleGroup->add<Group>())) {
    const ScreenLayout screen = game.screen();
    hill_->place({screen.halfW, screen.contentHeight - kHill.h / 2});
    calendarContainer_->x = kOffScreen;
    vanish();
    playCaldrButton_ = calendarContainer_->add<Picture>(
        "Images/UI/calendarPlayButton.png", Size{192, 56}, Vec2{screen.halfW, screen.halfH + 137});
    calendarGroup_ = calendarContainer_->add<Group>();
    for (const CalendarDay& day : calendarDays(game)) {
        // The number of pages so far is the index of the one about to be added, so the scroll
        // starts on today's page.
        if (day.isCurrentDay()) scroll_.jumpTo(int(pages_.size()));
        const double x = screen.halfW + MapScroll::itemSpacing * double(pages_.size());
        pages_.emplace_back(calendarGroup_->add<CalendarPage>(game, day))->x = x;
    }

    calGameNumRowGroup_ = scope_.own(game.layers.titleGroup->add<Group>());
    calGameNumRowGroup_->add<Picture>("Images/UI/daysInARowBG.png", kPanel);
    calGameNumRowText_ = calGameNumRowGroup_->add<Text>(
        "", Text::Style{.font = screen.textFont, .size = 33}, Vec2{-34, -2.5}, tunables::kDarkText);
    calGameNumRowText_->name = "daysInRow";
    calGameNumRowGroup_->scale(kPanelScale);
    calGameNumRowGroup_->place(panelPlace(false));
    scope_.onResize([this] {
        // A move still under way would carry the panel on to its old place. frames_ is active only
        // while the strip is open, and so tells which place is right.
        scope_.still(calGameNumRowGroup_);
        calGameNumRowGroup_->place(panelPlace(frames_.active()));
    });
    showRecords();
}

// With five pages, 7 becomes 4 and -1 becomes 0. There must be at least one page, or the upper
// limit would lie below the lower one.
int CalendarStrip::nearest(int index) const { return std::clamp(index, 0, int(pages_.size()) - 1); }

CalendarPage& CalendarStrip::shownPage() const {
    return *pages_[std::size_t(nearest(scroll_.shownItemIndex()))];
}

void CalendarStrip::step(int pages) { scroll_.itemIndex = nearest(scroll_.itemIndex + pages); }

void CalendarStrip::slideIn() {
    const double target = scroll_.x();
    // The slide starts three pages before its target, but not before the first page, which is in
    // the middle at 0. With page 1 as the target, only one page passes.
    calendarGroup_->x = std::min(0.0, target + kSlideOver * MapScroll::itemSpacing);
    slide_ =
        scope_.move(calendarGroup_, {.x = target, .time = kScreenSlides, .ease = Ease::outExpo});
    scope_.move(calendarContainer_,
                {.x = 0, .alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo});
    // Comes after slide_ is set: open() places the pages at once, and without an active slide it
    // would put the group straight at its target.
    open();
}

void CalendarStrip::comeBack() {
    calendarContainer_->alpha = 1;
    // This also undoes growAway(), since each page's scale and the button's alpha are worked out
    // afresh.
    open();
}

void CalendarStrip::open() {
    frames_ = scope_.eachFrame([this] { positionCalendarMenu(); });
    positionCalendarMenu();
    scope_.move(hill_, {.alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo});
    movePanel(true);
}

void CalendarStrip::slideAway() {
    frames_.cancel();
    movePanel(false);
    scope_.move(hill_, {.alpha = 0, .time = kScreenSlides});
    scope_.move(calendarContainer_,
                {.x = kOffScreen, .alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
}

void CalendarStrip::growAway(Millis time) {
    // Otherwise the next frame would set the growing page and the fading button back.
    frames_.cancel();
    movePanel(false);
    scroll_.jumpTo(nearest(scroll_.shownItemIndex()));
    CalendarPage& page = shownPage();
    // Changes the drawing order only; pages_ keeps its own, on which the indexes rest.
    page.toFront();
    scope_.move(page.shared_from_this(),
                {.xScale = 1.5, .yScale = 1.5, .time = time, .ease = Ease::outExpo});
    scope_.move(playCaldrButton_, {.alpha = 0, .time = time, .ease = Ease::outExpo});
}

void CalendarStrip::vanish() { calendarContainer_->alpha = hill_->alpha = 0; }

void CalendarStrip::positionCalendarMenu() {
    // While the group slides, scroll_ follows it, so that shownPage() fits what is seen and the
    // scroll can take over from there.
    if (slide_.active()) {
        scroll_.standAt(calendarGroup_->x);
    } else {
        scroll_.positionCards();
        calendarGroup_->x = scroll_.x();
    }
    const ScreenLayout screen = game_.screen();
    for (const auto& page : pages_) {
        const double away = std::abs(page->x + calendarGroup_->x - screen.halfW);
        // 1 in the middle, 0 from 260 away. At 130 it is 0.5, which gives a scale of 0.925 and a
        // place 25.5 above the middle of the screen.
        const double near = std::max(0.0, 1 - away / kGrowsWithin);
        page->y = screen.halfH + kRests - kRises * near;
        page->scale(std::lerp(kSmallScale, 1.0, near));
    }
    playCaldrButton_->alpha = shownPage().day.isNextDay() ? 0 : 1;
}

void CalendarStrip::showRecords() {
    for (const auto& page : pages_)
        page->showCheck(!page->day.isNextDay() && isDone(game_, page->day));
    countDays();
}

void CalendarStrip::countDays() {
    calGameNumRowText_->write(std::to_string(daysInRow(game_)));
    calGameNumRowText_->scale(
        std::min(1.0, kWidestCount / std::max(calGameNumRowText_->width, 1.0)));
}

void CalendarStrip::movePanel(bool shown) {
    scope_.move(calGameNumRowGroup_,
                {.y = panelPlace(shown).y, .time = kScreenSlides, .ease = Ease::outExpo});
}

// It looks out over the lower edge of the screen, like a tab.
Vec2 CalendarStrip::panelPlace(bool shown) const {
    const ScreenLayout screen = game_.screen();
    const Size size = kPanel * kPanelScale;
    // Scaled, the panel is 88.4 high. When shown, its lowest 13 units lie beyond the edge; when
    // hidden, its top is 111.6 below it.
    return {screen.safeScreenOriginX + size.w / 2 + 4,
            screen.screenEdgeY - size.h / 2 + (shown ? 13 : kBelowScreen)};
}

}  // namespace ravoz
