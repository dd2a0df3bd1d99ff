/*
 * Plays the game from outside the way a child does, with pauses, mistakes and changes of mind, and
 * collects what goes wrong. Child keeps what lasts: the pack, the levels won, the random numbers,
 * the faults and the score. Day is one run of the game on the child's documents folder, and it
 * decides by the state of the game while a Way makes the touches or key presses. The public
 * methods hand a script for the day to live, which turns an exception into a fault, so a stuck day
 * ends without ending the test.
 */
#include "game/child.h"

#include "content/pack_loading.h"
#include "engine/testing/headless.h"
#include "game/ear.h"
#include "minigames/mini_game.h"
#include "support/paths.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <utility>

namespace ravoz::test {

namespace {

constexpr Millis kGivesUp{150s};  // on a single game
constexpr Millis kHeardOut{700};  // longer than between two words
constexpr Millis kScreenComes{8s}, kShows{25s};
// The levels beyond the fixed ones that playAll also wants won and that checkProgress looks at.
constexpr int kRingLevels = 12;

bool hasButton(PackId pack) { return pack != PackId::Starter; }  // on the grade chooser

}  // namespace

struct Child::Day {
    Day(Child& owner, HeadlessOptions machine, Version version)
        : child(owner),
          rng(owner.rng_),
          world(std::move(machine)),
          math(world.engine(), {.content = source() / "content",
                                .version = std::move(version),
                                .seed = std::uint64_t(owner.rng_.between(1, 1 << 30))}),
          menu(math.game.menu),
          watcher(math),
          ear(world, math, watcher),
          way(wayOf(owner.how_, world, rng)) {}

    static Version edition(const Child& child) {
        Version version = editionOf(child.how_);
        // A pack without a button cannot be chosen on the grade screen, so the version leads
        // directly into it. A skip to a scene needs the same.
        if (child.sceneSkip != 0 || !hasButton(child.pack_)) version.ravozMathSkip = child.pack_;
        version.sceneSkip = child.sceneSkip;
        return version;
    }
    static HeadlessOptions options(const Child& child) {
        HeadlessOptions options = machineOf(child.how_, child.days_);
        options.resources = assets();
        options.documents = child.documents_;
        // Days are 24 hours apart on the game's clock: the third, with days_ at 2, starts 48 hours
        // after the first.
        options.startTime += std::chrono::hours(24 * child.days_);
        return options;
    }

    // Lets a random time pass. A patient child then goes on waiting until nothing has been spoken
    // for 700 ms in a row; any speech sets that count back to 0.
    void wait(Millis least, Millis most) {
        const Millis time(rng.real(least.count(), most.count()));
        world.pass(time);
        if (!child.patient) return;
        for (Millis still{0}; still < kHeardOut; still = ear.speaking() ? 0ms : still + kFrame)
            world.pass(kFrame);
    }
    // Waits until the place is reached and the buttons work too, since a touch during a change of
    // screens could be lost. Throws when the time is up, which ends the day with this text as its
    // fault.
    void comeTo(const std::string& what, Millis atMost, const std::function<bool()>& there) {
        if (!world.passUntil([&] { return menu.buttonsActive() && there(); }, atMost))
            throw std::runtime_error("it never comes to " + what);
    }
    void comeTo(ScreenState state) {
        comeTo(std::string(wordOf(state)), kScreenComes,
               [&] { return menu.currentState() == state; });
    }
    void comeToMap() {
        comeTo("the map", kScreenComes, [this] { return menu.onMap(); });
    }

    void open() {
        if (child.sceneSkip != 0) return comeToGame();
        // Both ways end at a point where the progress has been loaded, which checkProgress needs.
        hasButton(child.pack_) ? chooseGrade() : comeToGame();
        checkProgress();
    }
    void checkProgress() {
        // Looks beyond the won levels as well, to find progress that nobody earned. With 3 levels
        // won it checks 1 to 15.
        for (int number = 1; number <= std::ssize(child.won_) + kRingLevels; ++number)
            if (completed(number) != child.won_.contains(number))
                watcher.fault("level " + std::to_string(number) +
                              (completed(number) ? " was never won" : " was not saved"));
    }
    void chooseGrade() {
        comeToChooser();
        // days_ counts from 0, so this is the second day, the fourth and so on.
        if (child.days_ % 2 == 1) {  // back to wave to the presenter
            ear.note("-- back");
            way->back();
            comeToChooser();
        }
        takeGrade();
    }
    void takeGrade() {
        const std::string key(wordOf(child.pack_));
        const NodeRef grade = world.find(key);
        if (!grade) throw std::runtime_error("there is no grade " + key);
        ear.note("-- chooses " + key);
        way->choose(grade);
        comeToMap();
    }
    void comeToChooser() {
        comeTo(ScreenState::title);
        wait(300ms, 1500ms);
        ear.note("-- begins");
        way->begin();
        comeTo(ScreenState::select);
        wait(500ms, 2s);
    }

