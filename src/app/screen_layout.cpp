#include "app/screen_layout.h"

namespace ravoz {

ScreenLayout::ScreenLayout(const ScreenMetrics& metrics)
    : screenOriginX(metrics.origin.x),
      screenOriginY(metrics.origin.y),
      screenEdgeX(metrics.screen.right()),
      screenEdgeY(metrics.screen.bottom()),
      safeScreenOriginX(metrics.safe.x),
      safeScreenOriginY(metrics.safe.y),
      safeScreenEdgeX(metrics.safe.right()),
      topInset(metrics.safe.y - metrics.screen.y),
      leftInset(metrics.safe.x - metrics.screen.x),
      rightInset(metrics.screen.right() - metrics.safe.right()) {}

}  // namespace ravoz
