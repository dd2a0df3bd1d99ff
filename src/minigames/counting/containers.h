#pragma once

#include "content/tables/mini_game_tables.h"
#include "fx/effects.h"
#include "minigames/counting/floater.h"

#include <memory>
#include <vector>

namespace ravoz {

// A bubble, a balloon or a cloud with the things in it. It glides in from beside the screen and
// sways, each kind in its own way. The bubble game owns it and moves it.
class FloatingContainer {
public:
    // `lateness` is above 0 for the first to arrive and 1 for the last.
    FloatingContainer(Group& layer, BubbleOption option, Pose rest, double lateness, Rng& rng);

    // The thing has been added to `inside`.
    void hold(NodeRef thing, Pose spot, int phase);

    Millis soundArrival(SoundBank& sounds) const;  // tells how long it is heard
    void drift();                                  // one frame
    Millis arrived() const;  // from the start of the game until all of its kind are nearly there

    void burstSkin(Scope& scope, SoundBank& sounds) const;
    void scatter(Scope& scope, Effects& effects) const;  // what is left of the skin
    // Takes the things out, and they stay as they are seen.
    std::vector<NodeRef> liftInto(Group& layer) const;

    Container kind() const { return option_.kind; }
    const std::shared_ptr<Group>& group() const { return group_; }
    const std::shared_ptr<Group>& inside() const { return inside_; }  // in its round part
    const Pose& rest() const { return rest_; }
    Vec2 handPoint() const;  // from the middle of `inside`

private:
    BubbleOption option_;
    Pose rest_;
    std::shared_ptr<Group> group_;
    Floater skin_;
    std::shared_ptr<Group> inside_;
    std::vector<Floater> things_;
    Vec2 start_, float_;
    double duration_ = 0;  // of the glide, in frames
    int currentTime_ = 0, frame_;
};

}  // namespace ravoz
