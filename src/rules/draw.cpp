/*
 * Draws the numbers for games: whole ranges, mixtures of right and wrong ones, and wrong ones
 * close to a right one. The random choices use the caller's Rng.
 */
#include "rules/draw.h"

namespace ravoz {

std::string rangeText(Range range) {
    return std::to_string(range.low) + ".." + std::to_string(range.high);
}

// Both ends are included; a range whose low end lies above its high end gives an empty list.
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

std::vector<int> drawHalves(const std::vector<int>& right, const std::vector<int>& wrong, int count,
                            Rng& rng) {
    // Aims at a third to two thirds of right numbers: 2 to 4 of 6. For a count of 1 both limits
    // are 1.
    const int third = std::max(1, count / 3);
    const Range fair{third, std::max(third, count - third)};
    // Wrong numbers may be too few to fill the rest, which sets the low end. With 3 right and 5
    // wrong for 6 places this is 1..3, and 2..3 remains.
    const Range possible{count - int(wrong.size()), int(right.size())};
    const Range open =
        overlap(fair, possible).empty() ? overlap({1, count}, possible) : overlap(fair, possible);
    const int rightOnes = rng.between(open.low, open.high);
    std::vector<int> numbers = drawSome(right, std::size_t(rightOnes), rng);
    for (int n : drawSome(wrong, std::size_t(count - rightOnes), rng)) numbers.push_back(n);
    return numbers;
}

std::vector<int> pickNear(int right, int want, int step, int reach, Range bounds,
                          std::span<const int> banned, Rng& rng, std::span<const int> shown) {
    // A step of 0 would never leave `right`.
    step = std::max(1, step);
    want = std::max(0, want);
    const int most = std::max(reach, want);
    // The numbers of one side, the nearest first, those that are shown last.
    auto side = [&](int by) {
        std::vector<int> open, seen;
        for (int n = right + by;
             (by < 0 ? n >= bounds.low : n <= bounds.high) && std::ssize(open) < most; n += by)
            if (bounds.has(n) && !contains(banned, n))
                (contains(shown, n) ? seen : open).push_back(n);
        // Shown numbers only fill a side up to `want`, after the fresh ones.
        for (int n : seen)
            if (std::ssize(open) < want) open.push_back(n);
        return open;
    };
    std::vector<int> below = side(-step), above = side(step);
    const int total = std::min(want, int(below.size() + above.size()));
    // Widens the reach until both sides together hold `total`. This ends, because `total` is no
    // more than they contain.
    auto within = [&](const std::vector<int>& one) { return std::min(reach, int(one.size())); };
    while (within(below) + within(above) < total) ++reach;
    below.resize(std::size_t(within(below)));
    above.resize(std::size_t(within(above)));

    // The lower side must make up what the upper lacks: for 3 numbers with 1 above, at least 2
    // come from below.
    const int fewest = std::max(0, total - int(above.size()));
    const int low = rng.between(fewest, std::min(total, int(below.size())));
    below = drawSome(std::move(below), std::size_t(low), rng);
    above = drawSome(std::move(above), std::size_t(total - low), rng);
    below.insert(below.end(), above.begin(), above.end());
    return drawSome(std::move(below), std::size_t(total), rng);
}

void missOneByTen(std::vector<int>& wrong, int right, Range bounds, std::span<const int> banned,
                  int ten) {
    if (right <= ten) return;
    if (std::ranges::any_of(wrong, [&](int n) { return (n - right) % ten == 0; })) return;
    // Moves the first number that can go: for 34, a 31 becomes 24 and a 36 becomes 44. No
    // duplicate arises, since nothing in the list was a multiple of `ten` away. If none can move,
    // the list stays as it is.
    for (int& one : wrong)
        if (const int missed = right + (one < right ? -ten : ten);
            bounds.has(missed) && !contains(banned, missed)) {
            one = missed;
            return;
        }
}

}  // namespace ravoz
