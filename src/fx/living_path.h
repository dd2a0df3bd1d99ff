#pragma once

#include "content/level_entry.h"
#include "fx/collect_items.h"
#include "fx/game_icon.h"

#include <memory>
#include <vector>

namespace ravoz {

// The path of the youngest: a host that lives, a thing to find at every stop but the first, and the
// pond or the branch on the way. It fills the path layer, and ends with the scope of its effects.
class LivingPath {
public:
    LivingPath(Effects& effects, const LevelEntry& level, int waypoints);

    GameIcon& host() { return host_; }
    void walkOn();  // to the next stop, where it collects what lies there
    Millis untilFound() const { return items_.untilHeard(host_.waypoint()); }  // on that walk

private:
    Effects& effects_;
    const std::vector<PathAnimation>& stretches_;
    std::shared_ptr<Group> layer_;  // the host and its finds change places in it
    GameIcon host_;
    CollectItems items_;
};

}  // namespace ravoz
