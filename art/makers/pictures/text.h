// Text as the makers of SVG need it.
#pragma once

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>

// A number: short, and the same on every machine.
inline std::string num(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.4f", value);
    std::string result = text;
    // The point stops the erasing, so 100 goes from "100.0000" to "100." and then "100". Tiny
    // negative values end as "-0" and become "0".
    result.erase(result.find_last_not_of('0') + 1);
    if (result.back() == '.') result.pop_back();
    return result == "-0" ? "0" : result;
}

// Goes on behind what it put in, so to may contain from. from must not be empty, as that is found
// everywhere.
inline void replaceAll(std::string& text, const std::string& from, const std::string& to) {
    for (std::size_t i = 0; (i = text.find(from, i)) != std::string::npos; i += to.size())
        text.replace(i, from.size(), to);
}

inline std::string readFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    // Tells a missing file from an empty one.
    if (!in) throw std::runtime_error("there is no file " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}
