/*
 * Moves things to places, by finger, mouse or key. A finger on a thing has a grip in grips_, and
 * holder_ names the one whose thing follows it in eachFrame; fingers go through touch, fingerDown,
 * lift and drop. Keys go through pick, which places at once or first chooses a thing into inHand_.
 * Both ways end in place, or in sendHome through letGo and putBack. feel_ sets how things move and
 * what the keys choose, while asks_ lets the game judge and hear of it. Ids are indexes, so
 * neither list may shrink.
 */
#include "minigames/mover.h"

#include "app/tablet.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace ravoz {

namespace {

constexpr int kMouse = 0;  // among the fingers
constexpr Millis kLift{400}, kPutBack{100}, kHandComes{700};
constexpr double kRockFrames = 35;
constexpr double kTap = 3;         // a finger that moves less has tapped
constexpr double kTravelled = 12;  // one that moves more is no resting wrist
constexpr double kFromEdge = 12;   // of the screen: the middle of a held thing comes no closer
constexpr double kRowOfThings = 30;

// Is touched everywhere, and never seen.
class Sheet final : public Node {
public:
    bool hit(Vec2) const override { return true; }
    void draw(Painter&, const Transform&, double) const override {}
};

bool within(Vec2 way, double x, double y) {
    constexpr double rounding = 1e-6;
    return std::abs(way.x) <= x + rounding && std::abs(way.y) <= y + rounding;
}

// reach widens the box about its centre: 1.5 on a box 100 wide takes in 75 to each side.
bool inBoxAround(const Node& node, Vec2 point, double reach = 1) {
    const Rect box = node.stageBounds();
    return within(point - box.centre(), reach * box.w / 2, reach * box.h / 2);
}

}  // namespace

Mover::Mover(LevelStage& stage, Scope& scope, Feel feel, Asks asks)
    : stage_(stage),
      scope_(scope),
      feel_(std::move(feel)),
      asks_(std::move(asks)),
      sheet_(scope.own(stage.layer()->add<Sheet>())) {
    scope_.onTouch(sheet_, [this](const TouchEvent& event) { return touch(event); });
    scope_.eachFrame([this] { eachFrame(); });
    scope_.onSystem([this](const SystemEvent& event) {
        if (event.type != SystemEvent::Type::suspended) return;
        // letGo has to come first: it finds the thing through the holder's grip. The grips go
        // because the end of these touches may not arrive.
        letGo();
        grips_.clear();
    });
}

ThingId Mover::addThing(Thing thing) {
    if (!thing.grip) thing.grip = thing.node;
    things_.push_back({std::move(thing)});
    return ThingId{things_.size() - 1};
}

PlaceId Mover::addPlace(Place place) {
    places_.push_back({std::move(place)});
    return PlaceId{places_.size() - 1};
}

void Mover::fill(PlaceId place) { places_[std::size_t(place)].filled = true; }

void Mover::bob(ThingId thing, int frame) {
    if (!at(thing).placed && held() != thing) at(thing).bobbing = frame;
}

void Mover::open() { open_ = true; }

void Mover::bringHand() {
    if (!stage_.remote() || stage_.show() == LevelStage::Show::finale) return;
    handThere_ = true;
    stage_.showHand(kHandComes);
}

// With Keys::Place and a remote, takeable allows only the thing in inHand_, and place empties
// that. So this call is what frees the next thing for a move.
void Mover::offer(ThingId thing, Millis handFade) {
    if (!stage_.remote() || at(thing).placed) return;
    inHand_ = thing;
    handThere_ = true;
    stage_.openInput();
    stage_.showHand(handFade);
}

void Mover::close() {
    letGo();
    open_ = handThere_ = false;
    stage_.beginFinale();
}

bool Mover::isPlaced(ThingId thing) const { return at(thing).placed; }

// While holder_ is set its grip has to be in grips_, or at() throws. So holder_ is reset before
// the holder's grip is erased.
std::optional<ThingId> Mover::held() const {
    return holder_ ? std::optional(grips_.at(*holder_).thing) : std::nullopt;
}

double Mover::handOn(PlaceId place) const {
    const HandSpot hand = stage_.hand();
    return hand.item == things_.size() + std::size_t(place) ? hand.alpha : 0;
}

