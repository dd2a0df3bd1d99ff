#include "engine/render/picture_header.h"

#include <fstream>

namespace ravoz {

namespace {

// Both formats write the highest byte first.
std::uint32_t number(std::istream& in, int bytes) {
    std::uint32_t value = 0;
    while (bytes-- > 0) value = value << 8 | static_cast<std::uint8_t>(in.get());
    return value;
}

std::optional<PictureHeader> ofPng(std::istream& in) {
    constexpr std::uint32_t kFirstChunk = 0x49484452;  // "IHDR"
    if (number(in.seekg(12), 4) != kFirstChunk) return std::nullopt;
    return PictureHeader{number(in, 4), number(in, 4)};
}

// Segments with a marker and a length follow each other, until one starts the frame.
std::optional<PictureHeader> ofJpeg(std::istream& in) {
    while (in.get() == 0xFF) {
        const int marker = in.get();
        const std::uint32_t length = number(in, 2);
        if (marker >= 0xC0 && marker <= 0xC2) {
            const std::uint32_t h = number(in.ignore(), 2);
            return PictureHeader{number(in, 2), h};
        }
        const bool tableOrNote = marker == 0xC4 || (marker >= 0xDB && marker <= 0xFE);
        if (!tableOrNote || length < 2) break;
        in.ignore(length - 2);
    }
    return std::nullopt;
}

}  // namespace

std::optional<PictureHeader> readPictureHeader(const std::filesystem::path& file) {
    constexpr std::uint32_t kPng = 0x8950, kJpeg = 0xFFD8;
    std::ifstream in(file, std::ios::binary);
    const std::uint32_t start = number(in, 2);
    const auto header = start == kPng ? ofPng(in) : start == kJpeg ? ofJpeg(in) : std::nullopt;
    return in ? header : std::nullopt;
}

}  // namespace ravoz
