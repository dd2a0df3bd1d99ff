#pragma once

#include "fx/effects.h"

#include <memory>

namespace ravoz {

// The star that waits above the end of the path: when the level is won it grows, flies to the
// middle of the screen and bursts into confetti. Part of the level; it ends with its scope.
class VictoryStar {
public:
    explicit VictoryStar(Effects& effects) : effects_(effects) {}

    // From where the small star stands, which goes. `arrived` is called in the middle.
    void startVictoryStar(const std::shared_ptr<Picture>& worldStar,
                          const std::shared_ptr<Group>& layer, Action arrived);
    const std::shared_ptr<Picture>& star() const { return victoryStar_; }

private:
    void land();
    void victoryStarFloat();

    Effects& effects_;
    std::shared_ptr<Picture> victoryStar_;
    double initY_ = 0;
    int frame_ = 0;
};

}  // namespace ravoz
