// Every jigsaw of every pack, cut as the game cuts it, pixel by pixel.
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <vector>

#include "content/pack_content.h"
#include "content/tables/mini_game_tables.h"
#include "engine/render/pixels.h"
#include "rules/minigames/puzzle_cuts.h"
#include "rules/pack_id.h"
#include "support/paths.h"

using namespace ravoz;

namespace {

// Doctest's REQUIRE ends the test case when the file cannot be read, so the dereference below
// never meets an empty result.
Pixels load(const std::string& file) {
    auto pixels = readPixels(test::assets() / file);
    REQUIRE_MESSAGE(pixels, file);
    return std::move(*pixels);
}

// Alpha sits in the top byte of a pixel and is scaled to 0..1: a byte of 128 gives about 0.5.
double alpha(const Pixels& pixels, int x, int y) { return (pixels.at(x, y) >> 24) / 255.0; }

// Calls `see` with each solid pixel and its place from the middle.
void eachSolid(const Pixels& pixels, Size size, auto see) {
    // Half a pixel is added to measure from pixel centres, and `size` turns the fraction into
    // content units. With 200 pixels for a width of 100, x = 0 lies at (0.5 / 200 - 0.5) * 100 =
    // -49.75.
    for (int y = 0; y < pixels.h; ++y)
        for (int x = 0; x < pixels.w; ++x)
            if (alpha(pixels, x, y) > 0.95)
                see(x, y,
                    Vec2{((x + 0.5) / pixels.w - 0.5) * size.w,
                         ((y + 0.5) / pixels.h - 0.5) * size.h});
}

// The size of the smallest patch of paint that hangs together.
int smallestPatch(Pixels pixels) {
    // Claims a pixel by wiping it, so that none is counted twice. That is why the picture is
    // passed by value. The bounds come first, because neighbours of an edge pixel lie outside.
    const auto take = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= pixels.w || y >= pixels.h || alpha(pixels, x, y) < 0.5)
            return false;
        pixels.at(x, y) = 0;
        return true;
    };
    // A picture without paint keeps this start value, its whole area.
    int smallest = pixels.w * pixels.h;
    for (int y = 0; y < pixels.h; ++y)
        for (int x = 0; x < pixels.w; ++x) {
            if (!take(x, y)) continue;
            std::vector<std::pair<int, int>> patch{{x, y}};
            // The patch is both queue and count: it grows while it is walked, so it is walked by
            // index, as growing may move its elements. Diagonal neighbours belong to it too.
            for (std::size_t i = 0; i < patch.size(); ++i)
                for (const int dx : {-1, 0, 1})
                    for (const int dy : {-1, 0, 1})
                        if (const auto [px, py] = patch[i]; take(px + dx, py + dy))
                            patch.emplace_back(px + dx, py + dy);
            smallest = std::min(smallest, int(patch.size()));
        }
    return smallest;
}

void checkOutline(const PuzzleSet& set) {
    const Pixels picture = load(set.file()), slot = load(set.slotFile());
    int solid = 0, outside = 0, hollow = 0;
    eachSolid(picture, set.size, [&](int, int, Vec2 at) {
        ++solid;
        // Undoes the sum of eachSolid for the slot's own size and pixels: in a slot 120 wide with
        // 240 pixels, a place 30 right of the middle falls on pixel (0.25 + 0.5) * 240 = 180.
        outside += alpha(slot, int((at.x / set.slot.w + 0.5) * slot.w),
                         int((at.y / set.slot.h + 0.5) * slot.h)) < 0.5;
    });
    eachSolid(slot, set.slot, [&](int, int, Vec2) { ++hollow; });
    CHECK(outside == 0);
    // The hollow may be only a little larger than the picture: for 10000 solid pixels it must stay
    // below 12500.
    CHECK(hollow < 1.25 * solid);
}

void checkPieces(const PuzzleSet& set, const std::vector<PuzzlePiece>& pieces) {
    const Pixels whole = load(set.file());
    std::vector<Pixels> parts;
    for (const PuzzlePiece& piece : pieces) {
        const PuzzleMask& mask = piece.mask;
        // Each part starts as a full copy of the picture and is cut in place, so all parts share
        // its pixel grid and one x, y means the same spot in each.
        cut(parts.emplace_back(whole), set.size, load("Images/" + mask.image + ".png"),
            {"", mask.size, mask.centre, mask.rotation});
    }
    int solid = 0, gaps = 0, twice = 0;
    eachSolid(whole, set.size, [&](int x, int y, Vec2) {
        // Soft edges overlap along a seam. Two parts of 0.7 let 0.3 * 0.3 = 0.09 through and add
        // up to 1.4, which passes both limits; two of 0.5 let 0.25 through and count as a gap.
        double through = 1, layers = 0;
        for (const Pixels& part : parts) {
            through *= 1 - alpha(part, x, y);
            layers += alpha(part, x, y);
        }
        ++solid;
        gaps += through > 0.15;
        twice += layers > 1.5;
    });
    CHECK(gaps == 0);
    CHECK(twice < solid / 20);

    for (std::size_t i = 0; i < pieces.size(); ++i) {
        INFO("piece ", i + 1);
        const PuzzlePiece& piece = pieces[i];
        int own = 0, untouchable = 0;
        eachSolid(parts[i], set.size, [&](int, int, Vec2 at) {
            ++own;
            // The grip is a box around the piece's slot: with a grip 60 wide, paint 31 to the side
            // of the slot's middle is out of reach.
            untouchable += std::abs(at.x - piece.slot.x) > piece.grip.w / 2 ||
                           std::abs(at.y - piece.slot.y) > piece.grip.h / 2;
        });
        CHECK(own > solid / 14);
        CHECK(smallestPatch(parts[i]) > 300);  // no crumb flies along
        CHECK(untouchable < own / 5);          // its knobs
    }
}

}  // namespace

TEST_CASE("a jigsaw fits its outline, and its pieces make it whole and can be taken") {
    std::set<std::string> seen;
    Rng rng(1);
    for (const PackId pack : kAllPacks) {
        Mistakes mistakes;
        const auto sets =
            readMiniGameTables(test::source() / "content", packFolder(pack), mistakes);
        CHECK(mistakes.found() == std::vector<std::string>{});
        for (const auto* list :
             {&sets.objectSets, &sets.colorSets, &sets.shapeSets, &sets.puzzleNumberPictures})
            for (const PuzzleSet& set : *list) {
                // One set remembers two kinds of key, the bare image for outlines and "image by
                // mask" for cuts, so what packs or lists have in common is checked once.
                if (set.slot.w > 0 && seen.insert(set.image).second) {
                    INFO(set.image);
                    checkOutline(set);
                }
                for (std::size_t way = 0; way < set.maskSet.size(); ++way) {
                    const std::string name = set.image + " by " + std::to_string(set.maskSet[way]);
                    INFO(name);
                    if (seen.insert(name).second)
                        checkPieces(set,
                                    *cutPuzzle(set, list == &sets.puzzleNumberPictures, way, rng));
                }
            }
    }
}
