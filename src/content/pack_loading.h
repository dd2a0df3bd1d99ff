#pragma once

#include <filesystem>
#include <vector>

#include "content/pack_content.h"

namespace ravoz {

// Reads a pack from the content folder. Throws ContentError when anything in it is wrong.
PackContent loadPack(const std::filesystem::path& contentFolder, PackId id);

// Reads only who hosts the levels of a pack.
std::vector<LevelEntry> loadHosts(const std::filesystem::path& contentFolder, PackId id);

}  // namespace ravoz
