/*
 * Runs the game in which the container with the asked number of things is picked. The constructor
 * fills the containers from the deal, lets them drift frame by frame, and sets timers for the
 * question and the hand. Touch comes together with the hand in `pick`: a wrong container shakes,
 * while the right one ends question and drift and starts a chain of burst, line-up, count and
 * `sumUp`. One index serves `containers_`, `nodes_`, `deal_.counts` and the items of the cursor
 * field, so they must be filled in the same order.
 */
#include "minigames/counting/containers.h"
#include "minigames/counting/counting_game.h"
#include "minigames/counting/counting_layouts.h"
#include "minigames/mini_games.h"
#include "rules/minigames/counting.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kQuick{100};  // the others fade
constexpr Millis kLift{300}, kLineUp{300}, kCountStep{700};
constexpr double kShake = 0.4, kCountGrowth = 1.3;
constexpr double kRow = 50, kColumn = 110;  // for the arrows: the containers stand in loose rows

std::string digitFile(int digit) { return "Images/" + std::to_string(digit) + "Digit.png"; }

// The order of the containers' kinds, drawn for each level.
struct ContainerTurns {
    Cycle<BubbleOption> game3BubbleOptions;
};

// "Which bubble has 3 stars?" The right one pops, and its things line up and are counted aloud.
class BubbleCounting final : public CountingGame {
public:
    BubbleCounting(LevelStage& stage, BubbleDeal deal, const BubbleOption& container,
                   const BubbleImageOption& things);

    CursorField cursorField() override;
    void pick(std::size_t item) override;
    // No item is right before the hand is offered, nor after the right pick, which takes the offer
    // back.
    bool isRight(std::size_t item) const override {
        return offered_ && deal_.counts[item] == deal_.answer;
    }
    void repeatInstruction() override {
        // Otherwise the timer would say the question a second time.
        asking_.cancel();
        stage_.say(question_.speech);
    }

private:
    void shake(const FloatingContainer& wrong);
    void burst(const FloatingContainer& right);
    void lineUpAnswerItems(const FloatingContainer& popped);
    void countAnswerItem(const NodeRef& thing, int number, double scale);
    NodeRef addDigits(int number);

    // Stays above `question_`, which is made from it: members are initialised in the order in
    // which they are declared.
    const BubbleDeal deal_;
    const CountingTraits::Bubbles& traits_;
    const BubbleImageOption things_;
    const Prompt question_;
    // Filled in the constructor and not changed after it. `burst` keeps a reference to an entry
    // until the pulse peaks, and a growing vector would leave it dangling.
    std::vector<FloatingContainer> containers_;
    std::vector<NodeRef> nodes_, linedUp_;
    Handle asking_, drifting_, offer_;
    bool offered_ = false;  // to the hand
};

