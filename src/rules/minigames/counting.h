#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/minigames/noun.h"
#include "rules/minigames/prompt.h"
#include "rules/rng.h"

namespace ravoz {

// Both counting games go so far.
inline constexpr int kMostCounted = 10;

// ---- counting by touch ----

// The counts that have come up. One for the level.
struct TouchCounts {
    std::vector<int> prevNumImagesOne;
};

// How many things there are to count: every count of the range once, and then afresh.
Dealt<int> dealTouchCount(const CardOptions& cards, TouchCounts& memory, Rng& rng);

Prompt askHowMany(const Noun& things);

// Which things have been counted. They go by their places in reading order.
class Tally {
public:
    explicit Tally(int things) : counted_(std::size_t(things)) {}

    // The number that the thing gets; nothing when it has one.
    std::optional<int> count(std::size_t thing);

    bool counted(std::size_t thing) const { return counted_[thing]; }
    int total() const { return int(counted_.size()); }
    bool done() const { return sofar_ == total(); }
    // The first thing from `thing` on, and round, that is still to be counted.
    std::size_t openFrom(std::size_t thing) const;

private:
    std::vector<bool> counted_;
    int sofar_ = 0;
};

// ---- the bubble with as many ----

enum class Container { bubble, balloon, cloud };

// The latest answers, the oldest first. One for the run.
struct BubbleAnswers {
    std::vector<int> prevBubbleAnswer;
};

struct BubbleDeal {
    int answer = 1;
    std::vector<int> counts;  // in the containers, all different
    bool which = false;       // a question, not an order
};
Dealt<BubbleDeal> dealBubbles(const CardOptions& cards, BubbleAnswers& memory, Rng& rng);

Prompt askForContainer(const BubbleDeal& deal, Container kind, const Noun& things);

}  // namespace ravoz
