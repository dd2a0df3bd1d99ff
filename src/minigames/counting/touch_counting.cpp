/*
 * Sets out a number of like things, asks how many there are, and counts them aloud as they are
 * touched or picked by key. The constructor places them, lets them pop in by random turns and
 * starts two timers: one for bobbing and touch, one for the hand. Both kinds of input end in
 * count, where the tally decides whether the item gets a number; the last number starts the finale
 * and the summing up. things_, nodes_ and the tally share one index.
 */
#include "minigames/counting/counting_game.h"
#include "minigames/counting/counting_layouts.h"
#include "minigames/mini_games.h"
#include "rules/minigames/counting.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kSetUp{500};  // until then nothing can be counted
constexpr Millis kHandAfterPops{100};
constexpr Millis kTotal{1000};  // after the last number
constexpr double kLabelSize = 80;
constexpr int kFew = 4;  // fewer things are large, and the hand lies nearer to their middle

const AnimationInfo kSpring{.id = "springy", .duration = 800ms};

// "How many apples?" The child touches them one by one, and each gets the next number.
class TouchCounting final : public CountingGame {
public:
    TouchCounting(LevelStage& stage, CountingItem kind, int count);

    CursorField cursorField() override;
    void pick(std::size_t item) override { count(item); }
    bool isRight(std::size_t item) const override { return !tally_.counted(item); }
    void repeatInstruction() override;

private:
    struct Thing {
        Floater floater;
        std::shared_ptr<Group> group;
        std::shared_ptr<Picture> picture;
    };

    void setUp();
    void count(std::size_t item);
    void label(const Thing& thing, int number);

    const CountingTraits::Hand hand_;
    const Prompt question_;
    Tally tally_;
    std::vector<Thing> things_;  // in reading order
    std::vector<NodeRef> nodes_;
    std::size_t target_ = 0;  // of the next key
    bool offered_ = false;    // to the hand
    Handle replay_;
};

TouchCounting::TouchCounting(LevelStage& stage, CountingItem kind, int count)
    : CountingGame(stage, std::move(kind)),
      hand_(countingTraits(stage.traits.pack).hand),
      question_(askHowMany(kind_.noun())),
      tally_(count) {
    stage.writeQuestion(question_.lines);
    stage.say(question_.speech);

    Rng& rng = stage.game.rng;
    for (const Pose& spot : spotsToCount(count, thingSize(), freeRoom(stage.game), rng)) {
        const auto group = stage.layer()->add<Group>();
        things_.push_back({{group, spot, bobPhase(rng)}, group, addThing(*group)});
        nodes_.push_back(group);
    }
    const std::vector<int> turns = drawSome(numbersIn({1, count}), things_.size(), rng);
    for (std::size_t i = 0; i < things_.size(); ++i)
        popIn(scope_, nodes_[i], things_[i].floater.rest.scale, turns[i], [this] { pop(); });

    const bool seen = hand_ != CountingTraits::Hand::none;
    // The leftmost thing is the first target; of several with the same x, the earliest in reading
    // order wins. Without a hand target_ starts at 0.
    if (seen)
        target_ = std::size_t(std::ranges::min_element(nodes_, {}, &Node::x) - nodes_.begin());
    scope_.after(kSetUp, [this] { setUp(); });
    // popIn peaks at poppedIn(turn), so the hand waits for the last turn: 5 things have peaked by
    // 100 * (5 + 2) = 700 ms, and it comes at 800. For one or two things kSetUp decides, and it
    // comes at 500.
    scope_.after(std::max(kSetUp, poppedIn(count) + kHandAfterPops), [this] {
        offered_ = true;
        stage_.showHand(kFade);
    });
}

void TouchCounting::setUp() {
    scope_.eachFrame([this] {
        for (std::size_t i = 0; i < things_.size(); ++i)
            if (!tally_.counted(i)) things_[i].floater.bob();
    });
    scope_.onTouch(stage_.layer(), [this](const TouchEvent& touch) {
        const auto item = touch.began() ? touchedOf(nodes_, touch.position) : std::nullopt;
        if (item) count(*item);
        return item.has_value();
    });
}

CursorField TouchCounting::cursorField() {
    // Without a remote, or if the hand walks, the hand may go to whatever is uncounted; otherwise
    // only target_ is open to it.
    const bool anyOne = !stage_.remote() || hand_ == CountingTraits::Hand::walks;
    const double share = tally_.total() < kFew ? 0.5 : 0.8;
    CursorField field;
    for (std::size_t i = 0; i < things_.size(); ++i) {
        const Pose& rest = things_[i].floater.rest;
        field.items.push_back(
            {.node = nodes_[i],
             .point = handPoint(thingSize(), rest.scale, {share, share}),
             .place = rest.at,
             .available = offered_ && !tally_.counted(i) && (anyOne || i == target_)});
    }
    field.passes = Passes::withinRows();
    field.first = target_;
    field.handless = hand_ == CountingTraits::Hand::none;
    return field;
}

void TouchCounting::count(std::size_t item) {
    const std::optional<int> number = tally_.count(item);
    if (!number) return;
    Thing& thing = things_[item];
    // The thing may still be popping in. settle ends that, for animate needs a node at rest.
    thing.floater.settle(scope_);
    thing.picture->tint = kCounted;
    label(thing, *number);
    replay_.cancel();
    const ActorRef spring = animate(thing.group, kSpring);
    // Must be read before countAloud, which moves the end of the counting further on. If an
    // earlier number is still being said, the spring plays now for the touch, and again when this
    // number is heard.
    const bool late = untilCounted() > 0ms;  // then it springs once more
    const Millis wait = countAloud(*number, [this, spring, late] {
        if (late) stage_.effects.actors.animateStart(spring);
    });

    if (!tally_.done()) {
        target_ = tally_.openFrom(item);
        return stage_.showHand();
    }
    stage_.beginFinale();
    scope_.after(wait + kTotal, [this] { sumUp(nodes_); });
}

void TouchCounting::label(const Thing& thing, int number) {
    const NodeRef text = addLabel(*thing.group, std::to_string(number), kLabelSize);
    text->place({kind_.number.x * kind_.size.w, kind_.number.y * kind_.size.h});
    text->alpha = 0;
    scope_.move(text, {.alpha = 1, .time = 50ms, .ease = Ease::inExpo});
}

// The question waits until the numbers have been said. replay_ holds the one pending repeat, and
// count cancels it so that the question doesn't talk over a new number.
void TouchCounting::repeatInstruction() {
    replay_.cancel();
    replay_ = scope_.after(untilCounted(), [this] { stage_.say(question_.speech); });
}

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeTouchCounting(LevelStage& stage) {
    Rng& rng = stage.game.rng;
    const Dealt<int> count =
        dealTouchCount(stage.record.cards, stage.levelMemory.of<TouchCounts>(), rng);
    // An error goes back before nextImage is called, so a failed deal uses up no image.
    if (!count) return std::unexpected(count.error());
    return std::make_unique<TouchCounting>(
        stage, stage.runMemory.nextImage(stage.levelMemory.tables.countingImageOptions), *count);
}

}  // namespace ravoz
