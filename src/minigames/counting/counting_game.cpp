#include "minigames/counting/counting_game.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kNamed{1300}, kCheered{1000};

}  // namespace

CountingGame::CountingGame(LevelStage& stage, CountingItem kind)
    : MiniGame(stage),
      kind_(std::move(kind)),
      colour_(stage.game.rng.between(1, kind_.numColors)) {}

std::shared_ptr<Picture> CountingGame::addThing(Group& group) {
    return group.add<Picture>(kind_.picture(colour_++), thingSize());
}

void CountingGame::nameAndFinish(Millis wait, std::vector<NodeRef> things) {
    const Speech name = kind_.noun().spoken(int(things.size()));
    scope_.after(wait, [this, name] { stage_.say(name); });
    scope_.after(wait + kNamed, [this, all = std::move(things)] { cheer(all); });
    scope_.after(wait + kNamed + kCheered, [this] { clapAndFinish(); });
}

void CountingGame::cheer(const std::vector<NodeRef>& things) {
    AnimationInfo leaving = kind_.animation;
    if (leaving.sound.empty()) leaving.sound = rewardSound();
    for (const NodeRef& thing : things) {
        animate(thing, leaving);
        leaving.sound = leaving.soundTwo = "";  // once for them all
    }
}

}  // namespace ravoz
