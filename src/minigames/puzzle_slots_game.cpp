#include "app/tunables.h"
#include "minigames/mini_games.h"
#include "minigames/slot_game.h"
#include "rules/minigames/slot_words.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace ravoz {

namespace {

using Ground = SlotSet::Slots::Picture;
using Look = SlotSet::Pieces::Picture;

// From the last pop of the show.
constexpr Millis kRowComes{500}, kRowTouches{600}, kWind{900};
// From the gust.
constexpr Millis kCry{500}, kTouches{1100}, kOutlines{400};
// From a placement.
constexpr Millis kNextPiece{900}, kFinish{2000};
// Of a row that is read aloud.
constexpr Millis kZoom{100}, kReadRest{1000};
constexpr double kZoomed = 1.3, kZoomedY = -45;

constexpr double kBeyondEdge = 100;
// A slot takes what is dropped up to its own size away, but no piece that has hardly left home.
constexpr double kReach = 2, kFromHome = 12;

constexpr double kShade = 0.075, kShadeUnderHand = 0.125;
constexpr Size kCardShade{60.45, 75.66};
// White dashes would be lost in the sky: they lie on a patch of the message band's colour.
constexpr double kPatchAlpha = 0.62, kPatchCorner = 10;

Mover::Feel feelOf(const SlotSet& set, const SlotTraits& traits) {
    const bool atOnce = set.pieces.followsAtOnce;
    return {.keys = set.keys == SlotSet::Keys::Piece  ? Mover::Keys::Thing
                    : set.keys == SlotSet::Keys::Slot ? Mover::Keys::Place
                                                      : Mover::Keys::ThingThenPlace,
            .follow = atOnce ? 1 : 0.25,
            .drift = atOnce ? Vec2{} : Vec2{-8, -2},
            .bobFrames = traits.bobFrames,
            .rock = traits.rock,
            .downPutsBack = traits.downPutsBack};
}

// A row of numbers or shapes is shown, and loses its pieces to the wind or has a gap. The child
// fills it. All that tells one such game from another stands in its `SlotSet`.
class PuzzleSlotsGame final : public SlotGame {
public:
    PuzzleSlotsGame(LevelStage& stage, const SlotTraits& traits, const PuzzleSlotsDeal& deal)
        : SlotGame(stage, feelOf(deal.set, traits),
                   deal.set.pieces.placed ? Flight{50ms, 0ms} : Flight{350ms, 351ms}, deal.board,
                   layOutPuzzleSlots(deal, stage.record, traits, stage.levelMemory.tables)),
          traits_(traits),
          deal_(deal),
          pictures_(stage.levelMemory.tables),
          row_(stage.layer()->add<Group>()) {
        row_->place({stage.game.screen().halfW, stage.game.screen().halfH + layout_.slotRowY});
        for (std::size_t slot = 0; slot < deal_.board.slots.size(); ++slot) buildSlot(slot);
        for (const SlotValue& value : deal_.board.pieces) buildPiece(value);
        showPuzzleSlots();
    }

    // Asked for while the row is still being shown.
    void repeatInstruction() override {
        stage_.say(composeInstruction(instruction(), true, stage_.runMemory.instructions,
                                      stage_.game.rng));
        toldUntil_ = stage_.game.engine.now() + stage_.toSay();
    }

private:
    // ---- The board

    Face faceOf(const SlotValue& value) const {
        if (const auto* sign = std::get_if<SlotSign>(&value)) {
            static constexpr std::array cards{"plusCard", "minusCard", "equal"};
            return PictureFace{cards[std::size_t(*sign)]};
        }
        const int number = std::get<int>(value);
        if (set_.pieces.picture == Look::Card) return NumberFace{number};
        if (set_.pieces.picture == Look::FlatDigit)
            return PictureFace{
                stage_.game.details.imageSets.altFirstImageSet.at(std::size_t(number))};
        return PictureFace{"puzzle" + pictureOf(set_, value, pictures_).image};
    }

    NodeRef silhouette(Group& group, const SlotValue& value) const {
        if (set_.pieces.picture != Look::Colourful)
            return addShadow(group, "Images/bigBlankCard.png", kCardShade);
        const PuzzleSet picture = pictureOf(set_, value, pictures_);
        return addShadow(group, picture.file(), picture.size);
    }

