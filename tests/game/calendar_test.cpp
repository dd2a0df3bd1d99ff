/*
 * Plays the calendar in a headless game and checks its pages, checks, days in a row, explanation,
 * reminders and saved files. Most cases use WithCalendar, which opens the game at the title and
 * can pretend that it was installed some days ago. The long case lets a Child come back on chosen
 * dates with one documents folder, so that what one visit saves is what the next one finds. seenOn
 * turns the strip into a line of text, which keeps the expected states readable.
 */
#include "app/day_records.h"
#include "game/child.h"
#include "game/opened.h"
#include "support/temporary_folder.h"
#include "support/text_of.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <optional>

using namespace ravoz;
using test::textOf;
namespace fs = std::filesystem;

namespace {

// A tap on kPage answers or plays the page in the middle. A tap on kBefore moves the strip back by
// one page.
constexpr Vec2 kPage{256, 192}, kBefore{12, 192};
constexpr const char *kOkay = "Images/UI/calendarOkayButton.png",
                     *kNoThanks = "Images/UI/calendarNoThanksButton.png";

// The clocks go forward on 14 March 2027 and back on 7 November.
class InNewYork {
public:
    InNewYork() {
        // The old zone is copied before setenv, because the pointer from getenv need not survive a
        // change of the variable.
        if (const char* zone = std::getenv("TZ")) before_ = zone;
        setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
        tzset();
    }
    ~InNewYork() {
        // A variable that was not set before must be removed again, not set to nothing, so that
        // later cases see the zone of the machine. tzset makes the C library read it anew.
        before_ ? setenv("TZ", before_->c_str(), 1) : unsetenv("TZ");
        tzset();
    }

private:
    std::optional<std::string> before_;
};

// "day 3: 30* 31 [1] 2, 1 in a row": today's number, and the last pages with their checks; one is
// in the middle.
std::string seenOn(const CalendarStrip& strip, Headless& world) {
    // The last page is tomorrow's, so today's number is one less than the number on it. With a
    // last page of day 6 the text begins with "day 5:".
    const auto& pages = strip.pages();
    std::string seen = "day " + std::to_string(pages.back()->day.dayNum - 1) + ":";
    // Starts five pages before the end. The min keeps the unsigned subtraction from wrapping while
    // the strip has fewer than five: with 2 pages i starts at 0, with 16 at 11.
    for (std::size_t i = pages.size() - std::min<std::size_t>(pages.size(), 5); i < pages.size();
         ++i) {
        bool check = false;
        // The marks are looked up in the whole world, so a page owns a check only if it is the
        // parent of the mark. A check that is still fading in does not count, as its alpha is
        // below 1.
        for (const NodeRef& mark : world.findAll("Images/UI/calendarGoldCheck.png"))
            check |= mark->parent() == pages[i].get() && mark->alpha == 1;
        const std::string page = std::to_string(pages[i]->day.date.day) + (check ? "*" : "");
        seen += pages[i].get() == &strip.shownPage() ? " [" + page + "]" : " " + page;
    }
    return seen + ", " + dynamic_cast<Text&>(*world.find("daysInRow")).text() + " in a row";
}

// Writes down the calls in their order and checks each reminder as it comes. The first must be due
// in 86400 s with badge 1, the third in 259200 s with badge 3. schedule leaves no word in calls,
// only a higher count in scheduled.
struct Reminders : Notifications {
    void registerForNotifications() override { calls += "register "; }
    void setBadge(int number) override { calls += "badge" + std::to_string(number) + " "; }
    void cancelAll() override { calls += "cancel"; }
    void schedule(std::chrono::seconds fromNow, const std::string& text, int badge) override {
        CHECK(text == "Today's challenge is now available!");
        CHECK(badge == ++scheduled);
        CHECK(fromNow.count() == badge * 86400);
    }
    std::string calls;
    int scheduled = 0;
};

struct WithCalendar : test::Opened {
    explicit WithCalendar(HeadlessOptions machine = {},
                          fs::path content = test::source() / "content")
        : Opened({.appStore = "iTunes", .calendarEnabled = true}, std::move(machine),
                 std::move(content)) {
        REQUIRE(comesTo(ScreenState::title));
    }