    // Numbers run on from the fixed levels into the ring. With 20 fixed levels, 20 is a level and
    // 21 a ring slot, which keeps the number 21.
    MapPlace placeOf(int number) const {
        const int levels = math.game.packs.content().numFixedLevels();
        return {number > levels ? MapPlace::Kind::ringSlot : MapPlace::Kind::level, number};
    }
    bool completed(int number) const { return math.game.packs.levels.completed(placeOf(number)); }

    // Now and then something else is more interesting than the game.
    void dream() {
        if (rng.oneIn(12)) wait(4s, 12s);
    }

    // On the map: on to the next host, and into its level.
    void visitHost() {
        dream();
        const PackMap& map = *math.map()->shown();
        // The level after the highest one won. A child that has won nothing starts at the scene it
        // skips to, or at 1.
        const int next =
            child.won_.empty() ? std::max(1, child.sceneSkip) : *child.won_.rbegin() + 1;
        const int wanted = map.row.indexOf(placeOf(next));
        for (int steps = 0; menu.currentState() == ScreenState::select; ++steps) {
            if (steps > 60) throw std::runtime_error("this host does not let anybody in");
            // The distance is worked out anew at each turn, and only when the map rests, because
            // the shown item changes while it moves. With 7 wanted and 5 shown, two steps lead
            // there and the third turn takes the host, which ends the loop by leaving the select
            // screen.
            world.passUntil([&] { return map.resting(); }, 3s);
            const int away = wanted - map.shownItemIndex();
            ear.note(away == 0 ? "-- takes the host" : "-- goes along the map");
            away == 0 ? way->takeHost() : way->stepOnMap(away > 0 ? 1 : -1);
            wait(250ms, 900ms);
        }
        comeToGame();
    }
    void comeToGame() {
        comeTo("the first game", kShows, [this] { return math.play().currentGame() != nullptr; });
    }

    // From the first game of a level on. False when it has left the level by Back.
    bool playLevel() {
        // One time in six the child gives up after one to three games. Otherwise the limit of 100
        // leaves room to play to the end.
        const int games = rng.oneIn(6) ? rng.between(1, 3) : 100;  // before it leaves
        for (int game = 1; game <= games; ++game) {
            playGame();
            if (watchHost()) return true;
        }
        // Has to be asked before Back, after which there may be no current level. It decides which
        // screen must come next.
        const bool ofCalendar = math.play().currentLevel()->day.has_value();
        ear.note("-- back");
        way->back();
        // The wrist may have come down on the right bubble first: then it leaves the next game.
        while (math.play().playing() && !menu.buttonsActive()) {
            playGame();
            if (watchHost()) return true;
            way->back();
        }
        ofCalendar ? comeTo(ScreenState::calendar) : comeToMap();
        return false;
    }

