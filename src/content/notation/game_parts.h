#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "rules/calculation.h"
#include "rules/draw.h"

namespace ravoz {

using Reasons = std::vector<std::string>;  // why a line cannot be used

// No number of a line is larger, so no deal runs out of memory or over the largest int.
inline constexpr int kLargestWritten = 1000;

// A game line taken apart. "step+10 10-90 /3" has the code "step" with "+10" behind it, the range
// 10 to 90 and three cards.
struct GameParts {
    std::string code, suffix, kind;
    std::optional<Range> range, in;
    std::optional<int> count, extra, by;
    std::optional<Range> steps;  // "10&100": across and down
    bool down = false, grow = false, dotnum = false, rnd = false, stays = false, twice = false;
    Regroup regroup{};
    std::vector<std::pair<std::string, std::string>> fields;

    int low() const { return range ? range->low : 0; }
    int high() const { return range ? range->high : 0; }
};

// Takes "step+10 10-90 /3" apart at its blanks; the whole first word is its code.
GameParts takeApart(std::string_view text, Reasons& reasons);

// Words, where quotes hold several together.
std::vector<std::string> quotedWords(std::string_view text);
// Why they hold nothing together; "" when they do.
std::string faultOfQuotes(std::string_view text);

// "cards.scale=0.9" sets a field; "num=group" doesn't.
std::optional<std::pair<std::string, std::string>> assignment(const std::string& word);

// A whole number from 0 to kLargestWritten, and nothing else.
std::optional<int> smallNumber(std::string_view text);

// "+", "-", "×" or "÷"; of "±" comes no sign, for either may be drawn. False: it is none of them.
bool readSign(std::string_view text, std::optional<Sign>& sign);
// The same, but only what adds or takes away.
bool readPlusMinus(std::string_view text, std::optional<Sign>& sign);

// An equation such as "a+?=c" or "a-b-c=?".
struct EquationForm {
    std::optional<Sign> sign;  // absent: plus or minus
    std::vector<bool> blanks;  // the terms, then the result

    static std::optional<EquationForm> from(std::string_view text);
    int numBlanks() const;
};

}  // namespace ravoz
