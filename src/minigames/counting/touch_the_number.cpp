/*
 * Teaches one number, or asks for one among several, and rewards the touch that finds it. The
 * constructor starts one of two openings, and both lead to ask and offer. Touches and keys meet in
 * pick, where round_ gives the verdict: a wrong one is sounded and may end the game, a right one
 * goes through found and reward to finish, or to askForSecond and back to pick. numbers_, nodes_,
 * layout_.places and turn().shown share one index. The opening runs in opening_, so that found and
 * leave can end it at once.
 */
#include "content/tables/number_words.h"
#include "minigames/counting/counting_layouts.h"
#include "minigames/mini_game.h"
#include "minigames/mini_games.h"
#include "rules/minigames/touch_number.h"

#include <algorithm>
#include <string>
#include <utility>

namespace ravoz {

namespace {

using Verdict = NumberRound::Verdict;

constexpr Millis kFirstRow{500};  // the plan's first number lets the level come to rest
constexpr Millis kBobbing{500}, kHand{700};
constexpr Millis kShown{100}, kTaught{2200};  // from the moment when a taught number pops in
// After a right touch.
constexpr Millis kSaid{300}, kFlies{660}, kFlight{300};  // from the hop
constexpr Millis kReward{1300};                          // from the spoken number
constexpr std::chrono::milliseconds kRewardMotion{600}, kSecondNumber{1200};

// "This is a four. Touch the four." One row of the plan: a number is taught, or found among others.
class TouchTheNumber final : public MiniGame {
public:
    TouchTheNumber(LevelStage& stage, NumberTurn turn, NumberPlan plan);

    CursorField cursorField() override;
    void pick(std::size_t item) override;
    bool isRight(std::size_t item) const override {
        return numbers_[item].takesTouch && turn().shown[item] == round_.asked();
    }
    void repeatInstruction() override;

private:
    struct Number {
        Floater floater;
        bool takesTouch = false;
    };

    const NumberTurn& turn() const { return round_.turn(); }
    // The table begins with the number 1: a 4 is at index 3. A 0 would wrap round to a huge index.
    const ColorfulNumber& pictureOf(int number) const {
        return stage_.levelMemory.tables.colorfulNumbers[std::size_t(number - 1)];
    }
    // The reference points into numbers_ and lasts only until the next add, which may move them.
    Number& add(int number, Pose spot, int phase);
    void startTeachMode();
    void startChooseMode();
    void ask(Asking how);
    Millis untilNamed() const;
    void offer();
    void move(const NodeRef& node, AnimationInfo animation);

    void found(std::size_t item, Verdict verdict);
    void hop(std::size_t item);
    void reward(std::size_t item, Verdict verdict);
    void askForSecond(std::size_t item);
    void finish();
    void leave(GameResult result, Cheer cheer);