    void playGame() {
        child.met_.insert(kindOf(*math.play().currentRecord()));
        const Millis begun = world->now();
        while (!math.play().currentGameOver()) {
            // A patient child hears out all the words before it picks, so it gets 450 s for a game
            // and not 150.
            if (world->now() - begun > kGivesUp * (child.patient ? 3 : 1))
                throw std::runtime_error("this game cannot be won");
            if (menu.buttonsActive())
                pick();
            else
                world.pass(kFrame);
        }
    }
    // Mostly a right card.
    void pick() {
        LevelGame& game = *math.play().currentGame();
        const std::vector<Try> right = tries(game, true), wrong = tries(game, false);
        // Nothing can be picked at the moment, for instance while things are still on their way,
        // so a frame passes and playGame asks again.
        if (right.empty()) return world.pass(kFrame);
        if (child.patient) wait(100ms, 900ms);
        dream();
        // One pick in six is wrong, if the game offers anything wrong at all.
        const bool mistaken = !wrong.empty() && rng.oneIn(6);
        const Try& one = rng.pick(mistaken ? wrong : right);
        ear.note(std::string(one.move ? "-- moves a " : "-- picks a ") +
                 (mistaken ? "wrong" : "right") + (one.move ? " thing" : " card"));
        one.make(*way, game);
        if (!math.play().playing()) throw std::runtime_error("it has left the level by mistake");
        // A finger may get hold of another thing, or of one that is still flying in.
        const bool dragged = one.move && !math.game.flags.hasCursor();
        // A small hand also misses what drifts or pops.
        const bool missed = child.how_ == Played::bySmallHand && dynamic_cast<MiniGame*>(&game);
        // A right card that is still right after the pick was not taken. That is a fault only
        // where the child surely hit it, so the cases above are left out.
        if (!mistaken && !dragged && !missed && one.stillRight(game))
            watcher.fault("it does not take a right card");
        wait(100ms, 700ms);
    }

    // While the host walks on, or the balloons rise. True when the level is over.
    bool watchHost() {
        // Either the level is over, or the next game is there and takes input.
        const auto goesOn = [this] {
            return !math.play().playing() ||
                   (!math.play().currentGameOver() && menu.buttonsActive());
        };
        const Millis begun = world->now();
        // Looks in steps of 400 ms, so that balloons can be popped in between. Should neither a
        // game nor the end come within 25 s, the day is stuck.
        while (!world.passUntil(goesOn, 400ms)) {
            if (world->now() - begun > kShows) throw std::runtime_error("it does not go on");
            if (math.game.layers.balloonGroup->empty()) continue;
            ear.note("-- pops a balloon");
            way->popBalloon();
        }
        return !math.play().playing();
    }

    // After a won level: out of whatever has begun since, and back to the grades.
    void backToChooser() {
        while (menu.currentSelectState() != SelectState::grades) {
            // The condition is always true, so this waits only for working buttons. Back may be
            // needed several times, as the next level can have begun by itself.
            comeTo("a way back", kShows, [] { return true; });
            ear.note("-- back");
            way->back();
            world.pass(kHeardOut);
        }
        comeTo(ScreenState::select);
    }

    void playLevels(int levels) {
        // Only won levels count. After leaving by Back the child is on the map again, and
        // visitHost leads it to the same level, as won_ has not grown.
        for (int left = levels; left > 0;) {
            if (menu.onMap()) visitHost();
            const int number = math.play().currentLevel()->place.number;
            // The state before is read first, as the declarators run from left to right. A level
            // left by Back must stay as it was: open if it was open, finished if it had been
            // finished earlier.
            const bool before = completed(number), won = playLevel();
            if (completed(number) != (won || before))
                watcher.fault(
                    "level " + std::to_string(number) +
                    (won ? " was won, but is not finished" : " was left, but is finished"));
            if (!won) continue;
            child.won_.insert(number);
            // Ending here closes the game soon after the win, so the next day's checkProgress also
            // shows whether the win was saved in time.
            if (--left == 0) return;  // it quits in the middle of the map's joy
            // The next host usually calls by itself.
            comeTo("the next level", kShows,
                   [this] { return menu.onMap() || math.play().currentGame(); });
        }
    }

    void openCalendar() {
        comeTo(ScreenState::title);
        way->choose(world.find("calendar"));
        for (int pages = 0; menu.currentState() == ScreenState::calendarInfo; ++pages) {
            if (pages > 3) throw std::runtime_error("the explanation does not end");
            wait(1500ms, 3s);
            const NodeRef no = world.find("Images/UI/calendarNoThanksButton.png");
            // A page without the "no thanks" button is answered by a tap in the middle, the same
            // move that takes a host.
            no ? way->choose(no) : way->takeHost();
        }
        comeTo(ScreenState::calendar);
    }
    void winDay(int daysAgo) {
        const CalendarStrip& strip = *math.calendar();
        for (int moves = 0; moves < 60; ++moves) {
            world.passUntil([&] { return strip.resting(); }, 3s);
            // Offsets of past days are negative. For yesterday, daysAgo is 1, and with today shown
            // at 0 the distance is -1, one step back. After a step the loop starts over, so the
            // page is played only once the strip rests on it.
            if (const int away = -daysAgo - strip.shownPage().day.offset; away != 0) {
                way->stepOnMap(away > 0 ? 1 : -1);
                wait(250ms, 900ms);
                continue;
            }
            way->takeHost();
            comeToGame();
            // The wait leaves time for the check and for the strip to move on before the caller
            // looks. If the level was left by Back, the same day is tried again, within the 60
            // moves.
            if (playLevel()) return wait(5s, 6s);
        }
        throw std::runtime_error("this day does not let anybody in");
    }

