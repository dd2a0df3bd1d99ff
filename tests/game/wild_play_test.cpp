/*
 * Plays the game in a headless world with seeded random touches, keys and axis moves, and checks
 * that it can be won, left and played on. WildChild holds the world, the game on its engine and a
 * watcher that gathers faults during play, rest and goHome; the tests report them at the end. One
 * kind of test opens a level directly and must win its games. The other plays in rounds and
 * compares counts of nodes, timers and memory after each. Those counts are taken on the title,
 * after goHome, so that like is compared with like.
 */
#include "content/pack_loading.h"
#include "game/watcher.h"
#include "support/gate_words.h"
#include "support/paths.h"
#include "support/way.h"

#include <doctest/doctest.h>

#include <malloc.h>

#include <array>
#include <map>
#include <optional>

using namespace ravoz;
using test::Played;

namespace {

constexpr Millis kWildGame = 10min;
constexpr int kMostGames = 10;      // of a level
constexpr std::size_t kClouds = 3;  // that are still to come in the first minutes
// Bytes by which memory goes up and down with the pack that was played last.
constexpr std::size_t kOtherPack = 600'000;

// A child of four with both hands on the screen, or on the remote. Now and then it picks a right
// card, so that it comes everywhere.
class WildChild {
public:
    WildChild(Played how, std::uint64_t seed, Version version)
        : how_(how),
          rng_(seed),
          world_(options(how)),
          math_(
              world_.engine(),
              {.content = test::source() / "content", .version = std::move(version), .seed = seed}),
          watcher_(math_),
          way_(test::wayOf(how, world_, rng_)) {
        world_.pass(8s);
    }

    void play(Millis time) {
        // The clock is looked at only between bursts of 5 to 60 acts, so a round can run somewhat
        // over its time.
        const Millis end = world_->now() + time;
        if (how_ == Played::byTouch) visitParents();
        while (world_->now() < end) {
            for (int i = rng_.between(5, 60); i > 0; --i) act();
            // Fingers that are still down are lifted first, since rest is about a screen that
            // nobody touches.
            for (int finger = 0; finger < kFingers; ++finger)
                if (down_[std::size_t(finger)]) lift(finger);
            rest();
        }
    }

    // In the level that the game has opened with, until so many of its games are won. It keeps off
    // Back. False when they cannot be won so.
    bool playGames(int games) {
        keepsOffBack_ = true;
        // The time is for all the games together: three games get 30 minutes on the world's clock.
        const Millis end = world_->now() + games * kWildGame;
        const PlayScene& play = math_.play();
        // Copied before the play, since the level may be over by the time its place is asked for
        // below.
        const MapPlace place = play.currentLevel()->place;
        while (play.playing() && play.curGame() <= games && world_->now() < end) {
            act();
            // An act may take no time, as when pickCard finds nothing to do, so a frame after each
            // one keeps the clock moving towards the end.
            world_.pass(kFrame);
        }
        for (int finger = 0; finger < kFingers; ++finger)
            if (down_[std::size_t(finger)]) lift(finger);
        // With three games to win, curGame at 4 means success. If the third was the last of its
        // level, play is over instead, and the level must count as completed.
        return play.playing() ? play.curGame() > games : math_.game.packs.levels.completed(place);
    }

    // Left alone for a moment, every screen takes input again.
    void rest() {
        const MenuState& menu = math_.game.menu;
        if (!world_.passUntil([&] { return menu.buttonsActive(); }, 40s))
            return watcher_.fault("input never comes back");
        // playWildly reads these counts to see whether the child came everywhere.
        ++reached[watcher_.place()];
        if (!menu.onMap()) return;
        // It may still step on to the next host, or into its level.
        const bool atHost = world_.passUntil(
            [&] {
                const PackMap& map = *math_.map()->shown();
                const auto host = map.item(map.shownItemIndex());
                // Settled means that the map was left, or that it rests with the selected host
                // also the one shown, at full alpha.
                return !menu.onMap() || (map.resting() && map.itemIndex() == map.shownItemIndex() &&
                                         host && host->stageAlpha() == 1);
            },
            6s);
        if (!atHost) watcher_.fault("the map stands between two hosts");
    }

    // From wherever it is, back to the title: there is a way out of everything.
    void goHome() {
        const MenuState& menu = math_.game.menu;
        for (int steps = 0; steps < 12; ++steps) {
            rest();
            if (menu.currentState() == ScreenState::title) return world_.pass(4s);
            if (menu.currentState() == ScreenState::parentalGate)
                world_.touch({20, 300});
            else
                way_->back();
            // Without this pause the next rest could find the old screen still taking input, and
            // the way back would be taken twice.
            world_.pass(200ms);
        }
        watcher_.fault("there is no way back to the title");
    }

    Census census() { return world_->census(); }
    std::vector<std::string> faults() {
        // The world's problems join the watcher's list only here, so ask when the play is done.
        for (const auto& problem : world_->problems()) watcher_.fault(problem);
        return watcher_.faults();
    }

    std::map<std::string, int> reached;

private:
    static constexpr int kFingers = 4;

