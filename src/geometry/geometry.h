/*
 * Value types for points, extents, boxes and colours, compared part by part and exactly. A box is
 * kept as its upper left corner and its extent, and its other edges and centre are worked out from
 * these on demand.
 */
#pragma once

#include <algorithm>

namespace ravoz {

// Lengths are content units (the stage is 512 by 384 of them), y grows downwards, angles are
// degrees clockwise.
struct Vec2 {
    double x = 0, y = 0;
    bool operator==(const Vec2&) const = default;
    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(double f) const { return {x * f, y * f}; }
};

struct Size {
    double w = 0, h = 0;
    bool operator==(const Size&) const = default;
    Size operator*(double f) const { return {w * f, h * f}; }
};

struct Rect {
    double x = 0, y = 0, w = 0, h = 0;
    bool operator==(const Rect&) const = default;

    double right() const { return x + w; }
    double bottom() const { return y + h; }
    Vec2 centre() const { return {x + w / 2, y + h / 2}; }
    bool empty() const { return w <= 0 || h <= 0; }
    // The left and top edges belong to the box, the right and bottom ones do not: with x 0 and w
    // 10, 0 is inside and 10 is outside.
    bool contains(Vec2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    bool overlaps(const Rect& o) const {
        return x < o.right() && o.x < right() && y < o.bottom() && o.y < bottom();
    }
    Rect united(const Rect& o) const {
        // An empty box adds nothing, wherever it stands. Without these two exits, a default one
        // would stretch the result to the origin.
        if (empty()) return o;
        if (o.empty()) return *this;
        const double left = std::min(x, o.x), top = std::min(y, o.y);
        return {left, top, std::max(right(), o.right()) - left,
                std::max(bottom(), o.bottom()) - top};
    }
};

// Each part from 0 to 1.
struct Colour {
    double r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Colour&) const = default;
    static constexpr Colour bytes(int r, int g, int b, double a = 1) {
        return {r / 255.0, g / 255.0, b / 255.0, a};
    }
};

}  // namespace ravoz
