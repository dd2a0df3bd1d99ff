#pragma once

#include <set>
#include <string>

#include "content/pack_content.h"
#include "content/tables/level_details.h"

namespace ravoz {

// The pictures and voices that content names: "Images/" + picture + ".png" and "Audio/" + voice +
// ".mp3". The tests hold them against what is built.
struct UsedFiles {
    std::set<std::string> pictures, voices;
};
UsedFiles usedFiles(const LevelDetails& details);
UsedFiles usedFiles(const PackContent& pack);

}  // namespace ravoz
