/*
 * Builds and runs the basket game. makeBasketGame() deals the numbers, picks a picture, writes the
 * question and lays everything out; the game then hands its things and one zone to the mover and
 * is led by the mover's callbacks. A thing goes through lifted(), placed() and land(), by key with
 * a flight in between, while round_ decides what fits and when the round is won. Then the mover
 * closes and finale() waits for the counting to end. What is put off runs on scope_.
 */
#include "minigames/basket_layout.h"
#include "minigames/basket_view.h"
#include "minigames/mini_games.h"
#include "minigames/mover.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kOpen{500}, kBasketComes{200}, kHandComes{100}, kFlight{300};
constexpr Millis kBeforeFinale{1000}, kBeforeClap{1000};
constexpr Millis kBasketNamed{500};    // before the end of the instruction
constexpr Size kZone{350, 250};        // in the basket's units
constexpr double kAboveRim = 30;       // of the zone, in the screen's
constexpr double kBelowTwoLines = 20;  // of the question, everything stands lower
constexpr int kFewThings = 4;          // in one row
constexpr double kCountSize = 90, kRuleSize = 70;
constexpr double kHalfDigit = 0.3;    // of a line's height
constexpr Vec2 kFingertip{-16, -22};  // from the middle of the hand
// Things of one colour would melt into one in the heap: there each has a thin rim, which is the
// same picture, darker and larger.
constexpr double kRim = 1.055;
constexpr Colour kRimShade{0.62, 0.56, 0.56};

// "Drag 3 apples to the basket", or only the numbers that follow a rule. Each is counted or named
// as it lands, and the full basket leaves in the way of its things.
class BasketGame final : public MovingGame {
public:
    BasketGame(LevelStage& stage, BasketDeal deal, CountingItem kind, BasketLayout layout);
    void repeatInstruction() override;

private:
    const BasketDeal& deal() const { return round_.deal(); }
    void addThing(std::size_t index, const std::string& picture);
    void addBasket();
    void popInBasketItems();
    void lifted(ThingId thing);
    void placed(ThingId thing, bool byKey);
    void land(std::size_t thing, const Pose& spot, int count);
    void finale();

    const BasketTraits& traits_;
    const CountingItem kind_;
    // basket_ is built from layout_.basket, and members are initialised in the order of their
    // declaration, so layout_ has to stay above basket_.
    const BasketLayout layout_;
    BasketRound round_;
    // Both are in the order of deal().numbers and layout_.ground, and a ThingId is used as an
    // index into all four. Nothing may reorder or remove entries.
    std::vector<NodeRef> things_, rims_;
    BasketView basket_;
    bool instructing_ = false;  // nothing has been taken since
    Millis basketHere_{0};      // at this time
    Handle spring_;
};

// The base is built before the members, so layout.passes is read before layout is moved away. The
// callbacks use round_, things_ and layout_, which do not exist yet at that point: they may run
// only once the members are there. A key is held off for 310 ms, 10 more than a flight takes.
BasketGame::BasketGame(LevelStage& stage, BasketDeal dealt, CountingItem kind, BasketLayout layout)
    : MovingGame(
          stage, {.wayHome = 300ms, .afterKey = kFlight + 10ms, .amongThings = layout.passes},
          {.fits = [this](ThingId thing, PlaceId) { return round_.fits(std::size_t(thing)); },
           .placed = [this](ThingId thing, PlaceId, bool byKey) { placed(thing, byKey); },
           .lifted = [this](ThingId thing) { lifted(thing); },
           .tapped =
               [this](ThingId id) {
                   const auto thing = std::size_t(id);
                   nudge(scope_, things_[thing], layout_.ground[thing].scale);
               }}),
      traits_(basketTraits(stage.traits.pack)),
      kind_(std::move(kind)),
      layout_(std::move(layout)),
      round_(std::move(dealt)),
      basket_(*stage.layer(), scope_, stage.effects.actors, layout_.basket) {
    // Things take successive colours from a random start. The sum may go past the last colour:
    // with 3 colours and a start at 2, four things ask for 2, 3, 4 and 5, so picture() has to take
    // such numbers.
    const int firstColour = stage.game.rng.between(0, kind_.numColors - 1);
    for (int i = 0; i < deal().count(); ++i)
        addThing(std::size_t(i), kind_.picture(firstColour + i));
    addBasket();
    popInBasketItems();
    repeatInstruction();
}

