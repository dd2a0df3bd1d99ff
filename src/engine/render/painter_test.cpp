/*
 * Paints small pictures into a folder, puts them on a stage through a headless engine, and
 * compares the pixels of a screenshot with colours and places worked out by hand. Easel joins
 * these steps: paint writes the files, root gives the stage to fill, and look reads back what was
 * drawn. On the usual screen of 1024 by 768 a unit of the stage is two pixels, so what is placed
 * at 100, 100 is looked for around pixel 200, 200. The last case leaves the stage out and drives a
 * TextureCache on a memory canvas.
 */
#include "engine/render/pixels.h"
#include "engine/render/texture_cache.h"
#include "engine/testing/headless.h"
#include "support/temporary_folder.h"

#include <SDL_image.h>
#include <doctest/doctest.h>
#include <algorithm>

#include <cmath>
#include <fstream>
#include <functional>

using namespace ravoz;

namespace {

// Alpha stands in the highest byte, then red, green and blue, the same order that paint saves and
// the checks compare.
constexpr std::uint32_t red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF, white = 0xFFFFFFFF,
                        black = 0xFF000000, nothing = 0;

// A folder of small pictures, and a screen that shows them.
class Easel {
public:
    explicit Easel(PixelSize screen = {1024, 768}) : screen_(screen) {}

    void paint(const std::string& name, int w, int h,
               const std::function<std::uint32_t(int, int)>& colour) {
        Pixels p(w, h);
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) p.at(x, y) = colour(x, y);
        // The surface borrows the pixels of p instead of copying them, so p has to live until the
        // surface is freed.
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(p.data.data(), w, h, 32, w * 4,
                                                                  SDL_PIXELFORMAT_ARGB8888);
        REQUIRE(IMG_SavePNG(surface, (folder.path() / name).c_str()) == 0);
        SDL_FreeSurface(surface);
    }
    void paint(const std::string& name, std::uint32_t colour) {
        paint(name, 40, 40, [=](int, int) { return colour; });
    }

    // Made at the first call, so that the pictures painted before it are in the folder when the
    // engine starts.
    Headless& game() {
        if (!game_)
            game_ = std::make_unique<Headless>(
                HeadlessOptions{.screen = screen_, .drawing = true, .resources = folder.path()});
        return *game_;
    }
    Group& root() { return game().engine().stage().root(); }

    // The shot goes into the pictures' folder under one name, and the next look writes over it.
    Pixels look() {
        const auto file = folder.path() / "shot.png";
        REQUIRE(game().screenshot(file));
        return *readPixels(file);
    }

    // Declared before game_ and so destroyed after it: the game is gone before its resources are.
    test::TemporaryFolder folder;

private:
    PixelSize screen_;
    std::unique_ptr<Headless> game_;
};

}  // namespace

TEST_CASE("A screenshot shows what stands in front, in its colours") {
    Easel easel;
    easel.paint("red.png", red);
    easel.paint("blue.png", blue);
    easel.root().add<Picture>("blue.png", Size{600, 400}, Vec2{256, 192});
    easel.root().add<Picture>("red.png", Size{100, 100}, Vec2{100, 100})->rotation = 45;
    easel.root().add<Box>(Size{60, 60}, Colour{0, 1, 0}, 30)->place({300, 100});
    const auto ring = easel.root().add<Box>(Size{60, 60}, Colour{0, 1, 0});
    ring->place({400, 100});
    ring->strokeWidth = 5;
    ring->stroke = {0, 0, 0, 1};
    const auto tinted = easel.root().add<Picture>("red.png", Size{40, 40}, Vec2{100, 300});
    tinted->tint = {0, 0, 0, 1};

    const Pixels shot = easel.look();
    CHECK(shot.at(200, 200) == red);
    // Half the diagonal of a square of 200 pixels is 141, so the tip lies at row 200 - 141 = 59.
    CHECK(shot.at(200, 65) == red);    // the upper corner of the turned square
    CHECK(shot.at(110, 110) == blue);  // where its corner would be unturned
    CHECK(shot.at(600, 200) == green);
    // A corner of 30 on a box of 60 makes a circle with a radius of 60 pixels. This point is 55
    // pixels off the middle both ways, about 78 in all, though still within the box's square.
    CHECK(shot.at(545, 145) == blue);  // outside the round corner
    CHECK(shot.at(800, 200) == green);
    // The stroke lies inside the box, whose edge is at 740, 140: one pixel within is black, one
    // pixel without is still the background picture.
    CHECK(shot.at(741, 141) == black);
    CHECK(shot.at(739, 139) == blue);
    CHECK(shot.at(200, 600) == black);
    CHECK(shot.at(0, 0) == blue);
    CHECK(easel.game()->problems().empty());

    // The capture has to be taken before the stage is cleared. Put back in the middle as the only
    // thing there, it must give the same shot to the last bit.
    SUBCASE("and a capture keeps it") {
        const auto kept = easel.game()->stage().capture();
        kept->place({256, 192});
        easel.root().clear();
        easel.root().insert(kept);
        CHECK(easel.look().data == shot.data);
    }
}

