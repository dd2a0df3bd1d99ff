#pragma once

#include "audio.h"

#include <filesystem>

namespace sounds {

// A recorded sound in our own rate, `ratio` times as high and as fast: from a moment in it, in
// milliseconds of the file, and at most for so long.
Samples readRecording(const std::filesystem::path& file, double ratio = 1, double from = 0,
                      double most = 1e6);

}  // namespace sounds
