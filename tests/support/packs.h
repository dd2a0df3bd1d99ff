#pragma once

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "content/pack_content.h"
#include "support/paths.h"

namespace ravoz::test {

// The packs that have levels to play. The hosts of a pack may stand in its file before that.
inline std::vector<PackId> writtenPacks() {
    std::vector<PackId> packs;
    for (const PackId id : kAllPacks) {
        std::ifstream file(source() / "content" / packFolder(id) / "levels.txt");
        for (std::string line; std::getline(file, line);)
            if (line.find("  says ") != std::string::npos) {
                packs.push_back(id);
                break;
            }
    }
    return packs;
}

}  // namespace ravoz::test
