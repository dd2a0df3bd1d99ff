/*
 * Draws frames through an SDL renderer, into the window or into a texture of its own. show()
 * paints to the window and presents; capture() and read() go through paintAside(), which paints
 * into a target texture and then makes the window the target again. Both ways end in paint(),
 * which sends the mesh to SDL batch by batch. The canvas owns the renderer, and its images only
 * watch it, so either may end first.
 */
#include "engine/render/canvas.h"

#include <SDL.h>

#include <memory>
#include <utility>

namespace ravoz {
namespace {

using Renderer = std::shared_ptr<SDL_Renderer>;

class CardImage : public Image {
public:
    CardImage(PixelSize pixels, SDL_Texture* handle, const Renderer& renderer)
        : Image(pixels), texture(handle), renderer_(renderer) {}
    // A renderer that ends takes its textures with it.
    ~CardImage() override {
        if (!renderer_.expired()) SDL_DestroyTexture(texture);
    }

    SDL_Texture* const texture;

private:
    // Weak, so that an image which outlives the canvas does not keep the renderer alive;
    // destroying the texture after its renderer would free it twice.
    std::weak_ptr<SDL_Renderer> renderer_;
};

// Lets one of SDL's renderers draw.
class CardCanvas : public Canvas {
public:
    explicit CardCanvas(SDL_Renderer* renderer) : renderer_(renderer, SDL_DestroyRenderer) {
        // Batches without an image blend by this mode; those with one use the mode of their
        // texture.
        SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
    }

    std::unique_ptr<Image> keep(Pixels pixels) override {
        auto image = make({pixels.w, pixels.h}, SDL_TEXTUREACCESS_STATIC);
        if (image) SDL_UpdateTexture(image->texture, nullptr, pixels.data.data(), pixels.w * 4);
        return image;
    }

    // What a window has shown is lost once it is shown: a card draws every frame whole.
    void show(const Frame& frame, const Region&) override {
        int w = 0, h = 0;
        SDL_GetRendererOutputSize(renderer_.get(), &w, &h);
        const auto [wide, high] = frame.size;
        // Centres the frame: one 1200 wide in an output of 1600 starts at x = 200.
        const SDL_Rect area{(w - wide) / 2, (h - high) / 2, wide, high};
        paint(frame, &area, false);
        SDL_RenderPresent(renderer_.get());
    }

    std::unique_ptr<Image> capture(const Frame& frame, PixelSize size) override {
        return paintAside(frame, size);
    }

    Pixels read(const Frame& frame) override {
        const auto image = paintAside(frame, frame.size);
        if (!image) return {};
        Pixels pixels(frame.size.w, frame.size.h);
        // SDL reads from the current target, so the texture has to be bound again after
        // paintAside() has let go of it.
        SDL_SetRenderTarget(renderer_.get(), image->texture);
        const int failed = SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_ARGB8888,
                                                pixels.data.data(), pixels.w * 4);
        SDL_SetRenderTarget(renderer_.get(), nullptr);
        return failed ? Pixels{} : std::move(pixels);
    }

private:
    // Null when SDL cannot create the texture, which keep(), capture() and read() pass on as a
    // null image or empty pixels.
    std::unique_ptr<CardImage> make(PixelSize size, SDL_TextureAccess access) {
        SDL_Texture* texture =
            SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_ARGB8888, access, size.w, size.h);
        return texture ? std::make_unique<CardImage>(size, texture, renderer_) : nullptr;
    }

    std::unique_ptr<CardImage> paintAside(const Frame& frame, PixelSize size) {
        auto image = make(size, SDL_TEXTUREACCESS_TARGET);
        if (!image) return nullptr;
        SDL_SetRenderTarget(renderer_.get(), image->texture);
        // Has to follow the change of target, because SDL keeps the scale per target. A frame 800
        // wide captured at 400 gets a scale of 0.5.
        SDL_RenderSetScale(renderer_.get(), float(size.w) / float(frame.size.w),
                           float(size.h) / float(frame.size.h));
        paint(frame, nullptr, size != frame.size);
        SDL_SetRenderTarget(renderer_.get(), nullptr);
        return image;
    }

    void paint(const Frame& frame, const SDL_Rect* area, bool stretched) {
        SDL_Renderer* renderer = renderer_.get();
        const std::uint32_t ground = frame.background;
        SDL_SetRenderDrawColor(renderer, Uint8(ground >> 16), Uint8(ground >> 8), Uint8(ground),
                               255);
        // Clearing ignores the viewport, so the bars around a centred frame take the background
        // colour too. The viewport then shifts and clips the mesh, whose coordinates start at the
        // frame's corner.
        SDL_RenderClear(renderer);
        SDL_RenderSetViewport(renderer, area);
        frame.mesh.eachBatch(
            [&](const Mesh::Batch& batch, const SDL_Vertex* vertices, const int* indices) {
                SDL_RenderGeometry(renderer, textureOf(batch, stretched), vertices, batch.vertices,
                                   indices, batch.indices);
            });
        SDL_RenderSetViewport(renderer, nullptr);
    }

    SDL_Texture* textureOf(const Mesh::Batch& batch, bool stretched) {
        if (!batch.image) return nullptr;
        // The cast holds only for images made by a CardCanvas, and the texture only for the
        // renderer that created it.
        SDL_Texture* texture = static_cast<const CardImage*>(batch.image)->texture;
        const auto mode = batch.smooth || stretched ? SDL_ScaleModeLinear : SDL_ScaleModeNearest;
        // Starts as the wanted mode, so a query that fails leads to no flush and no change.
        SDL_ScaleMode now = mode;
        SDL_GetTextureScaleMode(texture, &now);
        if (now != mode) {
            SDL_RenderFlush(renderer_.get());  // what is under way must keep the old mode
            SDL_SetTextureScaleMode(texture, mode);
        }
        SDL_SetTextureBlendMode(texture, batch.opaque ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        return texture;
    }

    Renderer renderer_;
};

}  // namespace

std::unique_ptr<Canvas> gpuCanvas(SDL_Window* window) {
    // Tries a renderer that waits for the screen's refresh first, then one that does not; the
    // answer is null when neither can be had. Both must support target textures, which
    // paintAside() needs.
    for (const Uint32 paced : {Uint32{SDL_RENDERER_PRESENTVSYNC}, Uint32{0}}) {
        SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, paced | SDL_RENDERER_TARGETTEXTURE);
        if (!renderer) continue;
        // SDL has compiled all its shaders by now; the compiler would keep 7 MB for more of them.
        if (void* release = SDL_GL_GetProcAddress("glReleaseShaderCompiler"))
            reinterpret_cast<void (*)()>(release)();
        return std::make_unique<CardCanvas>(renderer);
    }
    return nullptr;
}

}  // namespace ravoz
