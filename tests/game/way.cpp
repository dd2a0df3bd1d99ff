/*
 * Turns what a child wants into touches, drags, keys and stick movements on the headless machine.
 * The finger goes straight to where a thing lies on the stage. The keys have to steer the hand on
 * the screen: they look where it points, press an arrow, let time pass and look again until select
 * can be pressed. The functions at the end pick the machine, the edition and the way for a kind of
 * player, using the order of Played as an index.
 */
#include "game/way.h"

#include <array>
#include <cmath>
#include <stdexcept>

namespace ravoz::test {

namespace {

class Finger : public Way {
public:
    Finger(Headless& world, Rng& rng) : world_(world), rng_(rng) {}

    void begin() override { touchNamed("play"); }
    // Somewhere on it.
    void choose(const NodeRef& thing) override {
        // Stays within 0.3 of the size on either side of the centre: a box 100 wide is touched
        // between 20 and 80, away from its edges.
        const Rect box = thing->stageBounds();
        world_.touch(box.centre() +
                     Vec2{rng_.real(-0.3, 0.3) * box.w, rng_.real(-0.3, 0.3) * box.h});
    }
    void back() override { touchNamed("back"); }
    void takeHost() override { world_.touch({rng_.real(200, 312), rng_.real(120, 260)}); }
    void stepOnMap(int direction) override {
        const Rect screen = world_->stage().metrics().screen;
        // Both ways of moving the map get used: half the time a touch near its edge, otherwise a
        // swipe. The swipe runs against the direction, so going on drags from 256 to 136, slightly
        // slanted as a real finger would.
        if (rng_.coin())
            return world_.touch({direction > 0 ? screen.right() - 30 : screen.x + 30, 200});
        world_.press({256, 200});
        world_.drag({256.0 - direction * 120, 215}, 180ms);
        world_.release();
    }
    void popBalloon() override {
        // Touches the first balloon whose position is on the screen and does nothing if there is
        // none.
        for (const NodeRef& balloon : world_.findAll("Images/balloon.png"))
            if (world_->stage().metrics().screen.contains(balloon->toStage()))
                return world_.touch(balloon->toStage());
    }

private:
    void touchNamed(const std::string& name) {
        const NodeRef thing = world_.find(name);
        // Throws rather than touching nothing, so the test stops where the thing was expected.
        if (!thing) throw std::runtime_error("not on the screen: " + name);
        world_.touch(thing->stageBounds().centre());
    }

    Headless& world_;
    Rng& rng_;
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
        // Sixty presses are the limit, so a thing that cannot be reached ends in an exception and
        // not in an endless loop.
        for (int presses = 0; presses < 60; ++presses) {
            // The hand may be away for a moment, and hand() needs it to be there.
            if (!world_.passUntil([this] { return world_.find("cursor") != nullptr; }, 3s))
                throw std::runtime_error("the hand does not come");
            if (pointsAt(*thing)) return press(Key::select);
            // The first 12 presses go straight for the thing. After that about half are random
            // arrows, which frees a hand that would otherwise go back and forth between the same
            // places.
            press(presses < 12 || rng_.coin() ? towards(*thing) : rng_.pick(kArrows));
            // Has to follow press, which decides whether the stick was used; a stick movement gets
            // more time than a key.
            world_.pass(stick_ ? 320ms : 120ms);
        }
        throw std::runtime_error("the hand cannot be moved to everything");
    }

private:
    enum class Key { left, right, up, down, select, back };
    // These are the first four values of Key; press relies on that to tell arrows from select and
    // back.
    static constexpr std::array kArrows{Key::left, Key::right, Key::up, Key::down};

    Vec2 hand() const { return world_.find("cursor")->toStage(); }
    bool pointsAt(const Node& thing) const {
        // Allows 2 units around the box, so a hand that rests just on the edge still counts.
        const Rect box = thing.stageBounds();
        return Rect{box.x - 2, box.y - 2, box.w + 4, box.h + 4}.contains(hand());
    }
    // The hand lies at the lower right of what it points at.
    Key towards(const Node& thing) const {
        // Height is settled first, then the side. With a box from 100 to 150, a hand at 90 goes
        // down and one at 153 goes up; at 151 it is level with the box and moves left or right.
        const Rect box = thing.stageBounds();
        const Vec2 at = hand();
        if (at.y < box.y) return Key::down;
        if (at.y > box.bottom() + 2) return Key::up;
        return at.x < box.x ? Key::right : Key::left;
    }

    void press(Key key) {
        // All three tables follow the order of Key, so a new key needs an entry in each.
        static constexpr std::array<int, 6> tvBox{21, 22, 19, 20, 23, 4};
        static constexpr std::array<const char*, 6> controller{"left", "right",   "up",
                                                               "down", "buttonA", "buttonB"},
            keyboard{"left", "right", "up", "down", "enter", "back"};
        const auto number = std::size_t(key);
        // The coin is tossed last, so only a controller's arrows draw a random number here; select
        // and back are always buttons.
        stick_ = how_ == Played::byController && number < kArrows.size() && rng_.coin();
        if (stick_) {
            const bool across = key == Key::left || key == Key::right;
            // Pushed fully and let go at once, which makes one movement of it. Axis 1 goes across
            // and axis 2 up and down, with -1 for left and up.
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

const char* nameOf(Played how) {
    return std::array{"by touch", "by remote", "by controller", "by keyboard"}[std::size_t(how)];
}

// Days go round the four machines, so day 5 gets the same one as day 1. Every way but touch shares
// the second row.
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
    return (how == Played::byTouch ? touched : far)[std::size_t(day) % 4]();
}

Version editionOf(Played how) {
    return {.appStore =
                std::array{"Google Play", "Amazon FTV", "Ouya", "Chrome"}[std::size_t(how)]};
}

// The way keeps references to both world and rng, so they have to outlive it.
std::unique_ptr<Way> wayOf(Played how, Headless& world, Rng& rng) {
    if (how == Played::byTouch) return std::make_unique<Finger>(world, rng);
    return std::make_unique<Keys>(how, world, rng);
}

}  // namespace ravoz::test
