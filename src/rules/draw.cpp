#include "rules/draw.h"

namespace ravoz {

std::string rangeText(Range range) {
    return std::to_string(range.low) + ".." + std::to_string(range.high);
}

std::vector<int> numbersIn(Range range) {
    std::vector<int> numbers;
    for (int n = range.low; n <= range.high; ++n) numbers.push_back(n);
    return numbers;
}

std::vector<int> numbersBut(std::span<const int> leftOut, Range range) {
    std::vector<int> numbers = numbersIn(range);
    std::erase_if(numbers, [&](int n) { return contains(leftOut, n); });
    return numbers;
}

std::vector<int> pickNear(int right, int want, int step, int reach, Range bounds,
                          std::span<const int> banned, Rng& rng) {
    step = std::max(1, step);
    std::vector<int> candidates;
    auto offer = [&](int n) {
        if (bounds.has(n) && !contains(banned, n)) candidates.push_back(n);
    };
    for (int j = 1; j <= reach || std::ssize(candidates) < want; ++j) {
        const int below = right - j * step, above = right + j * step;
        if (below < bounds.low && above > bounds.high) break;
        offer(below);
        offer(above);
    }
    return drawSome(std::move(candidates), std::size_t(std::max(0, want)), rng);
}

}  // namespace ravoz
