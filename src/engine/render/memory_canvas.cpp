#include "engine/render/canvas.h"
#include "engine/render/raster.h"
#include "engine/workers.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <span>
#include <thread>
#include <utility>
#include <vector>

namespace ravoz {
namespace {

// One thread paints so many pixels in good time. Larger ones cost more than their share, for
// pictures are blown up there.
constexpr int kPixelsForOne = 1 << 20, kPixelsABand = kPixelsForOne / 4;

struct MemoryImage : Image {
    explicit MemoryImage(Pixels kept) : Image({kept.w, kept.h}), pixels(std::move(kept)) {}
    const Pixels pixels;
};

bool isParallelogram(std::span<const SDL_Vertex, 4> corners) {
    const auto meets = [&](auto value) {
        const double gap =
            double(value(corners[0])) - value(corners[1]) + value(corners[2]) - value(corners[3]);
        return std::abs(gap) < 1e-3;
    };
    return meets([](const SDL_Vertex& v) { return v.position.x; }) &&
           meets([](const SDL_Vertex& v) { return v.position.y; }) &&
           meets([](const SDL_Vertex& v) { return v.tex_coord.x; }) &&
           meets([](const SDL_Vertex& v) { return v.tex_coord.y; }) &&
           meets([](const SDL_Vertex& v) { return v.color.a; });
}

void paintThing(const Mesh& mesh, std::size_t thing, const Region& part, Raster& raster) {
    mesh.drawThing(
        thing, [&](const Mesh::Batch& batch, const SDL_Vertex* corners, std::span<const int> at) {
            const auto* image = static_cast<const MemoryImage*>(batch.image);
            const Pixels* picture = image ? &image->pixels : nullptr;
            for (std::size_t i = 0; i < at.size();) {
                const std::array found{corners[at[i]], corners[at[i + 1]], corners[at[i + 2]],
                                       corners[at[std::min(i + 5, at.size() - 1)]]};
                // Two triangles are often the halves of a picture.
                const bool halves = i + 5 < at.size() && at[i + 3] == at[i] &&
                                    at[i + 4] == at[i + 2] && isParallelogram(found);
                raster.polygon(part, std::span(found).first(halves ? 4 : 3), picture, batch.opaque);
                i += halves ? 6 : 3;
            }
        });
}

// What has to be painted of each thing in a part of a frame: not what others hide.
class Visible {
public:
    void find(const Frame& frame, const Region& part, bool wanted) {
        constexpr int worthwhile = 64 * 64;  // pixels
        const std::size_t things = frame.mesh.things();
        layerOf_.resize(things);
        if (layers_.empty()) layers_.emplace_back();
        layers_[0] = part;
        last_ = 0;
        for (std::size_t thing = things; thing-- > 0;) {
            layerOf_[thing] = last_;
            const auto hidden = frame.mesh.hiddenBy(thing);
            if (!wanted || hidden.empty() || hidden[0].w * hidden[0].h < worthwhile) continue;
            if (++last_ == layers_.size()) layers_.emplace_back();
            layers_[last_] = layers_[last_ - 1];
            for (const PixelBox& box : hidden) layers_[last_].remove(box);
        }
    }
    const Region& of(std::size_t thing) const { return layers_[layerOf_[thing]]; }
    const Region& background() const { return layers_[last_]; }

private:
    std::vector<Region> layers_;  // the first in front; kept for their memory
    std::vector<std::size_t> layerOf_;
    std::size_t last_ = 0;
};

// Paints with the processor, straight into the window's pixels. Where there is no graphics card,
// that takes half the time and half the memory of an OpenGL that plays at being one, and a picture
// is ready to be drawn as soon as it has been read.
class MemoryCanvas : public Canvas {
public:
    explicit MemoryCanvas(SDL_Window* window) : window_(window) {}

    std::unique_ptr<Image> keep(Pixels pixels) override {
        return std::make_unique<MemoryImage>(std::move(pixels));
    }

    // The window keeps its pixels from frame to frame, until it gets another surface.
    void show(const Frame& frame, const Region& changed) override {
        SDL_Surface* surface = window_ ? SDL_GetWindowSurface(window_) : nullptr;
        if (!surface) return;
        const Sheet all{static_cast<std::uint32_t*>(surface->pixels), surface->w, surface->h,
                        surface->pitch / 4};
        // A window that has just shrunk may be smaller than the frame.
        const PixelSize size{std::min(frame.size.w, all.w), std::min(frame.size.h, all.h)};
        const PixelBox area{(all.w - size.w) / 2, (all.h - size.h) / 2, size.w, size.h};
        const bool known = std::exchange(surface->userdata, this) == this;
        if (!known || size != frame.size || changed.isAll()) {
            if (size != PixelSize{all.w, all.h})
                for (int y = 0; y < all.h; ++y) std::fill_n(all.row(y), all.w, frame.background);
            paint(frame, all.part(area), Region::all(size));
            SDL_UpdateWindowSurface(window_);
            return;
        }
        paint(frame, all.part(area), changed);
        std::vector<SDL_Rect> parts;
        for (const PixelBox& box : changed.boxes())
            parts.push_back({area.x + box.x, area.y + box.y, box.w, box.h});
        SDL_UpdateWindowSurfaceRects(window_, parts.data(), static_cast<int>(parts.size()));
    }

    std::unique_ptr<Image> capture(const Frame& frame, PixelSize size) override {
        return keep(paintAside(frame, size));
    }

    Pixels read(const Frame& frame) override { return paintAside(frame, frame.size); }

private:
    Pixels paintAside(const Frame& frame, PixelSize size) {
        Pixels pixels(size.w, size.h);
        paint(frame, {pixels.data.data(), size.w, size.h, size.w}, Region::all(size));
        return pixels;
    }

    // Much is painted in bands, side by side.
    void paint(const Frame& frame, const Sheet& sheet, const Region& part) {
        const Size zoom{double(sheet.w) / frame.size.w, double(sheet.h) / frame.size.h};
        visible_.find(frame, part, zoom == Size{1, 1});
        const int pixels = part.pixels();
        const int bands = pixels <= kPixelsForOne ? 1 : std::min(pixels / kPixelsABand, threads_);
        const auto band = [&](int number) {
            Raster raster(sheet, zoom, sheet.h * number / bands, sheet.h * (number + 1) / bands);
            raster.fill(visible_.background(), frame.background);
            for (std::size_t thing = 0; thing < frame.mesh.things(); ++thing)
                paintThing(frame.mesh, thing, visible_.of(thing), raster);
        };
        std::vector<Job<void>> others;
        for (int number = 1; number < bands; ++number)
            others.push_back(helpers_.run<void>([&, number] { band(number); }));
        band(0);
        for (auto& other : others) other.take();
    }

    SDL_Window* window_;
    Visible visible_;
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
