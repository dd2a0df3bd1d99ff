/*
 * Compares canvases with each other and with colours worked out by hand. The first tests draw into
 * memory or on the offscreen driver and read the pixels back, checking that both canvases agree,
 * that triangles meet exactly and that extreme coordinates do no harm. The later ones look at the
 * window itself: where a frame lands in it, and whether the painter's habit of skipping unseen
 * changes still ends in the right picture and the right number of frames.
 */
#include "engine/render/canvas.h"
#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"
#include "engine/testing/headless.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <random>

using namespace ravoz;

namespace {

constexpr std::uint32_t kBlack = 0xFF000000;

// The greatest gap in any one of red, green and blue; alpha is left out. 0xFF808080 and 0xFF828180
// differ by 2.
int difference(std::uint32_t a, std::uint32_t b) {
    int most = 0;
    for (const int shift : {0, 8, 16})
        most = std::max(most, std::abs(int(a >> shift & 255) - int(b >> shift & 255)));
    return most;
}

// Something of all that the game does with pictures, texts and shapes.
Pixels busyScene(std::unique_ptr<Canvas> canvas, PixelSize screen) {
    REQUIRE(canvas);
    Headless world({.screen = screen,
                    .painter = paintOffscreen(std::move(canvas), Files(test::assets(), {}))});
    Group& root = world->stage().root();
    const auto put = [&](const std::string& name, Size size, Vec2 place) {
        return root.add<Picture>("Images/UI/" + name + ".png", size, place);
    };
    put("bgWideTitle", {840, 384}, {256, 192});
    put("bgWide3", {840, 384}, {256, 192})->alpha = 0.6;
    put("selection2", {308, 254}, {20, 130});  // over the edge
    put("selection4", {308, 254}, {470, 340})->rotation = 33;
    put("selection6", {154, 127}, {300, 80})->xScale = -1;
    put("z", {140, 125}, {200, 200})->tint = {1, 0.5, 0.1, 0.7};  // blown up
    root.add<Swarm>("Images/Particles/star.png")->items = {
        {.x = 420, .y = 40, .width = 31, .height = 17, .rotation = 200, .alpha = 0.5}};
    root.add<Box>(Size{160, 60}, Colour{0, 0.3, 0.5, 0.78}, 24)->place({130.2, 330.7});
    root.add<Text>("12 + 7", Text::Style{.font = "Fredoka-SemiBold", .size = 33}, Vec2{130, 330},
                   Colour{1, 1, 1});
    // Taken before the copy is put on the stage, so the copy doesn't contain itself. This brings
    // capturing and drawing a captured image into the comparison.
    const auto copy = world->stage().capture(0.5);
    copy->place({400, 170});
    copy->scale(0.3);
    root.insert(copy);

    const test::TemporaryFolder folder;
    REQUIRE(world.screenshot(folder.path() / "shot.png"));
    CHECK(world->problems().empty());
    return *readPixels(folder.path() / "shot.png");
}

// Counts the frames that reach the screen.
class CountingCanvas : public Canvas {
public:
    explicit CountingCanvas(int& shown) : shown_(shown) {}
    std::unique_ptr<Image> keep(Pixels) override { return nullptr; }
    void show(const Frame&, const Region&) override { ++shown_; }
    std::unique_ptr<Image> capture(const Frame&, PixelSize) override { return nullptr; }
    Pixels read(const Frame&) override { return {}; }

private:
    int& shown_;
};

}  // namespace

TEST_CASE("A frame looks the same with a graphics card and without") {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // It stays to the end: a driver that is unloaded leaves memory behind, and the sanitizer tells.
    static const Window& window = *new Window("Test", {16, 16});
    // The larger screen is painted in bands.
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1917, 1081}}) {
        CAPTURE(screen.w);
        const Pixels onGpu = busyScene(gpuCanvas(window.handle()), screen);
        const Pixels inMemory = busyScene(memoryCanvas(), screen);
        REQUIRE(onGpu.data.size() == inMemory.data.size());
        // Counts pixels with a colour more than 6 of 255 steps apart, which leaves room for the
        // two ways of rounding when blending and smoothing.
        int unlike = 0;
        for (std::size_t i = 0; i < onGpu.data.size(); ++i)
            unlike += difference(onGpu.data[i], inMemory.data[i]) > 6;
        CHECK(unlike < 20);  // a pixel whose middle lies just on a side may go either way
    }
}

TEST_CASE("Triangles that share a side leave no seam and paint no pixel twice") {
    const auto canvas = memoryCanvas();
    // A fixed seed, so that every run tries the same triangles.
    std::mt19937 random(3);
    // On a grid of half pixels many sides go through the middles of pixels.
    const auto inside = [&] { return std::uniform_int_distribution(1, 59)(random) / 2.0; };
    for (int round = 0; round < 200; ++round) {
        Frame frame{.size = {30, 30}, .background = kBlack};
        const SDL_Color veil{255, 255, 255, 128};
        frame.mesh.use(nullptr);
        // Vertex 0, the hub of a fan. The eight around it lie outside the 30 by 30 frame, so
        // together the triangles cover every pixel.
        const int middle = frame.mesh.vertex({inside(), inside()}, veil);
        for (const Vec2 rim : {Vec2{-3, -3},
                               {inside(), -3},
                               {33, -3},
                               {33, inside()},
                               {33, 33},
                               {inside(), 33},
                               {-3, 33},
                               {-3, inside()}})
            frame.mesh.vertex(rim, veil);
        // The remainder closes the ring: the last triangle joins vertex 8 to vertex 1.
        for (int i = 0; i < 8; ++i) frame.mesh.triangle(middle, 1 + i, 1 + (i + 1) % 8);
        // White at 128 of 255 over black gives 0x80. A pixel left out would stay black and one
        // painted twice would be near 0xC0, so a single wrong pixel is found.
        REQUIRE(std::ranges::all_of(canvas->read(frame).data, [](std::uint32_t pixel) {
            return difference(pixel, 0xFF808080) <= 1;
        }));
    }
}

