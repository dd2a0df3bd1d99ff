/*
 * Leads the daily calendar through its screens: open() checks the challenges and shows the
 * explaining pages or the strip, pick() starts a day's level, and levelClosed() brings the strip
 * back and stamps a page won for the first time. Timed steps belong to visit_, which is ended
 * before the next screen takes over. takesInput() asks for both the calendar's screen state and
 * active buttons, so closing the buttons holds input back during a change.
 */
#include "map/calendar/calendar.h"

#include "app/day_records.h"
#include "app/music.h"
#include "content/content_file.h"
#include "map/hand_over.h"
#include "map/slide_in.h"

namespace ravoz {

namespace {

constexpr Millis kStamp{1600}, kMusic{2800};  // after the level has begun to close
constexpr Millis kAfterStamp{1000}, kLooksAtClock{4000};
constexpr double kTapsAbove = 100, kTapsBelow = 180;  // the middle: the page and "Play"

}  // namespace

Calendar::Calendar(Game& game, Sky& sky)
    : game_(game),
      scenery_(game, sky),
      scope_(game.engine),
      particles_(game, scope_),
      visit_(game.engine),
      input_(game, *this) {}

bool Calendar::open() {
    if (game_.calendar.empty() || !chooseFirstGrade()) return false;
    scenery_.showSky(true);
    std::optional<std::string>& shownInfo = game_.savedData().shownCalendarInfo;
    // An unset value counts as "false" and leads to the explaining pages; any other text goes
    // straight to the strip.
    if (shownInfo.value_or("false") != "false") return loadCalendarScreen(), true;
    shownInfo = "true";  // saved when the last page has been seen
    game_.menu.enter(ScreenState::calendarInfo);
    game_.menu.closeButtons();
    info_ = std::make_unique<CalendarInfo>(game_, [this] { loadCalendarScreen(); });
    return true;
}

bool Calendar::chooseFirstGrade() {
    GradePacks& packs = game_.packs;
    const bool loaded = packs.choose(CalendarContent::kPack);
    Mistakes mistakes;
    // The challenges can be checked only against a loaded pack; if loading fails, the pack's own
    // mistakes are reported instead. Either failure keeps the calendar shut.
    if (loaded) checkChallenges(game_.calendar, packs.content(), mistakes);
    for (const std::string& mistake : loaded ? mistakes.found() : packs.contentMistakes())
        game_.engine.report(mistake);
    return loaded && !mistakes.any();
}

void Calendar::loadCalendarScreen() {
    visit_.end();
    game_.menu.enter(ScreenState::calendar);
    game_.menu.closeButtons();
    recordDay(game_);
    // Built after recordDay(), because the strip's constructor already reads the days and their
    // records.
    strip_ = std::make_unique<CalendarStrip>(game_);
    game_.save();  // each page keeps its challenge
    // The call may come from info_ itself, through its done action, so it must not be destroyed
    // here. A slide's time later it has faded out.
    visit_.after(kScreenSlides, [this] {
        info_.reset();
        strip_->slideIn();
        openCalendarScreen(kScreenSlides);
    });
}

void Calendar::openCalendarScreen(Millis untilInput) {
    visit_.move(game_.layers.backButton,
                {.alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo});
    visit_.after(untilInput, [this] { game_.menu.makeButtonsActive(); });
    visit_.every(kLooksAtClock, [this] { watchDate(); });
}

// After midnight, tomorrow's page has become today's.
void Calendar::watchDate() {
    // The row ends with tomorrow's page, so the second from the end is the day that was today when
    // the strip was built. This needs at least two pages.
    const LocalDate& today = strip_->pages().rbegin()[1]->day.date;
    // A strip that is still moving is left alone; the next look at the clock tries again.
    if (daysBetween(today, getNewDate(game_, 0)) == 0 || !strip_->resting()) return;
    game_.menu.closeButtons();
    visit_.end();
    strip_->slideAway();
    visit_.after(kScreenSlides, [this] { loadCalendarScreen(); });
}

void Calendar::leave() {
    // The menu music is still waiting to return after a win. Ending the visit would drop it, so it
    // starts now.
    if (music_.active()) playMenuMusic(game_);
    endVisit();
    strip_->slideAway();
    scenery_.changeBackground(1);
    scenery_.showSky(false);
    visit_.move(game_.layers.backButton,
                {.alpha = 0, .time = kScreenSlides, .ease = Ease::outExpo});
    visit_.after(kScreenSlides, [this] { strip_.reset(); });
}

// A check that is still on its way is there at once.
void Calendar::endVisit() {
    game_.menu.closeButtons();
    visit_.end();
    strip_->showRecords();
}

bool Calendar::takesInput() const {
    return game_.menu.currentState() == ScreenState::calendar && game_.menu.buttonsActive();
}

void Calendar::step(int pages) {
    // A move by the player calls off the step to the next page that follows a stamp.
    stepsOn_ = false;
    strip_->step(pages);
}

void Calendar::drag(double offset) {
    stepsOn_ = false;
    strip_->drag(offset);
}

void Calendar::letGo() {
    // There is no strip before the first load, nor once leave() has run its course.
    if (strip_) strip_->letGo();
}

bool Calendar::pick(Vec2 fromMiddle) {
    const CalendarDay& day = strip_->shownPage().day;
    // Tomorrow's page cannot be played. On the others both limits are left out: a tap 99 above the
    // middle starts the day, one 180 below it does not.
    if (!day.isNextDay() && fromMiddle.y > -kTapsAbove && fromMiddle.y < kTapsBelow) startDay(day);
    return false;
}

void Calendar::startDay(const CalendarDay& day) {
    endVisit();
    game_.menu.enter(ScreenState::game);
    const int level = game_.calendar.challenge(day.dayNum, day.randomChallenge).character;
    const LevelStart start{.level = level, .charLevel = level, .day = day};
    scenery_.changeBackground(game_.packs.content().level(level).world);
    ringForLevel(game_, true);
    strip_->growAway(kWhiteComes);
    handOver(game_, visit_, start, [this] { strip_->vanish(); });
}

void Calendar::levelClosed(Outcome outcome) {
    const bool won = outcome == Outcome::Won;
    game_.menu.enter(ScreenState::calendar);
    visit_.after(kLevelGone, [this, won] {
        strip_->comeBack();
        openCalendarScreen(won ? 2 * kScreenSlides : kScreenSlides);
    });
    if (!won) return;
    music_ = visit_.after(kMusic, [this] { playMenuMusic(game_); });
    stepsOn_ = true;
    // The records were last shown when the level began, so a page without a check here has been
    // won for the first time. A day played again gets no second stamp.
    if (CalendarPage& played = strip_->shownPage(); !played.checked())
        visit_.after(kStamp, [this, &played] { stamp(played); });
}

void Calendar::stamp(CalendarPage& page) {
    page.stamp(visit_, [this, &page] {
        game_.sounds.play("popSounds", channel::kStar);
        particles_.newEmitter(confettiAt(page.checkPlace()));
        strip_->countDays();
        visit_.after(kAfterStamp, [this] {
            if (stepsOn_) strip_->step(1);
        });
    });
}

}  // namespace ravoz
