#pragma once

#include "engine/render/pixels.h"
#include "engine/stage.h"

#include <span>
#include <vector>

namespace ravoz {

// A part of the screen, of any shape (damage, dirty rectangles): for every few rows the runs of
// pixels that belong to it, from left to right.
class Region {
public:
    struct Run {
        int from = 0, end = 0;
        bool operator==(const Run&) const = default;
    };

    Region() = default;
    static Region all(PixelSize screen);

    void clear(PixelSize screen);  // nothing of a screen of this size
    void add(const PixelBox& box);
    void remove(const PixelBox& box);  // some rows at its edges may stay

    bool empty() const;
    bool isAll() const;
    int pixels() const;
    std::span<const Run> runs(int y) const { return strips_[static_cast<std::size_t>(y / kRows)]; }
    std::vector<PixelBox> boxes() const;  // the same as rectangles

private:
    static constexpr int kRows = 4;
    std::vector<std::vector<Run>> strips_;  // each stands for so many rows
    PixelSize screen_;
};

}  // namespace ravoz
