#pragma once

#include "app/game.h"

#include <optional>

namespace ravoz {

// Which random level each slot of the active pack's ring plays. It is drawn once, unlike those of
// the three slots on either side where the pack has enough of them, and stays for good.
class RingLevels {
public:
    explicit RingLevels(Game& game) : game_(game) {}
    ~RingLevels() { save(); }
    RingLevels(const RingLevels&) = delete;
    RingLevels& operator=(const RingLevels&) = delete;

    int of(int slot);
    // Stores what has been drawn, and draws for the slots behind it, so that this is seldom needed:
    // it takes a moment, and nothing should be moving.
    void save();

private:
    Game& game_;
    std::optional<int> unsaved_;  // the slot drawn last
};

}  // namespace ravoz
