// Numbers as SVG text: short, and the same on every machine.
#pragma once

#include <cstdio>
#include <string>

inline std::string num(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.4f", value);
    std::string result = text;
    result.erase(result.find_last_not_of('0') + 1);
    if (result.back() == '.') result.pop_back();
    return result == "-0" ? "0" : result;
}
