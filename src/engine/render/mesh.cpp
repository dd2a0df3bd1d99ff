#include "engine/render/mesh.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace ravoz {

void Mesh::clear() {
    vertices_.clear();
    indices_.clear();
    batches_.clear();
}

void Mesh::use(const Image* image, bool smooth, bool opaque) {
    const Batch wanted{image, smooth, opaque};
    if (!batches_.empty()) {
        const Batch& last = batches_.back();
        if (wanted == Batch{last.image, last.smooth, last.opaque}) return;
    }
    batches_.push_back(wanted);
}

int Mesh::vertex(Vec2 place, SDL_Color colour, Vec2 onTexture) {
    vertices_.push_back({{static_cast<float>(place.x), static_cast<float>(place.y)},
                         colour,
                         {static_cast<float>(onTexture.x), static_cast<float>(onTexture.y)}});
    return batches_.back().vertices++;
}

void Mesh::triangle(int a, int b, int c) {
    indices_.insert(indices_.end(), {a, b, c});
    batches_.back().indices += 3;
}

void Mesh::quad(std::span<const Vec2, 4> corners, SDL_Color colour) {
    const int a = vertex(corners[0], colour, {0, 0});
    vertex(corners[1], colour, {1, 0});
    vertex(corners[2], colour, {1, 1});
    vertex(corners[3], colour, {0, 1});
    triangle(a, a + 1, a + 2);
    triangle(a, a + 2, a + 3);
}

void Mesh::softQuad(std::span<const Vec2, 4> corners, SDL_Color colour) {
    const Vec2 across = corners[1] - corners[0], down = corners[3] - corners[0];
    // Half a pixel, as a share of each side.
    const double u = std::min(0.5 / std::max(std::hypot(across.x, across.y), 1e-6), 0.5);
    const double v = std::min(0.5 / std::max(std::hypot(down.x, down.y), 1e-6), 0.5);
    const SDL_Color nothing{colour.r, colour.g, colour.b, 0};
    const auto at = [&](double x, double y) { return corners[0] + across * x + down * y; };
    const int first = batches_.back().vertices;
    for (const Vec2 side : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
        const double dx = side.x > 0 ? -u : u, dy = side.y > 0 ? -v : v;
        vertex(at(side.x + dx, side.y + dy), colour, {side.x + dx, side.y + dy});
        vertex(at(side.x - dx, side.y - dy), nothing, side);
    }
    triangle(first, first + 2, first + 4);
    triangle(first, first + 4, first + 6);
    for (int i = 0; i < 8; i += 2) {
        const int here = first + i, next = first + (i + 2) % 8;
        triangle(here, here + 1, next + 1);
        triangle(here, next + 1, next);
    }
}

void Mesh::band(std::span<const Vec2> outer, SDL_Color outerColour, std::span<const Vec2> inner,
                SDL_Color innerColour) {
    const int count = static_cast<int>(outer.size());
    const int first = batches_.back().vertices;
    for (std::size_t i = 0; i < outer.size(); ++i) {
        vertex(outer[i], outerColour);
        vertex(inner[i], innerColour);
    }
    for (int i = 0; i < count; ++i) {
        const int here = first + 2 * i, next = first + 2 * ((i + 1) % count);
        triangle(here, next, here + 1);
        triangle(next, next + 1, here + 1);
    }
}

void Mesh::convex(std::span<const Vec2> outline, SDL_Color colour) {
    const int first = batches_.back().vertices, count = static_cast<int>(outline.size());
    for (const Vec2 point : outline) vertex(point, colour);
    for (int i = 1; i + 1 < count; ++i) triangle(first, first + i, first + i + 1);
}

bool Mesh::looksLike(const Mesh& other) const {
    if (batches_ != other.batches_ || indices_ != other.indices_) return false;
    const auto alike = [](const SDL_Vertex& a, const SDL_Vertex& b) {
        constexpr float step = 0.4f;  // of a pixel
        return std::abs(a.position.x - b.position.x) < step &&
               std::abs(a.position.y - b.position.y) < step &&
               std::abs(a.color.r - b.color.r) < 2 && std::abs(a.color.g - b.color.g) < 2 &&
               std::abs(a.color.b - b.color.b) < 2 && std::abs(a.color.a - b.color.a) < 2 &&
               a.tex_coord.x == b.tex_coord.x && a.tex_coord.y == b.tex_coord.y;
    };
    return std::ranges::equal(vertices_, other.vertices_, alike);
}

}  // namespace ravoz
