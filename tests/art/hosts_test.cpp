// The hosts' pictures fit together: lids lie on eyes, layers share their canvas, and the voice
// calls each host by the name in the table.
#include <SDL_image.h>
#include <doctest/doctest.h>

#include <fstream>
#include <map>
#include <memory>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "support/paths.h"

using namespace ravoz::test;

namespace {

using Row = std::map<std::string, std::string>;

// An empty cell between two tabs is kept, but one after the last tab is not: "a\t\tb" gives three
// cells, "a\t" only one.
std::vector<std::string> cells(const std::string& line) {
    std::vector<std::string> result;
    std::istringstream in(line);
    for (std::string cell; std::getline(in, cell, '\t');) result.push_back(cell);
    return result;
}

std::vector<Row> hosts() {
    std::ifstream file(source() / "art/pictures/hosts/hosts.tsv");
    std::vector<std::string> columns;
    std::vector<Row> rows;
    for (std::string line; std::getline(file, line);) {
        // The first line that is neither blank nor a remark holds the column names; all later ones
        // are hosts.
        if (line.empty() || line[0] == '#') continue;
        auto values = cells(line);
        if (columns.empty()) {
            columns = values;
            continue;
        }
        // A row with too many cells would read past the column names, and one with too few would
        // leave a host without some values.
        REQUIRE_MESSAGE(values.size() == columns.size(), line);
        for (std::size_t i = 0; i < values.size(); ++i) {
            // The first cell opens the row that the other cells are added to.
            if (i == 0) rows.emplace_back();
            rows.back()[columns[i]] = values[i];
        }
    }
    return rows;
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// The picture in double resolution.
Surface load(const std::string& name) {
    auto path = assets() / "Images/UI" / (name + "@2x.png");
    Surface read(IMG_Load(path.c_str()), SDL_FreeSurface);
    REQUIRE_MESSAGE(read, name << ": " << IMG_GetError());
    // In this format the bytes of a pixel lie in the order red, green, blue, alpha on every
    // platform, which is what `at` reads. The picture as it was loaded is freed on return.
    return {SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

struct Pixel {
    int r = 0, g = 0, b = 0, a = 0;
    bool white() const { return r > 250 && g > 250 && b > 250 && a > 250; }
    // Each channel may be up to 5 away from the ink colour, which lets slightly blended pixels
    // count.
    bool ink() const {
        return std::abs(r - 59) < 6 && std::abs(g - 42) < 6 && std::abs(b - 61) < 6;
    }
};

Pixel at(const SDL_Surface& surface, int x, int y) {
    // Beyond the edge everything is transparent, which is neither white nor ink, so callers may
    // look past the border without checking.
    if (x < 0 || y < 0 || x >= surface.w || y >= surface.h) return {};
    // A row can be longer in memory than its pixels, so the step down is `pitch` bytes and not 4 *
    // w.
    auto* p = static_cast<const Uint8*>(surface.pixels) + y * surface.pitch + 4 * x;
    return {p[0], p[1], p[2], p[3]};
}

// Open eyes are dark with a spark of light in them: white with ink on all four sides.
int sparks(const SDL_Surface& picture, const SDL_Rect& box) {
    // Looks along one direction, from the next pixel up to 12 away. Ink has to turn up in all four
    // directions, so white that is open to one side, such as a belly, does not count.
    auto inkWithin = [&](int x, int y, int dx, int dy) {
        for (int i = 1; i <= 12; ++i)
            if (at(picture, x + i * dx, y + i * dy).ink()) return true;
        return false;
    };
    // This counts white pixels, not eyes: one spark gives as many as it covers.
    int found = 0;
    for (int y = box.y; y < box.y + box.h; ++y)
        for (int x = box.x; x < box.x + box.w; ++x)
            found += at(picture, x, y).white() && inkWithin(x, y, 1, 0) && inkWithin(x, y, -1, 0) &&
                     inkWithin(x, y, 0, 1) && inkWithin(x, y, 0, -1);
    return found;
}

// Nothing but air on the outermost pixels.
bool touchesEdge(const SDL_Surface& picture) {
    // Alpha up to 8 is too faint to see and is let through.
    for (int x = 0; x < picture.w; ++x)
        if (at(picture, x, 0).a > 8 || at(picture, x, picture.h - 1).a > 8) return true;
    for (int y = 0; y < picture.h; ++y)
        if (at(picture, 0, y).a > 8 || at(picture, picture.w - 1, y).a > 8) return true;
    return false;
}

void checkSize(const std::string& name, double width, double height) {
    auto picture = load(name);
    // The sizes are given in single resolution, but `load` reads the double one. The inner
    // parentheses are needed because doctest cannot take an && apart.
    CHECK_MESSAGE((picture->w == 2 * width && picture->h == 2 * height),
                  name << " is " << picture->w << " by " << picture->h << " pixels");
}

}  // namespace

TEST_CASE("no two hosts share a name, an animal or a picture") {
    auto table = hosts();
    // The count also fails when the table cannot be read, in which case the loops over the hosts
    // would check nothing.
    CHECK(table.size() == 38);
    for (auto* column : {"key", "name", "animal", "colour", "map", "path"}) {
        // Each column has its own set, so a name may equal an animal, but not another name.
        std::set<std::string> seen;
        for (auto& host : table)
            CHECK_MESSAGE(seen.insert(host[column]).second,
                          host["key"] << ": a second " << column << " " << host[column]);
    }
}

TEST_CASE("the voice calls the hosts by the names of the table") {
    std::map<std::string, std::string> words;
    std::ifstream file(source() / "art/sounds/voices.tsv");
    for (std::string line; std::getline(file, line);)
        if (auto values = cells(line); values.size() > 1) words[values[0]] = values[1];
    // A host named "Momo" has to be spoken as "Momo!". A key without a voice yields an empty text
    // and fails too.
    for (auto& host : hosts()) CHECK(words[host["key"]] == host["name"] + "!");
}

TEST_CASE("a sleeping host's lids hide its open eyes, and a woken one has them open") {
    for (auto& host : hosts()) {
        CAPTURE(host["key"]);
        auto awake = load("selection" + host["map"]), lids = load("eyelids" + host["map"]);
        // The box below is placed from the centre of this canvas, 308 and 254, so any other size
        // would put the lids in the wrong place.
        REQUIRE(awake->w == 616);
        REQUIRE(awake->h == 508);
        double w = 0, h = 0, x = 0, y = 0;
        // The table gives the width and height of the lids and the distance of their centre from
        // that of the picture, all in single resolution.
        std::istringstream(host["lids"]) >> w >> h >> x >> y;
        CHECK(lids->w == 2 * w);
        CHECK(lids->h == 2 * h);
        // Half of the doubled width is w again. With w = 40 and x = 10 the box starts at 308 + 20
        // - 40 = 288 and is 80 wide, so its centre is at 328, which is 2 * 10 right of the middle.
        SDL_Rect box{int(308 + 2 * x - w), int(254 + 2 * y - h), lids->w, lids->h};
        // The open eyes must be found first, or finding none under the lids would prove nothing.
        CHECK(sparks(*awake, box) > 20);
        // Where the lids are cut off by their box, they must look like the skin around them.
        auto asleep = load("selection" + host["map"]);
        // SDL writes the clipped area back into the rectangle it is given, so it gets a copy and
        // `box` stays whole.
        SDL_Rect place = box;
        SDL_BlitSurface(lids.get(), nullptr, asleep.get(), &place);
        int cut = 0;
        // Comparing red alone is enough for a visible seam; up to 24 steps pass as blending.
        auto differ = [&](int px, int py) {
            return std::abs(at(*awake, px, py).r - at(*asleep, px, py).r) > 24;
        };
        // Only the outermost pixels of the box are compared. The corners are counted twice, which
        // does not matter as the sum must be 0.
        for (int px = box.x; px < box.x + box.w; ++px)
            for (int py : {box.y, box.y + box.h - 1}) cut += differ(px, py);
        for (int py = box.y; py < box.y + box.h; ++py)
            for (int px : {box.x, box.x + box.w - 1}) cut += differ(px, py);
        CHECK(cut == 0);
        place = box;
        // The lids go onto the awake picture only now, because the comparison above needed it
        // untouched.
        SDL_BlitSurface(lids.get(), nullptr, awake.get(), &place);
        CHECK(sparks(*awake, box) == 0);
    }
}

TEST_CASE("no host is cut off at the edge of its picture") {
    for (auto& host : hosts())
        for (auto& name : {"selection" + host["map"], "worldIcon" + host["path"]})
            CHECK_MESSAGE(!touchesEdge(*load(name)), host["key"] << " in " << name);
}

TEST_CASE("all layers of a host on the path share its canvas") {
    for (auto& host : hosts()) {
        double w = 0, h = 0;
        std::istringstream(host["size"]) >> w >> h;
        checkSize("worldIcon" + host["path"], w, h);
        // A dash stands for a host without layers of its own; only its icon is checked.
        if (host["faces"] == "-") continue;
        auto stem = "worldIcon" + host["faces"];
        // The empty entry is the plain face, whose name has nothing added.
        for (auto* look : {"", "Smile", "BigSmile", "OpenMouth", "LookLeft", "LookOut", "LookRight",
                           "Lids", "Blink", "Eyebrows", "EyebrowsUp"}) {
            checkSize(stem + look, w, h);
            // Pairs turn to the child when they stand.
            if (host["faces"] == "20" || host["faces"] == "60")
                checkSize(stem + look + "Front", w, h);
            // The title shows the host twice as large, and `checkSize` doubles that again: a size
            // of 50 by 60 asks for a file of 200 by 240 pixels.
            if (host["chooser"] == "yes") checkSize(stem + look + "Title", 2 * w, 2 * h);
        }
    }
}

TEST_CASE("the presenter's eyes close when it blinks") {
    auto head = load("head"), lids = load("eyelids");
    // The lids are centred on the point 280, 268 of the head. `box` keeps the place, as the blit
    // may change the other rectangle.
    SDL_Rect place{256 + 24 - lids->w / 2, 268 - lids->h / 2, lids->w, lids->h}, box = place;
    CHECK(sparks(*head, box) > 20);
    SDL_BlitSurface(lids.get(), nullptr, head.get(), &place);
    CHECK(sparks(*head, box) == 0);
}
