/*
 * Plays the jigsaw from the whole picture to the win. The constructor builds everything and sets
 * the timers for naming and breaking; `breakApart` sends the pieces flying, and `landed` opens the
 * Mover. From then on each placement comes back through `checkPuzzle`, which moves the piece onto
 * its slot and goes on to `settle`. That ends in `finale` after the last piece, or else, with a
 * remote, in `bringNext`, which flies in and offers another. Cuts, pieces, things and places share
 * one index, so they must be added together and in the same order.
 */
#include "minigames/mini_games.h"
#include "minigames/mover.h"
#include "rules/minigames/puzzle.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

constexpr double kRise = 40;    // of the picture, above the middle of the screen
constexpr double kShade = 0.2;  // of the slot under the hand

constexpr Millis kAppear{700}, kBreak{1600}, kOutlineComes{400};
constexpr Millis kSnap{50}, kKeySnap{350};
constexpr Millis kFirstHand{700}, kNextPiece{900}, kNextHand{100};
constexpr std::chrono::milliseconds kFinaleStep{1000}, kSpin{700};

Colour colourOf(Tint tint) { return {tint.red, tint.green, tint.blue}; }

Millis drawDelay(Rng& rng) { return Millis(rng.between(1, 100)); }
Millis drawFlight(Rng& rng) { return Millis(rng.between(1400, 1600)); }

// Of the whole picture only the piece's window is seen.
NodeRef masked(const std::shared_ptr<Picture>& picture, const PuzzleMask& mask) {
    picture->mask = {"Images/" + mask.image + ".png", mask.size, mask.centre, mask.rotation};
    return picture;
}

// Pieces on the slant count as one column. From the lowest one "down" leads to the upper left.
Passes amongSlots() {
    Passes passes = Passes::rowsAndColumns(0.5, 50);
    passes.down[1].asideFrom = -Pass::kAny;
    return passes;
}

// The jigsaw: a picture is shown and named, a gust breaks it, and the child puts the pieces back on
// its outline. With a remote they fly in one at a time, and the hand picks where each belongs.
class PuzzleGame final : public MovingGame {
public:
    PuzzleGame(LevelStage& stage, PuzzleDeal deal);

    void repeatInstruction() override { readPuzzleVO(); }

private:
    // Piece, thing and place have the same number.
    struct Piece {
        std::shared_ptr<Group> node;  // its origin is the middle of its window
        NodeRef shadow;
        NodeRef slotBGPiece;  // darkens its slot under the hand
        Pose home;            // its break spot
    };

    void addOutline();
    double clearance(bool left) const;
    void addPiece(const PuzzlePiece& cut);

    void breakApart();
    Millis fly(std::size_t piece, Pose to, Millis delay, Millis time);
    void landed();
    void readPuzzleVO();
    void checkPuzzle(std::size_t piece, bool byKey);
    void settle(std::size_t piece, bool last);
    void bringNext();
    void finale(const Speech& praise);

    std::vector<std::size_t> loose() const;

    const PuzzleDeal deal_;
    const std::shared_ptr<Group> piecesGroup_;
    std::shared_ptr<Group> outline_;
    NodeRef whole_;
    std::vector<Piece> pieces_;
    std::size_t incomingPiece_ = 0;  // with a remote
    bool told_ = false;              // what to do
};

