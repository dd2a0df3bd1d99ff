/*
 * Puts number words together from two tables: below twenty they are read directly, above that a
 * ten and a capitalised unit are joined.
 */
#include "content/tables/number_words.h"

#include <array>
#include <cctype>

namespace ravoz {

namespace {

constexpr std::array kSmall{"zero",    "one",     "two",       "three",    "four",
                            "five",    "six",     "seven",     "eight",    "nine",
                            "ten",     "eleven",  "twelve",    "thirteen", "fourteen",
                            "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
constexpr std::array kTens{"twenty", "thirty",  "forty",  "fifty",
                           "sixty",  "seventy", "eighty", "ninety"};

}  // namespace

// 42 takes kTens[2], "forty", and "two", and gives "fortyTwo". Below 0 and above 100 `at` throws.
std::string numberWord(int number) {
    if (number < 20) return kSmall.at(number);
    if (number == 100) return "oneHundred";
    std::string word = kTens.at(number / 10 - 2);
    if (number % 10 == 0) return word;
    std::string unit = kSmall[number % 10];
    unit[0] = static_cast<char>(std::toupper(unit[0]));
    return word + unit;
}

std::string pluralNumberWord(int number) {
    // From 1 to 20 only these two need more than an added "s".
    if (number == 6) return "sixes";
    if (number == 20) return "twenties";
    return numberWord(number) + "s";
}

}  // namespace ravoz
