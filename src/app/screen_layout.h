#pragma once

#include "engine/stage.h"

namespace ravoz {

// Where things stand on this screen, in content units.
struct ScreenLayout {
    explicit ScreenLayout(const ScreenMetrics& metrics);

    double contentWidth = 512, contentHeight = 384;
    double halfW = 256, halfH = 192, center = 256;
    double screenOriginX = 0, screenOriginY = 0;  // the screen's top left corner
    double screenEdgeX = 512, screenEdgeY = 384;  // its right and bottom edges
    double safeScreenOriginX = 0, safeScreenOriginY = 0, safeScreenEdgeX = 512;

    // Headings, numbers and questions; names on the map; plain small texts; the calendar's
    // captions.
    static constexpr const char *dynamicFont = "Fredoka-SemiBold", *textFont = "Fredoka-SemiBold",
                                *newFont1 = "Fredoka-Medium", *newFont2 = "Fredoka-Bold";
};

}  // namespace ravoz
