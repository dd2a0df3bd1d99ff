#pragma once

#include "app/game.h"
#include "map/map_item.h"

#include <array>
#include <memory>

namespace ravoz {

// What the hosts around the middle of the map do while nobody touches them: sleepers breathe, their
// letters rise, and the one in the middle snores; awake, it blinks now and then.
class HostLife {
public:
    // The card in the middle and its neighbours; a missing one is null.
    using Three = std::array<std::shared_ptr<MapItem>, 3>;

    explicit HostLife(Game& game) : game_(game), scope_(game.engine) {}

    // Goes on with these; whoever is no longer among them gets back its size.
    void watch(Three items);
    void leave() { watch({}); }

private:
    void sleepingCharAnim();
    void breathe(const std::shared_ptr<MapItem>& item, bool out, bool snores);
    void snore(bool out);
    void blink(const std::shared_ptr<Picture>& eyelids);

    Game& game_;
    Scope scope_;
    Three items_;
    std::shared_ptr<Picture> blinking_;
};

}  // namespace ravoz
