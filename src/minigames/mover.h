#pragma once

#include "minigames/mini_game.h"

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace ravoz {

// Things and places count from 0, in the order in which they were added.
enum class ThingId : std::size_t {};
enum class PlaceId : std::size_t {};

// Lets a child bring things to places: dragged by a finger (drag and drop), or picked with the
// hand of a remote. It holds, follows, judges, sends home and bobs; what fits, and what happens to
// a thing that has been placed, is its game's affair. Owned by that game.
class Mover {
public:
    // What the hand walks.
    enum class Keys {
        Thing,           // the picked thing goes to a free place that it fits
        Place,           // the offered thing goes to the picked place
        ThingThenPlace,  // two picks
    };
    struct Feel {
        Keys keys = Keys::Thing;
        bool keepsGrip = false;  // it follows the finger's movement, not the finger
        double follow = 0.25;    // of the way to the finger, in every frame
        // In every frame: out from under the finger. Tablets and the mouse hide nothing.
        Vec2 drift{-8.2, 0};
        Millis wayHome{400};
        double bobFrames = 30;  // a bob takes 2 pi times as many
        double rock = 0;        // degrees a frame, while it bobs

        Millis afterKey{200};       // keys rest while a thing flies to its place
        bool downPutsBack = false;  // "down" undoes the first of two picks
        // Without them, arrows lead to the nearest item.
        std::optional<Passes> amongThings{}, amongPlaces{};
    };
    struct Thing {
        NodeRef node;    // its own origin is its middle
        NodeRef grip{};  // the box around this takes the finger; null: the node
        Pose home{};
        Vec2 hand{};                        // where the hand points, in the node's own units
        std::optional<double> heldScale{};  // upright at this scale; none: as at home
        // After the first of two picks it grows to the one scale and stays at the other. None: 1.5
        // and 1.2 times that at home.
        std::optional<double> pickedGrows{}, pickedStays{};
    };
    struct Place {
        // A thing is dropped here when its middle, or where the finger wants that, is in the box
        // around this.
        NodeRef zone;
        Vec2 hand{};       // in the zone's own units
        double reach = 1;  // the box counts so many times as wide and high; kAnywhere
        bool holdsMany = false;
    };
    static constexpr double kAnywhere = 1e6;

    // Only the first two must be given.
    struct Asks {
        std::function<bool(ThingId, PlaceId)> fits;  // asked of free places only
        // The thing is the game's from now on: it stands still where it was let go, or at home.
        std::function<void(ThingId, PlaceId, bool byKey)> placed;
        std::function<void(ThingId)> lifted{};    // by a finger; it has come to the front
        std::function<void(ThingId)> sentHome{};  // a finger has let it go, and it is on its way
        std::function<void(ThingId)> tapped{};    // after `sentHome`, if the finger has not moved
    };

    Mover(LevelStage& stage, Scope& scope, Feel feel, Asks asks);
    Mover(const Mover&) = delete;
    Mover& operator=(const Mover&) = delete;

    // Where things overlap, or zones, the later one counts. Add them in reading order.
    ThingId addThing(Thing thing);
    PlaceId addPlace(Place place);
    void fill(PlaceId place);  // taken from the start

    // It bobs at home until it is taken. What has been sent home does so by itself.
    void bob(ThingId thing, int frame = 0);

    // From now on fingers take things, seen or not; that ends every motion of a thing and shows it.
    void open();
    // With a remote: the hand comes, onto the leftmost thing, and from then on by itself.
    void bringHand();
    // The same for Keys::Place: this thing is in play, the hand comes onto the topmost free place,
    // and input opens. After each placement input rests until the next offer. Without a remote,
    // neither does anything.
    void offer(ThingId thing, Millis handFade = 100ms);
    // The game is won and its finale begins. Call it from `placed`.
    void close();

    bool isPlaced(ThingId thing) const;
    std::optional<ThingId> held() const;  // by a finger
    double handOn(PlaceId place) const;   // the hand's alpha while it points there, else 0

    // For the game's LevelGame.
    CursorField cursorField() const;
    void pick(std::size_t item);
    bool takes(Direction direction);
    bool isRight(std::size_t item) const;
    std::vector<Move> moves() const;

private:
    struct Loose : Thing {
        bool placed = false;
        std::optional<int> bobbing{};  // its frame
    };
    struct Slot : Place {
        bool filled = false;
    };
    // A finger that has come down on a thing.
    struct Grip {
        ThingId thing;
        Vec2 found;   // where the thing was then
        Vec2 offset;  // from the finger to where the thing is wanted
        Vec2 finger;
        bool travelled = false;
    };

    bool touch(const TouchEvent& event);
    bool fingerDown(const TouchEvent& event);
    void lift(int finger);
    void drop(const TouchEvent& event);
    bool brought(const TouchEvent& event, const Place& place) const;
    void letGo();
    void sendHome(ThingId thing, Millis time);
    void eachFrame();

    void choose(ThingId thing);
    void putBack();
    void place(ThingId thing, PlaceId place, bool byKey);

    bool takeable(ThingId thing) const;
    bool accepts(PlaceId place, ThingId thing) const;
    std::optional<PlaceId> placeFor(ThingId thing) const;
    bool onPlaces() const { return feel_.keys == Keys::Place || inHand_.has_value(); }
    Loose& at(ThingId thing) { return things_[std::size_t(thing)]; }
    const Loose& at(ThingId thing) const { return things_[std::size_t(thing)]; }

    LevelStage& stage_;
    Scope& scope_;
    const Feel feel_;
    const Asks asks_;
    NodeRef sheet_;  // over the whole screen: takes the touches
    std::vector<Loose> things_;
    std::vector<Slot> places_;
    bool open_ = false, handThere_ = false;

    std::map<int, Grip> grips_;  // by finger
    std::optional<int> holder_;  // the one that has its thing

    std::optional<ThingId> inHand_;    // offered, or picked and waiting for its place
    std::optional<ThingId> returnTo_;  // the hand, after it has been put back
    Handle picking_;
};

// A mini-game that is played through a Mover.
class MovingGame : public MiniGame {
public:
    CursorField cursorField() override { return mover_.cursorField(); }
    void pick(std::size_t item) override { mover_.pick(item); }
    bool takes(Direction direction) override { return mover_.takes(direction); }
    bool isRight(std::size_t item) const override { return mover_.isRight(item); }
    std::vector<Move> moves() const override { return mover_.moves(); }

protected:
    MovingGame(LevelStage& stage, Mover::Feel feel, Mover::Asks asks)
        : MiniGame(stage), mover_(stage, scope_, std::move(feel), std::move(asks)) {}

    Mover mover_;
};

}  // namespace ravoz
