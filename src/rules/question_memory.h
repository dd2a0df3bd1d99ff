#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "rules/question_kind.h"
#include "rules/question_traits.h"
#include "rules/rng.h"
#include "rules/round.h"

namespace ravoz {

// Lets what has been asked rest for a while before it is asked again.
template <class T>
class Resting {
public:
    // One of `candidates`, of which there must be at least one, but none of the last `resting`
    // draws as long as there are others.
    T draw(const std::vector<T>& candidates, Rng& rng, std::size_t resting = 1) {
        std::vector<T> open = candidates;
        resting = std::min({resting, candidates.size() - 1, drawn_.size()});
        for (std::size_t i = 0; i < resting && open.size() > 1; ++i)
            std::erase(open, drawn_[drawn_.size() - 1 - i]);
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

    std::optional<T> last() const {
        return drawn_.empty() ? std::nullopt : std::optional(drawn_.back());
    }
    void forget() { drawn_.clear(); }

private:
    static constexpr std::size_t kLongest = 40;
    std::vector<T> drawn_;  // each once, the latest last
};

// The coloured shapes that two questions in a row are about.
struct ShapeBoard {
    Things things;
    int colours = 0;
    std::vector<int> counts;  // by category: the colours, then the shapes
};

// What the question games remember of earlier ones, so that they don't ask the same again. One for
// the run, owned by the game.
struct QuestionMemory {
    // The last answer, target or word of each kind.
    std::array<Resting<int>, kKindCount> asked;
    Resting<int>& operator[](Kind kind) { return asked[std::size_t(kind)]; }

    Resting<int> things, groups, fruit;    // what is counted
    Resting<int> shapes, colours, values;  // asked by "Which one is a"
    Resting<int> categories;               // asked by "How many are"
    Resting<int> samples, hiddenSets;
    std::optional<int> storyResult;
    Resting<std::string> odd;
    Resting<int> sizes;
    Resting<int> variants;       // of questions that the record leaves open
    Resting<int> parityNumbers;  // the right cards of "Which one is even"
    Resting<int> rowLengths;
    Resting<int> praise;
    Resting<int> thresholds;  // "greater than 7"; the baskets with such a rule share them
    Resting<int> appleSums, appleDifferences;
    std::array<std::array<Resting<int>, 5>, 2> stories;  // by operation and size

    // The board that the next question of its kind asks about once more.
    std::optional<ShapeBoard> board;

    void startLevel(const QuestionTraits& traits) {
        for (auto& sizes5 : stories)
            for (auto& one : sizes5) one.forget();
        sizes.forget();
        if (traits.categoriesPerLevel) categories.forget();
        board.reset();
    }
};

}  // namespace ravoz
