#include "engine/render/picture_header.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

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

// ---- What a stranger's picture may hold

constexpr std::uintmax_t kLargestFile = 512 << 10;
constexpr std::uint32_t kLongestSide = 1024;
constexpr int kMostScans = 4;  // one for each part of a colour

std::uint32_t numberAt(std::string_view data, std::size_t at, std::size_t bytes) {
    std::uint32_t value = 0;
    for (const char c : data.substr(std::min(at, data.size()), bytes))
        value = value << 8 | static_cast<std::uint8_t>(c);
    return value;
}

// A plain text is no longer than its file; a packed one may fill the memory.
bool hasPackedTexts(std::string_view png) {
    for (std::size_t at = 8; at + 8 <= png.size(); at += 12 + numberAt(png, at, 4)) {
        const std::string_view chunk = png.substr(at + 4, 4), text = png.substr(at + 8);
        const std::size_t packed = text.find('\0') + 1;  // a mark behind the text's name
        if (chunk == "zTXt" || (chunk == "iTXt" && numberAt(text, packed, 1) != 0)) return true;
    }
    return false;
}

// In the data of a scan 0xFF is followed by 0, or by a mark to start afresh at.
bool isSimple(std::string_view jpeg) {
    int scans = 0;
    for (std::size_t at = 2; at + 1 < jpeg.size();) {
        const std::uint32_t marker = numberAt(jpeg, at + 1, 1);
        const bool inScan = marker <= 1 || (marker >= 0xD0 && marker <= 0xD7);
        if (numberAt(jpeg, at, 1) != 0xFF || marker == 0xFF) {
            ++at;
        } else if (inScan) {
            at += 2;
        } else {
            const bool frame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 &&
                               marker != 0xC8 && marker != 0xCC;
            if (frame && marker > 0xC1) return false;
            if (marker == 0xDA && ++scans > kMostScans) return false;
            if (marker == 0xD9) break;  // the end
            at += 2 + numberAt(jpeg, at + 2, 2);
        }
    }
    return true;
}

}  // namespace

bool isHarmless(const std::filesystem::path& file) {
    std::error_code error;
    if (std::filesystem::file_size(file, error) > kLargestFile || error) return false;
    const auto header = readPictureHeader(file);
    if (!header || std::max(header->w, header->h) > kLongestSide) return false;
    std::ifstream in(file, std::ios::binary);
    const std::string data(std::istreambuf_iterator<char>(in), {});
    return data.starts_with("\x89P") ? !hasPackedTexts(data) : isSimple(data);
}

std::optional<PictureHeader> readPictureHeader(const std::filesystem::path& file) {
    constexpr std::uint32_t kPng = 0x8950, kJpeg = 0xFFD8;
    std::ifstream in(file, std::ios::binary);
    const std::uint32_t start = number(in, 2);
    const auto header = start == kPng ? ofPng(in) : start == kJpeg ? ofJpeg(in) : std::nullopt;
    return in ? header : std::nullopt;
}

}  // namespace ravoz
