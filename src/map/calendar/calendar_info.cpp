/*
 * Builds and runs the pages that explain the calendar. They stand side by side in one group that
 * slides by a page's width, with dots below them or, on the page that offers reminders, two
 * buttons. A finger's lift goes through touched() to release(), which turns the page or, on the
 * last one, saves and may close. close() starts the fade and then calls the owner's action.
 */
#include "map/calendar/calendar_info.h"

#include "app/calendar_days.h"
#include "app/tunables.h"
#include "map/slide_in.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

namespace ravoz {

namespace {

struct Page {
    Colour ground;
    const char* picture;
    Size size;
    double y, rotation;
    const char* title;
    std::array<const char*, 2> lines;
    const char* voice;  // what a child needs of it; reminders are for the parents to choose
};
constexpr std::array kPages{
    Page{Colour::bytes(160, 222, 250),
         "explanationImage1",
         {232, 232},
         -65,
         0,
         "Practice every day!",
         {"The calendar offers daily challenges that", "encourage regular math practice."},
         "practiceEveryDaySound"},
    Page{Colour::bytes(183, 232, 160),
         "explanationImage2",
         {428, 232},
         -54,
         6,
         "How it works",
         {"Click on the calendar page to", "complete each daily task!"},
         "clickOnTheCalendarPageSound"},
    Page{Colour::bytes(217, 200, 255),
         "explanationImage3",
         {232, 232},
         -64,
         0,
         "New challenge every day!",
         {"Enable notifications so you won't miss out!", ""},
         "newChallengeEveryDaySound"}};

constexpr Size kGround{900, 420};  // high enough for the tallest window
constexpr double kDotStep = 24, kDotRadius = 5.5;
constexpr double kSwipe = 5;  // a finger that moves less has tapped
constexpr Colour kYellow = Colour::bytes(255, 212, 59);
constexpr Millis kTakesInput{1050};

void fill(Group& group, const Page& page) {
    group.add<Box>(kGround, page.ground)->name = "nextCalendarPage";
    group
        .add<Picture>(std::string("Images/UI/") + page.picture + ".png", page.size, Vec2{0, page.y})
        ->rotation = page.rotation;
    const auto write = [&](const char* words, double size, double y) {
        group.add<Text>(words, Text::Style{.font = ScreenLayout::textFont, .size = size},
                        Vec2{0, y}, tunables::kDarkText);
    };
    write(page.title, 28, 72);
    write(page.lines[0], 14, 104);
    write(page.lines[1], 14, 120);
}

}  // namespace

CalendarInfo::CalendarInfo(Game& game, Action done)
    : game_(game),
      done_(std::move(done)),
      remindersToOffer_(game.engine.services().notifications != nullptr),
      lastPage_(int(kPages.size()) - (remindersToOffer_ ? 0 : 1)),
      scope_(game.engine),
      calendarInfoGroup_(scope_.own(game.layers.titleGroup->add<Group>())),
      pages_(calendarInfoGroup_->add<Group>()),
      pageTextDots_(calendarInfoGroup_->add<Group>()),
      buttons_(calendarInfoGroup_->add<Group>()) {
    for (int number = 1; number <= lastPage_; ++number) {
        const auto group = pages_->add<Group>();
        // The pages lie at 0, 900 and 1800. updateCalendarPage() moves the whole group the
        // opposite way, to -1800 for page 3.
        group->x = (number - 1) * kGround.w;
        fill(*group, kPages.at(std::size_t(number - 1)));
        pageTextDots_->add<Circle>(kDotRadius, tunables::kDarkText)->x = dotX(number);
    }
    // Added after the dark dots so that it covers the one it marks, which has the same radius.
    yellowDot_ = pageTextDots_->add<Circle>(kDotRadius, kYellow);
    calInfoOkayButton_ =
        buttons_->add<Picture>("Images/UI/calendarOkayButton.png", Size{88, 44}, Vec2{-55, 0});
    calInfoNoButton_ =
        buttons_->add<Picture>("Images/UI/calendarNoThanksButton.png", Size{88, 44}, Vec2{55, 0});
    showMarks();
    place();
    scope_.onResize([this] { place(); });

    calendarInfoGroup_->alpha = 0;
    scope_.move(calendarInfoGroup_,
                {.alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo, .delay = kScreenSlides});
    // Touches are ignored until the buttons become active here, and the first page is read out at
    // the same moment.
    scope_.after(kTakesInput, [this] {
        game_.menu.makeButtonsActive();
        readPage();
    });
    scope_.onTouch(calendarInfoGroup_, [this](const TouchEvent& touch) { return touched(touch); });
}

// Centres the row whatever its length: three dots stand at -24, 0 and 24, two at -12 and 12.
double CalendarInfo::dotX(int page) const { return (page - (lastPage_ + 1) / 2.0) * kDotStep; }

// Some screens cut off the lower edge of the stage.
void CalendarInfo::place() {
    const ScreenLayout screen = game_.screen();
    calendarInfoGroup_->place({screen.halfW, screen.halfH});
    const double below = screen.screenEdgeY - screen.halfH;
    // The distance from the middle to the lower edge limits both rows. With 192 below the middle
    // they keep their usual 160 and 154; with 150 they move up to 132 and 122.
    pageTextDots_->y = std::min(160.0, below - 18);
    buttons_->y = std::min(154.0, below - 28);
}

bool CalendarInfo::touched(const TouchEvent& touch) {
    const bool open =
        game_.menu.buttonsActive() && game_.menu.currentState() == ScreenState::calendarInfo;
    // A finger counts only if it came down here while input was open. Its entry is erased when it
    // lifts, even if input has closed since, so that no old finger stays in the set.
    if (touch.began() && open) fingers_.insert(touch.finger);
    if (touch.over() && fingers_.erase(touch.finger) && open) release(touch);
    return true;
}

void CalendarInfo::release(const TouchEvent& touch) {
    // Only a move of more than 5 to the right goes back, and not from page 1. Every other lift
    // goes forward while pages are left: on page 2, moving from 100 to 108 leads to page 1, while
    // 104 counts as a tap.
    const bool backwards = touch.position.x - touch.start.x > kSwipe && currentCalInfoPage_ > 1;
    if (backwards) return updateCalendarPage(currentCalInfoPage_ - 1);
    if (currentCalInfoPage_ < lastPage_) return updateCalendarPage(currentCalInfoPage_ + 1);
    if (!remindersToOffer_) {
        game_.save();
        return close();
    }

    const bool okay = calInfoOkayButton_->stageBounds().contains(touch.position);
    // Set before save(), so that the choice is stored together with the mark that the pages have
    // been shown.
    if (okay) game_.savedData().enabledNotifications = true;
    game_.save();
    if (okay) {
        game_.engine.services().notifications->registerForNotifications();
        setupNotifications(game_);
    }
    // A lift beside both buttons leaves the page open.
    if (okay || calInfoNoButton_->stageBounds().contains(touch.position)) close();
}

void CalendarInfo::updateCalendarPage(int page) {
    currentCalInfoPage_ = page;
    scope_.move(pages_,
                {.x = (1 - page) * kGround.w, .time = kScreenSlides, .ease = Ease::outExpo});
    showMarks();
    readPage();
}

void CalendarInfo::showMarks() {
    yellowDot_->x = dotX(currentCalInfoPage_);
    // Buttons and dots take nearly the same place, so one of them is always hidden. Without
    // reminders to offer, the last page keeps its dots.
    buttons_->visible = remindersToOffer_ && currentCalInfoPage_ == lastPage_;
    pageTextDots_->visible = !buttons_->visible;
}

void CalendarInfo::readPage() {
    // Pages count from 1, the array from 0.
    game_.sounds.play(kPages.at(std::size_t(currentCalInfoPage_ - 1)).voice, channel::kInstruction);
}

void CalendarInfo::close() {
    game_.sounds.click(false);
    scope_.move(calendarInfoGroup_, {.alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
    // The calendar's action changes the screen state and closes the buttons, so touched() starts
    // nothing more while the group fades.
    done_();
}

}  // namespace ravoz