    NodeRef ground(const SlotValue& value, Size size) const {
        if (set_.slots.picture == Ground::Outline)
            return std::make_shared<Picture>(pictureOf(set_, value, pictures_).slotFile(), size);
        if (set_.slots.picture == Ground::Card)
            return std::make_shared<Picture>("Images/blankCard.png", size);
        const auto dashes = std::make_shared<Group>();
        dashes->add<Box>(size, tunables::kDarkText, kPatchCorner)->alpha = kPatchAlpha;
        dashes->add<Picture>("Images/UI/blankCard.png", size * 0.94);
        return dashes;
    }

    void buildSlot(std::size_t index) {
        const SlotDeal::Slot& dealt = deal_.board.slots[index];
        const SlotLayout::Slot& look = layout_.slots[index];
        const double down = layout_.pieces.front().at.y - kFromHome - layout_.slotRowY;
        Slot& slot = addSlot(*row_, ground(dealt.value, look.size), set_.slots.hand,
                             std::min(kReach, 2 * down / (look.size.h * look.scale)));
        const bool stays = set_.slots.picture == Ground::Card;
        if (!stays) slot.covered.push_back(slot.picture);
        if (set_.slots.shaded) {
            shades_.push_back(slot.covered.emplace_back(silhouette(*slot.node, dealt.value)));
            shades_.back()->scale(look.scale);
        }
        (set_.show.finished ? *slot.picture : *slot.node).alpha = 0;
        if (dealt.open) return;
        CardView piece(*slot.node, look.piece, {});
        piece.drawFace(faceOf(dealt.value));
        piece.node().scale(look.filled);
        standing_.push_back(piece.ref());
        slot.picture->visible = stays;
    }

    void buildPiece(const SlotValue& value) {
        CardView& piece = addPiece(faceOf(value), set_.pieces.hand, set_.pieces.pickedGrows,
                                   set_.pieces.pickedStays);
        piece.vanish();
        if (set_.pieces.picture != Look::Colourful) return;
        shadows_.push_back(silhouette(piece.node(), value));
        shadows_.back()->place(kShadowOffset);
        shadows_.back()->toBack();
    }

    void pulseSlot(std::size_t slot, Action atPeak) {
        pulse(scope_, slots_[slot].node,
              {.peak = 1 + kPopGrowth / layout_.slots[slot].scale,
               .rest = 1,
               .atPeak = std::move(atPeak)});
    }

    void fadeIn(const NodeRef& node, double alpha, Millis time) {
        scope_.move(node, {.alpha = alpha, .time = time, .ease = Ease::inExpo});
    }

    // ---- The show

    void showPuzzleSlots() {
        const SlotShow show = showOf(deal_, pictures_);
        stage_.say(show.speech);
        for (std::size_t slot = 0; slot < slots_.size(); ++slot)
            scope_.after(show.pops[slot], [this, slot] { popUp(slot); });
        const Millis shown = show.pops.back() + SlotShow::kPop;
        if (!set_.oneOpen) {
            scope_.after(shown + kWind, [this] { scatterPieces(); });
            return;
        }
        scope_.after(shown + kRowComes, [this] { beginPlacing(); });
        scope_.after(shown + kRowTouches, [this] { mover_.open(); });
    }

    void popUp(std::size_t slot) {
        const Action settled = [this, slot] { settleShownItem(slot); };
        if (!set_.show.finished) {
            if (set_.slots.shaded) fadeIn(shades_[slot], kShade, SlotShow::kPop);
            return pulseSlot(slot, settled);
        }
        const auto own = std::ranges::find(deal_.hasSlot, slot);
        const NodeRef piece = pieces_[std::size_t(own - deal_.hasSlot.begin())].ref();
        const double filled = layout_.slots[slot].filled;
        Pose{slots_[slot].node->toStage(), filled}.put(*piece);
        pulse(scope_, piece, {.peak = filled + kPopGrowth, .rest = filled, .atPeak = settled});
    }

    void settleShownItem(std::size_t slot) {
        if (set_.show.pace != SlotSet::Show::Pace::Together || slot + 1 == slots_.size()) pop();
        if (set_.task != SlotSet::Task::Gap || !deal_.board.slots[slot].open) return;
        SoundBank& sounds = stage_.game.sounds;
        sounds.playInGame(
            sounds.get("sillySounds", stage_.game.rng.between(1, sounds.count("sillySounds"))));
    }

