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

    // After `wait` the counted things are named: "apples", or "five apples" after a pause. Then
    // they leave, with their sounds, and the game is won.
    enum class Name { plain, withTotal };
    void nameAndFinish(Millis wait, std::vector<NodeRef> things, Name how);

    static constexpr Colour kCounted{0.76, 0.76, 0.76};

    const CountingItem kind_;

private:
    void cheer(const std::vector<NodeRef>& things);

    int colour_;
};

}  // namespace ravoz
