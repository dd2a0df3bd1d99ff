/*
 * Carries what the mini-games have in common: opening the input after the start, sounds,
 * animations on nodes, counting aloud and the fade at the end. Timers and motions run in scope_,
 * but animations run in the stage's effects, so the destructor stops those itself. counted_ is the
 * moment until which the voice is busy with numbers.
 */
#include "minigames/mini_game.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kReady{550}, kHandReady{1250};
constexpr Millis kBreath{35};  // between two numbers

}  // namespace

MiniGame::MiniGame(LevelStage& stage) : stage_(stage), scope_(stage.game.engine) {
    scope_.after(stage.remote() ? kHandReady : kReady, [this] {
        // A show may have begun before this timer runs out; the input must then stay closed while
        // it goes on.
        if (stage_.show() == LevelStage::Show::none) stage_.openInput();
    });
}

MiniGame::~MiniGame() {
    for (const ActorRef& actor : actors_) stage_.effects.actors.stop(actor);
}

void MiniGame::pop() {
    SoundBank& sounds = stage_.game.sounds;
    const int which = stage_.game.rng.between(1, sounds.count("popSounds"));
    sounds.playReservedChannel(sounds.get("popSounds", which), sounds.currentPopChannel.take());
}

std::string MiniGame::rewardSound() {
    return stage_.game.rng.pick(stage_.levelMemory.tables.randomRewardSounds);
}

void MiniGame::windGust() {
    stage_.game.sounds.playInGame("windSound");
    animate(stage_.layer()->add<Group>(),
            {.id = "none", .particles = "kiteClouds", .duration = 1000ms});
}

ActorRef MiniGame::animate(const NodeRef& node, AnimationInfo animation) {
    const ActorRef actor = std::make_shared<AnimatedActor>(node, std::move(animation));
    actors_.push_back(actor);
    stage_.effects.actors.animateStart(actor);
    return actor;
}

Millis MiniGame::countAloud(int number, Action said) {
    const Millis wait = untilCounted();
    SoundBank& sounds = stage_.game.sounds;
    // wait has to be taken before this line moves counted_. With numbers of 600 ms, a touch at 0
    // speaks at once and sets 635; one at 200 waits 435 and sets 1270.
    counted_ =
        stage_.game.engine.now() + wait + sounds.heardFor(sounds.gameNumSounds(number)) + kBreath;
    const auto say = [this, number, said = std::move(said)] {
        stage_.say(speakNumber(number));
        said();
    };
    if (wait > 0ms)
        scope_.after(wait, say);
    else
        say();
    return wait;
}

Millis MiniGame::untilCounted() const {
    return std::max(Millis{0}, counted_ - stage_.game.engine.now());
}

void MiniGame::clapAndFinish(Millis wait) {
    SoundBank& sounds = stage_.game.sounds;
    sounds.play("shortClapSound", sounds.currOtherMainChannel.take());
    fadeAway();
    scope_.after(wait, [this] { stage_.finished(GameResult::Won); });
}

void MiniGame::fadeAway() {
    scope_.move(stage_.layer(), {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    stage_.fadeQuestion(kFade);
}

}  // namespace ravoz