    static HeadlessOptions options(Played how) {
        HeadlessOptions options = test::machineOf(how, 0);
        options.resources = test::assets();
        return options;
    }

    void act() {
        // One act in six goes to pickCard, and one in 200 of the others, so 1 in 240 of all, to
        // interrupt. What remains is a key, or a random finger: one that is up presses, one that
        // is down drags one time in three and otherwise lifts.
        if (rng_.oneIn(6)) return pickCard();
        if (rng_.oneIn(200)) return interrupt();
        if (how_ != Played::byTouch) return pressKey();
        const int finger = rng_.between(0, kFingers - 1);
        if (!down_[std::size_t(finger)]) {
            world_.press(anywhere(), finger);
            down_[std::size_t(finger)] = true;
        } else if (rng_.oneIn(3)) {
            world_.drag(anywhere(), Millis(rng_.between(20, 200)), finger);
        } else {
            lift(finger);
        }
        if (rng_.oneIn(3)) world_.pass(Millis(rng_.between(0, 400)));
    }
    void lift(int finger) {
        // down_ mirrors the fingers that the world holds pressed. Each release goes through here
        // to keep the two in step.
        world_.release(finger);
        down_[std::size_t(finger)] = false;
    }
    Vec2 anywhere() {
        // Read anew for each point, because interrupt changes the size of the window.
        const Rect screen = world_->stage().metrics().screen;
        const Vec2 point{rng_.real(screen.x, screen.right()), rng_.real(screen.y, screen.bottom())};
        const bool onBack = math_.game.layers.backButton->stageBounds().contains(point);
        // While playGames runs, a point on the Back button becomes the middle of the screen, so
        // that a stray touch does not leave the level.
        return onBack && keepsOffBack_ ? screen.centre() : point;
    }
    void pressKey() {
        static constexpr std::array names{"left",           "right", "up",   "down", "buttonA",
                                          "select",         "enter", "back", "menu", "buttonY",
                                          "mediaPlayPause", "x"};
        static constexpr std::array tvBox{21, 22, 19, 20, 23, 23, 23, 4, 82, 100, 85, 0};
        // One index serves both arrays, so they must keep the same length and order: index 7 is
        // "back" with the code 4.
        const auto key = std::size_t(rng_.between(0, int(names.size()) - 1));
        if (keepsOffBack_ && names[key] == std::string_view("back")) return;
        // Ups and downs are drawn singly, so a key may come up without having gone down, or go
        // down twice.
        const auto phase = rng_.oneIn(3) ? KeyEvent::Phase::up : KeyEvent::Phase::down;
        world_->key({.keyName = names[key],
                     .phase = phase,
                     .nativeKeyCode = tvBox[key],
                     .isRepeat = rng_.oneIn(5)});
        if (rng_.oneIn(5)) world_->axis({.axis = rng_.between(1, 4), .value = rng_.real(-1, 1)});
        world_.pass(Millis(rng_.between(0, 200)));
    }
    // A parent looks in: the tablet sleeps and wakes, the window gets another size.
    void interrupt() {
        // No finger is lifted for this, so a touch can last through the sleep and the new size.
        world_->system({SystemEvent::Type::suspended});
        world_.pass(100ms);
        world_->system({SystemEvent::Type::resumed});
        static constexpr std::array screens{PixelSize{1024, 768}, PixelSize{1920, 1080},
                                            PixelSize{960, 640}, PixelSize{1280, 800}};
        world_->resize(rng_.pick(screens));
    }
    // Leaves the parents' area open to the child.
    void visitParents() {
        if (const NodeRef button = world_.find("openParentsMenu")) world_.touch(button->toStage());
        world_.pass(1500ms);
        for (const int digit : test::askedAtGate(world_)) {
            if (const NodeRef key = world_.find(std::to_string(digit)))
                world_.touch(key->toStage());
            world_.pass(320ms);
        }
        world_.pass(2s);
        // Counts whatever screen the digits led to. playWildly wants "parentsMenu" at least once
        // for each round by touch.
        ++reached[std::string(wordOf(math_.game.menu.currentState()))];
    }
    void pickCard() {
        LevelGame* const game = math_.play().currentGame();
        if (!game || !math_.game.menu.buttonsActive()) return;
        if (const auto moves = game->moves(); how_ == Played::byTouch && !moves.empty())
            return fling(rng_.pick(moves));
        // The first card that is both available and right is taken; another right one gets its
        // turn only when this one is no longer available.
        const auto items = game->cursorField().items;
        for (std::size_t i = 0; i < items.size(); ++i)
            if (items[i].available && game->isRight(i)) {
                if (how_ == Played::byTouch) return world_.touch(items[i].node->toStage());
                // Goes straight to the game, without steering the cursor there by keys.
                return game->pick(i);
            }
    }
    // Some thing, to its place or anywhere; and sometimes it keeps hold of it.
    void fling(const Move& move) {
        const int finger = rng_.between(0, kFingers - 1);
        // The finger may still hold something from an earlier act, and has to let go before it can
        // press anew.
        if (down_[std::size_t(finger)]) lift(finger);
        const Vec2 goal = rng_.oneIn(4) ? anywhere() : move.zone->toStage();
        world_.press(move.grip->toStage(), finger);
        down_[std::size_t(finger)] = true;
        world_.drag(goal, Millis(rng_.between(20, 300)), finger);
        world_.pass(Millis(rng_.between(0, 200)));
        // One time in four the finger stays down, and a later act drags or lifts it. With the goal
        // above, 9 flings in 16 go to the right place and let go there.
        if (!rng_.oneIn(4)) lift(finger);
    }

