#pragma once

#include "fx/little_figure.h"

#include <memory>
#include <vector>

namespace ravoz {

// The things that lie along the paths of the youngest: the host collects one at the end of each
// walk. Some turn into a little figure; a nest grows with each of them. Part of the level; they end
// with its scope.
class CollectItems {
public:
    // One thing for each place, in the order of the path. The last one may be a nest.
    CollectItems(Effects& effects, const std::shared_ptr<Group>& layer,
                 const std::vector<CollectItemOption>& options, const std::vector<Vec2>& places);

    int count() const { return static_cast<int>(items_.size()); }
    // How long after the start of walk `w` (from 1) its thing is collected.
    Millis collectDelay(int w) const;
    Millis untilHeard(int w) const;  // and until its sounds are over
    void collectItemAnim(int w);
    void collectAgain(int w);  // only its motion

    // Draws the host and thing `w` in the right order.
    void passBy(int w, const NodeRef& host, const NodeRef& hostShadow);
    // What the host has passed lies behind it.
    void sortAround(const NodeRef& host);

private:
    struct Item {
        const CollectItemOption* option;
        ActorRef actor;
        std::shared_ptr<Picture> shadow;
        std::unique_ptr<LittleFigure> switchTo;
    };
    void add(const std::shared_ptr<Group>& layer, const CollectItemOption& option, Vec2 place);
    void layNest(const std::shared_ptr<Group>& layer);
    void growNest();

    Effects& effects_;
    std::vector<Item> items_;
    std::vector<ActorRef> stages_;  // of the nest
    std::size_t stage_ = 0;         // the one that is shown
};

}  // namespace ravoz