    // As if the game had been here for so many days.
    void open(int day) {
        // The start date exists once the title has been reached, and is moved back by one day less
        // than asked, because the first day counts as 1: open(9) moves it by 8 days, open(1)
        // leaves it alone. With shownCalendarInfo set, the touch leads straight to the strip and
        // not to the explanation.
        SavedData& saved = math.game.savedData();
        saved.shownCalendarInfo = "true";
        saved.startDate = daysLater(*saved.startDate, 1 - day);
        touch("calendar");
        REQUIRE(comesTo(ScreenState::calendar));
    }
    // A positive distance pulls an earlier day into the middle, a negative one a later day. The 2
    // s let the strip come to rest before anything is checked.
    void swipe(double by) {
        world.press(kPage);
        world.drag(kPage + Vec2{by, 0});
        world.release();
        world.pass(2s);
    }
    // Until the last game of the level that is starting has been won.
    void win() {
        Rng rng(1);
        const auto way = test::wayOf(test::Played::byTouch, world, rng);
        REQUIRE(world.passUntil([&] { return math.play().playing(); }, 2s));
        // The star marks the last win. Time moves on by a frame only when the game takes no input
        // or tryOne has done nothing. The limit of 20000 turns makes a game that cannot be won
        // fail and not hang.
        for (int frames = 0; !world.find("victoryStar"); ++frames) {
            REQUIRE(frames < 20000);
            const bool open = math.game.menu.buttonsActive() && !math.play().currentGameOver();
            if (!open || !test::tryOne(*way, *math.play().currentGame(), true)) world.pass(kFrame);
        }
    }
    // 0 is today, -1 yesterday and 1 tomorrow.
    int shownOffset() const { return math.calendar()->shownPage().day.offset; }
    std::string seen() { return seenOn(*math.calendar(), world); }
};

HeadlessOptions at(const LocalDate& when, fs::path documents = {}) {
    return {.documents = std::move(documents), .startTime = fromLocalDate(when)};
}

}  // namespace

TEST_CASE("a child plays the calendar through a year, and its first grade stays as it was") {
    struct Visit {
        LocalDate when;
        std::vector<int> daysAgo;
        std::vector<std::string> sees;  // at first, and after each day that it has won
    };
    // A visit has one more text than days to win, because the strip is also read on arrival. On 3
    // January the days in a row are 0, as the 2nd was missed. Winning the 2nd late checks its page
    // but leaves the count at 0, and only today's win makes it 1. Playing today once more changes
    // neither the check nor the count, and the strip stays on today and does not move to tomorrow.
    const std::vector<Visit> visits{
        {{2026, 12, 30, 16}, {0}, {"day 1: [30] 31, 0 in a row", "day 1: 30* [31], 1 in a row"}},
        {{2026, 12, 31, 9},
         {0},
         {"day 2: 30* [31] 1, 1 in a row", "day 2: 30* 31* [1], 2 in a row"}},
        {{2027, 1, 1, 9},
         {0},
         {"day 3: 30* 31* [1] 2, 2 in a row", "day 3: 30* 31* 1* [2], 3 in a row"}},
        // It has missed a day, makes it up, and plays today's twice.
        {{2027, 1, 3, 9},
         {1, 0, 0},
         {"day 5: 31* 1* 2 [3] 4, 0 in a row", "day 5: 31* 1* 2* [3] 4, 0 in a row",
          "day 5: 31* 1* 2* 3* [4], 1 in a row", "day 5: 31* 1* 2* [3*] 4, 1 in a row"}},
        {{2027, 1, 31, 9},
         {0},
         {"day 33: 28 29 30 [31] 1, 0 in a row", "day 33: 28 29 30 31* [1], 1 in a row"}},
        {{2027, 2, 1, 9},
         {0},
         {"day 34: 29 30 31* [1] 2, 1 in a row", "day 34: 29 30 31* 1* [2], 2 in a row"}},
        // A day of 23 hours.
        {{2027, 3, 13, 23, 30},
         {0},
         {"day 74: 10 11 12 [13] 14, 0 in a row", "day 74: 10 11 12 13* [14], 1 in a row"}},
        {{2027, 3, 14, 12},
         {0},
         {"day 75: 11 12 13* [14] 15, 1 in a row", "day 75: 11 12 13* 14* [15], 2 in a row"}},
        {{2027, 3, 15, 0, 30},
         {0},
         {"day 76: 12 13* 14* [15] 16, 2 in a row", "day 76: 12 13* 14* 15* [16], 3 in a row"}},
        // 3 November is not 31 January.
        {{2027, 11, 6, 12},
         {0},
         {"day 312: 3 4 5 [6] 7, 0 in a row", "day 312: 3 4 5 6* [7], 1 in a row"}},
        // A day of 25 hours.
        {{2027, 11, 7, 0, 30}, {}, {"day 313: 4 5 6* [7] 8, 1 in a row"}},
        {{2027, 11, 7, 23, 30},
         {0},
         {"day 313: 4 5 6* [7] 8, 1 in a row", "day 313: 4 5 6* 7* [8], 2 in a row"}},
        {{2027, 11, 8, 9}, {}, {"day 314: 5 6* 7* [8] 9, 2 in a row"}}};

    // Must stand before the child, whose visits turn local dates into points in time, and outlives
    // it because locals are destroyed in reverse order.
    const InNewYork zone;
    const test::TemporaryFolder documents;
    const fs::path firstGrade = documents.path() / "levelDataRavozFirstGradeMath.txt";
    LevelProgress progress;
    progress.complete({.number = 2});
    // The temporary stream is closed at the end of the statement, so the progress is on disk
    // before the child opens its first game.
    std::ofstream(firstGrade) << progress.toJson();

    test::Child child(PackId::First, test::Played::byTouch, documents.path(), 1);
    for (const Visit& visit : visits) {
        std::vector<std::string> seen;
        child.visitCalendar(visit.when, visit.daysAgo, [&](const auto& strip, Headless& world) {
            seen.push_back(seenOn(strip, world));
            const auto& pages = strip.pages();
            // The strip ends with tomorrow and holds at most 16 pages. On day 5 tomorrow is day 6,
            // so there are 6 pages; on day 33 there are 16.
            CHECK(std::ssize(pages) == std::min(pages.back()->day.dayNum, 16));
            // Neighbouring days must offer different challenges.
            for (std::size_t i = 1; i < pages.size(); ++i)
                CHECK(pages[i]->day.randomChallenge != pages[i - 1]->day.randomChallenge);
        });
        // A visit that got stuck has seen less than expected. The missing texts then compare as
        // "nothing", and the index stays within seen.
        for (std::size_t i = 0; i < visit.sees.size(); ++i)
            CHECK((i < seen.size() ? seen[i] : "nothing") == visit.sees[i]);
    }
    for (const std::string& fault : child.faults()) FAIL_CHECK(fault);
    // The calendar borrows levels of the first grade, but winning them must not change that
    // grade's own progress, down to the last character.
    CHECK(textOf(firstGrade) == progress.toJson());
}