bool Mover::takeable(ThingId thing) const {
    const bool oneAtATime = feel_.keys == Keys::Place && stage_.remote();
    return !at(thing).placed && at(thing).node->visible && (!oneAtATime || inHand_ == thing);
}

bool Mover::accepts(PlaceId place, ThingId thing) const {
    return !places_[std::size_t(place)].filled && asks_.fits(thing, place);
}

std::optional<PlaceId> Mover::placeFor(ThingId thing) const {
    for (std::size_t i = 0; i < places_.size(); ++i)
        if (accepts(PlaceId{i}, thing)) return PlaceId{i};
    return std::nullopt;
}

// Fixes the thing to the place, for fingers and keys alike. It doesn't carry the thing there: the
// node stops where it is, unless asks_.placed moves it.
void Mover::place(ThingId thing, PlaceId place, bool byKey) {
    Slot& slot = places_[std::size_t(place)];
    slot.filled = !slot.holdsMany;
    at(thing).placed = true;
    at(thing).bobbing.reset();
    scope_.still(at(thing).node);
    picking_.cancel();
    inHand_ = returnTo_ = std::nullopt;
    if (feel_.keys == Keys::Place && stage_.remote()) {
        handThere_ = false;
        stage_.beginInterlude();
    }
    asks_.placed(thing, place, byKey);
    // Read only after asks_.placed, because the game may have called offer, bringHand or close in
    // there.
    if (!handThere_) return;
    stage_.showHand();
    if (byKey) stage_.closeInput();
    picking_ = scope_.after(feel_.afterKey, [this] { stage_.openInput(); });
}

// Bobbing stops for the way, since eachFrame would write y against the motion, and starts again on
// arrival.
void Mover::sendHome(ThingId thing, Millis time) {
    at(thing).bobbing.reset();
    scope_.still(at(thing).node);
    Motion motion = at(thing).home.reached(time, Ease::outExpo);
    motion.done = [this, thing] { bob(thing); };
    scope_.move(at(thing).node, std::move(motion));
}

void Mover::eachFrame() {
    for (Loose& thing : things_) {
        if (!thing.bobbing) continue;
        const int frame = ++*thing.bobbing;
        thing.node->y = thing.home.at.y + bobbed(frame, kBob, feel_.bobFrames);
        // These steps add up to a swing: begun at frame 0, the rotation reaches about 35 * rock to
        // either side.
        thing.node->rotation += feel_.rock * std::cos(frame / kRockFrames);
    }
    if (!holder_) return;
    const Grip& grip = grips_.at(*holder_);
    Node& node = *at(grip.thing).node;
    Engine& engine = stage_.game.engine;
    const Vec2 from = node.toStage();
    // Goes a share of the way in each frame: with follow at 0.5 and no offset or drift, a thing at
    // 100 under a finger at 200 gets to 150, then 175. drift is added for a finger where the
    // device is no tablet, but not for the mouse.
    const Vec2 to = from + (grip.finger + grip.offset - from) * feel_.follow +
                    (holder_ == kMouse || isTablet(engine) ? Vec2{} : feel_.drift);
    const Rect safe = engine.stage().metrics().safe;
    node.place(node.parent()->fromStage(
        {std::clamp(to.x, safe.x + kFromEdge, safe.right() - kFromEdge),
         std::clamp(to.y, safe.y + kFromEdge, safe.bottom() - kFromEdge)}));
}

// Fingers. One of them has a thing. Another that has come down on a thing waits: it gets its turn
// only by dragging while the first has never moved, for then the first is a wrist.

bool Mover::touch(const TouchEvent& event) {
    if (event.began()) return fingerDown(event);
    const auto found = grips_.find(event.finger);
    if (found == grips_.end()) return false;
    Grip& grip = found->second;
    grip.finger = event.position;
    grip.travelled |= !within(event.position - event.start, kTravelled, kTravelled);
    if (event.over()) {
        if (holder_ == event.finger) drop(event);
        grips_.erase(event.finger);
    } else if (grip.travelled && open_ && takeable(grip.thing) &&
               (!holder_ || !grips_.at(*holder_).travelled)) {
        letGo();
        lift(event.finger);
    }
    return true;
}

