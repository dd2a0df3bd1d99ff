#pragma once

#include "engine/display.h"
#include "geometry/geometry.h"

#include <memory>
#include <optional>
#include <string>

namespace ravoz {

struct PixelSize {
    int w = 0, h = 0;
    bool operator==(const PixelSize&) const = default;
};
struct PixelInsets {
    int left = 0, top = 0, right = 0, bottom = 0;
};

// How the content area of 512 by 384 units lies on the screen. Wider screens than 3:2 show it whole
// with more to see beside it ("letterBox"); others fill the screen and cut off what is over
// ("zoomEven").
struct ScreenMetrics {
    static constexpr Size content{512, 384};

    double scale = 1;  // pixels a unit
    Vec2 origin;       // the screen's top left corner in content units
    Size visible;      // the part of the content area that the screen shows
    Rect screen;       // the whole screen in content units
    Rect safe;         // the same without notches and rounded corners
    bool letterBox = false;
    bool doubled = false;  // double-resolution pictures are used

    static ScreenMetrics of(PixelSize pixels, const PixelInsets& insets = {});
    Vec2 fromPixels(Vec2 pixel) const {
        return {pixel.x / scale + origin.x, pixel.y / scale + origin.y};
    }
    Vec2 toPixels(Vec2 unit) const {
        return {(unit.x - origin.x) * scale, (unit.y - origin.y) * scale};
    }
};

// The shown display list and the screen under it.
class Stage {
public:
    Stage(Painter* painter, PixelSize pixels, PixelInsets insets);

    Group& root() { return *root_; }
    const ScreenMetrics& metrics() const { return metrics_; }

    void resize(PixelSize pixels, PixelInsets insets = {});
    void draw();
    // What the screen shows now, as a node that covers the screen when placed at its centre.
    // Half as sharp, it is taken in a quarter of the time.
    std::shared_ptr<Snapshot> capture(double sharpness = 1);
    // Has a picture ready that is not on the stage yet; those that are need not be named.
    void preload(const std::string& file);
    // Writes the picture on the screen to a PNG file. False without a painter or on failure.
    bool screenshot(const std::string& path);

    Colour background{0, 0, 0, 1};

private:
    bool compose();  // has the painter take in all that is shown

    Painter* painter_;
    std::shared_ptr<Group> root_;
    ScreenMetrics metrics_;
};

}  // namespace ravoz
