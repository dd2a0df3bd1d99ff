#pragma once

#include <cassert>
#include <cstddef>
#include <cstdint>
#include <random>
#include <span>
#include <utility>

namespace ravoz {

// The game's one source of chance. It is seeded once, at start-up or by a test, and lent to
// whatever draws. The results do not depend on the standard library's distributions, so a
// seed gives the same game everywhere.
class Rng {
public:
    explicit Rng(std::uint64_t seed) : engine_(seed) {}

    // A whole number from `low` to `high`, both included. `low` must not be above `high`.
    int between(int low, int high) {
        assert(low <= high && "the range is empty: are its ends swapped, or did nothing fit?");
        const auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low) + 1;
        return static_cast<int>(low + static_cast<std::int64_t>(below(span)));
    }

    // A real number from 0 up to, but not including, 1.
    double real() { return static_cast<double>(engine_() >> 11) * 0x1.0p-53; }

    double real(double low, double high) { return low + (high - low) * real(); }

    bool coin() { return (engine_() >> 63) != 0; }

    // True once in `n` times on average.
    bool oneIn(int n) {
        assert(n >= 1 && "oneIn takes the odds, not a share");
        return between(1, n) == 1;
    }

    // One of `items`, which must not be empty.
    template <class Container>
    auto& pick(Container& items) {
        assert(!std::empty(items) &&
               "nothing to pick from: drawOne takes a list that may be empty");
        return items[static_cast<std::size_t>(below(std::size(items)))];
    }

    // Puts `items` into a random order; every order is equally likely.
    template <class Container>
    void shuffle(Container& items) {
        for (std::size_t n = std::size(items); n > 1; --n) {
            using std::swap;
            swap(items[n - 1], items[static_cast<std::size_t>(below(n))]);
        }
    }

private:
    std::uint64_t below(std::uint64_t bound) {
        // Values above the last whole multiple of `bound` would favour the low results.
        const std::uint64_t limit = ~std::uint64_t{0} - ~std::uint64_t{0} % bound;
        std::uint64_t value = engine_();
        while (value >= limit) value = engine_();
        return value % bound;
    }

    std::mt19937_64 engine_;
};

}  // namespace ravoz