bool Mover::fingerDown(const TouchEvent& event) {
    if (holder_ == event.finger) letGo();  // its end has got lost
    grips_.erase(event.finger);
    if (!open_ || stage_.game.menu.currentState() != ScreenState::game) return false;
    // From the last added to the first, so of overlapping things the later one is taken, whatever
    // toFront has done since.
    for (std::size_t i = things_.size(); i-- > 0;) {
        const Loose& thing = things_[i];
        if (!takeable(ThingId{i}) || !inBoxAround(*thing.grip, event.position)) continue;
        const Vec2 found = thing.node->toStage();
        const Vec2 offset = feel_.keepsGrip ? found - event.position : Vec2{};
        grips_.insert({event.finger, {ThingId{i}, found, offset, event.position}});
        stage_.game.engine.capture(event.finger, sheet_);
        if (!holder_) lift(event.finger);
        return true;
    }
    return false;
}

void Mover::lift(int finger) {
    // A thing chosen by key goes back first. If it is the very one that is being lifted, still()
    // below ends its way home.
    if (feel_.keys == Keys::ThingThenPlace && inHand_) putBack();
    holder_ = finger;
    const ThingId id = *held();
    Loose& thing = at(id);
    thing.bobbing.reset();
    scope_.still(thing.node);
    thing.node->alpha = 1;
    thing.node->toFront();
    const double scale = thing.heldScale.value_or(thing.home.scale);
    scope_.move(thing.node, {.rotation = thing.heldScale ? 0 : thing.home.rotation,
                             .xScale = scale,
                             .yScale = scale,
                             .time = kLift,
                             .ease = Ease::outExpo});
    if (asks_.lifted) asks_.lifted(id);
}

void Mover::drop(const TouchEvent& event) {
    const ThingId thing = *held();
    const Vec2 middle = at(thing).node->toStage();
    const Vec2 wanted = event.position + grips_.at(*holder_).offset;
    // The thing can lag behind the finger, so its visible middle is tried against the places
    // first, and then the point it was making for.
    for (const Vec2 point : {middle, wanted})
        for (std::size_t i = places_.size(); i-- > 0;)
            if (inBoxAround(*places_[i].zone, point, places_[i].reach) &&
                brought(event, places_[i]) && accepts(PlaceId{i}, thing)) {
                holder_.reset();
                return place(thing, PlaceId{i}, false);
            }
    letGo();
    const Vec2 way = event.position - event.start;
    if (asks_.tapped && std::abs(way.x) < kTap && std::abs(way.y) < kTap) asks_.tapped(thing);
}

// A thing that has only drifted there, under a finger that rests or slips, has not been brought.
bool Mover::brought(const TouchEvent& event, const Place& place) const {
    const Vec2 found = grips_.at(*holder_).found;
    if (inBoxAround(*place.zone, found, place.reach)) return true;
    // The finger's way, measured along the line to the place, has to be at least 12. With the
    // place 300 to the right, a way of (20, 5) gives 6000 >= 3600 and has brought it; (10, 40)
    // gives 3000 and has not.
    const Vec2 there = place.zone->stageBounds().centre() - found;
    const Vec2 way = event.position - event.start;
    return way.x * there.x + way.y * there.y >= kTravelled * std::hypot(there.x, there.y);
}

void Mover::letGo() {
    const auto thing = held();
    if (!thing) return;
    // Comes before sendHome and the callback, so that held() is empty for both. The grip stays: if
    // its finger moves on, touch can lift the thing again.
    holder_.reset();
    sendHome(*thing, feel_.wayHome);
    if (asks_.sentHome) asks_.sentHome(*thing);
}

// Keys. The field lists the things and then the places; the hand can take only the one or the
// other.

CursorField Mover::cursorField() const {
    CursorField field{.passes = onPlaces()
                                    ? feel_.amongPlaces.value_or(Passes::byDistance())
                                    : feel_.amongThings.value_or(Passes::byDistance(kRowOfThings))};
    for (std::size_t i = 0; i < things_.size(); ++i) {
        const Loose& thing = things_[i];
        const Group* group = thing.node->parent();
        field.items.push_back({.node = thing.node,
                               .point = thing.hand,
                               .place = group ? group->toStage(thing.home.at) : Vec2{},
                               .available = handThere_ && !onPlaces() && takeable(ThingId{i})});
    }
    for (const Slot& slot : places_)
        field.items.push_back({.node = slot.zone,
                               .point = slot.hand,
                               .place = slot.zone->toStage(),
                               .available = handThere_ && onPlaces() && !slot.filled});

    const auto first = std::ranges::min_element(field.items, {}, [this](const CursorItem& item) {
        // Available items come first, since false sorts before true. With Keys::Place the upper
        // row wins, and rounding puts 199.8 and 200.2 in one row; then the leftmost wins.
        return std::tuple(!item.available, feel_.keys == Keys::Place ? std::round(item.place.y) : 0,
                          item.place.x);
    });
    field.first = returnTo_ ? std::size_t(*returnTo_) : std::size_t(first - field.items.begin());
    return field;
}

