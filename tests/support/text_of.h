#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

namespace ravoz::test {

// All of a file; nothing of one that is not there.
inline std::string textOf(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

}  // namespace ravoz::test
