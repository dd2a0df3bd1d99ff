#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/calculation.h"
#include "rules/speech.h"

namespace ravoz {

// Numbers that are added, or taken away from the first, and what comes out. A missing number is a
// blank for the child to fill: 3 + _ = 7, 12 - 4 - 5 = _, or _ + _ + _ = 12 where three numbers
// are to be found that add up to 12.
struct Equation {
    Sign sign = Sign::Plus;  // or Minus
    std::vector<std::optional<int>> terms;
    std::optional<int> result;

    // Blanks are counted through from left to right; the result is the last place.
    int places() const { return static_cast<int>(terms.size()) + 1; }
    std::optional<int>& at(int place);
    const std::optional<int>& at(int place) const;
    std::vector<int> blanks() const;

    // Whether it is true when the open blanks are filled with `values`, from left to right.
    bool holdsWith(const std::vector<int>& values) const;

    std::string text() const;  // "3+_=7"
    bool operator==(const Equation&) const = default;
};

// "One plus two is?", "One plus what is three?", and when it is solved "One plus two is three."
Speech speakEquation(const Equation& equation);

}  // namespace ravoz