// Keys do nothing while a finger holds a thing. With Keys::ThingThenPlace a thing is only chosen
// here; otherwise it goes to the first place that accepts it. A pick that fits nothing buzzes, and
// a chosen thing goes home.
void Mover::pick(std::size_t item) {
    if (holder_) return;
    if (item < things_.size() && feel_.keys == Keys::ThingThenPlace) return choose(ThingId{item});
    if (item < things_.size()) {
        if (const auto fitting = placeFor(ThingId{item}))
            return place(ThingId{item}, *fitting, true);
    } else if (const PlaceId picked{item - things_.size()}; inHand_ && accepts(picked, *inHand_)) {
        return place(*inHand_, picked, true);
    }
    stage_.buzz();
    if (feel_.keys == Keys::ThingThenPlace && inHand_) putBack();
}

bool Mover::takes(Direction direction) {
    if (!feel_.downPutsBack || direction != Direction::down) return false;
    if (feel_.keys != Keys::ThingThenPlace || !inHand_) return false;
    putBack();
    return true;
}

// Input stays closed until the pulse is done, and picking_ is cancelled so that its timer doesn't
// open it earlier. At a home scale of 0.5 the thing grows to 0.75 and stays at 0.6, unless it has
// sizes of its own.
void Mover::choose(ThingId id) {
    Loose& thing = at(id);
    inHand_ = id;
    returnTo_.reset();
    picking_.cancel();
    stage_.closeInput();
    stage_.showHand();
    thing.node->toFront();
    pulse(scope_, thing.node,
          {.peak = thing.pickedGrows.value_or(1.5 * thing.home.scale),
           .rest = thing.pickedStays.value_or(1.2 * thing.home.scale),
           .atPeak = [this] { stage_.game.sounds.play("flipSound", channel::kFlip); },
           .done =
               [this, id] {
                   if (!at(id).bobbing) bob(id);
                   stage_.openInput();
               }});
}

void Mover::putBack() {
    picking_.cancel();
    returnTo_ = std::exchange(inHand_, std::nullopt);
    sendHome(*returnTo_, kPutBack);
    // sendHome has stilled the node, and with it perhaps the pulse of choose, whose done would
    // have opened the input.
    stage_.openInput();
    stage_.showHand();
}

bool Mover::isRight(std::size_t item) const {
    if (item >= things_.size()) return inHand_ && accepts(PlaceId{item - things_.size()}, *inHand_);
    return !onPlaces() && takeable(ThingId{item}) && placeFor(ThingId{item});
}

std::vector<Move> Mover::moves() const {
    std::vector<Move> moves;
    if (!(stage_.remote() ? handThere_ : open_)) return moves;
    for (std::size_t t = 0; t < things_.size(); ++t) {
        const ThingId thing{t};
        if (!takeable(thing) || (inHand_ && inHand_ != thing)) continue;
        for (std::size_t p = 0; p < places_.size(); ++p) {
            const bool right = accepts(PlaceId{p}, thing);
            // If keys choose only things, a wrong place is listed only for a thing that fits
            // nowhere; otherwise the key would take it to a right one.
            if (places_[p].filled || (feel_.keys == Keys::Thing && !right && placeFor(thing)))
                continue;
            Move move{things_[t].node, things_[t].grip, places_[p].zone, {},
                      right,           held() == thing};
            // The items to pick, in order: with 3 things, thing 1 and place 0 give {1, 3} under
            // Keys::ThingThenPlace, and only {3} once the hand is on the places.
            if (!onPlaces()) move.picks.push_back(t);
            if (feel_.keys != Keys::Thing) move.picks.push_back(things_.size() + p);
            moves.push_back(std::move(move));
        }
    }
    return moves;
}

}  // namespace ravoz
