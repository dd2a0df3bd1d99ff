#pragma once

#include "audio.h"

#include <filesystem>

namespace sounds {

// What every MP3 encoder of this kind and a plain decoder together put before the first sample. The
// file says so itself, and good decoders take it away again.
constexpr int mp3Lead = 576 + 529;

void writeMp3(const Clip& clip, const std::filesystem::path& file);

}  // namespace sounds
