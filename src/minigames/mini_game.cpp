#include "minigames/mini_game.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kReady{550}, kHandReady{1250};

}  // namespace

MiniGame::MiniGame(LevelStage& stage) : stage_(stage), scope_(stage.game.engine) {
    scope_.after(stage.remote() ? kHandReady : kReady, [this] {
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

void MiniGame::clapAndFinish(Millis wait, GameResult result) {
    SoundBank& sounds = stage_.game.sounds;
    sounds.play("shortClapSound", sounds.currOtherMainChannel.take());
    fadeAway();
    scope_.after(wait, [this, result] { stage_.finished(result); });
}

void MiniGame::fadeAway() {
    scope_.move(stage_.layer(), {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    stage_.fadeQuestion(kFade);
}

}  // namespace ravoz
