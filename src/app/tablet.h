#pragma once

#include "engine/engine.h"

#include <cmath>

namespace ravoz {

// One of the tablets of an even shape, for which a few things are laid out differently.
inline bool isTablet(Engine& engine) {
    const ScreenMetrics& metrics = engine.stage().metrics();
    return engine.device().model == "iPad" || std::lround(metrics.screen.h * metrics.scale) == 960;
}

}  // namespace ravoz