    void scatterPieces() {
        windGust();
        inPlay_ = answerFrom(0);
        Millis landed{0};
        for (std::size_t piece = 0; piece < pieces_.size(); ++piece) {
            const std::optional<std::size_t> slot = deal_.hasSlot[piece];
            Node& node = pieces_[piece].node();
            if (slot && set_.task != SlotSet::Task::Equation)
                node.place(slots_[*slot].node->toStage());
            if (!slot || set_.show.fromLeft) {
                node.x = stage_.game.screen().screenOriginX - kBeyondEdge;
            } else {
                fadeIn(slots_[*slot].picture, 1, kOutlines);
                if (set_.slots.shaded) fadeIn(shades_[*slot], kShade, kOutlines);
            }
            landed = std::max(landed, fly(piece));
        }
        scope_.after(kCry, [this] { cry(); });
        scope_.after(kTouches, [this] { mover_.open(); });
        scope_.after(landed, [this] { beginPlacing(); });
    }

    // Home with a whole turn; or past the right edge, to wait there. Tells when it has come to
    // rest.
    Millis fly(std::size_t piece) {
        Rng& rng = stage_.game.rng;
        const Millis delay(rng.between(1, 100)), total(rng.between(1300, 1400));
        const bool waits = oneAtATime() && piece != inPlay_;
        Pose goal = home(piece);
        if (waits) goal.at.x = stage_.game.screen().screenEdgeX + kBeyondEdge;
        Whirl flight{.to = goal, .delay = delay, .time = total - delay};
        if (!shadows_.empty()) flight.shadow = shadows_[piece];
        // Else a wider window would show it.
        if (waits) flight.done = [this, piece] { pieces_[piece].vanish(); };
        whirl(scope_, pieces_[piece].ref(), std::move(flight));
        return delay + total;
    }

    void cry() {
        if (traits_.criesVary && stage_.game.rng.oneIn(3)) return;
        const bool nothingToBeSeen = traits_.criesVary && pieces_.front().node().x < 0;
        whenQuiet([this, nothingToBeSeen] {
            if (!placing_) stage_.say(speakPhrase(nothingToBeSeen ? "whoa" : "uhOh"));
        });
    }

    // The game is the child's.
    void beginPlacing() {
        placing_ = true;
        if (round_.complete()) return;
        stage_.writeQuestion(puzzleSlotsQuestion(deal_));
        if (stage_.game.engine.now() >= toldUntil_) stage_.instruct(instruction());
        for (std::size_t piece = 0; piece < pieces_.size(); ++piece) {
            if (set_.oneOpen) slideIn(piece, kRowTouches - kRowComes);
            if (!stage_.remote() || (oneAtATime() && piece == inPlay_)) mover_.bob(ThingId{piece});
        }
        if (!stage_.remote()) return;
        scope_.after(kSlide, [this] {
            if (oneAtATime())
                mover_.offer(ThingId{inPlay_}, kSlide);
            else
                mover_.bringHand();
        });
        scope_.eachFrame([this] { shadeUnderHand(); });
    }

    Instruction instruction() const {
        return puzzleSlotsInstruction(deal_, stage_.levelMemory.isPutNumOrderFirstPlay);
    }

    // ---- Play

    void shadeUnderHand() {
        for (std::size_t slot = 0; slot < shades_.size(); ++slot)
            if (round_.isFree(slot))
                shades_[slot]->alpha = kShade + kShadeUnderHand * mover_.handOn(PlaceId{slot});
    }

    bool oneAtATime() const { return set_.keys == SlotSet::Keys::Slot; }

    std::size_t answerFrom(std::size_t piece) const {
        while (!deal_.hasSlot[piece]) ++piece;
        return piece;
    }

    Speech nameOf(const SlotValue& value) const override {
        return speakPiece(deal_, value, pictures_);
    }
    Speech nameIn(const SlotValue& value, std::size_t slot) const override {
        return speakPlaced(deal_, value, slot, pictures_);
    }

    void lifted(std::size_t piece) override {
        if (shadows_.empty())
            pieces_[piece].castShadow();
        else if (set_.pieces.shadowOnlyWhenHeld)
            shadows_[piece]->alpha = kShadowAlpha;
    }

    void letGo(std::size_t piece) override {
        if (shadows_.empty())
            pieces_[piece].dropShadow();
        else if (set_.pieces.shadowOnlyWhenHeld || mover_.isPlaced(ThingId{piece}))
            scope_.move(shadows_[piece], {.alpha = 0, .time = kFrame});
    }

    void goOn() override {
        if (oneAtATime()) scope_.after(kNextPiece, [this] { flyInNextPiece(); });
    }

