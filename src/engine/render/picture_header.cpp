#include "engine/render/picture_header.h"

#include <algorithm>
#include <fstream>
#include <sstream>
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

std::optional<PictureHeader> headerOf(std::istream& in) {
    constexpr std::uint32_t kPng = 0x8950, kJpeg = 0xFFD8;
    const std::uint32_t start = number(in, 2);
    const auto header = start == kPng ? ofPng(in) : start == kJpeg ? ofJpeg(in) : std::nullopt;
    return in ? header : std::nullopt;
}

// ---- What a stranger's picture may hold

constexpr std::uintmax_t kLargestFile = 512 << 10;
constexpr std::uint32_t kLongestSide = 1024;
constexpr int kMostScans = 4;  // one for each part of a colour

std::size_t numberAt(std::string_view data, std::size_t at, std::size_t bytes) {
    std::size_t value = 0;
    for (const char c : data.substr(std::min(at, data.size()), bytes))
        value = value << 8 | static_cast<std::uint8_t>(c);
    return value;
}

// A plain text is no longer than its file; a packed one may fill the memory.
bool isPackedText(std::string_view chunk, std::string_view data) {
    const std::size_t packed = data.find('\0') + 1;  // a mark behind the text's name
    return chunk == "zTXt" || (chunk == "iTXt" && numberAt(data, packed, 1) != 0);
}

// Its chunks follow each other to the last one: who unpacks it would look for that beyond the
// file's end, and never stop. Each has a length, a name of 4 letters, its data and a sum of 4
// bytes.
bool isWholeAndPlain(std::string_view png) {
    constexpr std::size_t kAround = 12;
    for (std::string_view rest = png.substr(8); rest.size() >= kAround;) {
        const std::size_t length = numberAt(rest, 0, 4);
        const std::string_view chunk = rest.substr(4, 4);
        if (length > rest.size() - kAround || isPackedText(chunk, rest.substr(8, length)))
            return false;
        if (chunk == "IEND") return true;
        rest.remove_prefix(kAround + length);
    }
    return false;
}

// In the data of a scan 0xFF is followed by 0, or by a mark to start afresh at. Behind any other
// mark stands the length of its segment, with the two bytes that say it.
bool isSimple(std::string_view jpeg) {
    int scans = 0;
    for (std::string_view rest = jpeg.substr(2); rest.size() > 1;) {
        const std::size_t marker = numberAt(rest, 1, 1);
        const bool inScan = marker <= 1 || (marker >= 0xD0 && marker <= 0xD7);
        if (numberAt(rest, 0, 1) != 0xFF || marker == 0xFF) {
            rest.remove_prefix(1);
        } else if (inScan) {
            rest.remove_prefix(2);
        } else {
            const bool frame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 &&
                               marker != 0xC8 && marker != 0xCC;
            if (frame && marker > 0xC1) return false;
            if (marker == 0xDA && ++scans > kMostScans) return false;
            if (marker == 0xD9) break;  // the end
            rest.remove_prefix(2);
            const std::size_t length = numberAt(rest, 0, 2);
            if (length < 2 || length > rest.size()) return false;
            rest.remove_prefix(length);
        }
    }
    return true;
}

}  // namespace

bool isHarmless(const std::filesystem::path& file) {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(file, error);
    if (error || size > kLargestFile) return false;
    std::string data(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(data.data(), std::ssize(data))) return false;
    std::istringstream in(data);
    const auto header = headerOf(in);
    if (!header || std::max(header->w, header->h) > kLongestSide) return false;
    return data.starts_with("\x89P") ? isWholeAndPlain(data) : isSimple(data);
}

std::optional<PictureHeader> readPictureHeader(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return headerOf(in);
}

}  // namespace ravoz