// Tries neither condition, only the store, and only the switch. One alone must not bring up the
// button.
TEST_CASE("only its own store has the calendar, and only when it is asked for") {
    for (const Version& version :
         {Version{}, Version{.appStore = "iTunes"}, Version{.calendarEnabled = true}}) {
        test::Opened game(version);
        REQUIRE(game.comesTo(ScreenState::title));
        CHECK_FALSE(game.world.find("calendar"));
    }
}

TEST_CASE("the calendar explains itself until its last page has been answered") {
    const test::TemporaryFolder documents;
    Reminders reminders;
    // Starts a new game on the same documents and the same reminders, as if the app had been
    // closed and opened again.
    const auto opened = [&] {
        auto game = std::make_unique<WithCalendar>(HeadlessOptions{
            .services = {.notifications = &reminders}, .documents = documents.path()});
        game->touch("calendar");
        game->world.pass(2s);
        return game;
    };
    // The game is a temporary and is gone at the end of this statement. Since the question was not
    // answered, the explanation has to come again below.
    opened()->swipe(-100);  // and the game is closed on the second page
    bool okay = false;
    // doctest runs the case once for each SUBCASE. The second has an empty body and only leaves
    // okay false; the block behind it runs both times. That block also closes its game before the
    // reminders are checked.
    SUBCASE("with reminders") { okay = true; }
    SUBCASE("without"){} {
        const auto game = opened();
        REQUIRE(game->comesTo(ScreenState::calendarInfo));
        const auto heard = [&](const std::string& words) {
            SoundBank& sounds = game->math.game.sounds;
            return sounds.lastHeard(sounds.file("Audio/" + words + ".mp3"));
        };
        CHECK(heard("practiceEveryDay") > 0ms);
        // Each pair is a swipe and whether the question is there afterwards. A drag of 3 is as
        // good as a tap and leads on to the question, while a tap on the question itself leaves it
        // open. Two swipes of 100 then go back two pages, so it takes two of -100 to be asked
        // again.
        for (const auto& [by, asks] : {std::pair{100, false},
                                       {3, true},
                                       {0, true},
                                       {100, false},
                                       {100, false},
                                       {-100, false},
                                       {-100, true}}) {
            game->swipe(by);
            CHECK(bool(game->world.find(kOkay)) == asks);
            const Millis others =
                std::max(heard("practiceEveryDay"), heard("clickOnTheCalendarPage"));
            // The words of the question must be the latest that were heard exactly when the
            // question is shown. On the way back the words of another page are spoken again and
            // become the latest.
            CHECK((heard("newChallengeEveryDay") > others) == asks);
        }
        game->touch(okay ? kOkay : kNoThanks);
        REQUIRE(game->comesTo(ScreenState::calendar));
        CHECK_FALSE(game->world.find("nextCalendarPage"));
    }
    // The old badge and the old reminders go before 30 new ones are scheduled. Saying no must not
    // call the service at all, not even to register.
    CHECK(reminders.calls == (okay ? "register badge0 cancel" : ""));
    CHECK(reminders.scheduled == (okay ? 30 : 0));
    const auto again = opened();
    CHECK(again->comesTo(ScreenState::calendar));
    // A choice that was never saved counts as no.
    CHECK(again->math.game.savedData().enabledNotifications.value_or(false) == okay);
}