    void flyInNextPiece() {
        windGust();
        inPlay_ = answerFrom(inPlay_ + 1);
        pieces_[inPlay_].node().place({stage_.game.screen().screenOriginX - kBeyondEdge, row_->y});
        scope_.after(fly(inPlay_), [this] {
            mover_.bob(ThingId{inPlay_});
            scope_.after(100ms, [this] { mover_.offer(ThingId{inPlay_}); });
        });
    }

    // ---- The finale

    void finale() override {
        scope_.after(kFinish, [this] { whenQuiet([this] { finishPuzzleSlots(); }); });
    }

    void finishPuzzleSlots() {
        LevelMemory& level = stage_.levelMemory;
        const bool number = set_.task == SlotSet::Task::Digits;
        (number ? level.isPutNumTogetherFirstPlay : level.isPutNumOrderFirstPlay) = false;
        if (number) stage_.say(speakNumber(deal_.puzzleNumber));
        if (set_.finish == SlotSet::Finish::ReadSlots)
            readCardRow();
        else
            celebrate();
    }

    void readCardRow() {
        const double zoom = std::min(kZoomed, SlotLayout::kRoom / layout_.slotRow.w);
        Motion closer = Pose{{row_->x, stage_.game.screen().halfH + kZoomedY}, zoom}.reached(
            kZoom, Ease::linear);
        closer.delay = kZoom;
        scope_.move(row_, std::move(closer));
        const SlotShow reading = readRow(deal_.board);
        stage_.say(reading.speech);
        for (std::size_t slot = 0; slot < slots_.size(); ++slot)
            scope_.after(reading.pops[slot], [this, slot] { pulseSlot(slot, [this] { pop(); }); });
        scope_.after(reading.pops.back() + kReadRest, [this] { celebrate(); });
    }

    std::vector<NodeRef> dancers() const {
        if (set_.finish == SlotSet::Finish::Number) return {row_};
        std::vector<NodeRef> nodes;
        if (set_.finish != SlotSet::Finish::Pieces) {
            for (const Slot& slot : slots_) nodes.push_back(slot.node);
            return nodes;
        }
        nodes = standing_;
        for (std::size_t piece = 0; piece < pieces_.size(); ++piece)
            if (mover_.isPlaced(ThingId{piece})) nodes.push_back(pieces_[piece].ref());
        return nodes;
    }

    void celebrate() {
        Rng& rng = stage_.game.rng;
        SoundBank& sounds = stage_.game.sounds;
        const Millis said = stage_.toSay();  // the whole number
        if (set_.reward)
            scope_.after(said,
                         [this, &sounds] { sounds.playInGame(sounds.gameSounds(rewardSound())); });
        std::vector<AnimationInfo> finishAnims{{.id = "shake", .duration = 4000ms},
                                               {.id = "balloon", .duration = 4000ms}};
        if (std::ranges::all_of(deal_.board.slots, [this](const SlotDeal::Slot& slot) {
                const int* number = std::get_if<int>(&slot.value);
                return !number || set_.task == SlotSet::Task::Shapes || maySpin(*number);
            }))
            finishAnims.push_back({.id = "spin", .duration = 700ms});
        for (const NodeRef& node : dancers()) animate(node, rng.pick(finishAnims));
        scope_.after(said + traits_.dance, [this] { clapAndFinish(); });
    }

    const SlotTraits& traits_;
    const PuzzleSlotsDeal deal_;
    const SlotSet& set_ = deal_.set;
    const PuzzleSets& pictures_;
    const std::shared_ptr<Group> row_;  // of the slots
    std::vector<NodeRef> shades_;       // by slot, if the set has them
    std::vector<NodeRef> shadows_;      // by piece; cards have none until they are lifted
    std::vector<NodeRef> standing_;     // in their slots from the start
    std::size_t inPlay_ = 0;            // the piece, where a remote plays one at a time
    bool placing_ = false;
    Millis toldUntil_{0};  // what the child has asked for early
};

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makePuzzleSlots(LevelStage& stage) {
    const SlotTraits& traits = slotTraits(stage.traits.pack);
    const Dealt<PuzzleSlotsDeal> deal =
        dealPuzzleSlots({stage.record, traits, int(stage.levelMemory.tables.shapeSets.size()),
                         stage.runMemory.of<SlotRunMemory>(),
                         stage.levelMemory.of<SlotLevelMemory>(), stage.game.rng, stage.remote()});
    if (!deal) return std::unexpected(deal.error());
    return std::make_unique<PuzzleSlotsGame>(stage, traits, *deal);
}

}  // namespace ravoz
