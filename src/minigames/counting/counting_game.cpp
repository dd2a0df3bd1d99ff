/*
 * Supplies the pictures of the counted things in changing colours and plays the ending they share:
 * the total is said, the things leave, and the game is won, on timers that start from the length
 * of the speech.
 */
#include "minigames/counting/counting_game.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kNamed{700}, kCheered{1000};

}  // namespace

CountingGame::CountingGame(LevelStage& stage, CountingItem kind)
    : MiniGame(stage),
      kind_(std::move(kind)),
      colour_(stage.game.rng.between(1, kind_.numColors)) {}

std::shared_ptr<Picture> CountingGame::addThing(Group& group) {
    return group.add<Picture>(kind_.picture(colour_++), thingSize());
}

void CountingGame::sumUp(const std::vector<NodeRef>& things) {
    const int total = int(things.size());
    stage_.say(speakNumber(total) + kind_.noun().spoken(total));
    const Millis named = stage_.toSay() + kNamed;
    // With 900 ms of speech the things leave at 1600 ms and the game ends at 2600 ms.
    scope_.after(named, [this, things] { cheer(things); });
    scope_.after(named + kCheered, [this] { clapAndFinish(); });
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
