#pragma once

#include <cstddef>

namespace ravoz {

// How much there is at one moment. On the same screen it should always be the same: what grows has
// outlived its screen.
struct Census {
    std::size_t nodes = 0;
    std::size_t timers = 0, motions = 0, frameHandlers = 0;
    // For touches, keys, axes, remotes, system events and the screen's size.
    std::size_t listeners = 0;
};

}  // namespace ravoz