// The `placed` callback reaches into members that are built after the base, so it must not be
// called before this constructor is through.
PuzzleGame::PuzzleGame(LevelStage& stage, PuzzleDeal deal)
    : MovingGame(stage,
                 {.keys = Mover::Keys::Place, .keepsGrip = true, .amongPlaces = amongSlots()},
                 {.fits = [](ThingId piece, PlaceId slot) { return int(piece) == int(slot); },
                  .placed = [this](ThingId piece, PlaceId,
                                   bool byKey) { checkPuzzle(std::size_t(piece), byKey); }}),
      deal_(std::move(deal)),
      piecesGroup_(stage.layer()->add<Group>()) {
    const ScreenLayout screen = stage.game.screen();
    piecesGroup_->place({screen.halfW, screen.halfH - kRise + deal_.picture.puzzleOffsetY});
    // Must come before the pieces, since `addPiece` hangs each slot's shade into `outline_`.
    addOutline();
    for (const PuzzlePiece& cut : deal_.pieces) addPiece(cut);
    whole_ = piecesGroup_->add<Picture>(deal_.picture.file(), deal_.picture.size);
    whole_->name = "puzzle";
    whole_->alpha = 0;

    scope_.move(whole_, {.alpha = 1, .time = kAppear, .ease = Ease::inExpo});
    // The picture is named once it has fully appeared, which leaves 900 ms until it breaks.
    scope_.after(kAppear, [this] { stage_.say(deal_.opening()); });
    scope_.after(kBreak, [this] { breakApart(); });
    // The shade follows the hand's alpha: 0.2 under the full hand, 0.1 under one that is half
    // faded, 0 elsewhere.
    scope_.eachFrame([this] {
        for (std::size_t i = 0; i < pieces_.size(); ++i)
            pieces_[i].slotBGPiece->alpha = kShade * mover_.handOn(PlaceId{i});
    });
}

void PuzzleGame::addOutline() {
    const PuzzleOptions& options = *stage_.record.puzzle;
    const PuzzleSet& picture = deal_.picture;
    outline_ = piecesGroup_->add<Group>();
    outline_->alpha = 0;
    const auto add = [this](const std::string& file, Size size, Tint tint, double alpha) {
        const auto layer = outline_->add<Picture>(file, size);
        layer->tint = colourOf(tint);
        layer->alpha = alpha;
    };
    // The background is optional. The name "slotAlpha" stands for the picture's own file; other
    // names are looked up among the images.
    if (!options.bgSlot.empty())
        add(options.bgSlot == "slotAlpha" ? picture.file() : "Images/" + options.bgSlot + ".png",
            picture.size, options.bgSlotColor, options.bgSlotAlpha);
    add(options.otherSlot.empty() ? picture.slotFile() : "Images/" + options.otherSlot + ".png",
        picture.slot, options.slotColor, options.slotAlpha);
}

// How much lower the pieces of one side wait, so that none lies under the button in that corner.
double PuzzleGame::clearance(bool left) const {
    const DisplayLayers& layers = stage_.game.layers;
    const Rect button = (left ? layers.backButton : layers.instructionsReplayButton)->stageBounds();
    const Size whole = deal_.picture.size;
    double lower = 0;
    for (const PuzzlePiece& cut : deal_.pieces) {
        // The upper corners of what its grip and the picture have in common.
        const auto corner = [&](double side) {
            // The grip may reach beyond the picture, where there is nothing to see. For a picture
            // 400 wide, a slot at x = 150 and a grip 160 wide, the right corner is at min(80, 200
            // - 150) = 50 and the left one at -80.
            const Vec2 own{side * std::min(cut.grip.w / 2, whole.w / 2 - side * cut.slot.x),
                           -std::min(cut.grip.h / 2, whole.h / 2 + cut.slot.y)};
            // The piece waits at its spot's scale, so the corner shrinks or grows with it before
            // it is turned into stage units, in which the button is measured.
            return piecesGroup_->toStage(cut.spot.at + own * cut.spot.scale);
        };
        // Only a piece that shares some width with the button can lie under it.
        if (corner(-1).x < button.right() && corner(1).x > button.x)
            lower = std::max(lower, button.bottom() - corner(1).y);
    }
    return lower;
}

