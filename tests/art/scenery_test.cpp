// Hosts walk along recorded lines, so the path drawn on each ground of the play scenes must lie
// under its line in content/shared/grounds.txt.
#include <SDL_image.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "support/paths.h"

using namespace ravoz::test;

namespace {

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// The conversion gives every picture four bytes per pixel, which colourAt relies on. The surface
// as loaded is freed on return.
Surface load(const std::string& name) {
    Surface read(IMG_Load((assets() / "Images" / name).c_str()), SDL_FreeSurface);
    REQUIRE_MESSAGE(read, name << ": " << IMG_GetError());
    return {SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

Uint32 colourAt(const SDL_Surface& surface, int x, int y) {
    // The pitch counts bytes and may include padding, so the row is found in bytes before it is
    // read as whole pixels.
    auto* row = static_cast<const Uint8*>(surface.pixels) + y * surface.pitch;
    return reinterpret_cast<const Uint32*>(row)[x];
}

}  // namespace

TEST_CASE("a host that follows a ground's line walks on its path") {
    std::ifstream file(source() / "content/shared/grounds.txt");
    std::map<std::string, std::vector<std::pair<int, int>>> paths;
    std::string line, ground;
    while (std::getline(file, line)) {
        // Takes the word after "ground ": "ground beach 3" gives "beach". Without a second space
        // the length is huge and substr stops at the line's end.
        if (line.starts_with("ground ")) ground = line.substr(7, line.find(' ', 7) - 7);
        std::istringstream words(line);
        int x = 0, y = 0;
        // Reads pairs until one fails, so a line that starts with a word adds none. A ground
        // enters the map only with its first point, hence no path below is empty.
        for (char comma = 0; words >> x >> comma >> y;) paths[ground].emplace_back(x, y);
    }
    CHECK(paths.size() >= 3);
    for (auto& [name, path] : paths) {
        CAPTURE(name);
        auto picture = load("UI/" + name + ".png");
        // Grounds are 840 wide, centred on a screen of 512, and start at height 150.
        std::map<Uint32, int> colours;
        // The shift is (840 - 512) / 2 = 164. Point 100,300 is probed at 264,145 and 264,156, just
        // above and below the line.
        for (auto [x, y] : path)
            for (int foot : {-5, 6}) ++colours[colourAt(*picture, x + 164, y - 150 + foot)];
        // The path's colour is not written down anywhere: the commonest colour under the line is
        // taken for it, and must cover 80 of 100 probes.
        auto most = std::max_element(colours.begin(), colours.end(),
                                     [](auto& a, auto& b) { return a.second < b.second; });
        auto steps = int(path.size()) * 2;
        CHECK_MESSAGE(most->second * 10 >= steps * 8,
                      "only " << most->second << " of " << steps << " steps are on the path");
    }
}
