// frame-bench [frames]: how long one busy frame takes at 1024 by 768, and how fast ten minutes of
// it pass when nothing is drawn.
#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"
#include "engine/testing/headless.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <iomanip>
#include <iostream>

using namespace ravoz;

namespace {

// The busy picture, built under whatever root it is given: once for the window and once for the
// run without drawing, so that both do the same work.
struct Scene {
    explicit Scene(Group& root) {
        root.add<Picture>("Images/UI/bgWideTitle.png", Size{840, 384}, Vec2{256, 192});
        dots = root.add<Swarm>("Images/Particles/dot2.png");
        // 40 columns and 16 rows. Dot 41 is the second of the second row, at -156, 28; i / 40
        // divides whole numbers before the factor makes it a double.
        for (int i = 0; i < 640; ++i)
            dots->items.push_back(
                {.x = -194 + i % 40 * 38.0, .y = i / 40 * 28.0, .width = 14, .height = 14});
        for (int i = 0; i < 20; ++i)
            cards.push_back(root.add<Picture>("Images/" + std::to_string(i % 10) + "Digit.png",
                                              Size{74.75, 90.85},
                                              Vec2{56 + i % 5 * 100.0, 50 + i / 5 * 94.0}));
        particles = root.add<Swarm>("Images/Particles/star.png");
        particles->items.resize(80);
    }

    // Dots and cards move on from where they are, while the particles are placed anew from the
    // frame number alone.
    void move(int frame) {
        for (auto& dot : dots->items) dot.x -= 0.13, dot.y -= 0.0958;
        for (const auto& card : cards) card->rotation += 0.7;
        for (std::size_t i = 0; i < particles->items.size(); ++i) {
            // Each particle flies for 2 units of time and starts over, 0.37 apart from its
            // neighbour. At frame 60 the particle 3 has 1 + 1.11, which wraps to 0.11, so it is
            // near the centre and almost opaque. Its index also serves as its angle in radians.
            const double t = std::fmod(frame / 60.0 + static_cast<double>(i) * 0.37, 2);
            particles->items[i] = {.x = 256 + 140 * t * std::cos(double(i)),
                                   .y = 192 + 140 * t * std::sin(double(i)),
                                   .width = 16,
                                   .height = 16,
                                   .rotation = 200 * t,
                                   .alpha = 1 - t / 2};
        }
    }

    std::shared_ptr<Swarm> dots, particles;
    std::vector<std::shared_ptr<Picture>> cards;
};

}  // namespace

int main(int count, char** arguments) {
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point start) { return Millis(Clock::now() - start).count(); };
    // Taken first of all, so that "first picture" includes opening the window, building the engine
    // and filling the scene.
    const auto start = Clock::now();
    // Text that is no number becomes 0 and leads to the usage line.
    const int frames = count > 1 ? std::atoi(arguments[1]) : 600;
    if (frames <= 0) {
        std::cout << "frame-bench [frames]: times one busy frame at 1024 by 768\n";
        return 1;
    }

    SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
    const Window window("frame-bench", {1024, 768});
    auto canvas = window.canvas();
    if (!canvas) {
        std::cerr << "there is no display\n";
        return 1;
    }
    SDL_ShowWindow(window.handle());
    Engine engine({.resources = RAVOZ_ASSETS,
                   .painter = paintWindow(std::move(canvas), Files(RAVOZ_ASSETS, {}))});
    Scene scene(engine.stage().root());

    std::vector<double> times;
    for (int frame = 0; frame < frames; ++frame) {
        // Moved before the clock starts: only the engine's step and draw are timed.
        scene.move(frame);
        const auto begun = Clock::now();
        engine.step();
        engine.draw();
        // A window without an SDL renderer has nothing to read back; its times then cover just
        // step and draw.
        if (SDL_Renderer* card = SDL_GetRenderer(window.handle())) {
            std::uint32_t pixel = 0;  // reading one waits until all are drawn
            const SDL_Rect corner{0, 0, 1, 1};
            SDL_RenderReadPixels(card, &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
        }
        times.push_back(since(begun));
        if (frame == 0)
            std::cout << std::fixed << std::setprecision(1) << "first picture after "
                      << since(start) << " ms\n";
    }
    std::ranges::sort(times);
    const auto share = [&](double part) {
        // Scaled by the last index, so that a share of 1 stays inside. With 600 frames, 0.95 gives
        // index 569.
        return times[static_cast<std::size_t>(part * (frames - 1))];
    };
    std::cout << "a frame: median " << share(0.5) << " ms, 95 of 100 within " << share(0.95)
              << " ms (" << SDL_GetCurrentVideoDriver() << ")\n";

    Headless game;
    Scene unseen(game->stage().root());
    Scope scope(game.engine());
    int frame = 0;
    scope.eachFrame([&] { unseen.move(frame++); });
    const auto begun = Clock::now();
    // Ten minutes of the game's time; `begun` measures how much real time they cost.
    game.pass(10min);
    std::cout << "ten minutes without drawing: " << since(begun) / 1000 << " s\n";
    // The exit code tells of problems in either engine, not of slow frames.
    return engine.problems().empty() && game->problems().empty() ? 0 : 1;
}
