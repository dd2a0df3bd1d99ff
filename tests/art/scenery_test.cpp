// Hosts walk along recorded lines, so the path drawn on each ground of the play scenes must lie
// under its line in paths.tsv.
#include <SDL_image.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>
#include <sstream>
#include <string>

#include "support/paths.h"

using namespace ravoz::test;

namespace {

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

Surface load(const std::string& name) {
    Surface read(IMG_Load((assets() / "Images" / name).c_str()), SDL_FreeSurface);
    REQUIRE_MESSAGE(read, name << ": " << IMG_GetError());
    return {SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

Uint32 colourAt(const SDL_Surface& surface, int x, int y) {
    auto* row = static_cast<const Uint8*>(surface.pixels) + y * surface.pitch;
    return reinterpret_cast<const Uint32*>(row)[x];
}

}  // namespace

TEST_CASE("a host that follows a ground's line walks on its path") {
    std::ifstream file(source() / "art/pictures/scenery/paths.tsv");
    std::string line;
    std::getline(file, line);
    int grounds = 0;
    for (; std::getline(file, line); ++grounds) {
        std::istringstream words(line);
        std::string name, world, point;
        words >> name >> world;
        CAPTURE(name);
        auto picture = load("UI/" + name + ".png");
        // Grounds are 840 wide, centred on a screen of 512, and start at height 150.
        std::map<Uint32, int> colours;
        int looked = 0;
        while (words >> point) {
            int x = std::stoi(point), y = std::stoi(point.substr(point.find(',') + 1));
            for (int foot : {-5, 6}) {
                ++colours[colourAt(*picture, x + 164, y - 150 + foot)];
                ++looked;
            }
        }
        REQUIRE(looked > 50);
        auto most = std::max_element(colours.begin(), colours.end(),
                                     [](auto& a, auto& b) { return a.second < b.second; });
        CHECK_MESSAGE(most->second * 10 >= looked * 8,
                      "only " << most->second << " of " << looked << " steps are on the path");
    }
    CHECK(grounds >= 6);
}
