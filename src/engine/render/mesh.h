#pragma once

#include "engine/display.h"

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
    bool empty() const { return batches_.empty(); }

    // What follows is drawn with this image, or in plain colour.
    void use(const Image* image, bool smooth = true, bool opaque = false);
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

    // No eye could tell the two frames apart.
    bool looksLike(const Mesh& other) const;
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

private:
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;  // counted from the batch's first vertex
    std::vector<Batch> batches_;
};

}  // namespace ravoz