    // round_ is built from traits_, so traits_ has to stay declared before it.
    const CountingTraits::Numbers& traits_;
    NumberRound round_;
    NumberLayout layout_;
    std::vector<Number> numbers_;  // by their places
    std::vector<NodeRef> nodes_;
    Scope opening_;  // what the first touch of a taught number makes needless
    // The animation that was started last on a number. It is stopped before scope_.move takes the
    // same node, so that two motions don't pull at it.
    ActorRef moving_;
    Handle naming_;
    bool named_ = false;  // the asked number has been heard: before that nobody can miss it
    bool bobbing_ = true, promptRead_ = false, offered_ = false;
};

TouchTheNumber::TouchTheNumber(LevelStage& stage, NumberTurn dealt, NumberPlan plan)
    : MiniGame(stage),
      traits_(countingTraits(stage.traits.pack).numbers),
      round_(std::move(dealt), {plan, stage.levelMemory.of<PlanProgress>(),
                                stage.runMemory.of<AskedNumbers>(), traits_.wrongTeaches}),
      opening_(stage.game.engine) {
    if (turn().teaches()) {
        const int number = round_.asked();
        const Pose spot = taughtSpot(pictureOf(number), freeRoom(stage.game), stage.game.rng);
        // cursorField reads a place for each node, and in this mode numberLayout is not called to
        // fill the list.
        layout_.places = {spot.at};
        add(number, spot, 0).floater.node->alpha = 0;
        if (turn().row == 1 && !turn().repeat)
            opening_.after(kFirstRow, [this] { startTeachMode(); });
        else
            startTeachMode();
    } else {
        startChooseMode();
    }
    scope_.after(kBobbing, [this] {
        scope_.eachFrame([this] {
            if (!bobbing_) return;
            for (Number& number : numbers_) number.floater.bob(turn().teaches() ? 2 * kBob : kBob);
        });
    });
    scope_.onTouch(stage.layer(), [this](const TouchEvent& touch) {
        if (!touch.began() || !stage_.inputOpen()) return false;
        const auto item = touchedOf(nodes_, touch.position);
        if (item && numbers_[*item].takesTouch) pick(*item);
        return item.has_value();
    });
}

TouchTheNumber::Number& TouchTheNumber::add(int number, Pose spot, int phase) {
    nodes_.push_back(stage_.layer()->add<Picture>("Images/puzzle" + std::to_string(number) + ".png",
                                                  pictureOf(number).size));
    return numbers_.emplace_back(Floater(nodes_.back(), spot, phase));
}

// The number grows from almost nothing to 0.2 above its scale and back, 50 ms each way, so it
// rests at kShown, when its name is said. At kTaught a turn that only shows the number ends;
// otherwise the question follows. If the turn takes touches, one may come before that, and found
// then ends the rest of this.
void TouchTheNumber::startTeachMode() {
    const NodeRef node = nodes_.front();
    const double scale = numbers_.front().floater.rest.scale;
    numbers_.front().takesTouch = turn().takesTouch();
    offered_ = !stage_.remote();
    node->scale(0.01);
    pulse(opening_, node, {.peak = scale + 0.2, .rest = scale, .step = kShown / 2});
    opening_.after(kShown, [this, node] {
        stage_.say(nameNumber(round_.asked()));
        // Measured after say has begun the sentence, so that the shake falls on the number's name.
        opening_.after(untilNamed(),
                       [this, node] { move(node, {.id = "shake", .duration = kRewardMotion}); });
    });
    opening_.after(kTaught, [this] {
        if (!turn().takesTouch()) return leave(GameResult::TaughtOnly, Cheer::none);
        ask(Asking::plainly);
        offer();
    });
}

void TouchTheNumber::startChooseMode() {
    Rng& rng = stage_.game.rng;
    const std::vector<int>& shown = turn().shown;
    layout_ = numberLayout(shown, stage_.levelMemory.tables.colorfulNumbers, freeRoom(stage_.game),
                           traits_);
    std::vector<int> pops = numbersIn({1, int(shown.size())});
    if (turn().mixed && !stage_.remote()) rng.shuffle(pops);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        add(shown[i], layout_.spots[i], bobPhase(rng));
        popIn(scope_, nodes_[i], layout_.spots[i].scale, pops[i], [this, i] {
            pop();
            // A number can be touched from its peak on. The first peaks at 300 ms, so it opens the
            // input sooner than the timer of the base class.
            numbers_[i].takesTouch = true;
            stage_.openInput();
        });
    }
    promptRead_ = true;
    repeatInstruction();
    opening_.after(kHand, [this] { offer(); });
}

void TouchTheNumber::ask(Asking how) {
    const bool pick = stage_.remote() || (traits_.picks && !turn().teaches());
    const Prompt prompt = askForNumber(round_.asked(), numberWord(round_.asked()), how, pick);
    promptRead_ = true;
    stage_.writeQuestion(prompt.lines);
    stage_.say(prompt.speech);
    naming_.cancel();
    // A repeated question starts this wait anew but doesn't take named_ back: once the number has
    // been heard, wrong touches go on counting. Only askForSecond clears it, for a new number.
    naming_ = scope_.after(stage_.toSay(), [this] { named_ = true; });
}

// The number is the sentence's last word.
Millis TouchTheNumber::untilNamed() const {
    SoundBank& sounds = stage_.game.sounds;
    // A sentence with 1800 ms still to say, whose number is heard for 600, gives 1200. Once less
    // is left than the number takes, the result is 0.
    return std::max(stage_.toSay() - sounds.heardFor(sounds.gameNumSounds(round_.asked())),
                    Millis{0});
}

void TouchTheNumber::repeatInstruction() {
    if (promptRead_) ask(turn().canYou && !stage_.remote() ? Asking::canYou : Asking::plainly);
}

void TouchTheNumber::offer() {
    offered_ = true;
    stage_.showHand(kFade);
}

// The wrong numbers are open to the hand as well, or a key could not choose wrongly. With three
// numbers to choose from, the hand's share comes from rows[2].
CursorField TouchTheNumber::cursorField() {
    const Vec2 share = turn().teaches() ? traits_.teachHand : traits_.rows[nodes_.size() - 1].hand;
    CursorField field;
    for (std::size_t i = 0; i < nodes_.size(); ++i)
        field.items.push_back({.node = nodes_[i],
                               .point = handPoint({nodes_[i]->width, nodes_[i]->height},
                                                  numbers_[i].floater.rest.scale, share),
                               .place = layout_.places[i],
                               .available = offered_ && turn().takesTouch()});
    field.passes = Passes::byDistance(30, 30);
    return field;
}

// Only one number moves at a time, and a new motion begins from where the last has brought it.
void TouchTheNumber::move(const NodeRef& node, AnimationInfo animation) {
    stage_.effects.actors.stop(moving_);
    moving_ = animate(node, std::move(animation));
}

// Before the asked number has been heard, a wrong touch is dropped without a sound and round_
// doesn't learn of it; a right one counts at once.
void TouchTheNumber::pick(std::size_t item) {
    if (!named_ && !isRight(item)) return;
    const Verdict verdict = round_.touch(turn().shown[item]);
    // A question that is being read again goes on.
    if (verdict != Verdict::tryAgain) stage_.stopSaying();
    if (verdict == Verdict::another || verdict == Verdict::done) return found(item, verdict);
    if (traits_.wrongTeaches)
        stage_.game.sounds.playInGame("incorrect");
    else
        stage_.buzz();
    if (verdict == Verdict::missed) leave(GameResult::PlayAgain, Cheer::none);
}

void TouchTheNumber::found(std::size_t item, Verdict verdict) {
    // A number that is taught again wins nothing: its game comes once more.
    verdict == Verdict::done && !turn().repeat ? stage_.beginFinale() : stage_.beginInterlude();
    // Ends what the opening still has to come, such as the shake, the question and the hand.
    opening_.end();
    stage_.effects.actors.stop(moving_);
    bobbing_ = offered_ = false;
    // No second touch may count during the reward. Each number goes back to its rest, rotation
    // included, because a shake may have been stopped in mid-tilt.
    for (Number& number : numbers_) {
        number.takesTouch = false;
        number.floater.settle(scope_);
        number.floater.node->rotation = number.floater.rest.rotation;
    }
    const NodeRef node = nodes_[item];
    node->toFront();
    stage_.game.sounds.playInGame("correct");
    move(node, {.id = "springy", .duration = 800ms});
    stage_.effects.starBurst(node->toStage());

    const Speech name = speakNumber(turn().shown[item]);
    // With traits_.hop at 500 ms, the hop comes at 500, the name at 800 and the reward at 2100. A
    // taught number doesn't hop: its name comes at once and the reward at 1300.
    const Millis said = turn().teaches() ? 0ms : traits_.hop + kSaid;
    if (!turn().teaches()) scope_.after(traits_.hop, [this, item] { hop(item); });
    scope_.after(said, [this, name] { stage_.say(name); });
    scope_.after(said + kReward, [this, item, verdict] { reward(item, verdict); });
}

void TouchTheNumber::hop(std::size_t item) {
    stage_.game.sounds.playInGame("cardHopSound");
    for (const NodeRef& other : nodes_)
        if (other != nodes_[item])
            scope_.move(other, {.alpha = 0, .time = 500ms, .ease = Ease::outExpo});
    // The number lands 660 + 300 = 960 ms after the hop, well before the reward at 300 + 1300 =
    // 1600. By then the others, gone after 500, have left the stage to it.
    scope_.after(kFlies, [this, item] {
        const int number = turn().shown[item];
        const Pose alone{foundPlace(number, layout_, traits_), pictureOf(number).tScale,
                         numbers_[item].floater.rest.rotation};
        stage_.effects.actors.stop(moving_);
        scope_.move(nodes_[item], alone.reached(kFlight, Ease::inOutExpo));
    });
}

void TouchTheNumber::reward(std::size_t item, Verdict verdict) {
    // The coin is thrown only for a number that may spin; one with a 6 or 9 in it shakes without a
    // throw.
    const bool spins = maySpin(turn().shown[item]) && stage_.game.rng.coin();
    move(nodes_[item],
         {.id = spins ? "spin" : "shake", .duration = kRewardMotion, .sound = rewardSound()});
    if (verdict == Verdict::another)
        scope_.after(kSecondNumber, [this, item] { askForSecond(item); });
    else
        scope_.after(kRewardMotion, [this] { finish(); });
}

// Brings the row back for the second number. Bobbing waits until the touched number has flown
// home, so that the two don't both move it. named_ falls before ask, so that a wrong touch is
// ignored until the new number has been said.
void TouchTheNumber::askForSecond(std::size_t item) {
    for (const NodeRef& other : nodes_)
        scope_.move(other, {.alpha = 1, .time = 500ms, .ease = Ease::inExpo, .delay = 200ms});
    stage_.effects.actors.stop(moving_);
    Motion back = numbers_[item].floater.rest.reached(kFlight, Ease::inOutExpo);
    back.done = [this] { bobbing_ = true; };
    scope_.move(nodes_[item], std::move(back));
    named_ = false;
    ask(Asking::now);
    scope_.after(kHand, [this] { offer(); });
    // untilNamed is read after ask, so it measures the new question. Touch opens when its number
    // begins to be heard, but not before the hand comes at 700 ms.
    scope_.after(std::max(untilNamed(), kHand), [this] {
        for (Number& number : numbers_) number.takesTouch = true;
        stage_.openInput();
    });
}

void TouchTheNumber::finish() {
    SoundBank& sounds = stage_.game.sounds;
    if (!traits_.claps)
        stage_.gameIconChangeFace();
    else if (stage_.record.nextWaypoint)
        sounds.play("shortClapSound", channel::kApplause);
    // A repeat is played again even after praise. The || as a whole chooses the cheer: aloud for
    // praise, or where the traits ask for it and the turn is no repeat.
    leave(turn().repeat ? GameResult::PlayAgain : GameResult::Won,
          round_.praised() || (traits_.alwaysCheers && !turn().repeat) ? Cheer::aloud
                                                                       : Cheer::quietly);
}

void TouchTheNumber::leave(GameResult result, Cheer cheer) {
    opening_.end();
    offered_ = false;
    fadeAway();
    stage_.finished(result, cheer);
}

}  // namespace

Dealt<std::unique_ptr<LevelGame>> makeTouchTheNumber(LevelStage& stage) {
    const NumberPlan plan = stage.levelMemory.tables.numberPlan();
    Dealt<NumberTurn> turn =
        dealNumberTurn(stage.record, plan, stage.levelMemory.of<PlanProgress>(),
                       stage.runMemory.of<AskedNumbers>(), stage.game.rng);
    if (!turn) return std::unexpected(turn.error());
    return std::make_unique<TouchTheNumber>(stage, std::move(*turn), plan);
}

}  // namespace ravoz
