#pragma once

#include <string>

namespace ravoz {

// The name of a number's picture and voice, 0 to 100: "seven", "twentyOne", "oneHundred".
std::string numberWord(int number);

// Many of a number, 1 to 20: "sevens", "twenties".
std::string pluralNumberWord(int number);

}  // namespace ravoz
