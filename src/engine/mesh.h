#pragma once

#include "engine/display.h"

#include <SDL.h>

#include <span>
#include <vector>

namespace ravoz {

// One frame as triangles, in pixels, from the back to the front. Things that follow each other with
// the same texture are drawn in one go.
class Mesh {
public:
    struct Batch {
        SDL_Texture* texture = nullptr;
        bool smooth = true;  // the texture's pixels do not fall on the screen's
        bool opaque = false;
        int vertices = 0, indices = 0;
        bool operator==(const Batch&) const = default;
    };

    void clear();
    bool empty() const { return batches_.empty(); }

    // What follows is drawn with this texture, or in plain colour.
    void use(SDL_Texture* texture, bool smooth = true, bool opaque = false);
    int vertex(Vec2 place, SDL_Color colour, Vec2 onTexture = {});
    void triangle(int a, int b, int c);

    // A parallelogram given by its corners, clockwise.
    void quad(std::span<const Vec2, 4> corners, SDL_Color colour);
    void softQuad(std::span<const Vec2, 4> corners,
                  SDL_Color colour);  // its edge fades over a pixel
    // What lies between two outlines with the same number of points, each in a colour of its own.
    void band(std::span<const Vec2> outer, SDL_Color outerColour, std::span<const Vec2> inner,
              SDL_Color innerColour);
    void convex(std::span<const Vec2> outline, SDL_Color colour);

    // No eye could tell the two frames apart.
    bool looksLike(const Mesh& other) const;
    void draw(SDL_Renderer* renderer) const;

private:
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;  // counted from the batch's first vertex
    std::vector<Batch> batches_;
};

}  // namespace ravoz
