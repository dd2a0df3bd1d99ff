/*
 * Cuts a picture into pieces, each with its mask, slot, areas for the finger and the drop, waiting
 * spot and hand offset. cutPuzzle() finds a layout by the chosen entry of `maskSet`, takes the
 * waiting spots of that layout and the hand offsets of that picture, and joins them by the index
 * of the piece. The tables must therefore agree on the order and number of the pieces. Chance
 * decides only whether waiting spots are swapped, and the static tables themselves stay unchanged.
 */
#include "rules/minigames/puzzle_cuts.h"

#include <algorithm>
#include <map>
#include <utility>

namespace ravoz {

namespace {

struct PuzzleCut {
    std::string strip;  // its mask in a number; none: numbers are not cut like this
    // From the middle of the picture. It becomes the piece's slot, and `maskDown` doesn't move it.
    Vec2 offset;
    Size grip;
    std::optional<Size> slotBox{};  // none: as the grip
};

// Which pieces change their break spots, so that they don't wait in the picture's own order.
struct Swaps {
    // Indexes of break spots, which are the indexes of the pieces as well.
    std::vector<std::pair<std::size_t, std::size_t>> pairs;
    bool always = true;  // or in one game of two
};

// A layout serves numbers if its cuts name a `strip`, and pictures if it has `knobs`. rows() gives
// both, numberRows() only strips, columns() and quarters() only knobs.
struct PuzzleLayout {
    std::vector<PuzzleCut> cuts;
    Swaps swaps;
    double rotation = 0;
    std::string knobs{};  // its masks in a picture, which is solid where the seams run
    double maskDown = 0;  // so that knobs lie on the picture, and no crumb is cut off
};

constexpr Size kStrip{304, 120}, kKnobbed{320, 320};
constexpr auto kRowKnobs = "maskRows";

// The three heights are those of the slots; `maskDown` moves the masks alone. In layout 3 the top
// slot is at -64.5 and its mask at -57.5. A piece can be gripped over a width of 300 but must be
// let go within 250.
PuzzleLayout numberRows(double top, double middle, double bottom, double maskDown = 0) {
    return {{{"maskSet2b", {0, top}, {300, 88}, {{250, 80}}},
             {"maskSet2a", {0, middle}, {300, 100}, {{250, 90}}},
             {"maskSet2b", {0, bottom}, {300, 88}, {{250, 80}}}},
            {{{1, 2}}, false},
            0,
            "",
            maskDown};
}

// Rows on the slant lie `aside` from each other.
PuzzleLayout rows(Size top, Size middle, Size bottom, bool slanted = false, double maskDown = 0) {
    // Slanted rows have their slots at x -10, 0 and 10. They also swap their last two spots in
    // every game, where straight rows do so in one of two.
    const double aside = slanted ? 10 : 0;
    return {{{"maskSet2a", {-aside, -75}, top},
             {"maskSet2b", {0, 0.3}, middle},
             {"maskSet2a", {aside, 75}, bottom}},
            {{{1, 2}}, slanted},
            slanted ? -15.0 : 0,
            kRowKnobs,
            maskDown};
}

// A `swappedWithFirst` of 2 sends the outer columns to each other's spots: in layout 15 the left
// one waits at {190, 0} and the right one at {-190, -60}. Layout 17 swaps the left and the middle
// one instead.
PuzzleLayout columns(Size left, Size middle, Size right, std::size_t swappedWithFirst,
                     double maskDown = 0) {
    return {{{"", {-97.5, 0}, left}, {"", {0.2, 0}, middle}, {"", {97.5, 0}, right}},
            {{{0, swappedWithFirst}}},
            -90,
            "maskColumns",
            maskDown};
}

PuzzleLayout quarters() {
    PuzzleLayout layout{{}, {{{0, 2}, {1, 3}}, false}, 0, "maskQuarters"};
    // The height is the outer loop, which gives reading order. The swaps rely on it: they exchange
    // the upper pair's spots, on the left, with the lower pair's on the right.
    for (const double y : {-68.6, 68.6})
        for (const double x : {-68.6, 68.6}) layout.cuts.push_back({"", {x, y}, {140, 140}});
    return layout;
}

const std::map<int, PuzzleLayout>& puzzleMaskLayouts() {
    static const std::map<int, PuzzleLayout> layouts{
        {1, numberRows(-63.5, 11.5, 85.5)},
        {2, numberRows(-84.5, -10.5, 64.5)},
        {3, numberRows(-64.5, 10.5, 84.5, 7)},
        {5, numberRows(-64.5, 10.5, 84.5)},
        {6, numberRows(-74.5, 0.5, 74.5)},
        {7, numberRows(-66, 9, 83)},
        {8, numberRows(-74.5, 0.5, 74.5)},
        {10,
         {{{"maskSet2d", {-97.5, 0}, {160, 200}},
           {"maskSet2a", {0.5, 0}, {160, 200}},
           {"maskSet2d", {97.5, 0}, {190, 200}}},
          {{{1, 2}}},
          -90}},
        {11, rows({155, 90}, {165, 68}, {155, 90})},
        {12, rows({155, 100}, {175, 78}, {180, 100})},
        {14, columns({110, 180}, {100, 180}, {110, 180}, 2, 58)},
        {15, columns({110, 180}, {100, 180}, {110, 180}, 2)},
        {16, columns({110, 200}, {100, 180}, {110, 160}, 2)},
        {17, columns({110, 200}, {110, 205}, {130, 200}, 1)},
        {19, quarters()},
        {20, rows({115, 110}, {115, 120}, {60, 120}, true, -6)},
        {21, rows({175, 110}, {205, 110}, {110, 130}, true)},
    };
    return layouts;
}

// A layout without a row here gets three spots, so one with more pieces needs its own: the four
// quarters have theirs among the pictures and are refused for numbers before this is called. The
// result is a copy, in which cutPuzzle() can swap freely.
std::vector<BreakSpot> puzzleBreakSpots(int layout, bool isNumber) {
    using Spots = std::map<int, std::vector<BreakSpot>>;
    static const Spots ofNumbers{
        {10, {{{-200, -60}, 0.55}, {{-200, 50}, 0.55}, {{200, -30}, 0.55}}},
        {11, {{{-180, -50}, 0.6}, {{-180, 50}, 0.6}, {{180, 0}, 0.6}}},
    };
    static const Spots ofPictures{
        {14, {{{-190, -50}, 0.7}, {{-190, 20}, 0.7}, {{190, 0}, 0.7}}},
        {15, {{{-190, -60}, 0.7}, {{-190, 40}, 0.7}, {{190, 0}, 0.7}}},
        {16, {{{-190, -80}, 0.7}, {{-190, 40}, 0.7}, {{190, 0}, 0.7}}},
        {17, {{{-160, -55}, 0.6}, {{-220, 45}, 0.6}, {{200, -15}, 0.7}}},
        {19, {{{-180, -50}, 0.8}, {{-180, 50}, 0.8}, {{180, -50}, 0.8}, {{180, 50}, 0.8}}},
        {20, {{{-180, -80}, 0.7}, {{-180, 40}, 0.7}, {{180, 0}, 0.7}}},
        {21, {{{-180, -80}, 0.7}, {{-180, 40}, 0.7}, {{180, 0}, 0.7}}},
    };
    const Spots& own = isNumber ? ofNumbers : ofPictures;
    if (const auto found = own.find(layout); found != own.end()) return found->second;
    return {{{-150, -50}, 0.7}, {{-150, 50}, 0.7}, {{150, 0}, 0.7}};
}

// By the picture's id, then by its way to be cut, then by piece.
using CursorOffsets = std::map<int, std::vector<std::vector<Vec2>>>;

const CursorOffsets& puzzleNumberCursorOffsets() {
    static const CursorOffsets offsets{
        {1, {{{20, 20}, {30, 10}, {30, -2}}}}, {2, {{{10, 27}, {42, 10}, {17, 10}}}},
        {3, {{{10, 20}, {20, 0}, {10, 0}}}},   {4, {{{30, 20}, {40, 10}, {45, -2}}}},
        {5, {{{15, 15}, {35, 0}, {10, -2}}}},  {6, {{{20, 20}, {0, 0}, {13, 3}}}},
        {7, {{{10, 10}, {20, 10}, {-20, 0}}}}, {8, {{{10, 20}, {15, 10}, {15, 4}}}},
        {9, {{{5, 25}, {20, 10}, {0, 0}}}},    {10, {{{35, 20}, {20, 10}, {25, 10}}}},
    };
    return offsets;
}

// Picture 1 has offsets for three pieces at choice 0 and for four at choice 1, so its `maskSet`
// must list its ways in that same order.
const CursorOffsets& puzzleObjectCursorOffsets() {
    static const CursorOffsets offsets{
        {1, {{{15, 20}, {15, 12}, {15, 7}}, {{45, 30}, {-20, 30}, {45, -15}, {-20, -15}}}},
        {2, {{{35, 30}, {-10, 30}, {35, -10}, {-10, -10}}}},
        {3, {{{40, 35}, {-20, 35}, {40, -15}, {-20, -15}}}},
        {4, {{{25, 40}, {-10, 35}, {35, -20}, {-20, -15}}}},
        {5, {{{15, 20}, {15, 10}, {15, 10}}, {{65, 35}, {-40, 35}, {50, -15}, {-25, -15}}}},
        {6, {{{10, 20}, {10, 12}, {10, 5}}, {{45, 30}, {-20, 30}, {45, -10}, {-20, -10}}}},
        {7, {{{40, 35}, {-20, 40}, {40, -10}, {-10, -5}}, {{5, 25}, {10, 10}, {30, 10}}}},
        {8, {{{30, 50}, {15, 65}, {0, 0}}}},
        {9, {{{25, 7}, {15, 15}, {0, 0}}}},
        {10, {{{45, -15}, {14, 27}, {-8, 35}}}},
        {11, {{{30, 20}, {15, 5}, {-10, -40}}}},
        {12, {{{40, 30}, {15, 15}, {-5, -20}}}},
        {13, {{{15, 20}, {25, 10}, {33, -5}}}},
        {14, {{{-20, 40}, {0, 17}, {38, -10}}}},
        {15, {{{50, 20}, {20, 20}, {-8, 20}}}},
    };
    return offsets;
}

// The strip of a number lies at its own slot. The masks of a picture all share one large square
// around its middle and differ only in their image: "maskRows1" for the first piece, "maskRows2"
// for the second.
PuzzleMask maskOf(const PuzzleLayout& layout, std::size_t piece, bool isNumber) {
    const PuzzleCut& cut = layout.cuts[piece];
    if (isNumber)
        return {cut.strip, kStrip, {cut.offset.x, cut.offset.y + layout.maskDown}, layout.rotation};
    return {
        layout.knobs + std::to_string(piece + 1), kKnobbed, {0, layout.maskDown}, layout.rotation};
}

// A row takes the finger as far as the picture is wide.
Size gripOf(const PuzzleLayout& layout, const PuzzleCut& cut, Size picture) {
    // The top row of layout 11 is 155 wide; in a picture 240 wide it can be gripped over all 240.
    // Columns and quarters keep their width, or they would take the finger meant for their
    // neighbours.
    return {layout.knobs == kRowKnobs ? std::max(cut.grip.w, picture.w) : cut.grip.w, cut.grip.h};
}

}  // namespace

std::optional<std::vector<PuzzlePiece>> cutPuzzle(const PuzzleSet& picture, bool isNumber,
                                                  std::size_t choice, Rng& rng) {
    // `choice` must be an index of `maskSet`: at() throws for any other.
    const auto found = puzzleMaskLayouts().find(picture.maskSet.at(choice));
    if (found == puzzleMaskLayouts().end()) return std::nullopt;
    const PuzzleLayout& layout = found->second;
    // Without this a number could get a mask with no name, or a picture one named only "1".
    if (isNumber ? layout.cuts.front().strip.empty() : layout.knobs.empty()) return std::nullopt;

    const auto& hands = isNumber ? puzzleNumberCursorOffsets() : puzzleObjectCursorOffsets();
    const auto hand = hands.find(picture.id);
    // An `id` left at 0 has no row in either table and ends here. The sizes are checked because
    // the loop below reads an offset for each cut; offsets beyond the last cut are ignored.
    if (hand == hands.end() || choice >= hand->second.size() ||
        hand->second[choice].size() < layout.cuts.size())
        return std::nullopt;

    auto spots = puzzleBreakSpots(found->first, isNumber);
    // The coin is tossed only where the swap is not certain, so the other layouts take nothing
    // from `rng`.
    if (layout.swaps.always || rng.coin())
        for (const auto& [one, other] : layout.swaps.pairs) std::swap(spots[one], spots[other]);

    std::vector<PuzzlePiece> pieces;
    for (std::size_t i = 0; i < layout.cuts.size(); ++i) {
        const PuzzleCut& cut = layout.cuts[i];
        // Only the grip is widened; the box for letting go stays that of the cut.
        pieces.push_back({maskOf(layout, i, isNumber), cut.offset,
                          gripOf(layout, cut, picture.size), cut.slotBox.value_or(cut.grip),
                          spots[i], hand->second[choice][i]});
    }
    return pieces;
}

}  // namespace ravoz