BubbleCounting::BubbleCounting(LevelStage& stage, BubbleDeal deal, const BubbleOption& container,
                               const BubbleImageOption& things)
    : CountingGame(stage, things.item),
      deal_(std::move(deal)),
      traits_(countingTraits(stage.traits.pack).bubbles),
      things_(things),
      question_(askForContainer(deal_, container.kind, kind_.noun())) {
    stage.writeQuestion(question_.lines);
    const int count = int(deal_.counts.size());
    const std::vector<Pose> spots =
        containerSpots(count, container.size, freeRoom(stage.game), traits_);
    for (std::size_t i = 0; i < spots.size(); ++i) {
        // The lateness of four containers is 0.25, 0.5, 0.75 and 1. Without the cast to double the
        // division would give 0 for all but the last.
        FloatingContainer& one = containers_.emplace_back(*stage.layer(), container, spots[i],
                                                          double(i + 1) / count, stage.game.rng);
        for (const Pose& spot : spotsInContainer(deal_.counts[i], things))
            one.hold(addThing(*one.inside()), spot, bobPhase(stage.game.rng));
        nodes_.push_back(one.group());
    }
    // These are digits and not numbers: an answer of 3 loads 0 to 3, and one of 10 loads all ten
    // files, since its label is put together from a 1 and a 0.
    for (int digit = 0; digit <= std::min(deal_.answer, 9); ++digit)
        stage.game.engine.stage().preload(digitFile(digit));

    // They come with a sound, and the question waits for it.
    asking_ = scope_.after(containers_.front().soundArrival(stage.game.sounds),
                           [this] { stage_.say(question_.speech); });
    drifting_ = scope_.eachFrame([this] {
        for (FloatingContainer& one : containers_) one.drift();
    });
    // All containers come from one `BubbleOption`, so the first can speak for them: here for the
    // time of arrival, and in the touch handler for the place of `inside`.
    offer_ = scope_.after(containers_.front().arrived(), [this] {
        offered_ = true;
        stage_.showHand(kFade);
    });
    scope_.onTouch(stage.layer(), [this](const TouchEvent& touch) {
        if (!touch.began() || !stage_.inputOpen()) return false;
        const auto item =
            touchedOf(nodes_, touch.position, containers_.front().inside()->position());
        if (item) pick(*item);
        return item.has_value();
    });
}

CursorField BubbleCounting::cursorField() {
    CursorField field{.passes = Passes::byDistance(kRow, kColumn)};
    for (const FloatingContainer& one : containers_) {
        // Taken from the pose at rest, so the arrows lead the same way however the containers
        // sway.
        const Vec2 place = one.rest().at;
        // Compared before the item is added, so `items.size()` is the index it is about to get.
        // With x at 300, 100 and 200, `first` goes from 0 to 1 and stays there.
        if (!field.items.empty() && place.x < field.items[field.first].place.x)
            field.first = field.items.size();
        field.items.push_back({one.inside(), one.handPoint(), place, offered_});
    }
    return field;
}

void BubbleCounting::pick(std::size_t item) {
    // Asks the counts and not `isRight`, because a touch may pick before the hand has been
    // offered.
    if (deal_.counts[item] != deal_.answer) return shake(containers_[item]);
    stage_.beginFinale();
    asking_.cancel();
    stage_.stopSaying();
    offered_ = false;
    // After an early pick this timer would still be running, and would offer the hand again in the
    // middle of the finale.
    offer_.cancel();
    // `drift` places the containers and bobs their things in every frame, which would disturb the
    // burst and the flight into line.
    drifting_.cancel();
    for (const NodeRef& other : nodes_)
        if (other != nodes_[item])
            scope_.move(other, {.alpha = 0, .time = kQuick, .ease = Ease::inExpo});
    burst(containers_[item]);
    scope_.after(kLift, [this, item] { lineUpAnswerItems(containers_[item]); });
}

void BubbleCounting::shake(const FloatingContainer& wrong) {
    stage_.closeInput();
    stage_.buzz();
    // One of many is smaller than the shake, and would turn inside out.
    const double scale = wrong.rest().scale, least = std::max(scale - kShake, 0.05);
    // A scale of 0.6 shrinks to 0.2, and one of 0.3 stops at 0.05. Touches are refused until the
    // pulse is done, so shakes don't overlap.
    pulse(scope_, wrong.group(),
          {.peak = least, .rest = scale, .done = [this] { stage_.openInput(); }});
}

void BubbleCounting::burst(const FloatingContainer& right) {
    if (right.kind() == Container::bubble) pop();
    right.burstSkin(scope_, stage_.game.sounds);
    const double scale = right.rest().scale;
    pulse(scope_, right.group(),
          {.peak = scale + kPopGrowth, .rest = scale, .atPeak = [this, &right] {
               right.scatter(scope_, stage_.effects);
           }});
}

