#include "arrange.h"

#include <algorithm>
#include <array>

std::vector<Spot> arrange(int count, const Box& box, double aspect) {
    // Rows from top to bottom; each is centred, so neighbours of different length interlock.
    static const std::array<std::vector<int>, 11> rowsOf = {{{},
                                                             {1},
                                                             {1, 1},
                                                             {1, 1, 1},
                                                             {2, 2},
                                                             {2, 1, 2},
                                                             {2, 2, 2},
                                                             {2, 3, 2},
                                                             {3, 2, 3},
                                                             {3, 3, 3},
                                                             {3, 4, 3}}};
    std::vector<int> rows;
    if (count <= 10) {
        rows = rowsOf.at(std::size_t(count));
    } else {
        for (int left = count; left > 0; left -= 5) rows.push_back(std::min(5, left));
    }
    int longest = *std::max_element(rows.begin(), rows.end());
    double cellW = box.w / longest, cellH = box.h / double(rows.size());
    // A cell much larger than its thing tears the group apart: shrink it to the thing's shape.
    double thingW = std::min(cellW, cellH * aspect), thingH = thingW / aspect;
    cellW = std::min(cellW, thingW * 1.35);
    cellH = std::min(cellH, thingH * 1.35);
    std::vector<Spot> spots;
    double cx = box.x + box.w / 2, cy = box.y + box.h / 2;
    for (std::size_t r = 0; r < rows.size(); ++r)
        for (int c = 0; c < rows[r]; ++c)
            spots.push_back({cx + (c - (rows[r] - 1) / 2.0) * cellW,
                             cy + (double(r) - (double(rows.size()) - 1) / 2.0) * cellH, thingW,
                             thingH});
    // Two and three stand aslant, as on a die.
    if (count == 2 || count == 3) {
        double step = std::min((box.w - thingW) / (count - 1), cellW * 0.9);
        for (int i = 0; i < count; ++i)
            spots[std::size_t(i)].x = cx + (i - (count - 1) / 2.0) * step;
    }
    return spots;
}

std::vector<Spot> tenFrame(int count, const Box& box) {
    std::vector<Spot> spots;
    double cell = std::min(box.w / 5, box.h / 2);
    for (int i = 0; i < count; ++i)
        spots.push_back({box.x + box.w / 2 + (i % 5 - 2) * cell,
                         box.y + box.h / 2 + (i / 5 - 0.5) * cell, cell, cell});
    return spots;
}
