#pragma once

#include "engine/render/mesh.h"
#include "engine/render/pixels.h"
#include "engine/stage.h"

#include <memory>

namespace ravoz {

// A picture as a canvas keeps it. Only the canvas that made it can draw it.
class Image {
public:
    explicit Image(PixelSize pixels) : size(pixels) {}
    virtual ~Image() = default;
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;

    const PixelSize size;
};

// All that one frame shows.
struct Frame {
    PixelSize size;
    std::uint32_t background = 0;  // 0xFFRRGGBB
    Mesh mesh;
};

// Turns a frame's triangles into pixels, on a graphics card or in memory. Belongs to a painter.
class Canvas {
public:
    virtual ~Canvas() = default;

    // Null when a picture of that size cannot be drawn here.
    virtual std::unique_ptr<Image> keep(Pixels pixels) = 0;

    // In the middle of the window, with the background all around. Only `changed` differs from the
    // frame that was shown last.
    virtual void show(const Frame& frame, const Region& changed) = 0;
    // The frame stretched to `size`. Null when that cannot be.
    virtual std::unique_ptr<Image> capture(const Frame& frame, PixelSize size) = 0;
    virtual Pixels read(const Frame& frame) = 0;  // empty when that cannot be
};

// The window is lent; both answer null when they cannot draw in it.
std::unique_ptr<Canvas> gpuCanvas(SDL_Window* window);
std::unique_ptr<Canvas> memoryCanvas(SDL_Window* window = nullptr);

}  // namespace ravoz
