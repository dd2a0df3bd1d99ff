/*
 * Plays levels the way different players would, with a finger, a restless small hand or keys,
 * behind one interface. The game is asked which moves or picks it has, a Try holds one of them,
 * and a Way turns it into touches or key presses in the headless world. Positions are read from
 * the scene at the moment they are needed, since things move while the game is played. Chance is
 * drawn from the Rng that is handed in. The machine, the edition and the way of one run should be
 * made from the same Played.
 */
#include "support/way.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <span>
#include <stdexcept>

namespace ravoz::test {

namespace {

// Plays with a single touch. It is also the base of the small hand, which replaces the tap, the
// move and the aim and inherits the rest.
class Finger : public Way {
public:
    Finger(Headless& world, Rng& rng) : world_(world), rng_(rng) {}

    void begin() override { tap(world_.placeOf("play")); }
    // Somewhere on it.
    void choose(const NodeRef& thing) override { tap(on(*thing, offMiddle())); }
    void pick(LevelGame& game, std::size_t item) override {
        choose(game.cursorField().items[item].node);
    }
    // It looks at the thing, not at its finger, and steers until that lies on its place.
    void move(LevelGame&, const Move& move) override {
        Vec2 finger = on(*move.grip, 0.2);
        const Vec2 goal = on(*move.zone, 0.1);
        world_.press(finger, kIndex);
        // The first drag covers the way and the second makes up for what is missing: if the thing
        // should go 200 to the right and has come only 190, the finger moves another 10.
        for (const Millis time : {Millis(rng_.between(200, 600)), Millis(100)}) {
            finger = finger + (goal - move.thing->toStage());
            world_.drag(finger, time, kIndex);
            // Lets the thing follow before it is looked at again.
            world_.pass(200ms);
        }
        world_.release(kIndex);
    }
    void back() override { tap(world_.placeOf("back")); }
    void takeHost() override { tap({rng_.real(200, 312), rng_.real(120, 260)}); }
    void stepOnMap(int direction) override {
        const Rect screen = world_->stage().metrics().screen;
        // Half of the time a tap near the edge on the wanted side, otherwise a swipe.
        if (rng_.coin()) return tap({direction > 0 ? screen.right() - 30 : screen.x + 30, 200});
        world_.press({256, 200}, kIndex);
        // The finger goes against the direction: to step right it moves from x 256 to 136.
        world_.drag({256.0 - direction * 120, 215}, 180ms, kIndex);
        world_.release(kIndex);
    }
    void popBalloon() override {
        // Taps the first balloon that lies on the screen, and does nothing if there is none.
        for (const NodeRef& balloon : world_.findAll("Images/balloon.png"))
            if (world_->stage().metrics().screen.contains(balloon->toStage()))
                return tap(balloon->toStage());
    }

protected:
    static constexpr int kIndex = 1;  // 0 is the mouse

    virtual void tap(Vec2 place) { world_.touch(place, kIndex); }
    virtual double offMiddle() const { return 0.3; }  // of a thing's size
    Vec2 on(const Node& thing, double off) {
        const Rect box = thing.bounds();  // in its own units: it may be tilted
        // The root spreads the places evenly over the ellipse; without it they would crowd in the
        // middle. The edge of the box is at 0.5, so an offset of 0.3 stays well inside.
        const double far = off * std::sqrt(rng_.real()), turn = rng_.real(0, 2 * std::numbers::pi);
        return thing.toStage(box.centre() +
                             Vec2{std::cos(turn) * box.w, std::sin(turn) * box.h} * far);
    }

    Headless& world_;
    Rng& rng_;
};

// Rests its wrist on the screen as a second touch, which stays down from one action to the next.
class SmallHand final : public Finger {
public:
    using Finger::Finger;

