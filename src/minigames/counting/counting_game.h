#pragma once

#include "minigames/mini_game.h"

#include <vector>

namespace ravoz {

// What counting by touch and the bubbles share: the kind of thing that is counted, and the end.
class CountingGame : public MiniGame {
protected:
    CountingGame(LevelStage& stage, CountingItem kind);

    // One more of the things, in the next of their colours.
    std::shared_ptr<Picture> addThing(Group& group);
    Size thingSize() const { return kind_.size; }

    // Says how many there are: "five apples". Then they leave, with their sounds, and the game is
    // won.
    void sumUp(const std::vector<NodeRef>& things);

    static constexpr Colour kCounted{0.76, 0.76, 0.76};

    const CountingItem kind_;

private:
    void cheer(const std::vector<NodeRef>& things);

    int colour_;
};

}  // namespace ravoz