void PuzzleGame::addPiece(const PuzzlePiece& cut) {
    const Vec2 slot = cut.slot;
    const auto node = piecesGroup_->add<Group>();
    node->name = "piece" + std::to_string(pieces_.size() + 1);
    // It starts on its slot, so that nothing jumps when the whole picture gives way to the pieces.
    node->place(slot);
    node->alpha = 0;
    const std::string file = deal_.picture.file();
    const Size size = deal_.picture.size;
    // Both shades are the full picture behind the piece's mask. The shadow moves with the node and
    // is shifted back by the slot: for a slot at (120, -40) it sits at (-118.5, 45). The slot's
    // shade belongs to the outline and needs no shift.
    const Piece piece{
        .node = node,
        .shadow = masked(addShadow(*node, file, size, kShadowOffset - slot), cut.mask),
        .slotBGPiece = masked(addShadow(*outline_, file, size), cut.mask),
        .home = {cut.spot.at + Vec2{0, clearance(cut.spot.at.x < 0)}, cut.spot.scale}};
    // Shifted by minus the slot, the full picture has the piece's window at the node's origin,
    // which the Mover takes for the thing's middle.
    masked(node->add<Picture>(file, size, Vec2{} - slot), cut.mask);
    // Held at scale 1, the piece has the size of its slot, whatever its scale at the break spot.
    mover_.addThing(
        {.node = node, .grip = addUnseenBox(*node, cut.grip), .home = piece.home, .heldScale = 1});
    // One place for each thing, in the same call: `fits` simply compares the two numbers.
    mover_.addPlace(
        {.zone = addUnseenBox(*piecesGroup_, cut.slotBox, slot), .hand = cut.cursorOffset});
    pieces_.push_back(piece);
}

void PuzzleGame::breakApart() {
    Rng& rng = stage_.game.rng;
    scope_.move(outline_, {.alpha = 1, .time = kOutlineComes, .ease = Ease::inExpo});
    whole_->visible = false;
    // Needs at least one loose piece. Nothing has been placed yet, so any deal with pieces will
    // do.
    incomingPiece_ = *drawOne(loose(), rng);
    Millis landing{0};
    for (std::size_t i = 0; i < pieces_.size(); ++i) {
        Pose to = pieces_[i].home;
        // With a remote only one piece goes to its break spot; the others leave beyond the right
        // edge, at their own height.
        if (stage_.remote() && i != incomingPiece_)
            to.at = {stage_.game.screen().screenEdgeX + 100, pieces_[i].node->y};
        // The delay is taken out of the flight, so the draw alone sets the landing. A delay of 60
        // and a flight of 1500 give 1440 ms in the air and a landing at 1500.
        const Millis delay = drawDelay(rng);
        landing = std::max(landing, fly(i, to, delay, drawFlight(rng) - delay));
    }
    windGust();
    // One millisecond after the latest landing, so that no piece is still flying when it begins to
    // bob.
    scope_.after(landing + 1ms, [this] { landed(); });
}

// Tells when it lands.
Millis PuzzleGame::fly(std::size_t index, Pose to, Millis delay, Millis time) {
    const Piece& piece = pieces_[index];
    // `landed` may have hidden this piece while it waited beyond the edge.
    piece.node->visible = true;
    piece.node->alpha = 1;
    whirl(scope_, piece.node, {.to = to, .delay = delay, .time = time, .shadow = piece.shadow});
    return delay + time;
}

void PuzzleGame::landed() {
    for (std::size_t i = 0; i < pieces_.size(); ++i) {
        if (stage_.remote() && i != incomingPiece_)
            pieces_[i].node->visible = false;
        else
            mover_.bob(ThingId{i});
    }
    mover_.open();
    // Skipped if the child has already asked for the instruction during the opening.
    if (!told_) readPuzzleVO();
    stage_.writeQuestion(deal_.lines());
    // Without a remote the offer does nothing, so no case is needed here.
    scope_.after(kFirstHand,
                 [this, first = ThingId{incomingPiece_}] { mover_.offer(first, kFirstHand); });
}

void PuzzleGame::readPuzzleVO() {
    told_ = true;
    stage_.instruct(
        deal_.instruction(stage_.number == 1, stage_.levelMemory.isPutNumTogetherFirstPlay));
}

