/*
 * Saves small PNGs and JPEGs with SDL_image, alters their bytes, and checks what the header
 * reader, isHarmless and readPixels make of them. The altered files are put together in strings
 * and written over one path, which has no extension, so that the format must be told from the
 * content. The first case is about the size in the header, the second about what isHarmless lets
 * pass, and the third about lengths that lie.
 */
#include "engine/render/picture_header.h"

#include "engine/render/pixels.h"
#include "support/temporary_folder.h"

#include <SDL_image.h>
#include <doctest/doctest.h>

#include <fstream>

using namespace ravoz;

namespace {

// A grey picture as an editor saves it.
std::string saved(const std::filesystem::path& file, bool jpeg, int w, int h) {
    // Besides handing back the bytes it leaves the file in place, which the first case below
    // relies on.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, w, h, 24, SDL_PIXELFORMAT_RGB24);
    jpeg ? IMG_SaveJPG(surface, file.c_str(), 50) : IMG_SavePNG(surface, file.c_str());
    SDL_FreeSurface(surface);
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

TEST_CASE("a picture is unpacked only when its header says that it fits into memory") {
    const test::TemporaryFolder folder;
    const auto file = folder.path() / "picture";
    struct Case {
        int w, h;
        bool read;
    };
    // Each side is tried alone beyond the limit. The header can still be read then; it is
    // readPixels that must refuse.
    for (const bool jpeg : {false, true})
        for (const auto& [w, h, read] :
             {Case{300, 20, true}, Case{9000, 2, false}, Case{2, 9000, false}}) {
            CAPTURE(jpeg);
            saved(file, jpeg, w, h);
            const auto header = readPictureHeader(file);
            REQUIRE(header);
            CHECK(header->w == w);
            CHECK(header->h == h);
            CHECK(readPixels(file).has_value() == read);
        }
    // The library would draw this one, at a size that no header tells.
    std::ofstream(file) << R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"></svg>)";
    CHECK_FALSE(readPixels(file));
}

TEST_CASE("a stranger's picture may not unpack to more than its size promises") {
    const test::TemporaryFolder folder;
    const auto file = folder.path() / "picture";
    const std::string png = saved(file, false, 124, 56), jpeg = saved(file, true, 124, 56);
    // Puts a chunk right behind the first one, at 33: 8 bytes of signature, then 4 of length, 4 of
    // name, 13 of data and 4 of sum. The new chunk's sum is made up, since isHarmless doesn't
    // check it. In its data the byte behind the zero is the mark that tells a packed iTXt.
    const auto withChunk = [&](const std::string& type, char packed = '\0') {
        std::string text = png;
        const std::string data{'a', '\0', packed, 'd'};
        return text.insert(33, std::string("\0\0\0\4", 4) + type + data + "\1\2\3\4");
    };
    std::string progressive = jpeg, scans = jpeg;
    // Just the frame's marker changes. The header still reads well, so the refusal must come from
    // isSimple.
    progressive[jpeg.find("\xFF\xC0") + 1] = '\xC2';
    // A whole scan header without data: its length of 8 counts itself and the 6 bytes behind it.
    // Five of them go in before the end mark, which exceeds the 4 scans allowed.
    const std::string again("\xFF\xDA\0\x08\1\1\0\0\x3F\0", 10);
    for (int i = 0; i < 5; ++i) scans.insert(jpeg.size() - 2, again);
    struct Case {
        const char* what;
        std::string data;
        bool harmless;
    };
    // The large file is a good PNG with blanks behind its end, so its size alone condemns it. Half
    // a PNG stops after the width, and the height can't be read.
    for (const auto& [what, data, harmless] : {
             Case{"a PNG", png, true},
             Case{"a JPEG", jpeg, true},
             Case{"a PNG that knows its time", withChunk("tIME"), true},
             Case{"a PNG with a text", withChunk("tEXt"), true},
             Case{"a PNG with a packed text", withChunk("zTXt"), false},
             Case{"a PNG with a text of the world", withChunk("iTXt"), true},
             Case{"a PNG with a packed text of the world", withChunk("iTXt", '\1'), false},
             Case{"a progressive JPEG", progressive, false},
             Case{"a JPEG that paints itself again and again", scans, false},
             Case{"a large file", png + std::string(512 << 10, ' '), false},
             Case{"a wide picture", saved(file, false, 1100, 4), false},
             Case{"half a PNG", png.substr(0, 20), false},
             Case{"something else", "GIF89a", false},
         }) {
        CAPTURE(what);
        std::ofstream(file, std::ios::binary) << data;
        CHECK(isHarmless(file) == harmless);
    }
}

TEST_CASE("whatever length a broken picture tells, looking at it ends") {
    const test::TemporaryFolder folder;
    const auto file = folder.path() / "picture";
    const std::string png = saved(file, false, 124, 56), jpeg = saved(file, true, 124, 56);
    // Writes the highest byte first, as both formats do: 4 in 4 bytes becomes 0, 0, 0, 4.
    const auto number = [](std::size_t value, int bytes) {
        std::string text;
        while (bytes-- > 0) text += static_cast<char>(value >> 8 * bytes & 255);
        return text;
    };
    constexpr std::size_t kFirstChunk = 33;
    const std::size_t chunk = png.size() - kFirstChunk;  // that ends with the file
    // With the 12 bytes around the data added, 0xFFFFFFF4 would wrap to 0 in 32 bits, and a walk
    // over the chunks would stand still. A length of chunk + 1 is one too long; chunk ends just
    // with the file, and chunk - 1 leaves one byte, so that no IEND is found.
    for (const std::size_t length :
         {std::size_t{0xFFFFFFF4}, std::size_t{0xFFFFFFFF}, std::size_t{0x80000000},
          std::size_t{0x7FFFFFFF}, chunk + 1, chunk, chunk - 1}) {
        CAPTURE(length);
        std::ofstream(file, std::ios::binary)
            << std::string(png).insert(kFirstChunk, number(length, 4) + "tEXt" + number(0, 4));
        CHECK_FALSE(isHarmless(file));
    }
    // The length includes its own two bytes, so 0 and 1 are impossible. The larger ones lead past
    // the file's end, jpeg.size() + 1 by a single byte.
    for (const std::size_t length :
         {std::size_t{0}, std::size_t{1}, std::size_t{0xFFFF}, jpeg.size() + 1}) {
        CAPTURE(length);
        std::ofstream(file, std::ios::binary)
            << std::string(jpeg).insert(2, "\xFF\xFE" + number(length, 2));
        CHECK_FALSE(isHarmless(file));
    }
    // IEND has no data and so takes 12 bytes. Without it the chunks fit exactly, but the walk runs
    // out before it has seen an end.
    std::ofstream(file, std::ios::binary) << png.substr(0, png.size() - 12);  // without its end
    CHECK_FALSE(isHarmless(file));
}