void BubbleCounting::lineUpAnswerItems(const FloatingContainer& popped) {
    stage_.game.sounds.playInGame("cardHopSound");
    linedUp_ = popped.liftInto(*stage_.layer());
    // Long rows reach out to the buttons in the corners.
    Rect room = freeRoom(stage_.game);
    // With the room starting at 51 and the button ending at 80, the top goes down by 29 and the
    // height loses 29, so the lower edge stays. A button that ends above the room changes nothing.
    const double lower =
        std::max(0.0, stage_.game.layers.backButton->stageBounds().bottom() - room.y);
    room.y += lower;
    room.h -= lower;
    const std::vector<Pose> spots = lineUpSpots(deal_.answer, things_, room, traits_);
    for (std::size_t i = 0; i < spots.size(); ++i) {
        const NodeRef thing = linedUp_[i];
        const double scale = spots[i].scale;
        const int number = int(i) + 1;
        Motion flight = Pose{spots[i].at, scale, thing->rotation}.reached(kLineUp, Ease::inOutExpo);
        // All are in line after 100 + 300 ms at the latest, before the first is counted at 700 ms.
        flight.delay = Millis(stage_.game.rng.between(0, 100));
        scope_.move(thing, std::move(flight));
        scope_.after(kCountStep * number, [this, thing, number, scale] {
            pulse(scope_, thing,
                  {.peak = scale * kCountGrowth,
                   .rest = scale,
                   .atPeak = [this, thing, number, scale] {
                       countAnswerItem(thing, number, scale);
                   }});
        });
    }
}

// Runs at the peak of a thing's pulse. The last number is left to `sumUp`, which says it together
// with the noun and sets off the end of the game.
void BubbleCounting::countAnswerItem(const NodeRef& thing, int number, double scale) {
    // "One, two, three stars!"
    number == deal_.answer ? sumUp(linedUp_) : stage_.say(speakNumber(number));
    const NodeRef label = addDigits(number);
    const Rect box = thing->stageBounds();
    label->place(thing->position() + Vec2{kind_.number.x * box.w, kind_.number.y * box.h});
    label->rotation = thing->rotation;
    label->scale(scale + 0.2);
    scope_.move(label, {.xScale = scale, .yScale = scale, .time = 50ms, .ease = Ease::outExpo});
    thing->tint = kCounted;
}

NodeRef BubbleCounting::addDigits(int number) {
    const auto label = stage_.layer()->add<Group>();
    label->name = "count " + std::to_string(number);
    const std::string digits = std::to_string(number);
    // Centres the row of digits on 0. With a digit of 50 and `tenCloser` at 10 the step is 30, so
    // the two digits of 10 stand at -15 and 15, and a single digit stands at 0.
    const double step = 0.8 * things_.digit - traits_.tenCloser;
    double x = -step * double(digits.size() - 1) / 2;
    for (const char digit : digits) {
        label->add<Picture>(digitFile(digit - '0'), Size{things_.digit, things_.digit}, Vec2{x, 0});
        x += step;
    }
    return label;
}

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeBubbleCounting(LevelStage& stage) {
    Rng& rng = stage.game.rng;
    MiniGameTables& tables = stage.levelMemory.tables;
    Dealt<BubbleDeal> deal =
        dealBubbles(stage.record.cards, stage.runMemory.of<BubbleAnswers>(), rng);
    if (!deal) return std::unexpected(deal.error());

    Cycle<BubbleOption>& containers = stage.levelMemory.of<ContainerTurns>().game3BubbleOptions;
    // Filled once for a level memory and then kept, so the next bubble game goes on in the turns
    // instead of starting anew.
    if (containers.empty()) containers = Cycle(tables.game3BubbleOptions);
    const BubbleOption& container = containers.nextInSameOrder(rng);
    const BubbleImageOption& things =
        stage.runMemory.nextImage(tables.game3ImageOptions, &BubbleImageOption::item);
    return std::make_unique<BubbleCounting>(stage, std::move(*deal), container, things);
}

}  // namespace ravoz
