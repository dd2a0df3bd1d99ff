#pragma once

#include "minigames/motions.h"
#include "play/level_stage.h"

#include <string>
#include <vector>

namespace ravoz {

// What all mini-games share: input opens by itself soon after the start, the same pops and gusts
// go with what happens, things are counted aloud alike, and a finale ends with a clap.
class MiniGame : public LevelGame {
public:
    ~MiniGame() override;

protected:
    explicit MiniGame(LevelStage& stage);

    void pop();                 // one of the popping sounds
    std::string rewardSound();  // one of the pack's, by chance
    void windGust();            // leaves and clouds across the screen, for a second

    // Plays the animation, with its sounds, on a node that is at rest; it ends with the game.
    ActorRef animate(const NodeRef& node, AnimationInfo animation);

    // Quick fingers outrun the voice. No number is cut short: it waits for the one before it, and
    // `said` shows which thing it means. Tells how long it waits.
    Millis countAloud(int number, Action said);
    Millis untilCounted() const;  // until the last of them has been said

    // The end of a finale that LevelStage::beginFinale has begun: the clap, and all that the game
    // shows fades. `wait` later the level hears of the win.
    void clapAndFinish(Millis wait = 0ms);
    void fadeAway();

    static constexpr Millis kFade{700};

    LevelStage& stage_;
    Scope scope_;

private:
    std::vector<ActorRef> actors_;
    Millis counted_{0};
};

}  // namespace ravoz