TEST_CASE("no reminders are offered where there is no service for them") {
    // The machine gets no notification service here, so the explanation has two pages without a
    // question, and a tap on the second leads to the calendar.
    WithCalendar game;
    game.touch("calendar");
    REQUIRE(game.comesTo(ScreenState::calendarInfo));
    for (int page = 1; page <= 2; ++page) {
        CHECK(game.world.find("nextCalendarPage"));
        game.world.touch({256, 192});
        game.world.pass(1s);
        CHECK_FALSE(game.world.find(kOkay));
    }
    CHECK(game.comesTo(ScreenState::calendar));
}

TEST_CASE("the strip follows a finger to its ends, and tomorrow cannot be played") {
    WithCalendar game;
    game.open(2);
    // On day 2 there are three pages, with offsets from -1 to 1. A swipe of 50 is too short to
    // turn the page, one of 80 turns it, and a second one at either end stays there.
    for (const auto& [by, offset] :
         {std::pair{50, 0}, {80, -1}, {80, -1}, {-80, 0}, {-80, 1}, {-80, 1}}) {
        game.swipe(by);
        CHECK(game.shownOffset() == offset);
    }
    CHECK_FALSE(game.world.find("Images/UI/calendarPlayButton.png"));
    // Tells whether a tap leads into a level within 2 s.
    const auto starts = [&](Vec2 tap) {
        game.world.touch(tap);
        return game.world.passUntil([&] { return game.math.play().playing(); }, 2s);
    };
    // Tomorrow's page is in the middle and does not open. The tap on kBefore only moves to today,
    // which is why "Play" is there for the last tap. The one at a height of 80 misses the page and
    // must do nothing.
    CHECK_FALSE(starts(kPage));
    CHECK_FALSE(starts(kBefore));
    CHECK_FALSE(starts({256, 80}));
    CHECK(starts({256, 345}));  // on "Play"
}

TEST_CASE("the page that was played gets the check, and a child who steps on is not pushed") {
    WithCalendar game(at({2027, 5, 10, 12}));
    game.open(3);
    game.world.touch(kBefore);
    // The touch before has only begun to move the strip, so today's page, the 10th, is the one
    // played and must get the check, not the 9th that was on its way.
    game.world.touch(kPage);  // while the strip has hardly moved
    game.win();
    REQUIRE(game.comesTo(ScreenState::calendar));
    game.world.touch(kBefore);
    // Left alone, the strip would go on to tomorrow after today's win. The child has stepped back
    // to the 9th, and it must still be there 4 s later.
    game.world.pass(4s);
    CHECK(game.seen() == "day 3: 8 [9] 10* 11, 1 in a row");
}

TEST_CASE("a day is kept from its last win on, and counts although midnight passes") {
    const test::TemporaryFolder documents;
    // Ten seconds before midnight, so the calendar changes its day while the win is still being
    // shown.
    WithCalendar game(at({2027, 5, 10, 23, 59, 50}, documents.path()));
    game.open(1);
    game.world.touch(kPage);
    game.win();
    REQUIRE(game.world->files().written());
    // The key joins day, month and year without zeros: 10, 5 and 2027. It has to be in the file
    // right after the win and not only once the strip has shown the check.
    CHECK(textOf(documents.path() / "savedData.txt").contains("\"1052027daysInRow\":true"));
    game.world.pass(20s);
    // Today is now the 11th, and the win still belongs to the 10th, so it counts as yesterday's
    // and the row is 1.
    CHECK(game.seen() == "day 2: 10* [11] 12, 1 in a row");
}

