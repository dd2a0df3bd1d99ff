#pragma once

#include "fx/particles.h"

#include <memory>
#include <vector>

namespace ravoz {

// The balloons that rise when a level is won. The child pops them by touch or with any key but the
// arrows, and hears every one counted. They may outlive their level, and rise until none is left.
class Balloons {
public:
    // Made below the screen, 10 to 20 of them, in a group of their own.
    Balloons(Game& game, const std::shared_ptr<Group>& layer);

    void balloonStart();  // they rise, faster and faster
    void unbindKeys() { keys_.cancel(); }
    void moveTo(const std::shared_ptr<Group>& layer);

    bool toCount() const { return counted_ < popped_; }
    bool counting() const;  // the child has popped one a moment ago, or is still hearing it

private:
    struct Balloon {
        std::shared_ptr<Picture> picture, shine;
        double d = 2;                             // the drawn size is divided by this
        double floatSpeedX = 1, floatSpeedY = 1;  // the larger, the slower
        bool toTheRight = false, popped = false;
    };

    void createBalloons(Group& group);
    void floatBalloons();
    void place(const Balloon& balloon, Vec2 at);
    bool key(const KeyEvent& event);
    void pop(Balloon& balloon);
    void count();

    Game& game_;
    Scope scope_;
    Particles particles_;
    std::shared_ptr<Group> balloonGroup_, stars_;
    std::vector<Balloon> balloons_;
    int totalBalloons_ = 0;  // not yet popped
    int popped_ = 0, counted_ = 0;
    Millis lastPop_{0};
    double balloonSpeedX_ = 0, balloonSpeedY_ = 0.3;
    Handle floating_, keys_, counter_;
};

}  // namespace ravoz
