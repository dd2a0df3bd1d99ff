/*
 * Checks Region against a plain field of letters over 500 rounds of random boxes. In each round
 * the same boxes go to both, then the runs and the rectangles are painted into fields of their own
 * and compared. The generator has a fixed seed, so a failure can be repeated.
 */
#include "engine/render/region.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <random>
#include <utility>
#include <vector>

using namespace ravoz;

namespace {

// One letter a pixel, as naive as can be.
struct Field {
    PixelSize size;
    // Made from `size`, which therefore has to be declared before it.
    std::vector<char> pixels = std::vector<char>(std::size_t(size.w * size.h), '.');

    // Tells whether any pixel had the letter already, which shows overlaps. What lies outside the
    // field is ignored.
    bool mark(const PixelBox& box, char letter) {
        bool twice = false;
        for (int y = std::max(box.y, 0); y < std::min(box.y + box.h, size.h); ++y)
            for (int x = std::max(box.x, 0); x < std::min(box.x + box.w, size.w); ++x)
                twice |= std::exchange(pixels[std::size_t(y * size.w + x)], letter) == letter;
        return twice;
    }
};

}  // namespace

TEST_CASE("A region holds all that was added, and loses only what was taken away") {
    constexpr PixelSize screen{60, 48};
    std::mt19937 random(5);
    const auto between = [&](int low, int high) {
        return std::uniform_int_distribution(low, high)(random);
    };
    Region region;
    for (int round = 0; round < 500; ++round) {
        region.clear(screen);
        // With 16, boxes start and end at multiples of 16 rows, thus at the edges of strips, and
        // nothing is rounded. With 1 they may cut through strips.
        const int step = round % 2 ? 16 : 1;  // it takes and leaves a few rows at a time
        Field needed{screen};
        for (int i = between(0, 12); i > 0; --i) {
            const PixelBox box{between(-9, 64), step * between(-9 / step, 45 / step),
                               between(0, 30), step * between(0, 30 / step)};
            // Three boxes in four are added, so that there is mostly something to remove.
            if (between(0, 3) > 0) {
                region.add(box);
                needed.mark(box, '#');
            } else {
                region.remove(box);
                needed.mark(box, '.');
            }
        }
        Field runs{screen}, boxes{screen};
        int pixels = 0;
        bool twice = false;
        for (int y = 0; y < screen.h; ++y)
            for (const auto& run : region.runs(y)) {
                twice |= runs.mark({run.from, y, run.end - run.from, 1}, '#');
                pixels += run.end - run.from;
            }
        for (const PixelBox& box : region.boxes()) twice |= boxes.mark(box, '#');
        // Neither the runs of a row nor the rectangles may overlap, or pixels would be painted
        // twice.
        REQUIRE_FALSE(twice);
        REQUIRE(runs.pixels == boxes.pixels);
        REQUIRE(region.empty() == (pixels == 0));
        REQUIRE(region.isAll() == (pixels == screen.w * screen.h));
        // Holds one way only: each needed pixel must be there, but rounding may keep others as
        // well.
        REQUIRE(std::ranges::equal(needed.pixels, runs.pixels, [](char wanted, char held) {
            return wanted == '.' || held == '#';
        }));
        // Without rounding the two must agree exactly.
        if (step > 1) REQUIRE(runs.pixels == needed.pixels);
    }
}