    // The members are built in this order: the game needs the world's engine, and the watcher, the
    // ear and the way need what stands above them. rng refers to the child's own numbers, so that
    // they run on from day to day and two days are not alike.
    Child& child;
    Rng& rng;
    Headless world;
    RavozMath math;
    const MenuState& menu;
    Watcher watcher;
    Ear ear;
    std::unique_ptr<Way> way;
};

Child::Child(PackId pack, Played how, std::filesystem::path documents, std::uint64_t seed)
    : pack_(pack), how_(how), documents_(std::move(documents)), rng_(seed) {}

void Child::play(int levels) {
    live([&](Day& day) {
        day.open();
        day.playLevels(levels);
    });
}

// Both children share one run of the game and change places after each won level. The Day belongs
// to this child, so swapping pack and won levels makes it play as the other. The 2 * levels swaps
// are an even number, which gives both their own back: with 3 levels each, 6 turns. Faults, score
// and days stay with this child.
void Child::takeTurns(Child& sibling, int levels) {
    live([&](Day& day) {
        day.open();
        for (int turn = 0; turn < 2 * levels; ++turn) {
            day.playLevels(1);
            day.backToChooser();
            // Only once the game is back at the grades, and before takeGrade, which chooses by the
            // pack that is now in place.
            std::swap(pack_, sibling.pack_);
            std::swap(won_, sibling.won_);
            day.takeGrade();
            day.checkProgress();
        }
    });
}

void Child::visitCalendar(const LocalDate& when, const std::vector<int>& daysAgo,
                          const std::function<void(const CalendarStrip&, Headless&)>& show) {
    HeadlessOptions machine = Day::options(*this);
    // The date replaces the start time that options worked out from the number of days played.
    machine.startTime = fromLocalDate(when);
    const Version edition = readVersion(source() / "editions/calendar.txt");
    live(Day(*this, std::move(machine), edition), [&](Day& day) {
        day.openCalendar();
        // Called on arrival and again after each won day, so it runs once more than there are
        // entries in daysAgo.
        show(*day.math.calendar(), day.world);
        for (const int ago : daysAgo) {
            day.winDay(ago);
            show(*day.math.calendar(), day.world);
        }
        day.way->back();
        day.comeTo(ScreenState::title);
    });
}

void Child::live(const std::function<void(Day&)>& what) {
    live(Day(*this, Day::options(*this), Day::edition(*this)), what);
}

void Child::live(Day&& day, const std::function<void(Day&)>& what) {
    try {
        what(day);
    } catch (const std::exception& stuck) {
        day.watcher.fault(stuck.what());
    }
    // The engine's problems are added to the watcher first, so that the loop below collects them
    // with the other faults. The day number goes up last, because the faults are labelled with it,
    // and it goes up after a stuck day too.
    for (const std::string& problem : day.world->problems()) day.watcher.fault(problem);
    for (const std::string& fault : day.watcher.faults())
        faults_.push_back("day " + std::to_string(days_ + 1) + ", " + fault);
    score_ += day.ear.score();
    ++days_;
}

void Child::playAll(int levelsADay) {
    const PackContent content = loadPack(source() / "content", pack_);
    const int levels = content.numFixedLevels() + (content.numRingHosts() > 0 ? kRingLevels : 0);
    // The last day gets what is left: 30 levels at 7 a day make four days of 7 and one of 2.
    // levelsADay has to be above 0, or left would never run out.
    for (int left = levels; left > 0; left -= levelsADay) play(std::min(left, levelsADay));
    if (std::ssize(won_) != levels)
        faults_.push_back("it has won " + std::to_string(won_.size()) + " levels of " +
                          std::to_string(levels));
}

}  // namespace ravoz::test
