#pragma once

#include "content/pack_content.h"
#include "support/paths.h"

#include <filesystem>
#include <fstream>
#include <string>

namespace ravoz::gallery {

// Copies the content to a new folder, in which every level of the pack begins with this game, and
// with the same again and again.
inline void writeContent(const std::filesystem::path& folder, PackId pack,
                         const std::string& line) {
    const auto content = test::source() / "content";
    std::filesystem::copy(content, folder, std::filesystem::copy_options::recursive);
    const auto levels = std::filesystem::path(packFolder(pack)) / "levels.txt";
    std::ifstream in(content / levels);
    std::ofstream out(folder / levels);
    for (std::string read; std::getline(in, read);) {
        out << read << "\n";
        if (!read.starts_with("level ")) continue;
        for (int time = 0; time < 20; ++time) out << "    " << line << " twice stays\n";
    }
}

}  // namespace ravoz::gallery
