/*
 * Works out where a given number of equal things stand in a box, as centre points with a size, one
 * function for each way of grouping. Each function first gets a cell or thing size from the box
 * and then steps away from the box's centre by row and column, so the places follow the box
 * wherever it lies. The functions share no changing state and can be called in any order. Two of
 * them take the thing's shape as width over height.
 */
#include "arrange.h"

#include <algorithm>
#include <array>

// `count` must be at least 1: for 0 the row list is empty and has no longest row.
std::vector<Spot> arrange(int count, const Box& box, double aspect, double each) {
    // Rows from top to bottom; each is centred, so neighbours of different length interlock.
    static const std::array<std::vector<int>, 11> rowsOf = {{{},
                                                             {1},
                                                             {1, 1},
                                                             {1, 2},
                                                             {2, 2},
                                                             {2, 1, 2},
                                                             {2, 2, 2},
                                                             {2, 3, 2},
                                                             {3, 2, 3},
                                                             {3, 3, 3},
                                                             {2, 3, 3, 2}}};
    std::vector<int> rows;
    // Up to ten the table gives the rows; above that they are fives with the rest last, so 12
    // becomes 5, 5, 2.
    if (count <= 10) {
        rows = rowsOf.at(std::size_t(count));
    } else {
        for (int left = count; left > 0; left -= 5) rows.push_back(std::min(5, left));
    }
    int longest = *std::max_element(rows.begin(), rows.end());
    double cellW = box.w / longest, cellH = box.h / double(rows.size());
    // A cell much larger than its thing tears the group apart: shrink it to the thing's shape.
    double thingW = std::min({cellW, cellH * aspect, each}), thingH = thingW / aspect;
    // A thing 20 wide in a cell of 50 gets a cell of 27, which leaves a gap of 7.
    cellW = std::min(cellW, thingW * 1.35);
    cellH = std::min(cellH, thingH * 1.35);
    std::vector<Spot> spots;
    double cx = box.x + box.w / 2, cy = box.y + box.h / 2;
    // Offsets count from the middle of the row: three stand at -1, 0, 1 cells, two at -0.5 and
    // 0.5.
    for (std::size_t r = 0; r < rows.size(); ++r)
        for (int c = 0; c < rows[r]; ++c)
            spots.push_back({cx + (c - (rows[r] - 1) / 2.0) * cellW,
                             cy + (double(r) - (double(rows.size()) - 1) / 2.0) * cellH, thingW,
                             thingH});
    // Two stand aslant, as on a die.
    if (count == 2) {
        // Both have the same x until here. The first limit keeps the outer edges in the box, as
        // the two together span step + thingW.
        double step = std::min(box.w - thingW, cellW * 0.9);
        spots[0].x = cx - step / 2;
        spots[1].x = cx + step / 2;
    }
    return spots;
}

// `count` is 0 to 9, and `at` throws above that. The outer dots touch the box's edges; with `each`
// a third of the box, nine fill it without gaps.
std::vector<Spot> dice(int count, const Box& box, double each) {
    // Nine places, row by row.
    static const std::array<const char*, 10> faces = {
        "         ", "    o    ", "o       o", "o   o   o", "o o   o o",
        "o o o o o", "o oo oo o", "o ooooo o", "oooo oooo", "ooooooooo"};
    std::vector<Spot> spots;
    for (int i = 0; i < 9; ++i)
        if (faces.at(std::size_t(count))[std::size_t(i)] == 'o')
            spots.push_back({box.x + box.w / 2 + (i % 3 - 1) * (box.w - each) / 2,
                             box.y + box.h / 2 + (i / 3 - 1) * (box.h - each) / 2, each, each});
    return spots;
}

std::vector<Spot> pairs(int count, const Box& box, double aspect, double each) {
    int rows = (count + 1) / 2;
    // The tightest of three limits decides: the height of a row, half the box's width, or `each`.
    double h = std::min(box.h / rows, std::min(box.w / 2, each) / aspect), w = h * aspect;
    // Those of a pair stand nearer to each other than to the next pair.
    double down = std::min(box.h / rows, 1.35 * h);
    std::vector<Spot> spots;
    // Columns lie half a width left and right of the middle, so a pair touches; a single thing
    // stands in the middle.
    for (int i = 0; i < count; ++i)
        spots.push_back({box.x + box.w / 2 + (count == 1 ? 0 : i % 2 - 0.5) * w,
                         box.y + box.h / 2 + (i / 2 - (rows - 1) / 2.0) * down, w, h});
    return spots;
}

std::vector<Spot> tenFrame(int count, const Box& box) {
    std::vector<Spot> spots;
    // The cell is sized for all ten places, so things keep their size and place as the count
    // grows.
    double cell = std::min(box.w / 5, box.h / 2);
    for (int i = 0; i < count; ++i)
        spots.push_back({box.x + box.w / 2 + (i % 5 - 2) * cell,
                         box.y + box.h / 2 + (i / 5 - 0.5) * cell, cell, cell});
    return spots;
}

std::vector<Spot> rowsOfFive(int count, const Box& box) {
    std::vector<Spot> spots;
    int rows = (count + 4) / 5;
    // One row is sized as if there were two, so things do not shrink between five and six.
    double cell = std::min(box.w / 5, box.h / std::max(2, rows));
    for (int i = 0; i < count; ++i) {
        // The last row is centred by its own length: of 7, the last two stand at -0.5 and 0.5
        // cells.
        int row = i / 5, inRow = std::min(5, count - row * 5);
        spots.push_back({box.x + box.w / 2 + (i % 5 - (inRow - 1) / 2.0) * cell,
                         box.y + box.h / 2 + (row - (rows - 1) / 2.0) * cell, cell, cell});
    }
    return spots;
}