TEST_CASE("Transparent surroundings leave no dark rim around a picture") {
    Easel easel;
    // A white ball; the transparent pixels around it are black, as image editors save them.
    easel.paint("ball.png", 64, 64, [](int x, int y) {
        return (x - 32) * (x - 32) + (y - 32) * (y - 32) < 900 ? white : nothing;
    });
    // On white, a rim shows as darkness. Were the colours mixed without regard to alpha, a point
    // halfway between ball and surroundings would be grey 127 at half alpha, and come out near
    // 191. The turn and the odd size and place below make such mixed points.
    easel.game()->stage().background = {1, 1, 1, 1};
    easel.root().add<Picture>("ball.png", Size{100, 100}, Vec2{100, 100})->rotation = 10;
    easel.root().add<Picture>("ball.png", Size{11, 11}, Vec2{300.3, 100.2});
    const Pixels shot = easel.look();
    // The lowest byte is enough, for white darkened by black loses the same in all colours; the
    // few steps up to 255 leave room for rounding.
    CHECK(std::ranges::all_of(shot.data, [](std::uint32_t p) { return (p & 0xFF) > 250; }));
}

TEST_CASE("A mask cuts a picture, by its opaque or by its white part") {
    Easel easel;
    easel.paint("red.png", red);
    // The left half lets through.
    easel.paint("clear.png", 40, 40, [](int x, int) { return x < 20 ? black : nothing; });
    easel.paint("white.png", 40, 40, [](int x, int) { return x < 20 ? white : black; });
    easel.game()->stage().background = {0, 0, 1, 1};
    for (const std::string mask : {"clear.png", "white.png"}) {
        CAPTURE(mask);
        easel.root().clear();
        const auto picture = easel.root().add<Picture>("red.png", Size{100, 100}, Vec2{100, 100});
        // The mask is 40 units wide and its middle is 20 right of the picture's, so it spans
        // pixels 200 to 280, and its left half, which lets through, 200 to 240.
        picture->mask = {mask, {40, 40}, {20, 0}};
        Pixels shot = easel.look();
        CHECK(shot.at(220, 200) == red);   // 10 units right of the middle
        CHECK(shot.at(260, 200) == blue);  // the mask's other half
        CHECK(shot.at(180, 200) == blue);  // beside the mask

        // It turns about its own middle, at pixel 240, 200, and not about the picture's.
        picture->mask.rotation = 90;  // what was left is now above
        shot = easel.look();
        CHECK(shot.at(240, 180) == red);
        CHECK(shot.at(240, 220) == blue);
    }
}

TEST_CASE("Large screens show the double-resolution picture") {
    for (const auto& [screen, expected] :
         {std::pair{PixelSize{512, 384}, red}, {PixelSize{1024, 768}, green}}) {
        // The screen's size is settled when the game is made, so each size takes an Easel of its
        // own. The two files differ in colour alone, which tells the one that was chosen.
        Easel easel(screen);
        easel.paint("card.png", red);
        easel.paint("card@2x.png", green);
        easel.root().add<Picture>("card.png", Size{600, 400}, Vec2{256, 192});
        CHECK(easel.look().at(10, 10) == expected);
    }
}

TEST_CASE("A picture that is missing or broken is named once and can be seen") {
    Easel easel;
    std::ofstream(easel.folder.path() / "broken.png") << "no picture";
    easel.root().add<Picture>("gone.png", Size{100, 100}, Vec2{100, 100});
    easel.root().add<Picture>("broken.png", Size{100, 100}, Vec2{300, 100});
    const Pixels shot = easel.look();
    for (const int x : {110, 510}) {
        int magenta = 0;
        // The row starts 10 pixels inside the picture's left edge. Between a third and two thirds
        // of it must be magenta, so neither an empty place nor a plain patch would pass.
        for (int i = 0; i < 180; ++i) magenta += shot.at(x + i, 110) == 0xFFFF00FF;
        CHECK(magenta > 60);
        CHECK(magenta < 120);
    }
    // A second look, to see that neither file is named again.
    easel.look();
    const std::string folder = easel.folder.path().string();
    const std::vector<std::string> expected{"Picture missing: " + folder + "/gone.png",
                                            "Picture broken: " + folder + "/broken.png"};
    // Both files are read at the same time; either may be told of first.
    std::vector<std::string> problems = easel.game()->problems();
    // Sorted backwards, "missing" comes before "broken", as in the expected list.
    std::ranges::sort(problems, std::greater{});
    CHECK(problems == expected);

    SUBCASE("even when nothing is drawn") {
        Headless blind({.resources = easel.folder.path()});
        blind->stage().root().add<Picture>("gone.png", Size{1, 1});
        blind.pass(1s);
        CHECK(blind->problems() == std::vector{expected[0]});
    }
}

