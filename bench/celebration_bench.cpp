// celebration-bench: how long a frame takes at 1024 by 768 while a level is won, with all that the
// level shows still behind the star, the balloons and 80 pieces of confetti.
#include "engine/painter_sdl.h"
#include "support/temporary_folder.h"
#include "support/walked_path.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <iomanip>
#include <iostream>

using namespace ravoz;

int main() {
    // Set before the renderer exists. With vsync each frame would wait for the display, and the
    // times would show its refresh rate.
    SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("bench", 0, 0, 1024, 768, SDL_WINDOW_OPENGL);
    const test::TemporaryFolder documents;
    Engine engine({.resources = RAVOZ_ASSETS,
                   .documents = documents.path(),
                   .painter = paintWindow(window, Files(RAVOZ_ASSETS, {}))});
    Game game(engine, {.content = RAVOZ_CONTENT});
    game.layers.bgTitle->alpha = 0;
    const auto ground = game.layers.gameGround->add<Picture>("Images/UI/playMeadow.png",
                                                             Size{840, 240}, Vec2{256, 270});
    // Two rows of five: the digit 7 lands at 256, 194.
    for (int i = 0; i < 10; ++i)
        game.layers.cardGroup->add<Picture>("Images/" + std::to_string(i) + "Digit.png",
                                            Size{74.75, 90.85},
                                            Vec2{56 + i % 5 * 100.0, 100 + i / 5 * 94.0});
    Scope scope(engine);
    test::NumberPath path(game, scope);

    // Gives the milliseconds of one step and one draw, up to the moment when the pixel has come
    // back.
    const auto frame = [&] {
        const auto begun = std::chrono::steady_clock::now();
        engine.step();
        engine.draw();
        std::uint32_t pixel = 0;  // reading one waits until all are drawn
        const SDL_Rect corner{0, 0, 1, 1};
        SDL_RenderReadPixels(SDL_GetRenderer(window), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
        return Millis(std::chrono::steady_clock::now() - begun).count();
    };
    game.sounds.loadMenuSounds();
    game.sounds.loadGameSounds(scope);
    // These frames pass unmeasured, so that loading and other first-time work does not count
    // against the celebration.
    for (int i = 0; i < 300; ++i) frame();
    path.celebration->levelWon([] {});
    std::vector<double> times;
    // Index 0 is the first frame after levelWon, and the ranges given to show count from there.
    for (int i = 0; i < 300; ++i) times.push_back(frame());
    std::cout << std::fixed << std::setprecision(1);
    const auto show = [&](const char* what, int from, int to) {
        // A copy, because sorting `times` itself would mix the frames of the three parts. Of the
        // first 31 frames, index 15 is the median and index 29 the mark for 95 of 100.
        std::vector<double> part(times.begin() + from, times.begin() + to);
        std::ranges::sort(part);
        std::cout << what << ": median " << part[part.size() / 2] << " ms, 95 of 100 within "
                  << part[part.size() * 95 / 100] << " ms, longest " << part.back() << " ms\n";
    };
    show("the star flies", 0, 31);
    show("80 pieces of confetti", 31, 90);
    show("balloons and the bar", 90, 300);
    for (const std::string& problem : engine.problems()) std::cout << problem << "\n";
}
