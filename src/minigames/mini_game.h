#pragma once

#include "minigames/motions.h"
#include "play/level_stage.h"

#include <string>
#include <vector>

namespace ravoz {

// What all mini-games share: input opens by itself soon after the start, the same pops, stars and
// gusts go with what happens, and every finale ends with a clap.
class MiniGame : public LevelGame {
public:
    ~MiniGame() override;

protected:
    explicit MiniGame(LevelStage& stage);

    void pop();  // one of the popping sounds
    void buzz() { stage_.buzz(); }
    void starBurst(Vec2 onStage) { stage_.effects.starBurst(onStage); }
    std::string rewardSound();  // one of the pack's, by chance
    void windGust();            // leaves and clouds across the screen, for a second

    // Plays the animation, with its sounds, on a node that is at rest; it ends with the game.
    ActorRef animate(const NodeRef& node, AnimationInfo animation);

    // The end of a finale that LevelStage::beginFinale has begun: the clap, and all that the game
    // shows fades. `wait` later the level hears the result.
    void clapAndFinish(Millis wait = 0ms, GameResult result = GameResult::Won);
    void fadeAway();

    static constexpr Millis kFade{700};

    LevelStage& stage_;
    Scope scope_;

private:
    std::vector<ActorRef> actors_;
};

}  // namespace ravoz