    // The order of these members matters: math_ runs on the engine of world_, and watcher_ and
    // way_ are built from the members above them.
    const Played how_;
    Rng rng_;
    Headless world_;
    RavozMath math_;
    test::Watcher watcher_;
    std::unique_ptr<test::Way> way_;
    std::array<bool, kFingers> down_{};
    bool keepsOffBack_ = false;
};

// An hour in some ways and with some seeds; all of them in the long run.
void playWildly(Played how, std::uint64_t seed, int rounds, Millis round) {
    const std::string way = test::nameOf(how);
    CAPTURE(way);
    CAPTURE(seed);
    WildChild child(how, seed, test::editionOf(how));
    child.play(round);
    child.goHome();
    // The first round sets the measure and is not judged by it, so three rounds give two
    // comparisons.
    const Census first = child.census();
    const std::size_t memory = mallinfo2().uordblks;
    for (int i = 1; i < rounds; ++i) {
        child.play(round);
        child.goHome();
        const Census now = child.census();
        CHECK(now.nodes <= first.nodes + kClouds);
        CHECK(now.timers <= first.timers);
        CHECK(now.motions <= first.motions + kClouds + 1);  // a bird flies by
        CHECK(now.frameHandlers <= first.frameHandlers + 1);
        // Must be equal, unlike the counts above: a lost listener is as wrong as one too many.
        CHECK(now.listeners == first.listeners);
        CHECK(mallinfo2().uordblks < memory + kOtherPack);
    }
    for (const auto& fault : child.faults()) FAIL_CHECK(fault);
    for (const char* place : {"chooser", "map", "level"}) {
        CAPTURE(place);
        CHECK(child.reached[place] > 2);
    }
    // Only touch visits the parents at the start of each round; for the other ways the bound is 0
    // and holds anyway.
    CHECK(child.reached["parentsMenu"] >= (how == Played::byTouch ? rounds : 0));
}

// For every type of game in a pack: the level in which it comes soonest, and its number there.
std::map<GameType, std::pair<int, int>> soonest(const PackContent& content) {
    // The number of the game is the outer loop and try_emplace keeps the first find, so fewer
    // games to win count before a lower level: game 2 of level 9 is preferred to game 3 of level
    // 1.
    std::map<GameType, std::pair<int, int>> found;
    for (int game = 1; game <= kMostGames; ++game)
        for (int level = 1; level <= content.numFixedLevels(); ++level)
            if (const auto& games = content.gamesOf(level); game <= std::ssize(games))
                found.try_emplace(games[std::size_t(game - 1)].gameType, level, game);
    return found;
}

}  // namespace

TEST_CASE("wild taps, drags and keys win every type of game of every pack, and leave nothing" *
          doctest::test_suite("packs")) {
    for (const PackId pack : kAllPacks) {
        // doctest enters one subcase in each run of the test case, so the loop over the packs is
        // repeated until each has had its turn.
        SUBCASE(packFolder(pack).data()) {
            for (const auto& [type, place] : soonest(loadPack(test::source() / "content", pack)))
                for (const Played how : {Played::byTouch, Played::byRemote}) {
                    const auto [level, game] = place;
                    INFO(wordOf(type), " in level ", level, " ", std::string(test::nameOf(how)));
                    Version version = test::editionOf(how);
                    version.ravozMathSkip = pack;
                    version.sceneSkip = level;
                    // The number of the type is the seed, so a type meets the same random hands in
                    // each run.
                    WildChild child(how, std::uint64_t(type), version);
                    // A check that lets the test go on, so that the way home and the gathered
                    // faults are still reported after a defeat.
                    CHECK(child.playGames(game));
                    child.goHome();
                    for (const auto& fault : child.faults()) FAIL_CHECK(fault);
                }
        }
    }
}

// Four ways with three rounds of five minutes make one hour of play.
TEST_CASE("wherever wild taps lead, the game goes on from there, and nothing piles up") {
    for (const Played how :
         {Played::byTouch, Played::byRemote, Played::byController, Played::byKeyboard})
        playWildly(how, 1, 3, 5min);
}

// Skipped unless asked for: four ways, six seeds and an hour for each make 24 hours on the world's
// clock.
TEST_CASE("many children tap wildly for an hour" * doctest::skip()) {
    for (const Played how :
         {Played::byTouch, Played::byRemote, Played::byController, Played::byKeyboard})
        for (std::uint64_t seed = 2; seed < 8; ++seed) playWildly(how, seed, 6, 10min);
}
