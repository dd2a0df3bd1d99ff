/*
 * Collects the triangles of a frame as a list of things, back to front, and finds out what differs
 * from the frame shown before. use() opens a thing and must come before any shape, since vertices
 * and indices go to the last batch; neighbouring things with the same image and modes share a
 * batch. settle() then pairs the things with those of the shown mesh, takes over the old vertices
 * where the change is too small to see, and gathers the rest as a region to repaint.
 */
#include "engine/render/mesh.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace ravoz {

namespace {

// Infinite, so that no finite threshold can take such a change for an unseen one.
constexpr float kAnother = std::numeric_limits<float>::infinity();

}  // namespace

void Mesh::clear() {
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    things_.clear();
}

void Mesh::use(const Image* image, bool smooth, bool opaque) {
    const Batch wanted{image, smooth, opaque};
    const auto continues = [&wanted](const Batch& last) {
        // Compares without the counts: `wanted` has none yet, while the last batch may already
        // hold vertices.
        return wanted == Batch{last.image, last.smooth, last.opaque};
    };
    if (batches_.empty() || !continues(batches_.back())) batches_.push_back(wanted);
    // Indices count from the start of their batch, so the thing also notes where that is: with 12
    // vertices in all and 4 in this batch, it is 12 - 4 = 8.
    const auto inBatch = static_cast<std::size_t>(batches_.back().vertices);
    things_.push_back(
        {batches_.size() - 1, vertices_.size(), indices_.size(), vertices_.size() - inBatch});
}

int Mesh::vertex(Vec2 place, SDL_Color colour, Vec2 onTexture) {
    vertices_.push_back({{static_cast<float>(place.x), static_cast<float>(place.y)},
                         colour,
                         {static_cast<float>(onTexture.x), static_cast<float>(onTexture.y)}});
    // Answers the number within the batch, as triangle() expects it, not the place in vertices_.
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
    // Both halves share the diagonal from a to a + 2. MemoryCanvas recognises a picture by this
    // order of indices and paints it as one polygon.
    triangle(a, a + 1, a + 2);
    triangle(a, a + 2, a + 3);
}

// Smooths the edges by a rim one pixel wide that fades from the full colour, half a pixel inside,
// to nothing, half a pixel outside. The shape is built from corners 0, 1 and 3 and is thus a
// parallelogram.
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
        // The outer corner keeps the texture's own corner, so that nothing is read from beyond the
        // picture.
        vertex(at(side.x - dx, side.y - dy), nothing, side);
    }
    triangle(first, first + 2, first + 4);
    triangle(first, first + 4, first + 6);
    for (int i = 0; i < 8; i += 2) {
        // Even numbers are inner corners, odd ones outer; the remainder joins the last side to the
        // first, as i = 6 leads back to 0.
        const int here = first + i, next = first + (i + 2) % 8;
        triangle(here, here + 1, next + 1);
        triangle(here, next + 1, next);
    }
}

// Fills the ring between two closed outlines. `inner` needs at least as many points as `outer`,
// for they are paired by position: point i becomes vertices 2i and 2i + 1.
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
    // A fan around the first point, which covers the shape exactly only if it is convex. Five
    // points give three triangles, fewer than three give none.
    for (int i = 1; i + 1 < count; ++i) triangle(first, first + i, first + i + 1);
}

// A thing stores only where it begins; it ends where the next one begins or, for the last, with
// the vector. Adding vertices may invalidate the span.
std::span<const SDL_Vertex> Mesh::verticesOf(std::size_t thing) const {
    const std::size_t first = things_[thing].vertex;
    const bool last = thing + 1 == things_.size();
    return std::span(vertices_).subspan(
        first, (last ? vertices_.size() : things_[thing + 1].vertex) - first);
}

std::span<const int> Mesh::indicesOf(std::size_t thing) const {
    const std::size_t first = things_[thing].index;
    const bool last = thing + 1 == things_.size();
    return std::span(indices_).subspan(first,
                                       (last ? indices_.size() : things_[thing + 1].index) - first);
}

// Goes by the alpha of the first vertex alone, not by the flag of the batch.
bool Mesh::opaque(std::size_t thing) const {
    const auto vertices = verticesOf(thing);
    return !vertices.empty() && vertices[0].color.a == 255;
}