// Relies on the Mover counting the piece as placed before it calls: only then is `loose` empty at
// the last one. A piece brought by finger is near its slot and settles at once, during the short
// snap. One sent by key has a longer way, and stars and praise wait until it has arrived.
void PuzzleGame::checkPuzzle(std::size_t piece, bool byKey) {
    stage_.stopSaying();
    const bool last = loose().empty();
    if (last) mover_.close();
    const Pose slot{deal_.pieces[piece].slot};
    scope_.move(pieces_[piece].node,
                byKey ? slot.reached(kKeySnap, Ease::outExpo) : slot.reached(kSnap, Ease::inExpo));
    if (byKey)
        scope_.after(kKeySnap + 1ms, [this, piece, last] { settle(piece, last); });
    else
        settle(piece, last);
}

void PuzzleGame::settle(std::size_t index, bool last) {
    const Piece& piece = pieces_[index];
    const Vec2 slot = deal_.pieces[index].slot;
    // Hidden by `visible`, because the constructor's frame handler keeps writing the slot shade's
    // alpha.
    piece.shadow->visible = piece.slotBGPiece->visible = false;
    pop();
    // With a remote the stars come from the hand, otherwise from the middle of the slot.
    stage_.effects.starBurst(stage_.remote() ? stage_.hand().onStage : piecesGroup_->toStage(slot));
    const Speech praise = praisePiece(stage_.runMemory.of<PuzzlePraise>(), stage_.game.rng);
    // Must return here: `finale` speaks the praise itself, and `bringNext` would find no piece to
    // draw.
    if (last) return finale(praise);
    stage_.say(praise);
    if (stage_.remote()) scope_.after(kNextPiece, [this] { bringNext(); });
}

// Call it only while a piece is loose, since the draw is used unchecked.
void PuzzleGame::bringNext() {
    Rng& rng = stage_.game.rng;
    const ScreenLayout screen = stage_.game.screen();
    windGust();
    incomingPiece_ = *drawOne(loose(), rng);
    const Piece& piece = pieces_[incomingPiece_];
    piece.node->place({screen.screenOriginX - 1000, screen.halfH - 200});
    const Millis delay = drawDelay(rng);
    // Here the delay comes on top of the flight: 60 and 1500 ms land the piece at 1560. Only one
    // piece flies, so there is no common landing to keep.
    scope_.after(fly(incomingPiece_, piece.home, delay, drawFlight(rng)) + 1ms, [this] {
        mover_.bob(ThingId{incomingPiece_});
        scope_.after(kNextHand, [this] { mover_.offer(ThingId{incomingPiece_}); });
    });
}

// The whole picture takes the place of pieces and outline, so that it can turn as one. Its name
// and its motion both start after 1000 ms; the motion lasts 700, so it is over when the clapping
// starts at 2000.
void PuzzleGame::finale(const Speech& praise) {
    whole_->visible = true;
    outline_->visible = false;
    for (const Piece& piece : pieces_) piece.node->visible = false;
    stage_.say(praise + startingAt(kFinaleStep, deal_.nameAgain()));
    scope_.after(kFinaleStep, [this] {
        // A picture without a number spins; one with a number spins only if `maySpin` allows it,
        // and shakes otherwise.
        const bool spins = !deal_.number || maySpin(*deal_.number);
        animate(whole_, {.id = spins ? "spin" : "shake", .duration = kSpin});
    });
    scope_.after(2 * kFinaleStep, [this] { clapAndFinish(); });
}

// Asks the Mover each time, so there is no second record of placed pieces to keep in step.
std::vector<std::size_t> PuzzleGame::loose() const {
    std::vector<std::size_t> all;
    for (std::size_t i = 0; i < pieces_.size(); ++i)
        if (!mover_.isPlaced(ThingId{i})) all.push_back(i);
    return all;
}

}  // namespace

// The record must have puzzle options, as they are used unchecked. If dealing fails, its error is
// passed on and no game is built.
Dealt<std::unique_ptr<LevelGame>> makePuzzleGame(LevelStage& stage) {
    auto deal = dealPuzzle(*stage.record.puzzle, stage.levelMemory.tables,
                           stage.levelMemory.of<PuzzleMemory>(), stage.game.rng);
    if (!deal) return std::unexpected(deal.error());
    return std::make_unique<PuzzleGame>(stage, std::move(*deal));
}

}  // namespace ravoz
