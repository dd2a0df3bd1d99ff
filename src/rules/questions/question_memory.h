#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "rules/draw.h"
#include "rules/question_traits.h"
#include "rules/questions/question_kind.h"
#include "rules/questions/question_round.h"
#include "rules/rng.h"

namespace ravoz {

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
    std::array<Resting<int>, kCountOf<QuestionKind>> asked;
    Resting<int>& operator[](QuestionKind kind) { return asked[std::size_t(kind)]; }

    Resting<int> things, groups, fruit;    // what is counted
    Resting<int> shapes, colours, values;  // asked by "Which one is a"
    Resting<std::string> categories;       // asked by "How many are"
    Resting<int> samples, hiddenSets;
    std::optional<int> hiddenSet;  // the last of this level, where they come in turn
    std::optional<int> storyResult;
    Resting<std::string> odd;
    Resting<int> sizes;
    Resting<int> appleWays;  // more, or fewer
    std::array<Resting<int>, 2> appleTargets;
    Resting<int> parityNumbers;  // the right cards of "Which one is even"
    Resting<int> rowLengths;
    Resting<int> patternPictures;
    Resting<int> praise;
    Resting<int> thresholds;  // "greater than 7"; the baskets with such a rule share them
    std::array<std::array<Resting<int>, 5>, 2> stories;  // by operation and size

    // The board that the next question of its kind asks about once more.
    std::optional<ShapeBoard> board;

    void startLevel(const QuestionTraits& traits) {
        for (auto& sizes5 : stories)
            for (auto& one : sizes5) one.forget();
        sizes.forget();
        hiddenSet.reset();
        praise.forget();
        if (traits.categoriesPerLevel) categories.forget();
        board.reset();
    }
};

}  // namespace ravoz
