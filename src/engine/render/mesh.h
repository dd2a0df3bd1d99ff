#pragma once

#include "engine/display.h"
#include "engine/render/region.h"

#include <SDL.h>

#include <cstdint>
#include <span>
#include <vector>

namespace ravoz {

class Image;

inline std::uint32_t opaquePixel(SDL_Color colour) {
    return 0xFF000000 | std::uint32_t{colour.r} << 16 | std::uint32_t{colour.g} << 8 | colour.b;
}

// One frame as triangles, in pixels, from back to front. Things in a row with the same image are
// drawn in one go, as a sprite batch. The corners of a triangle differ in alpha, never in colour.
class Mesh {
public:
    struct Batch {
        const Image* image = nullptr;
        bool smooth = true;  // the image's pixels do not fall on the screen's
        bool opaque = false;
        int vertices = 0, indices = 0;
        bool operator==(const Batch&) const = default;
    };

    void clear();

    // What follows is one thing, drawn with this image or in plain colour.
    void use(const Image* image, bool smooth = true, bool opaque = false);
    // Nothing of what is behind the thing shines through there.
    void hides(const PixelBox& box) { things_.back().hides.push_back(box); }
    int vertex(Vec2 place, SDL_Color colour, Vec2 onTexture = {});
    void triangle(int a, int b, int c);

    // A parallelogram given by its corners, clockwise.
    void quad(std::span<const Vec2, 4> corners, SDL_Color colour);
    void softQuad(std::span<const Vec2, 4> corners,
                  SDL_Color colour);  // its edge fades over a pixel
    // What lies between two outlines with the same number of points, each with an alpha of its own.
    void band(std::span<const Vec2> outer, SDL_Color outerColour, std::span<const Vec2> inner,
              SDL_Color innerColour);
    void convex(std::span<const Vec2> outline, SDL_Color colour);

    // Finds where this frame does not look like the one that was `shown`. What has changed by less
    // than `unseen` is put back to how it was shown, and need not be painted anew. Answers by how
    // many pixels the fastest thing has moved since then; a change of colour counts as a move.
    float settle(const Mesh& shown, float unseen, Region& changed);
    // Calls `draw` with each batch, its vertices and its indices.
    void eachBatch(const auto& draw) const {
        const SDL_Vertex* vertices = vertices_.data();
        const int* indices = indices_.data();
        for (const Batch& batch : batches_) {
            draw(batch, vertices, indices);
            vertices += batch.vertices;
            indices += batch.indices;
        }
    }

    // The same of one thing after the other. They are numbered from the back.
    std::size_t things() const { return things_.size(); }
    std::span<const PixelBox> hiddenBy(std::size_t thing) const { return things_[thing].hides; }
    void drawThing(std::size_t thing, const auto& draw) const {
        const auto indices = indicesOf(thing);
        draw(batches_[things_[thing].batch], vertices_.data() + things_[thing].base, indices);
    }

private:
    struct Thing {
        std::size_t batch = 0, vertex = 0, index = 0;  // its first ones
        std::size_t base = 0;                          // the batch's first vertex
        std::vector<PixelBox> hides{};
        float behind = 0;  // how far it was put back
    };
    std::span<const SDL_Vertex> verticesOf(std::size_t thing) const;
    std::span<const int> indicesOf(std::size_t thing) const;
    bool opaque(std::size_t thing) const;  // but for its edge and what its picture leaves out
    PixelBox around(std::size_t thing) const;
    // Things of the same make may have moved, but are nothing else.
    bool sameMake(std::size_t thing, const Mesh& other, std::size_t its) const;
    // In pixels; infinite where another thing has come.
    float changeOf(std::size_t thing, const Mesh& shown, std::size_t its) const;

    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;  // counted from the batch's first vertex
    std::vector<Batch> batches_;
    std::vector<Thing> things_;
};

}  // namespace ravoz
