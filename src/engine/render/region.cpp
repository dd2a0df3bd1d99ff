/*
 * Keeps a region as strips of four rows, each a list of runs sorted from left to right that do not
 * overlap. Adding rounds a box outward to whole strips and removing rounds it inward, so the
 * region may hold too much but not too little. The screen has to be set by `clear` or `all` before
 * anything is added, since that makes the strips. `boxes` turns the runs back into rectangles.
 */
#include "engine/render/region.h"

#include <algorithm>
#include <utility>

namespace ravoz {

Region Region::all(PixelSize screen) {
    Region region;
    region.clear(screen);
    region.add({0, 0, screen.w, screen.h});
    return region;
}

void Region::clear(PixelSize screen) {
    screen_ = screen;
    strips_.resize(static_cast<std::size_t>((screen.h + kRows - 1) / kRows));
    for (auto& strip : strips_) strip.clear();
}

void Region::add(const PixelBox& box) {
    const int left = std::max(box.x, 0), right = std::min(box.x + box.w, screen_.w);
    const int top = std::max(box.y, 0), bottom = std::min(box.y + box.h, screen_.h);
    if (left >= right || top >= bottom) return;
    // Rows 5 to 8 touch strips 1 and 2, so rows 4 to 11 are marked.
    for (int number = top / kRows; number * kRows < bottom; ++number) {
        auto& strip = strips_[static_cast<std::size_t>(number)];
        // It takes in all that it touches.
        const auto first = std::ranges::lower_bound(strip, left, {}, &Run::end);
        // The search compares with <=, so runs that merely meet are joined too: {0, 10} and {20,
        // 30} become {0, 30} when 10 to 20 is added. `isAll` relies on this, as it expects a full
        // strip to be one run.
        auto next = first;
        Run joined{left, right};
        for (; next != strip.end() && next->from <= right; ++next)
            joined = {std::min(joined.from, next->from), std::max(joined.end, next->end)};
        if (first == next) {
            strip.insert(first, joined);
        } else {
            *first = joined;
            strip.erase(first + 1, next);
        }
    }
}

void Region::remove(const PixelBox& box) {
    const int left = box.x, right = box.x + box.w;
    // Only strips that lie wholly within the box are cut: for rows 5 to 14 that is strip 2 alone,
    // rows 8 to 11.
    const int first = (std::max(box.y, 0) + kRows - 1) / kRows;
    const int end = std::min((box.y + box.h) / kRows, static_cast<int>(strips_.size()));
    for (int number = first; number < end; ++number) {
        auto& strip = strips_[static_cast<std::size_t>(number)];
        for (std::size_t i = 0; i < strip.size(); ++i) {
            // A copy, because the run is changed and the strip may move in memory before its old
            // end is needed.
            const Run run = strip[i];
            if (run.end <= left || run.from >= right) continue;
            // {0, 30} without 10 to 20 becomes {0, 10} and {20, 30}. A run that began inside the
            // box, such as {12, 30}, is left as {12, 10}, which is swept out below.
            strip[i].end = left;
            if (run.end > right)
                strip.insert(strip.begin() + std::ptrdiff_t(i) + 1, {right, run.end});
        }
        std::erase_if(strip, [](const Run& run) { return run.from >= run.end; });
    }
}

bool Region::empty() const {
    return std::ranges::all_of(strips_, [](const auto& strip) { return strip.empty(); });
}

bool Region::isAll() const {
    return std::ranges::all_of(strips_, [this](const auto& strip) {
        return strip.size() == 1 && strip.front() == Run{0, screen_.w};
    });
}

int Region::pixels() const {
    int sum = 0;
    for (const auto& strip : strips_)
        for (const Run& run : strip) sum += (run.end - run.from) * kRows;
    return sum;
}

std::vector<PixelBox> Region::boxes() const {
    std::vector<PixelBox> boxes;
    std::vector<std::size_t> above, here;  // those that reach down to a strip
    for (int y = 0; y < screen_.h; y += kRows, above = std::exchange(here, {})) {
        // The last strip may reach beyond the screen, so its boxes are cut at the lower edge.
        const int rows = std::min(kRows, screen_.h - y);
        for (const Run& run : runs(y)) {
            const PixelBox box{run.from, y, run.end - run.from, rows};
            const auto same = std::ranges::find_if(above, [&](std::size_t number) {
                return boxes[number].x == box.x && boxes[number].w == box.w;
            });
            // Numbers instead of pointers, as `boxes` moves when it grows. A new box's number is
            // its size before the push, so this has to come first.
            here.push_back(same != above.end() ? *same : boxes.size());
            if (same != above.end())
                boxes[*same].h += rows;
            else
                boxes.push_back(box);
        }
    }
    return boxes;
}

}  // namespace ravoz
