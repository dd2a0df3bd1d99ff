#pragma once

#include "fx/effects.h"
#include "minigames/motions.h"

#include <array>
#include <memory>
#include <string>

namespace ravoz {

// The basket on the screen: a back that holds what has been put in, and a front with a caption.
// The two move as one, and a held thing passes between them. Owned by its game.
class BasketView {
public:
    static constexpr Size kSize{248, 164};

    BasketView(Group& layer, Scope& scope, Actors& actors, Pose rest);
    ~BasketView();

    void popUp(Millis delay, double overshoot, Action popped);  // it is unseen before
    void rest();                                                // at once, and seen
    void around(Node& thing);  // in front of all else, with the thing between back and front

    Pose onStage(const Pose& spot) const;
    void take(const NodeRef& thing, const Pose& spot);
    void write(const std::string& caption, double size);

    void spring();
    void bounceTo(Vec2 place);  // squashes first, and stays larger
    void animate(AnimationInfo animation);
    // Before it fades: its things would be seen through the wicker.
    void emptyOut();

    static constexpr Millis kSquash{200};

private:
    void move(const Motion& motion);

    Scope& scope_;
    Actors& actors_;
    Pose rest_;
    std::shared_ptr<Group> back_, front_, heap_;
    std::array<ActorRef, 2> halves_;
    NodeRef caption_;
};

}  // namespace ravoz