PixelBox Mesh::around(std::size_t thing) const {
    constexpr float most = 1 << 20;
    float left = most, top = most, right = -most, bottom = -most;
    for (const SDL_Vertex& v : verticesOf(thing)) {
        left = v.position.x < left ? v.position.x : left;
        right = v.position.x > right ? v.position.x : right;
        top = v.position.y < top ? v.position.y : top;
        bottom = v.position.y > bottom ? v.position.y : bottom;
    }
    // Clamped before the conversion, as a float beyond the range of int has no defined result.
    const auto pixel = [=](float place) {
        return static_cast<int>(std::clamp(place, -most, most));
    };
    const int x = pixel(std::floor(left)), y = pixel(std::floor(top));
    // Rounds outwards: from 2.3 to 5.1 gives x = 2 and a width of 4.
    return {x, y, pixel(std::ceil(right)) - x, pixel(std::ceil(bottom)) - y};
}

bool Mesh::sameMake(std::size_t thing, const Mesh& other, std::size_t its) const {
    const Batch &a = batches_[things_[thing].batch], &b = other.batches_[other.things_[its].batch];
    if (a.image != b.image || a.smooth != b.smooth || a.opaque != b.opaque) return false;
    const auto mine = indicesOf(thing), theirs = other.indicesOf(its);
    if (mine.size() != theirs.size() || verticesOf(thing).size() != other.verticesOf(its).size())
        return false;
    // Indices are compared from the first one on, since the same thing moves within its batch when
    // others join before it: 4, 5, 6 equals 0, 1, 2.
    return mine.empty() || std::ranges::equal(mine, theirs, [&](int one, int another) {
               return one - mine[0] == another - theirs[0];
           });
}

// Measures the largest move of a vertex along one axis, in pixels, or the largest change of a
// colour channel at 0.3 a shade, whichever is more: 10 shades count like 3 pixels.
float Mesh::changeOf(std::size_t thing, const Mesh& shown, std::size_t its) const {
    constexpr float perShade = 0.3f;  // of 255
    const auto now = verticesOf(thing), before = shown.verticesOf(its);
    if (now.size() != before.size()) return kAnother;
    float move = 0;
    int shades = 0;
    for (std::size_t i = 0; i < now.size(); ++i) {
        const SDL_Vertex &a = now[i], &b = before[i];
        move = std::max(
            {move, std::abs(a.position.x - b.position.x), std::abs(a.position.y - b.position.y)});
        shades = std::max({shades, std::abs(a.color.r - b.color.r), std::abs(a.color.g - b.color.g),
                           std::abs(a.color.b - b.color.b), std::abs(a.color.a - b.color.a)});
    }
    return std::max(move, perShade * static_cast<float>(shades));
}

float Mesh::settle(const Mesh& shown, float unseen, Region& changed) {
    float most = 0;
    const auto settleOne = [&](std::size_t thing, std::size_t its) {
        const float change = changeOf(thing, shown, its);
        // Less the lag left from earlier frames, which leaves about the latest step: a change of
        // 0.08 with 0.04 already behind counts as 0.04.
        most = std::max(most, change - shown.things_[its].behind);
        // However small the last step of a fade is: then nothing shines through any more.
        const bool fades = opaque(thing) != shown.opaque(its);
        if (change < unseen && !fades && sameMake(thing, shown, its)) {
            // Keeps the vertices that are really on the screen. Small steps thus add up against
            // them until they reach `unseen`, rather than being lost one by one.
            std::ranges::copy(shown.verticesOf(its),
                              vertices_.begin() + std::ptrdiff_t(things_[thing].vertex));
            things_[thing].hides = shown.things_[its].hides;
            things_[thing].behind = change;
            // What has changed so far lies behind it.
            for (const PixelBox& box : things_[thing].hides) changed.remove(box);
            return;
        }
        // The new place needs painting, and so does the old one, where the thing has to vanish.
        changed.add(around(thing));
        changed.add(shown.around(its));
    };
    // With A B C D shown and A B X C D now, `head` and `tail` are both 2 and only X is added
    // whole. `tail` stops at what `head` has left, so nothing is paired twice.
    const std::size_t mine = things_.size(), theirs = shown.things_.size();
    const std::size_t fewer = std::min(mine, theirs);
    if (mine == theirs) {
        for (std::size_t i = 0; i < mine; ++i) settleOne(i, i);
        return most;
    }
    // They are compared from both ends: what has come or gone lies between.
    std::size_t head = 0, tail = 0;
    while (head < fewer && sameMake(head, shown, head)) ++head;
    while (tail < fewer - head && sameMake(mine - 1 - tail, shown, theirs - 1 - tail)) ++tail;
    for (std::size_t i = 0; i < head; ++i) settleOne(i, i);
    for (std::size_t i = head; i < mine - tail; ++i) changed.add(around(i));
    for (std::size_t i = head; i < theirs - tail; ++i) changed.add(shown.around(i));
    // Counts down to go on from back to front, because settleOne() removes from the region only
    // what lies behind a thing.
    for (std::size_t i = tail; i > 0; --i) settleOne(mine - i, theirs - i);
    return kAnother;
}

}  // namespace ravoz
