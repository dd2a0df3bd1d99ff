#pragma once

#include "fx/effects.h"

#include <memory>

namespace ravoz {

// Who came out of a collected thing: lives on beside the path, moves now and then in its own way
// and blinks, if it has eyelids. Part of a collect item; ends with its scope.
class LittleFigure {
public:
    // Hidden at first. `eyelids` lie over its eyes, or are null.
    LittleFigure(Effects& effects, NodeRef figure, std::shared_ptr<Group> eyelids, NodeRef shadow,
                 Vec2 shadowOffset);

    // Comes out with a motion of its own, then lives as `idle` says.
    void appear(const AnimationInfo& appearing, const CollectItemOption::SwitchAnim& idle);

private:
    using Idle = void (LittleFigure::*)();
    static Idle idleOf(std::string_view id);
    void settle(const CollectItemOption::SwitchAnim& idle);
    void step();
    void gameIconSwitchOpenEyes();
    void gameIconSwitchBlinkEyes();

    bool begins();  // a move, by chance, while it rests
    void shuffle();
    void hop();
    void floats();
    void turn(double way);
    void turnRight() { turn(1); }
    void turnLeft() { turn(-1); }
    void sing();
    void bounce();

    Effects& effects_;
    ActorRef actor_;
    std::shared_ptr<Group> eyelids_;
    NodeRef shadow_;
    Vec2 shadowOffset_;
    Idle idle_ = nullptr;
    bool settled_ = false, animateActive_ = false;
    double ox_ = 0, oy_ = 0, tx_ = 0, ty_ = 0, xv_ = 0, yv_ = 0;
    double minX_ = 0, maxX_ = 0, facing_ = 1;
    int animateFrame_ = 0, animateDirection_ = 1;
};

}  // namespace ravoz
