/*
 * Reads the number words that the gate shows and turns them into digits, so that a test can type
 * them. Without such a text there are no digits.
 */
#pragma once

#include "engine/testing/headless.h"

#include <algorithm>
#include <array>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

namespace ravoz::test {

// The digits that the parental gate asks for in words.
inline std::vector<int> askedAtGate(Headless& world) {
    constexpr std::array words{"ZERO", "ONE", "TWO",   "THREE", "FOUR",
                               "FIVE", "SIX", "SEVEN", "EIGHT", "NINE"};
    const auto text = std::dynamic_pointer_cast<Text>(world.find("gateNumberWords"));
    std::istringstream asked(text ? text->text() : "");
    std::vector<int> digits;
    // A word's place in the list is its digit: "SEVEN" gives 7. An unknown word gives 10.
    for (std::string word; asked >> word;)
        digits.push_back(int(std::ranges::find(words, word) - words.begin()));
    return digits;
}

}  // namespace ravoz::test
