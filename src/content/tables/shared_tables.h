#pragma once

#include <filesystem>

#include "content/content_file.h"
#include "content/tables/level_details.h"

namespace ravoz {

// The parts of the shared tables: the pictures, layouts, facts and stories that games deal, the
// grounds with their walks, and what the youngest hosts find there. `pictures` takes the names of
// pictures that are files.
void readImageSets(const std::filesystem::path& contentFolder, ImageSets& sets, Mistakes& mistakes,
                   NamedMedia::Places* pictures = nullptr);
void readGrounds(const std::filesystem::path& contentFolder, LevelDetails& details,
                 Mistakes& mistakes);
void readFinds(const std::filesystem::path& contentFolder, LevelDetails& details,
               Mistakes& mistakes);

}  // namespace ravoz
