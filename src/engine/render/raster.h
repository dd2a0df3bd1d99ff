#pragma once

#include "engine/render/mesh.h"
#include "engine/render/pixels.h"

#include <array>
#include <cstdint>
#include <vector>

namespace ravoz {

// Rows of opaque pixels, 0xFFRRGGBB, that belong to somebody else.
struct Sheet {
    std::uint32_t* pixels = nullptr;
    int w = 0, h = 0;
    int pitch = 0;  // pixels from one row to the next

    std::uint32_t* row(int y) const { return pixels + std::ptrdiff_t{y} * pitch; }
    Sheet part(const PixelBox& box) const { return {row(box.y) + box.x, box.w, box.h, pitch}; }
};

// Fills triangles as a graphics card does: a pixel belongs to the triangle in which its middle
// lies, and is mixed from the four nearest of the picture. Lives while one sheet is painted.
class Raster {
public:
    // A corner at (x, y) is drawn at (x, y) * zoom + shift.
    Raster(Sheet sheet, Size zoom, Vec2 shift);

    // The corners may differ in their alpha; the colour is the first one's. Without a picture that
    // colour is drawn, with one it is the tint. `opaque`: nothing will shine through.
    void triangle(const std::array<SDL_Vertex, 3>& corners, const Pixels* picture, bool opaque);

private:
    Sheet sheet_;
    Size zoom_;
    Vec2 shift_;
    std::vector<std::uint32_t> line_;  // what is laid on one row
};

}  // namespace ravoz