    // It moves its finger as far as the thing has to go, and seldom looks again before it lets go.
    void move(LevelGame&, const Move& move) override {
        shiftWrist();
        Vec2 finger = on(*move.grip, offMiddle());
        const Vec2 goal = on(*move.zone, 0.3);
        const bool tooEarly = rng_.oneIn(4);
        // One time in four it covers only a part: of a way of 100, between 10 and 80.
        const Vec2 way = (goal - move.thing->toStage()) * (tooEarly ? rng_.real(0.1, 0.8) : 1);
        world_.press(finger, kIndex);
        // The finger's new place is kept, because the correction below starts from it.
        world_.drag(finger = finger + way, Millis(rng_.between(150, 700)), kIndex);
        if (rng_.coin()) wobble();
        world_.pass(Millis(rng_.between(0, 200)));
        if (!tooEarly && rng_.oneIn(3))
            world_.drag(finger + (goal - move.thing->toStage()), 300ms, kIndex);
        world_.release(kIndex);
    }

private:
    static constexpr int kWrist = 2;

    // Close to the edge at 0.5, but still on the thing.
    double offMiddle() const override { return 0.46; }
    Vec2 slip(double most) { return {rng_.real(-most, most), rng_.real(-most, most)}; }
    void tap(Vec2 place) override {
        shiftWrist();
        world_.press(place, kIndex);
        // The finger slides by up to 16 each way before it lifts, so the tap is really a short
        // drag.
        world_.drag(place + slip(16), Millis(rng_.between(30, 120)), kIndex);
        world_.release(kIndex);
    }
    void shiftWrist() {
        // Once the wrist is down it mostly just trembles; about one time in five it is lifted and
        // put down elsewhere.
        if (wrist_ && !rng_.oneIn(5)) return wobble();
        if (wrist_) world_.release(kWrist);
        const Rect screen = world_->stage().metrics().screen;
        wrist_ = {screen.centre().x + rng_.real(-150, 150), screen.bottom() - rng_.real(6, 30)};
        world_.press(*wrist_, kWrist);
        world_.pass(250ms);  // it may have come down on a low bubble, which shakes
    }
    // Needs a wrist that is down. The resting place itself is not changed, so the trembling
    // doesn't add up to a drift.
    void wobble() { world_.drag(*wrist_ + slip(6), kFrame, kWrist); }

    std::optional<Vec2> wrist_;  // where it has come down
};

// Moves the hand by what is seen: where it points, and where the wanted thing lies.
class Keys : public Way {
public:
    Keys(Played how, Headless& world, Rng& rng) : how_(how), world_(world), rng_(rng) {}

    void begin() override { press(Key::select); }
    void back() override { press(Key::back); }
    void takeHost() override { press(Key::select); }
    void stepOnMap(int direction) override { press(direction > 0 ? Key::right : Key::left); }
    void popBalloon() override { press(Key::select); }

    void choose(const NodeRef& thing) override {
        for (int presses = 0; presses < 60; ++presses) {
            waitForHand();
            if (pointsAt(*thing)) return press(Key::select);
            // The first 12 presses go straight for the thing. After that about half are random
            // arrows, which gets the hand out of a place where it would go to and fro.
            press(presses < 12 || rng_.coin() ? towards(*thing) : rng_.pick(kArrows));
            world_.pass(stick_ ? 320ms : 120ms);
        }
        throw std::runtime_error("the hand cannot be moved to everything");
    }

