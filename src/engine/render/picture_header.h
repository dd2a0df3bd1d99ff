#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

namespace ravoz {

// What a picture's file says of its size, before anything of it is unpacked.
struct PictureHeader {
    std::uint32_t w = 0, h = 0;
};

// Nothing unless the file is a PNG or a JPEG.
std::optional<PictureHeader> readPictureHeader(const std::filesystem::path& file);

// Whether a picture that a stranger has made unpacks to what its size promises, and as fast: a
// small PNG without packed texts, or a small JPEG that isn't progressive. Such texts may fill the
// memory, and a progressive picture take minutes.
bool isHarmless(const std::filesystem::path& file);

}  // namespace ravoz
