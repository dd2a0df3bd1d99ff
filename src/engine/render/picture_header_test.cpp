#include "engine/render/picture_header.h"

#include "engine/render/pixels.h"
#include "support/temporary_folder.h"

#include <SDL_image.h>
#include <doctest/doctest.h>

#include <fstream>

using namespace ravoz;

TEST_CASE("a picture is unpacked only when its header says that it fits into memory") {
    const test::TemporaryFolder folder;
    const auto file = folder.path() / "picture";
    struct Case {
        int w, h;
        bool read;
    };
    for (const bool jpeg : {false, true})
        for (const auto& [w, h, read] :
             {Case{300, 20, true}, Case{9000, 2, false}, Case{2, 9000, false}}) {
            CAPTURE(jpeg);
            SDL_Surface* surface =
                SDL_CreateRGBSurfaceWithFormat(0, w, h, 24, SDL_PIXELFORMAT_RGB24);
            jpeg ? IMG_SaveJPG(surface, file.c_str(), 50) : IMG_SavePNG(surface, file.c_str());
            SDL_FreeSurface(surface);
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