    void pick(LevelGame& game, std::size_t item) override {
        // Without a hand there is nothing to steer, so the item asked for plays no part.
        if (game.cursorField().handless) return press(Key::select);
        waitForHand();
        // Looks again after each step: a card that turns back is in the way, and then it isn't.
        for (int presses = 0; presses < 60; ++presses) {
            const CursorField field = game.cursorField();
            const std::vector<Direction> arrows = route(field, underHand(field), item);
            // An empty route means that the hand is already on the item.
            if (arrows.empty()) break;
            // Only the first arrow is used, as the field may have changed by the next look. The
            // direction serves as an index, so kArrows must keep the order of Direction.
            press(kArrows[std::size_t(arrows.front())]);
            world_.pass(stick_ ? 320ms : 120ms);
        }
        press(Key::select);
    }
    void move(LevelGame& game, const Move& move) override {
        // Keys don't drag: a move is made by picking its items one after another.
        for (const std::size_t item : move.picks) {
            if (item != move.picks.front()) world_.pass(250ms);
            pick(game, item);
        }
    }

private:
    // The arrows come first, because press tells them from the other keys by their number, and its
    // tables follow this order.
    enum class Key { left, right, up, down, select, back };
    static constexpr std::array kArrows{Key::left, Key::right, Key::up, Key::down};

    void waitForHand() {
        if (!world_.passUntil([this] { return world_.find("cursor") != nullptr; }, 3s))
            throw std::runtime_error("the hand does not come");
    }
    std::size_t underHand(const CursorField& field) const {
        const auto nearest = std::ranges::min_element(field.items, {}, [&](const CursorItem& item) {
            const Vec2 way = item.node->toStage(item.point) - hand();
            // An unavailable item counts as 1 further away, so of two in the same place the
            // available one is taken.
            return std::hypot(way.x, way.y) + (item.available ? 0 : 1);
        });
        return std::size_t(nearest - field.items.begin());
    }
    // The fewest arrows, and "down" only where it must be: in some games it undoes a pick.
    static std::vector<Direction> route(const CursorField& field, std::size_t from,
                                        std::size_t to) {
        using enum Direction;
        constexpr std::array arrows{right, left, up, down};
        // "Down" is last in the array, so the first round does without it. A longer route without
        // it is therefore preferred to a shorter one with it.
        for (const std::size_t allowed : {3, 4}) {
            // Holds the route to each item reached so far, and so also tells which ones have been
            // visited.
            std::map<std::size_t, std::vector<Direction>> ways{{from, {}}};
            std::vector<std::size_t> reached{from};
            // Searches in widening steps, so the first route to an item is a shortest one. The
            // list grows inside the loop, which is why it is walked by index.
            for (std::size_t i = 0; i < reached.size(); ++i)
                for (const Direction arrow : std::span(arrows).first(allowed)) {
                    const auto next = nextItem(field, reached[i], arrow);
                    // Skips arrows that lead nowhere and items that already have a route.
                    if (!next || !ways.emplace(*next, ways[reached[i]]).second) continue;
                    ways[*next].push_back(arrow);
                    reached.push_back(*next);
                }
            if (ways.contains(to)) return ways[to];
        }
        throw std::runtime_error("the hand cannot be moved to everything");
    }

    Vec2 hand() const { return world_.find("cursor")->toStage(); }
    bool pointsAt(const Node& thing) const {
        const Rect box = thing.stageBounds();
        // Allows a margin of 2 on each side, so a hand just off the edge still counts.
        return Rect{box.x - 2, box.y - 2, box.w + 4, box.h + 4}.contains(hand());
    }
    // The hand lies at the lower right of what it points at.
    Key towards(const Node& thing) const {
        const Rect box = thing.stageBounds();
        const Vec2 at = hand();
        // Height is settled first: with a box from 100 to 160, a hand at 90 goes down, one at 170
        // goes up, and one at 130 moves sideways.
        if (at.y < box.y) return Key::down;
        if (at.y > box.bottom() + 2) return Key::up;
        return at.x < box.x ? Key::right : Key::left;
    }

