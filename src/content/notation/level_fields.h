#pragma once

#include "content/content_file.h"
#include "content/level_entry.h"
#include "content/random_level.h"

namespace ravoz {

// "set levelIntroTextSize=18 ...": places and sizes of a level's texts, each by its own name.
void setFields(LevelEntry& level, const ContentFile& file, const Line& line, Mistakes& mistakes);
void setFields(RandomLevelEntry& level, const ContentFile& file, const Line& line,
               Mistakes& mistakes);

}  // namespace ravoz