// The order of the children matters: the rim comes first and lies under the picture, and the label
// comes last and lies on top. The rim stays unseen until land() shows it.
void BasketGame::addThing(std::size_t index, const std::string& picture) {
    const auto thing = stage_.layer()->add<Group>();
    const Size size = kind_.size;
    const auto rim = thing->add<Picture>(picture, size * kRim);
    rim->tint = kRimShade;
    rim->alpha = 0;
    rims_.push_back(rim);
    const NodeRef grip = thing->add<Picture>(picture, size);
    const Pose home = layout_.ground[index];
    const double nearer = contains(traits_.handNearer, kind_.id) ? 0.6 : 0.8;
    Vec2 hand = Vec2{size.w, size.h} * (nearer * home.scale);
    // A number moves the hand: it starts at the label's position, goes down by 0.3 of the line's
    // scaled height, and then takes off the fingertip's offset. As that offset is 22 upwards, the
    // hand's middle ends up lower still and its tip just under the digits. 7 keeps the scale 1, 42
    // gets 0.75 and 123 gets 0.65.
    if (!deal().rule.counts()) {
        const int number = deal().numbers[index];
        const NodeRef label = addLabel(*thing, std::to_string(number),
                                       number < 10 ? traits_.digitSize : traits_.numberSize);
        label->place({size.w * kind_.number.x, size.h * kind_.number.y});
        label->scale(number < 10 ? 1 : number < 100 ? 0.75 : 0.65);
        // The fingertip stays below the digits.
        hand = label->position() + Vec2{0, kHalfDigit * label->height * label->yScale} -
               kFingertip * (stage_.record.cards.scale / home.scale);
    }
    home.put(*thing);
    const ThingId id = mover_.addThing({thing, grip, home, hand});
    mover_.bob(id, bobPhase(stage_.game.rng));
    things_.push_back(thing);
}

// A right number jumps in from wherever it is let go.
void BasketGame::addBasket() {
    // The zone loses 30 at its top only: it is made 30 lower in height, and its middle goes down
    // by 15, which leaves the bottom edge where it was. At a basket scale of 0.675 it is 236.25
    // wide and 138.75 high.
    const Size size = kZone * layout_.basket.scale;
    mover_.addPlace({.zone = addUnseenBox(*stage_.layer(), {size.w, size.h - kAboveRim},
                                          layout_.basket.at + Vec2{0, kAboveRim / 2}),
                     .reach = deal().rule.counts() ? 1 : Mover::kAnywhere,
                     .holdsMany = true});
    // Needs at least one thing, as back() of an empty vector is undefined: the things are added
    // before the basket.
    basket_.around(*things_.back());
    if (!deal().rule.counts()) basket_.write(deal().rule.caption(), kRuleSize);
}

void BasketGame::popInBasketItems() {
    const double scale = layout_.ground.front().scale;
    // A copy is shuffled, because the indices of things_ have to keep their meaning. After the
    // loop, turn is the number of things, so poppedIn(turn) belongs to the last of them.
    std::vector<NodeRef> order = things_;
    stage_.game.rng.shuffle(order);
    int turn = 0;
    for (const NodeRef& thing : order) popIn(scope_, thing, scale, ++turn, [this] { pop(); });
    basket_.popUp(poppedIn(turn) + kBasketComes, scale + kPopGrowth, [this] { pop(); });
    basketHere_ = stage_.game.engine.now() + poppedIn(turn) + 2 * kBasketComes;
    // This does not wait for the things: with many of them, one can be taken before it has popped
    // in.
    scope_.after(kOpen, [this] { mover_.open(); });
    scope_.after(poppedIn(turn) + kHandComes, [this] { mover_.bringHand(); });
}

// The basket springs 500 ms before the end of what is said, but not before it has arrived. With
// 4200 ms to say and a basket due in 2500, that is after 3700 ms. On a later repeat the arrival
// lies in the past, and zero is the least. say() has to come before toSay(), and basketHere_ has
// to be set before the first call. An earlier spring is cancelled, so that one at most is waiting.
void BasketGame::repeatInstruction() {
    stage_.say(basketInstruction(deal(), kind_.noun(), stage_.remote()));
    instructing_ = true;
    spring_.cancel();
    const Millis here = basketHere_ - stage_.game.engine.now();
    spring_ = scope_.after(std::max({stage_.toSay() - kBasketNamed, here, Millis{0}}),
                           [this] { basket_.spring(); });
}

// The child has understood: what is being said is finished, and no more.
void BasketGame::lifted(ThingId thing) {
    // exchange() lets just the first lift after an instruction through, so that later ones leave
    // the counting alone.
    if (std::exchange(instructing_, false)) stage_.say({});
    spring_.cancel();
    basket_.rest();
    basket_.around(*things_[std::size_t(thing)]);
}