    void press(Key key) {
        static constexpr std::array<int, 6> tvBox{21, 22, 19, 20, 23, 4};
        static constexpr std::array<const char*, 6> controller{"left", "right",   "up",
                                                               "down", "buttonA", "buttonB"},
            keyboard{"left", "right", "up", "down", "enter", "back"};
        const auto number = std::size_t(key);
        // Remembered after the press, because the callers wait longer after a push of the stick
        // than after a key.
        stick_ = how_ == Played::byController && number < kArrows.size() && rng_.coin();
        if (stick_) {
            const bool across = key == Key::left || key == Key::right;
            // Left and up are -1, right and down 1. The axis goes back to 0 at once, so the stick
            // isn't held.
            world_.axis(across ? 1 : 2, key == Key::left || key == Key::up ? -1 : 1);
            world_.axis(across ? 1 : 2, 0);
        } else if (how_ == Played::byRemote) {
            world_.key("", tvBox[number]);
        } else {
            world_.key((how_ == Played::byController ? controller : keyboard)[number]);
        }
    }

    Played how_;
    Headless& world_;
    Rng& rng_;
    bool stick_ = false;
};

}  // namespace

// A Try with a move ignores its item.
void Try::make(Way& way, LevelGame& game) const {
    move ? way.move(game, *move) : way.pick(game, item);
}

// The moves are asked for anew, so a move is recognised by the thing it carries.
bool Try::stillRight(LevelGame& game) const {
    if (!move) return game.isRight(item);
    return std::ranges::any_of(game.moves(),
                               [this](const Move& left) { return left.thing == move->thing; });
}

// A game that has moves is tried by moves alone: if none of them is of the wanted kind, the result
// is empty and the cursor's items are not looked at.
std::vector<Try> tries(LevelGame& game, bool right) {
    std::vector<Try> all;
    const std::vector<Move> moves = game.moves();
    for (const Move& move : moves)
        if (move.right == right) all.push_back({.move = move});
    const auto items = game.cursorField().items;
    for (std::size_t i = 0; i < items.size() && moves.empty(); ++i)
        if (items[i].available && game.isRight(i) == right) all.push_back({.item = i});
    return all;
}

// Takes the first one in the game's own order, and returns false without touching anything if
// there is none.
bool tryOne(Way& way, LevelGame& game, bool right) {
    const std::vector<Try> all = tries(game, right);
    if (!all.empty()) all.front().make(way, game);
    return !all.empty();
}

const char* nameOf(Played how) {
    // Looked up by the value of Played, so the names must keep its order.
    return std::array{"by touch", "by remote", "by controller", "by keyboard",
                      "by a small hand"}[std::size_t(how)];
}

HeadlessOptions machineOf(Played how, int day) {
    static const std::array<HeadlessOptions (*)(), 4> touched{
        [] { return HeadlessOptions{}; },
        [] {
            return HeadlessOptions{.screen = {2436, 1125}, .safeInsets = {132, 0, 132, 63}};
        },
        [] {
            return HeadlessOptions{.screen = {1280, 800}};
        },
        [] {
            return HeadlessOptions{.screen = {960, 640}};
        }},
        far{[] {
                return HeadlessOptions{.screen = {1920, 1080}};
            },
            [] {
                return HeadlessOptions{.screen = {1280, 720}};
            },
            [] {
                return HeadlessOptions{.screen = {1366, 768}};
            },
            [] {
                return HeadlessOptions{.screen = {1024, 768}};
            }};
    // The days go round the four screens: day 5 gives the second one again.
    return (how == Played::byTouch || how == Played::bySmallHand ? touched
                                                                 : far)[std::size_t(day) % 4]();
}

Version editionOf(Played how) {
    return {.appStore = std::array{"Google Play", "Amazon FTV", "Ouya", "Chrome",
                                   "Google Play"}[std::size_t(how)]};
}

// The way keeps references to the world and the Rng, so both must outlive it. Remote, controller
// and keyboard share one class, which tells them apart at each press.
std::unique_ptr<Way> wayOf(Played how, Headless& world, Rng& rng) {
    if (how == Played::byTouch) return std::make_unique<Finger>(world, rng);
    if (how == Played::bySmallHand) return std::make_unique<SmallHand>(world, rng);
    return std::make_unique<Keys>(how, world, rng);
}

}  // namespace ravoz::test
