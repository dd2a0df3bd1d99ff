#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "rules/rng.h"

namespace ravoz {

// Draws that end. No game draws again until something fits: it lists what fits and takes one
// from the list. When the memory of earlier games rules everything out, the memory gives way.

template <class Items, class T>
bool contains(const Items& items, const T& one) {
    return std::find(std::begin(items), std::end(items), one) != std::end(items);
}

// Whole numbers from `low` to `high`, both included; none when `low` is above `high`.
struct Range {
    int low = 1, high = 10;

    bool has(int n) const { return n >= low && n <= high; }
    bool empty() const { return low > high; }
    int size() const { return empty() ? 0 : high - low + 1; }
    bool operator==(const Range&) const = default;
};

// Whichever of its ends comes first.
inline Range upwards(Range range) {
    return {std::min(range.low, range.high), std::max(range.low, range.high)};
}
inline Range overlap(Range a, Range b) {
    return {std::max(a.low, b.low), std::min(a.high, b.high)};
}
std::vector<int> numbersIn(Range range);
std::vector<int> numbersBut(std::span<const int> leftOut, Range range);
std::string rangeText(Range range);  // "7..10"

// Those of `all` that fit, or all of them where none does: for wishes, not for rules.
template <class T, class Fits>
std::vector<T> preferred(std::vector<T> all, Fits fits) {
    std::vector<T> fitting;
    for (const T& one : all)
        if (fits(one)) fitting.push_back(one);
    return fitting.empty() ? all : fitting;
}

// One of `candidates`; nothing when there are none.
template <class T>
std::optional<T> drawOne(const std::vector<T>& candidates, Rng& rng) {
    if (candidates.empty()) return std::nullopt;
    return rng.pick(candidates);
}

// One of `candidates`, but not `last` unless nothing else is left. The result becomes `last`.
template <class T>
std::optional<T> drawFresh(const std::vector<T>& candidates, std::optional<T>& last, Rng& rng) {
    std::vector<T> fresh;
    for (const T& one : candidates)
        if (one != last) fresh.push_back(one);
    std::optional<T> drawn = drawOne(fresh.empty() ? candidates : fresh, rng);
    if (drawn) last = drawn;
    return drawn;
}

// Up to `count` of `candidates`, each at most once, in random order.
template <class T>
std::vector<T> drawSome(std::vector<T> candidates, std::size_t count, Rng& rng) {
    rng.shuffle(candidates);
    if (candidates.size() > count)
        candidates.erase(candidates.begin() + std::ptrdiff_t(count), candidates.end());
    return candidates;
}

// `count` of both together, about half of them right, and at least one. There must be so many.
std::vector<int> drawHalves(const std::vector<int>& right, const std::vector<int>& wrong, int count,
                            Rng& rng);

// What stands beside `right` on the other cards: up to `want` different numbers, whole steps from
// it, inside `bounds` and not in `banned`, from the `reach` nearest on each side. Where these are
// too few, the reach grows until there are enough or the bounds hold no more. `right` is as often
// the smallest of all as the largest or one between. Numbers in `shown` come only where a side has
// too few others.
std::vector<int> pickNear(int right, int want, int step, int reach, Range bounds,
                          std::span<const int> banned, Rng& rng, std::span<const int> shown = {});

// Lets one of `wrong` be off by ten, or by the step to the next row of a chart, so that the last
// digit alone doesn't tell the answer. It keeps its side of `right`.
void missOneByTen(std::vector<int>& wrong, int right, Range bounds, std::span<const int> banned,
                  int ten = 10);

// Things that are dealt in turn: every one comes once before any comes again, and never the same
// one twice running, unless it is the only one.
template <class T>
class Cycle {
public:
    Cycle() = default;
    explicit Cycle(std::vector<T> items) : items_(std::move(items)), at_(items_.size()) {}

    bool empty() const { return items_.empty(); }
    std::size_t size() const { return items_.size(); }

    // The next one; a new round comes in a new order. There must be at least one.
    const T& next(Rng& rng) {
        assert(!empty() && "nothing comes in turn: was this cycle ever filled?");
        if (at_ == items_.size()) startRound(rng);
        return items_[at_++];
    }

    // The same, but every round comes in the order of the first.
    const T& nextInSameOrder(Rng& rng) {
        if (at_ == items_.size() && started_) at_ = 0;
        return next(rng);
    }

private:
    void startRound(Rng& rng) {
        std::span<T> open = items_;
        if (started_ && items_.size() > 1) {
            // The one that has just come may take any place but the first.
            std::swap(items_.front(), items_[std::size_t(rng.between(0, int(items_.size()) - 2))]);
            open = open.subspan(1);
        }
        rng.shuffle(open);
        started_ = true;
        at_ = 0;
    }

    std::vector<T> items_;
    std::size_t at_ = 0;
    bool started_ = false;
};

// Lets what has been asked rest for a while before it is asked again.
template <class T>
class Resting {
public:
    // One of `candidates`, of which there must be at least one, but none of the last `resting`
    // draws as long as there are others.
    T draw(const std::vector<T>& candidates, Rng& rng, std::size_t resting = 1) {
        assert(!candidates.empty() && "nothing to draw: refuse such a record before it is dealt");
        const std::vector<T> open = rested(candidates, resting);
        const T one = rng.pick(open);
        std::erase(drawn_, one);
        drawn_.push_back(one);
        if (drawn_.size() > kLongest) drawn_.erase(drawn_.begin());
        return one;
    }

    // Every candidate comes once before any comes again.
    T drawInTurn(const std::vector<T>& candidates, Rng& rng) {
        return draw(candidates, rng, candidates.size());
    }

    // Those from which `draw` would choose.
    std::vector<T> rested(std::vector<T> candidates, std::size_t resting = 1) const {
        if (candidates.empty()) return candidates;
        resting = std::min({resting, candidates.size() - 1, drawn_.size()});
        for (std::size_t i = 0; i < resting && candidates.size() > 1; ++i)
            std::erase(candidates, drawn_[drawn_.size() - 1 - i]);
        return candidates;
    }

    std::optional<T> last() const {
        return drawn_.empty() ? std::nullopt : std::optional(drawn_.back());
    }
    void forget() { drawn_.clear(); }

private:
    static constexpr std::size_t kLongest = 40;
    std::vector<T> drawn_;  // each once, the latest last
};

}  // namespace ravoz
