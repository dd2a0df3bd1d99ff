// map-bench: how long a frame takes at 1024 by 768 while a child runs over the whole map, at the
// pace at which it is played.
#include "engine/painter_sdl.h"
#include "map/level_map.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <iomanip>
#include <iostream>
#include <thread>

using namespace ravoz;

namespace {

using Clock = std::chrono::steady_clock;

}  // namespace

int main() {
    // Must come before the renderer is made, or drawing would wait for the display and that wait
    // would be measured.
    SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("bench", 0, 0, 1024, 768, SDL_WINDOW_OPENGL);
    const test::TemporaryFolder documents;
    Engine engine({.resources = RAVOZ_ASSETS,
                   .documents = documents.path(),
                   .painter = paintWindow(window, Files(RAVOZ_ASSETS, {}))});
    Game game(engine, {.content = RAVOZ_CONTENT});
    test::ScreenLog screens;
    game.screens = &screens;
    game.layers.bgTitle->alpha = 0;
    game.packs.checkWhichRavozMathToLoadSave(true, "Second");
    game.sounds.loadMenuSounds();
    Sky sky(game);
    LevelMap map(game, sky);

    std::vector<double> times;
    // Times one step and draw, then waits out the rest of kFrame. The time is stored before the
    // sleep, so the wait does not count. A frame that takes longer than kFrame is followed by the
    // next at once.
    const auto frame = [&] {
        const auto begun = Clock::now();
        engine.step();
        engine.draw();
        std::uint32_t pixel = 0;  // reading one waits until all are drawn
        const SDL_Rect corner{0, 0, 1, 1};
        SDL_RenderReadPixels(SDL_GetRenderer(window), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
        times.push_back(Millis(Clock::now() - begun).count());
        std::this_thread::sleep_until(begun + std::chrono::duration_cast<Clock::duration>(kFrame));
    };
    // Sorts and then empties `times`, so each call reports just the frames since the one before.
    const auto show = [&](const char* what) {
        std::ranges::sort(times);
        std::cout << std::fixed << std::setprecision(1) << what << ": median "
                  << times[times.size() / 2] << " ms, 99 of 100 within "
                  << times[times.size() * 99 / 100] << " ms, longest " << times.back() << " ms\n";
        times.clear();
    };
    // Taps once for each card: the finger goes down in the first frame, up in the second, and the
    // remaining frames let the map move. With 45 frames a card, frame 45 is the next touch and 46
    // its release.
    const auto run = [&](int cards, int framesACard, double edge) {
        for (int i = 0; i < cards * framesACard; ++i) {
            if (i % framesACard < 2)
                engine.touch(i % framesACard ? TouchEvent::Phase::ended : TouchEvent::Phase::began,
                             0, {edge, 192});
            frame();
        }
    };

    // Start-up frames are thrown away.
    for (int i = 0; i < 30; ++i) frame();
    times.clear();
    // The call runs between two frames, so only work that it leaves to later frames shows in the
    // times.
    map.loadScrollMenu();
    for (int i = 0; i < 60; ++i) frame();
    show("the map opens");
    run(50, 45, 500);
    show("50 cards, one after another");
    // The same 50 taps near the other edge, in 600 frames instead of 2,250.
    run(50, 12, 10);
    show("back, as fast as a child can tap");
    for (const std::string& problem : engine.problems()) std::cout << problem << "\n";
}
