/*
 * Draws one day's leaf and the gold check that lies over it. The constructor settles once which
 * face the leaf gets, tomorrow's date or a challenge with picture and caption, and then adds the
 * dark cover and the check, both hidden. showCheck() sets these two at once, while stamp() moves
 * them in the caller's scope; both keep checked_ in step.
 */
#include "map/calendar/calendar_page.h"

#include "app/tunables.h"

#include <algorithm>
#include <array>
#include <utility>

namespace ravoz {

namespace {

constexpr std::array abbrMonthNames{"JAN",  "FEB", "MAR",  "APR", "MAY", "JUNE",
                                    "JULY", "AUG", "SEPT", "OCT", "NOV", "DEC"};
constexpr std::array abbrMonthNamesLower{"Jan",  "Feb", "Mar",  "Apr", "May", "June",
                                         "July", "Aug", "Sept", "Oct", "Nov", "Dec"};

constexpr Size kPage{292, 264}, kPicture{180, 120};
constexpr Vec2 kHeading{0, -101.5}, kMiddle{0, 14};
constexpr double kWidestCaption = 250, kSmallCheck = 0.1;
constexpr Colour kGoldenBrown = Colour::bytes(168, 104, 16);
constexpr Millis kDarkens{400}, kCheckGrows{500}, kCheckSettles{100};

}  // namespace

CalendarPage::CalendarPage(const Game& game, const CalendarDay& shown) : day(shown) {
    name = "calendarPage";
    day.isNextDay() ? showTomorrow() : showChallenge(game.calendar);
    calendarCompletedDark_ = picture("calendarDarkScreen", kPicture, kMiddle);
    calendarCompleted_ = picture("calendarGoldCheck", {100, 80}, kMiddle);
    showCheck(false);
}

void CalendarPage::showChallenge(const CalendarContent& calendar) {
    const CalendarDayEntry& challenge = calendar.challenge(day.dayNum, day.randomChallenge);
    // The first challenge of day 1 fills in for a missing picture or text. Each gap is filled
    // separately, so a day can keep its own text under a borrowed picture.
    const CalendarDayEntry& first = calendar.challenge(1, 0);
    picture(day.isCurrentDay() ? "calendarPageToday" : "calendarPageOther", kPage);
    picture(challenge.image.empty() ? first.image : challenge.image, kPicture, kMiddle);
    picture("calendarVignette", kPicture, kMiddle);
    write("DAY " + std::to_string(day.dayNum), ScreenLayout::textFont, 30, kHeading);
    // Months count from 1, the array from 0; at() throws for a month outside 1 to 12.
    write(abbrMonthNamesLower.at(std::size_t(day.date.month - 1)), ScreenLayout::newFont1, 14,
          {116, -109.5});
    write(std::to_string(day.date.day), ScreenLayout::newFont1, 14, {116, -93.5});
    const auto caption = write(challenge.text.empty() ? first.text : challenge.text,
                               ScreenLayout::newFont2, 18, {0, 100}, kGoldenBrown);
    // Shrinks a caption that is too wide and never enlarges one: a width of 500 gives 0.5, while
    // 200 stays at 1. Taking the width as at least 1 avoids a division by zero for an empty text.
    caption->scale(std::min(1.0, kWidestCaption / std::max(caption->width, 1.0)));
}

void CalendarPage::showTomorrow() {
    picture("calendarPageTomorrow", kPage);
    write(abbrMonthNames.at(std::size_t(day.date.month - 1)), ScreenLayout::newFont1, 30, kHeading);
    write(std::to_string(day.date.day), ScreenLayout::newFont1, 155, kMiddle, tunables::kDarkText);
    picture("calendarCircle", {272, 180}, {0, 24});
    picture("calendarPostNote", {184, 172}, {88, 140});
}

void CalendarPage::showCheck(bool done) {
    checked_ = done;
    calendarCompletedDark_->alpha = calendarCompleted_->alpha = done ? 1 : 0;
    // A hidden check is left at a tenth of its size, from which stamp() lets it grow.
    calendarCompleted_->scale(done ? 1 : kSmallCheck);
}

void CalendarPage::stamp(Scope& scope, Action landed) {
    // Set at the start, so checked() is already true while the check is still growing.
    checked_ = true;
    // The scope is held by reference and must outlive the move. `landed` is called when the check
    // has reached 1.2 of its size, just as it begins to settle back to 1.
    const auto settle = [&scope, check = calendarCompleted_, landed = std::move(landed)] {
        scope.move(check, {.xScale = 1, .yScale = 1, .time = kCheckSettles, .ease = Ease::outExpo});
        landed();
    };
    scope.move(calendarCompletedDark_, {.alpha = 1, .time = kDarkens, .ease = Ease::inExpo});
    scope.move(calendarCompleted_, {.xScale = 1.2,
                                    .yScale = 1.2,
                                    .alpha = 1,
                                    .time = kCheckGrows,
                                    .ease = Ease::inExpo,
                                    .done = settle});
}

std::shared_ptr<Picture> CalendarPage::picture(const std::string& file, Size size, Vec2 place) {
    return add<Picture>("Images/UI/" + file + ".png", size, place);
}

std::shared_ptr<Text> CalendarPage::write(const std::string& words, const char* font, double size,
                                          Vec2 place, Colour colour) {
    return add<Text>(words, Text::Style{.font = font, .size = size}, place, colour);
}

}  // namespace ravoz