TEST_CASE("The smallest pictures can be drawn at the wildest places") {
    constexpr std::uint32_t green = 0xFF00FF00;
    constexpr double far = std::numeric_limits<double>::infinity();
    const auto canvas = memoryCanvas();
    for (const PixelSize size : {PixelSize{1, 1}, {1, 5}, {5, 1}, {2, 2}}) {
        Pixels plain(size.w, size.h);
        std::ranges::fill(plain.data, green);
        const auto image = canvas->keep(plain);
        for (const auto& [reach, expected] : {std::pair{20.0, green},
                                              {1e7, green},
                                              {1e-30, kBlack},
                                              {far, kBlack},
                                              {far - far, kBlack}}) {
            CAPTURE(reach);
            Frame frame{.size = {7, 5}, .background = kBlack};
            frame.mesh.use(image.get());
            // A square on its tip around the frame's top left corner. At 20 it takes in everything
            // up to x + y = 20, more than the 7 by 5 pixels need; at 1e-30 it reaches the middle
            // of none. Infinity, and infinity less itself, which is no number, must draw nothing.
            const std::array<Vec2, 4> turned{{{0, -reach}, {reach, 0}, {0, reach}, {-reach, 0}}};
            frame.mesh.quad(turned, {255, 255, 255, 255});
            CHECK(canvas->read(frame).data == std::vector(35, expected));
        }
    }
}

TEST_CASE("A window shows a frame in its middle, and what fits of one that is too large") {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const Window window("Test", {40, 20});
    const auto canvas = memoryCanvas(window.handle());
    REQUIRE(canvas);
    const auto shown = [&](PixelSize size) {
        Frame frame{.size = size, .background = 0xFF0000FF};
        frame.mesh.use(nullptr);
        frame.mesh.quad(std::array<Vec2, 4>{{{-99, -99}, {99, -99}, {99, 99}, {-99, 99}}},
                        {255, 0, 0, 255});
        canvas->show(frame, Region::all(size));
        const Pixels pixels = fromSurface(*SDL_GetWindowSurface(window.handle()));
        std::string row;
        // Every fourth pixel of a middle row, ten in all. A frame 24 wide leaves (40 - 24) / 2 = 8
        // pixels at either side, so two samples of background, six of red and two more of
        // background.
        for (int x = 0; x < pixels.w; x += 4) row += pixels.at(x, 10) == 0xFFFF0000 ? 'r' : '-';
        return row;
    };
    CHECK(shown({90, 90}) == "rrrrrrrrrr");
    CHECK(shown({24, 20}) == "--rrrrrr--");
}

TEST_CASE("What has faded in slowly lets nothing shine through") {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const Window window("Test", {200, 200});
    Headless world(
        {.screen = {200, 200},
         .painter = paintWindow(memoryCanvas(window.handle()), Files(test::assets(), {})),
         .frame = [](Engine& engine) { engine.step(), engine.draw(); }});
    Group& root = world->stage().root();
    const auto picture = root.add<Picture>("Images/UI/z.png", Size{384, 384}, Vec2{256, 192});
    const auto middle = [&] {
        world.pass(1s);
        return fromSurface(*SDL_GetWindowSurface(window.handle())).at(100, 100);
    };
    const auto expected = middle();
    picture->alpha = 0.9;
    CHECK(middle() != expected);
    // Each step changes the colour by about half of one of its 255 levels, too little to be seen
    // by itself. Their sum must still reach the window, so the end is compared exactly with the
    // picture that never faded.
    for (picture->alpha = 0.99; picture->alpha < 1; picture->alpha += 0.002) world.pass(100ms);
    picture->alpha = 1;
    CHECK(middle() == expected);
}

TEST_CASE("The faster things move, the more frames are shown") {
    // Declared before the world, whose canvas counts into it by reference.
    int shown = 0;
    Headless world(
        {.painter = paintWindow(std::make_unique<CountingCanvas>(shown), Files(test::assets(), {})),
         .frame = [](Engine& engine) { engine.step(), engine.draw(); }});
    const auto drifting = world->stage().root().add<Box>(Size{60, 60}, Colour{0, 1, 0});
    drifting->place({100, 100});
    Scope scope(world.engine());
    double step = 0;
    scope.eachFrame([&] { drifting->x += step; });
    world.pass(1s);
    // In units, of two pixels. What hardly moves is shown when it has come far enough to be seen.
    for (const auto& [speed, frames] :
         {std::pair{0.0, 0}, {0.05, 10}, {0.12, 20}, {0.5, 30}, {1.0, 60}, {0.12, 20}}) {
        CAPTURE(speed);
        step = speed;
        // Lets the painter take up the new pace before the count starts.
        world.pass(100ms);
        shown = 0;
        world.pass(1s);
        CHECK(std::abs(shown - frames) <= 1);
    }
}
