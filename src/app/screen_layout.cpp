/*
 * Takes the edges of the screen and its safe area from the metrics; the content sizes keep their
 * defaults.
 */
#include "app/screen_layout.h"

namespace ravoz {

ScreenLayout::ScreenLayout(const ScreenMetrics& metrics)
    : screenOriginX(metrics.origin.x),
      screenOriginY(metrics.origin.y),
      screenEdgeX(metrics.screen.right()),
      screenEdgeY(metrics.screen.bottom()),
      safeScreenOriginX(metrics.safe.x),
      safeScreenOriginY(metrics.safe.y),
      safeScreenEdgeX(metrics.safe.right()) {}

}  // namespace ravoz
