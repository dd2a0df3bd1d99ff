#include "engine/render/canvas.h"
#include "engine/render/raster.h"
#include "engine/workers.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <thread>
#include <utility>
#include <vector>

namespace ravoz {
namespace {

// One thread paints a sheet of this size in good time. Larger ones cost more than their share, for
// pictures are blown up there.
constexpr int kPixelsForOne = 1 << 20, kPixelsABand = kPixelsForOne / 4;

struct MemoryImage : Image {
    explicit MemoryImage(Pixels kept) : Image({kept.w, kept.h}), pixels(std::move(kept)) {}
    const Pixels pixels;
};

void fill(const Sheet& sheet, std::uint32_t colour) {
    for (int y = 0; y < sheet.h; ++y) std::fill_n(sheet.row(y), sheet.w, colour);
}

void paintBand(const Frame& frame, const Sheet& band, Size zoom, Vec2 shift) {
    fill(band, frame.background);
    Raster raster(band, zoom, shift);
    frame.mesh.eachBatch([&](const Mesh::Batch& batch, const SDL_Vertex* corners, const int* at) {
        const auto* image = static_cast<const MemoryImage*>(batch.image);
        for (int i = 0; i < batch.indices; i += 3)
            raster.triangle({corners[at[i]], corners[at[i + 1]], corners[at[i + 2]]},
                            image ? &image->pixels : nullptr, batch.opaque);
    });
}

// Paints with the processor, straight into the window's pixels. Where there is no graphics card,
// that takes half the time and half the memory of an OpenGL that plays at being one, and a picture
// is ready to be drawn as soon as it has been read.
class MemoryCanvas : public Canvas {
public:
    explicit MemoryCanvas(SDL_Window* window) : window_(window) {}

    std::unique_ptr<Image> keep(Pixels pixels) override {
        return std::make_unique<MemoryImage>(std::move(pixels));
    }

    void show(const Frame& frame) override {
        const SDL_Surface* surface = window_ ? SDL_GetWindowSurface(window_) : nullptr;
        if (!surface) return;
        const Sheet all{static_cast<std::uint32_t*>(surface->pixels), surface->w, surface->h,
                        surface->pitch / 4};
        // A window that has just shrunk may be smaller than the frame.
        const int w = std::min(frame.size.w, all.w), h = std::min(frame.size.h, all.h);
        if (w < all.w || h < all.h) fill(all, frame.background);
        paint(frame, all.part({(all.w - w) / 2, (all.h - h) / 2, w, h}));
        SDL_UpdateWindowSurface(window_);
    }

    std::unique_ptr<Image> capture(const Frame& frame, PixelSize size) override {
        return keep(paintAside(frame, size));
    }

    Pixels read(const Frame& frame) override { return paintAside(frame, frame.size); }

private:
    Pixels paintAside(const Frame& frame, PixelSize size) {
        Pixels pixels(size.w, size.h);
        paint(frame, {pixels.data.data(), size.w, size.h, size.w});
        return pixels;
    }

    // A large sheet is painted in bands, side by side.
    void paint(const Frame& frame, const Sheet& sheet) {
        const Size zoom{double(sheet.w) / frame.size.w, double(sheet.h) / frame.size.h};
        const int pixels = sheet.w * sheet.h;
        const int bands = pixels <= kPixelsForOne ? 1 : std::min(pixels / kPixelsABand, threads_);
        const auto band = [&](int number) {
            const int top = sheet.h * number / bands, end = sheet.h * (number + 1) / bands;
            paintBand(frame, sheet.part({0, top, sheet.w, end - top}), zoom, {0, -double(top)});
        };
        std::vector<Job<void>> others;
        for (int number = 1; number < bands; ++number)
            others.push_back(helpers_.run<void>([&, number] { band(number); }));
        band(0);
        for (auto& other : others) other.take();
    }

    SDL_Window* window_;
    const int threads_ = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 8);
    Workers helpers_{static_cast<unsigned>(threads_ - 1), Workers::Pace::along};
};

}  // namespace

std::unique_ptr<Canvas> memoryCanvas(SDL_Window* window) {
    if (window) {
        const Uint32 format = SDL_GetWindowPixelFormat(window);
        if (format != SDL_PIXELFORMAT_XRGB8888 && format != SDL_PIXELFORMAT_ARGB8888)
            return nullptr;
        // SDL would bring the window's pixels to the screen through OpenGL.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        if (!SDL_GetWindowSurface(window)) return nullptr;
    }
    return std::make_unique<MemoryCanvas>(window);
}

}  // namespace ravoz
