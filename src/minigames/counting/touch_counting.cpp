#include "minigames/counting/counting_game.h"
#include "minigames/counting/counting_games.h"
#include "minigames/counting/counting_layouts.h"
#include "rules/minigames/counting.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kSetUp{500};  // until then nothing can be counted
constexpr Millis kHandAfterPops{100};
constexpr Millis kTotal{1000}, kName{550};  // after the last number, and after the total
constexpr Millis kBreath{35};               // between two numbers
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
        ActorRef spring;
    };

    void setUp();
    void count(std::size_t item);
    void label(const Thing& thing, int number);
    Millis sayInTurn(std::size_t item, int number);
    Millis untilSaid() const { return std::max(Millis{0}, said_ - stage_.game.engine.now()); }

    const CountingTraits::Hand hand_;
    const CountingQuestion question_;
    Tally tally_;
    std::vector<Thing> things_;  // in reading order
    std::vector<NodeRef> nodes_;
    std::size_t target_ = 0;  // of the next key
    bool offered_ = false;    // to the hand
    Millis said_{0};          // when the last number that is due will have been said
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
        things_.push_back({{group, spot, bobPhase()}, group, addThing(*group), nullptr});
        nodes_.push_back(group);
    }
    const std::vector<int> turns = drawSome(numbersIn({1, count}), things_.size(), rng);
    for (std::size_t i = 0; i < things_.size(); ++i)
        popIn(scope_, nodes_[i], things_[i].floater.rest.scale, turns[i], [this] { pop(); });

    const bool seen = hand_ != CountingTraits::Hand::none;
    if (seen)
        target_ = std::size_t(std::ranges::min_element(nodes_, {}, &Node::x) - nodes_.begin());
    scope_.after(kSetUp, [this] { setUp(); });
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
    thing.floater.settle(scope_);
    thing.picture->tint = kCounted;
    label(thing, *number);
    thing.spring = animate(thing.group, kSpring);
    const Millis wait = sayInTurn(item, *number);

    if (!tally_.done()) {
        target_ = tally_.openFrom(item);
        return stage_.showHand();
    }
    stage_.beginFinale();
    scope_.after(wait + kTotal, [this] { stage_.say(speakNumber(tally_.total())); });
    nameAndFinish(wait + kTotal + kName, nodes_);
}

void TouchCounting::label(const Thing& thing, int number) {
    const auto text = thing.group->add<Text>(
        std::to_string(number), Text::Style{.font = ScreenLayout::dynamicFont, .size = kLabelSize},
        Vec2{kind_.number.x * kind_.size.w, kind_.number.y * kind_.size.h});
    text->alpha = 0;
    scope_.move(text, {.alpha = 1, .time = 50ms, .ease = Ease::inExpo});
}

// Quick fingers outrun the voice. No number is cut short: it waits for the one before it, and its
// thing springs once more to show which is meant. Tells how long it waits.
Millis TouchCounting::sayInTurn(std::size_t item, int number) {
    replay_.cancel();
    const Millis wait = untilSaid();
    const SoundRef clip = stage_.game.sounds.gameNumSounds(number);
    said_ = stage_.game.engine.now() + wait + (clip ? clip->length : 0ms) + kBreath;
    if (wait == 0ms) {
        stage_.say(speakNumber(number));
        return wait;
    }
    scope_.after(wait, [this, item, number] {
        stage_.say(speakNumber(number));
        stage_.effects.actors.animateStart(things_[item].spring);
    });
    return wait;
}

void TouchCounting::repeatInstruction() {
    replay_.cancel();
    replay_ = scope_.after(untilSaid(), [this] { stage_.say(question_.speech); });
}

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeTouchCounting(LevelStage& stage) {
    Rng& rng = stage.game.rng;
    const Dealt<int> count =
        dealTouchCount(stage.record.cards, stage.levelMemory.of<TouchCounts>(), rng);
    if (!count) return std::unexpected(count.error());
    return std::make_unique<TouchCounting>(
        stage, stage.runMemory.nextImage(stage.levelMemory.tables.countingImageOptions, rng),
        *count);
}

}  // namespace ravoz