void BasketGame::placed(ThingId id, bool byKey) {
    const auto thing = std::size_t(id);
    if (byKey) lifted(id);
    // The spot is looked up before put() and the count after it: with two things inside, the third
    // gets spots[2] and the count 3.
    const Pose spot = layout_.spots[std::size_t(round_.taken())];
    const bool won = round_.put(thing) == BasketRound::Put::won;
    const int count = round_.taken();
    if (byKey) {
        // spot and count are captured by value, as the flight lands after this method has
        // returned.
        Motion flight = basket_.onStage(spot).reached(kFlight, Ease::outExpo);
        flight.done = [this, thing, spot, count] { land(thing, spot, count); };
        scope_.move(things_[thing], std::move(flight));
    } else {
        land(thing, spot, count);
    }
    if (!won) return;
    // No more things are taken from now on, though the last may still be flying. It lands after
    // 300 ms, well before the finale's 1000.
    mover_.close();
    scope_.after(kBeforeFinale, [this] { finale(); });
}

void BasketGame::land(std::size_t thing, const Pose& spot, int count) {
    basket_.take(things_[thing], spot);
    rims_[thing]->alpha = 1;
    if (!deal().rule.counts()) {
        stage_.say(speakNumber(deal().numbers[thing]));
        return basket_.spring();
    }
    // The count is written from the callback and not at once: when keys are quicker than the
    // voice, the basket shows the number being heard and not the newest one.
    countAloud(count, [this, count] {
        basket_.write(std::to_string(count), kCountSize);
        basket_.spring();
    });
}

void BasketGame::finale() {
    // Numbers may still be waiting to be said. The finale then puts itself off and asks again a
    // frame after the wait.
    if (const Millis wait = untilCounted(); wait > 0ms) {
        scope_.after(wait + kFrame, [this] { finale(); });
        return;
    }
    for (std::size_t i = 0; i < things_.size(); ++i)
        if (!mover_.isPlaced(ThingId{i}))
            scope_.move(things_[i], {.alpha = 0, .time = 500ms, .ease = Ease::outExpo});
    const ScreenLayout screen = stage_.game.screen();
    basket_.bounceTo({screen.halfW, screen.halfH - 20});

    // Times from the start of the bounce, after the squash: with a rule the animation comes at
    // 1150 ms; when counting, the total is said at 500 and the animation follows at 2350. The clap
    // is prepared 1000 ms after either.
    Millis reward = BasketView::kSquash + 1150ms;
    if (deal().rule.counts()) {
        constexpr auto total = 500ms, heard = 1850ms;
        scope_.after(BasketView::kSquash + total, [this] {
            stage_.say(speakNumber(deal().count()) + kind_.noun().spoken(deal().count()));
        });
        reward = BasketView::kSquash + total + heard;
    }
    scope_.after(reward, [this] { basket_.animate(kind_.animation); });
    scope_.after(reward + kBeforeClap, [this] {
        basket_.emptyOut();
        clapAndFinish(deal().rule.counts() ? 0ms : traits_.afterRuleClap);
    });
}

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeBasketGame(LevelStage& stage) {
    Rng& rng = stage.game.rng;
    std::vector<CountingItem>& kinds = stage.levelMemory.tables.basketItemOptions;
    if (kinds.empty()) return unplayable("there are no things for the basket");
    // A deal that fails returns here, before a picture is chosen or a question written.
    auto deal = dealBasket(stage.record, stage.levelMemory.of<BasketMemory>(),
                           stage.runMemory.questions.thresholds, rng);
    if (!deal) return std::unexpected(deal.error());
    const CountingItem& kind = stage.runMemory.nextImage(kinds);
    stage.writeQuestion(basketLines(*deal, kind.noun(), stage.remote()));
    // Tells whether the question just written took two lines, so writeQuestion() has to come
    // first.
    const bool twoLines = !stage.game.layers.questionTextTwo->text().empty();
    const ScreenLayout screen = stage.game.screen();
    // On low screens one line, too, comes further down.
    const double down = twoLines ? kBelowTwoLines : screen.safeScreenOriginY / 3;
    // The layout reads the deal before it is moved into the game below. With two lines all goes
    // down by 20; for up to four things the basket's part of that is then taken back, and only the
    // ground stays lower.
    BasketLayout layout(*deal, basketTraits(stage.traits.pack), {screen.halfW, screen.halfH + down},
                        rng);
    // There is room under few things: the basket stays off the faces on the path.
    if (twoLines && deal->count() <= kFewThings) layout.basket.at.y -= kBelowTwoLines;
    return std::make_unique<BasketGame>(stage, std::move(*deal), kind, std::move(layout));
}

}  // namespace ravoz