TEST_CASE("calendarDayNumTest shows the calendar as it will be in so many days") {
    const test::TemporaryFolder documents;
    // Opens and closes the calendar once, which leaves a start date of 10 May in the documents.
    // Thirty days later is 9 June, the 31st day.
    WithCalendar(at({2027, 5, 10, 12}, documents.path())).open(1);
    test::Opened later({.appStore = "iTunes", .calendarEnabled = true, .calendarDayNumTest = 30},
                       at({2027, 5, 10, 13}, documents.path()));
    REQUIRE(later.comesTo(ScreenState::title));
    later.touch("calendar");
    REQUIRE(later.comesTo(ScreenState::calendar));
    CHECK(seenOn(*later.math.calendar(), later.world) == "day 31: 6 7 8 [9] 10, 0 in a row");
    // Here the strip goes back to the first day: 31 pages and tomorrow's, beyond the usual 16.
    CHECK(later.math.calendar()->pages().size() == 32);
}

TEST_CASE("Back from the calendar leads to the title for good, however early it comes") {
    WithCalendar game;
    game.math.game.savedData().shownCalendarInfo = "true";
    game.touch("calendar");
    // The touches begin while the calendar is still coming, so Back is hit at many moments of the
    // change. The 5 s afterwards would bring out anything that was started late.
    for (int touches = 0; touches < 60; ++touches)
        game.world.touch(game.math.game.layers.backButton->position());
    game.world.pass(5s);
    CHECK(game.math.game.menu.currentState() == ScreenState::title);
    CHECK_FALSE(game.world.find("calendarPage"));
    game.touch("play");
    CHECK(game.comesTo(ScreenState::select));
}

TEST_CASE("a challenge that borrows no level of the first grade keeps the title") {
    const test::TemporaryFolder content;
    fs::copy(test::source() / "content", content.path(), fs::copy_options::recursive);
    const fs::path file = content.path() / "calendar/challenges.txt";
    // Has to be read before the stream below opens the same file, which empties it. The case works
    // on its own copy of the content for the same reason.
    const std::string challenges = textOf(file);
    std::ofstream(file) << "day 2: Lost\n    level 77\n    games surprise 1-6\n" << challenges;
    WithCalendar game({}, content.path());
    game.touch("calendar");
    game.world.pass(3s);
    CHECK(game.comesTo(ScreenState::title));
    CHECK(game.world.find("play"));
    CHECK(game.world->problems() ==
          std::vector<std::string>{"calendar/challenges.txt:1: the first grade has no level 77"});
}

TEST_CASE("wild fingers between title, calendar and its levels never leave the game stuck") {
    WithCalendar game;
    game.open(9);
    test::Watcher watcher(game.math);
    Rng rng(5);
    int levels = 0;
    for (int touches = 0; touches < 1500; ++touches) {
        // Taken before the touch, so that the count below rises only when this turn has led from
        // no level into one.
        const bool played = game.math.play().playing();
        const Vec2 anywhere{rng.real(0, 512), rng.real(0, 384)};
        const int finger = rng.between(0, 1);
        // At the title only the calendar is touched. Wild touches there could lead to other parts
        // of the game.
        if (game.math.game.menu.currentState() == ScreenState::title) {
            if (game.world.find("calendar")) game.touch("calendar");
        } else if (rng.oneIn(8)) {
            // Back is pressed with a finger of its own, as is the page in the middle below, so
            // both can come while finger 0 or 1 is down.
            game.world.touch(game.math.game.layers.backButton->position(), 2);
        } else {
            game.world.press(anywhere, finger);
            if (rng.coin()) game.world.drag({rng.real(0, 512), anywhere.y}, 100ms, finger);
            if (rng.oneIn(4)) game.world.touch(kPage, 2);
            game.world.release(finger);
        }
        game.world.pass(Millis(rng.between(0, 400)));
        levels += !played && game.math.play().playing();
    }
    // Without a fair number of started levels the run would have shown little about the way in and
    // out of them.
    CHECK(levels > 10);
    for (const std::string& fault : watcher.faults()) FAIL_CHECK(fault);
    // Levels won from the calendar must not show up in the progress of the packs.
    CHECK(game.math.game.packs.levels == LevelProgress{});
}
