#pragma once

#include "engine/render/mesh.h"
#include "engine/render/pixels.h"
#include "engine/render/region.h"

#include <cstdint>
#include <span>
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
// lies, and is mixed from the four nearest of the picture. It paints only a part of the sheet, and
// gives every pixel there the very colour that it would have if all were painted. Lives while one
// sheet is painted.
class Raster {
public:
    // Paints the rows from `top` to `end`. A corner at (x, y) is drawn at (x, y) * zoom.
    Raster(Sheet sheet, Size zoom, int top, int end);

    void fill(const Region& part, std::uint32_t colour);
    // A triangle, or a parallelogram given by its corners in their order. These may differ in their
    // alpha; the colour is the first one's. Without a picture that colour is drawn, with one it is
    // the tint. `opaque`: nothing will shine through.
    void polygon(const Region& part, std::span<const SDL_Vertex> corners, const Pixels* picture,
                 bool opaque);

private:
    Sheet sheet_;
    Size zoom_;
    int top_, end_;                    // rows
    std::vector<std::uint32_t> line_;  // what is laid on one row
};

}  // namespace ravoz