TEST_CASE("What is seen of a mostly transparent picture stands in its place") {
    Easel easel;
    // The dot's middle is at 85, 65, which is 35 right of the picture's middle and 15 below it.
    // The places expected further down follow from this offset.
    easel.paint("dot.png", 100, 100, [](int x, int y) {
        return x >= 80 && x < 90 && y >= 60 && y < 70 ? red : nothing;
    });
    easel.root().add<Picture>("dot.png", Size{100, 100}, Vec2{100, 100});
    easel.root().add<Picture>("dot.png", Size{100, 100}, Vec2{300, 100})->xScale = -1;
    // Half the size makes the offset 17.5, 7.5, and the quarter turn makes that -7.5, 17.5: hence
    // 92.5, 317.5.
    easel.root().add<Picture>("dot.png", Size{50, 50}, Vec2{100, 300})->rotation = 90;
    easel.root().add<Swarm>("dot.png")->items = {{.x = 300, .y = 300, .width = 100, .height = 100}};
    const Pixels shot = easel.look();
    // Averages the middles of the red pixels in a window of 300 by 300 and halves the result, to
    // get from pixels to units. Without any red the division gives no number, and near answers
    // false.
    const auto middleOfRed = [&](int left, int top) {
        Vec2 sum;
        int count = 0;
        for (int y = top; y < top + 300; ++y)
            for (int x = left; x < left + 300; ++x)
                if (shot.at(x, y) == red) sum = sum + Vec2{x + 0.5, y + 0.5}, ++count;
        return sum * (0.5 / count);
    };
    const auto near = [](Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 0.5; };
    CHECK(near(middleOfRed(50, 50), {135, 115}));
    CHECK(near(middleOfRed(450, 50), {265, 115}));
    CHECK(near(middleOfRed(50, 450), {92.5, 317.5}));
    CHECK(near(middleOfRed(450, 450), {335, 315}));
}

TEST_CASE("What is seen through hides nothing, however far it is blown up") {
    Easel easel;
    easel.paint("ground.png", red);
    easel.paint("glass.png", 8, 8, [](int, int) { return 0x800000FF; });
    easel.root().add<Picture>("ground.png", Size{400, 300}, Vec2{250, 190});
    easel.root().add<Picture>("glass.png", Size{360, 280}, Vec2{250, 190});
    // The glass starts at pixel 140, 100, and one of its 8 columns is 90 pixels wide on the
    // screen. A hidden area reckoned too large by a fraction of a column would reach this point
    // and leave the ground unpainted.
    CHECK(easel.look().at(124, 92) == red);  // beside the glass's corner
}

TEST_CASE("All that a picture with holes doesn't hide is painted") {
    // An E whose bars are solid, and a lattice too fine to hide anything.
    const auto solid = [](int x, int y) {
        // Left of 160 stand an upright 50 wide and three bars 43 high, with gaps of 43 between
        // them. To the right are blocks of 5 by 8, parted by gaps of 2 columns and 1 row.
        return x < 160 ? x < 50 || y / 43 % 2 == 0 : x % 7 < 5 && y % 9 < 8;
    };
    Easel easel;
    easel.paint("ground.png", red);
    easel.paint("letter.png", 300, 215, [&](int x, int y) { return solid(x, y) ? blue : nothing; });
    easel.root().add<Picture>("ground.png", Size{400, 300}, Vec2{250, 190});
    easel.root().add<Picture>("letter.png", Size{150, 107.5}, Vec2{250, 190});
    const Pixels shot = easel.look();
    int wrong = 0;
    // The letter is drawn pixel for pixel, 300 by 215. Its left edge is 500 - 150 = 350; its top
    // works out at 272.5 and is expected at row 273, unblended, since a mixed colour counts as
    // wrong.
    for (int y = 0; y < 215; ++y)
        for (int x = 0; x < 300; ++x)
            wrong += shot.at(350 + x, 273 + y) != (solid(x, y) ? blue : red);
    CHECK(wrong == 0);
}

TEST_CASE("The texture cache keeps to its budget and never drops what is in sight") {
    Easel easel;
    for (int i = 0; i < 8; ++i)
        easel.paint(std::to_string(i) + ".png", 100, 100, [=](int x, int) { return red + i + x; });
    const auto canvas = memoryCanvas();
    // In bytes: 100 by 100 pixels of 4 bytes each.
    constexpr std::size_t budget = 100'000, picture = 40'000;
    const std::function<void(const std::string&)> report;
    TextureCache cache(*canvas, Files(easel.folder.path(), {}), budget, true, report);
    const auto show = [&](int number) {
        const TextureCache::Texture* texture = nullptr;
        // While something had to be fetched the frame is gone through again, so the texture handed
        // back is that of the last round.
        do {
            cache.beginFrame();
            texture = cache.picture({.file = std::to_string(number) + ".png"}, {100, 100});
        } while (cache.fetch());
        return texture;
    };
    const auto* ground = show(0);
    // Picture 0 is asked for in each frame and must stay the same texture, while the second one
    // changes every 200 frames, from 1 up to 6. The others thus have long been out of sight when
    // the loop ends.
    for (int frame = 0; frame < 1200; ++frame) {
        REQUIRE(show(0) == ground);
        REQUIRE(show(1 + frame / 200) != nullptr);
        cache.endFrame();
    }
    // The budget counts what is out of sight: two pictures make 80,000 bytes, and a third would
    // make 120,000, over the 100,000 allowed.
    CHECK(cache.bytes() == 4 * picture);  // two in sight, and the two that the budget holds
}
