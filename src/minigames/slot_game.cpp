/*
 * Runs the part of a slot game in which pieces are tapped, carried and placed, and leaves the
 * wording and the celebration to the derived class. The mover asks here whether a piece fits and
 * reports what becomes of it, while the round records which piece lies in which slot. One number
 * stands for the same piece or slot in the layout, the deal, the vectors and the mover's ids, so
 * both must be added in the order of the layout. A placement goes through placePiece, which starts
 * the flight, has landPiece greet the piece and then calls goOn, or finale once the round is
 * complete.
 */
#include "minigames/slot_game.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kSnap{50}, kAtPeak{100}, kOthersFade{400};
constexpr double kPop = 0.2;  // more than its scale
constexpr double kOffScreen = 900;

}  // namespace

SlotGame::SlotGame(LevelStage& stage, Mover::Feel feel, Flight byKey, SlotDeal deal,
                   SlotLayout layout)
    : MovingGame(stage, std::move(feel), asks(this)),
      round_(std::move(deal)),
      layout_(std::move(layout)),
      byKey_(byKey) {}

// MovingGame receives these before round_ and pieces_ are built, so they only keep the pointer;
// none of them may be called until the constructor is through.
Mover::Asks SlotGame::asks(SlotGame* game) {
    using std::to_underlying;
    return {.fits =
                [game](ThingId piece, PlaceId slot) {
                    return game->round_.fits(to_underlying(piece), to_underlying(slot));
                },
            .placed =
                [game](ThingId piece, PlaceId slot, bool byKey) {
                    game->placePiece(to_underlying(piece), to_underlying(slot), byKey);
                },
            .lifted = [game](ThingId piece) { game->lifted(to_underlying(piece)); },
            .sentHome = [game](ThingId piece) { game->letGo(to_underlying(piece)); },
            .tapped = [game](ThingId piece) { game->tapped(to_underlying(piece)); }};
}

// The n-th call takes the n-th slot of the layout and of the deal. The returned reference holds
// only until the next call, which may move the elements of the vector.
SlotGame::Slot& SlotGame::addSlot(Group& row, NodeRef picture, Vec2 hand, double reach) {
    const std::size_t index = slots_.size();
    const SlotLayout::Slot& look = layout_.slots[index];
    const auto node = row.add<Group>();
    node->name = "slot";
    node->x = look.x;
    node->insert(picture);
    picture->scale(look.scale);
    const PlaceId place = mover_.addPlace(
        {.zone = picture, .hand = {hand.x * look.size.w, hand.y * look.size.h}, .reach = reach});
    // A slot that the deal doesn't leave open counts as taken from the start.
    if (!round_.deal().slots[index].open) mover_.fill(place);
    return slots_.emplace_back(node, std::move(picture));
}

CardView& SlotGame::addPiece(const Face& face, Vec2 hand, std::optional<double> pickedGrows,
                             std::optional<double> pickedStays) {
    // The layout and the home are looked up before the piece is stored, while the size of the
    // vector is still the index of the new piece.
    const SlotLayout::Piece& look = layout_.pieces[pieces_.size()];
    const Pose rest = home(pieces_.size());
    CardView& piece = pieces_.emplace_back(*stage_.layer(), look.size, Vec2{});
    piece.drawFace(face);
    rest.put(piece.node());
    mover_.addThing({.node = piece.ref(),
                     .grip = addUnseenBox(piece.node(), piece.size()),
                     .home = rest,
                     .hand = {hand.x * look.size.w, hand.y * look.size.h},
                     .heldScale = look.held,
                     .pickedGrows = pickedGrows,
                     .pickedStays = pickedStays});
    return piece;
}

Pose SlotGame::home(std::size_t piece) const {
    const ScreenLayout screen = stage_.game.screen();
    const SlotLayout::Piece& look = layout_.pieces[piece];
    return {{screen.halfW + look.at.x, screen.halfH + look.at.y}, look.home};
}

void SlotGame::slideIn(std::size_t piece, Millis delay) {
    // Home is halfW + at.x, so each piece has the same way to go, kOffScreen - halfW, and pieces
    // with equal delay keep their spacing as they slide.
    pieces_[piece].node().x = kOffScreen + layout_.pieces[piece].at.x;
    pieces_[piece].node().alpha = 1;
    scope_.move(pieces_[piece].ref(),
                {.x = home(piece).at.x, .time = kSlide, .ease = Ease::outExpo, .delay = delay});
}

void SlotGame::whenQuiet(Action action) {
    const Millis left = stage_.toSay();
    // With nothing being said the action runs at once, before whenQuiet returns, so a caller can't
    // count on a delay.
    if (left <= 0ms) return action();
    // A tap may start another word meanwhile.
    scope_.after(std::max(left, kFrame), [this, action = std::move(action)] { whenQuiet(action); });
}

void SlotGame::tapped(std::size_t piece) {
    nudge(scope_, pieces_[piece].ref(), layout_.pieces[piece].home);
    stage_.say(nameOf(round_.deal().pieces[piece]));
}

void SlotGame::placePiece(std::size_t piece, std::size_t slot, bool byKey) {
    stage_.stopSaying();
    round_.place(piece, slot);
    letGo(piece);

    Node& node = pieces_[piece].node();
    Group& holder = *slots_[slot].node;
    // The pose is worked out in the slot's own coordinates before the piece changes its parent;
    // otherwise it would jump on the screen when it is inserted.
    Pose{holder.fromStage(node.toStage()), node.xScale / holder.onStage().a, node.rotation}.put(
        node);
    holder.insert(pieces_[piece].ref());
    holder.toFront();
    // A piece dropped by finger is already close and snaps in within 50 ms; one sent by key takes
    // the flight that the derived class chose.
    const Flight flight = byKey ? byKey_ : Flight{kSnap, 0ms};
    scope_.move(pieces_[piece].ref(),
                Pose{{}, layout_.slots[slot].filled}.reached(
                    flight.time, flight.time > kSnap ? Ease::outExpo : Ease::inExpo));
    // With a landing time the piece is greeted only after goOn or finale has been called below;
    // without one, before. Neither of them may rely on the piece having landed.
    if (flight.landing > 0ms)
        scope_.after(flight.landing, [this, piece, slot] { landPiece(piece, slot); });
    else
        landPiece(piece, slot);

    if (!round_.complete()) return goOn();
    mover_.close();
    for (std::size_t other = 0; other < pieces_.size(); ++other)
        if (!mover_.isPlaced(ThingId{other}))
            scope_.move(pieces_[other].ref(),
                        {.alpha = 0, .time = kOthersFade, .ease = Ease::outExpo});
    finale();
}

void SlotGame::landPiece(std::size_t piece, std::size_t slot) {
    // After a drop by finger the snap still runs, and the pulse changes the scale of the same
    // node, so it waits until the snap is over. With filled = 1 the piece grows to 1.2 and settles
    // at 1 again.
    scope_.after(kSnap, [this, piece, slot] {
        const double filled = layout_.slots[slot].filled;
        pulse(scope_, pieces_[piece].ref(),
              {.peak = filled + kPop, .rest = filled, .step = kSnap, .stays = kAtPeak});
        for (const NodeRef& node : slots_[slot].covered)
            scope_.move(node, {.alpha = 0, .time = kSnap, .ease = Ease::outExpo});
    });
    stage_.effects.starBurst(slots_[slot].node->toStage());
    pop();
    stage_.say(nameIn(round_.deal().pieces[piece], slot));
}

}  // namespace ravoz
