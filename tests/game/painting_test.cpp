/*
 * Plays through the title, the map, a resized window and a level, and compares what partial
 * painting leaves in a real window with the same frame painted as a whole. The engine draws after
 * every step, and the canvas in the window compares and counts each frame it shows. The counts
 * live in the test, which checks and clears them after each scene.
 */
#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"
#include "game/opened.h"
#include "support/way.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include <cstdlib>
#include <memory>
#include <string>
#include <utility>

using namespace ravoz;

namespace {

// What a canvas in a window has shown, held to the same frames painted as a whole.
struct Seen {
    int frames = 0, inPart = 0, wrong = 0;
};

// Hands every call on to the memory canvas; only show adds something, the comparison with the
// window.
class HeldCanvas : public Canvas {
public:
    HeldCanvas(SDL_Window* window, Seen& seen)
        : window_(window), canvas_(memoryCanvas(window)), seen_(seen) {}

    std::unique_ptr<Image> keep(Pixels pixels) override { return canvas_->keep(std::move(pixels)); }
    std::unique_ptr<Image> capture(const Frame& frame, PixelSize size) override {
        return canvas_->capture(frame, size);
    }
    Pixels read(const Frame& frame) override { return canvas_->read(frame); }

    void show(const Frame& frame, const Region& changed) override {
        canvas_->show(frame, changed);
        // Fetched anew for each frame, since SDL's surface for a window is no longer valid once
        // the window is resized.
        Pixels window = fromSurface(*SDL_GetWindowSurface(window_));
        // Fills the top byte, so that 0x00123456 is compared as 0xFF123456 and only the colours
        // can differ.
        for (std::uint32_t& pixel : window.data) pixel |= 0xFF000000;
        ++seen_.frames;
        seen_.inPart += !changed.isAll();
        // Counts frames, not pixels: a single differing pixel makes the whole frame wrong.
        seen_.wrong += window.data != canvas_->read(frame).data;
    }

private:
    SDL_Window* window_;
    std::unique_ptr<Canvas> canvas_;
    Seen& seen_;
};

}  // namespace

TEST_CASE("A picture of which only the changed parts are painted is the whole picture") {
    // SDL reads this when its video starts, so it has to be set before the window is made.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    static const Window& window = *new Window("Test", {512, 384});  // its driver outlives it
    // Declared before the game, because the canvas inside the game's painter writes to it until
    // the game is gone.
    Seen seen;
    HeadlessOptions machine{
        .screen = {512, 384},
        .painter = paintWindow(std::make_unique<HeldCanvas>(window.handle(), seen),
                               Files(test::assets(), {})),
        .frame = [](Engine& engine) { engine.step(), engine.draw(); }};
    test::Opened game({}, std::move(machine));
    Rng rng(3);
    const auto finger = test::wayOf(test::Played::byTouch, game.world, rng);
    const auto holds = [&](const std::string& scene, bool mostlyInPart) {
        CAPTURE(scene);
        CHECK(seen.wrong == 0);
        CHECK(seen.frames > 0);
        // Of 240 frames, more than 216 must have been painted in part. Scenes full of movement are
        // not held to this.
        if (mostlyInPart) CHECK(seen.inPart > seen.frames * 9 / 10);
        // Without this, frames of an earlier scene would satisfy the checks of the next.
        seen = {};
    };

    REQUIRE(game.comesTo(ScreenState::title));
    holds("the title fades in", false);
    game.world.pass(4s);
    holds("the title rests", true);
    game.touch("play");
    REQUIRE(game.comesTo(ScreenState::select));
    game.touch("PreK");
    REQUIRE(
        game.world.passUntil([&] { return game.math.map() && game.math.game.menu.onMap(); }, 5s));
    game.world.pass(2s);
    holds("on to the map", false);
    game.world.pass(4s);
    holds("the map rests", true);
    game.world.press({400, 300});
    game.world.drag({100, 300}, 500ms);
    game.world.release();
    game.world.pass(1s);
    holds("the map scrolls", false);

    // As the window's loop does when somebody pulls at its corner.
    SDL_SetWindowSize(window.handle(), 640, 360);
    SDL_PumpEvents();
    game.world->resize({640, 360});
    game.world.pass(2s);
    holds("the window is wider", false);

    game.world.touch({100, 192});
    game.world.pass(1s);
    finger->takeHost();
    REQUIRE(game.world.passUntil([&] { return game.math.play().playing(); }, 5s));
    // Forty rounds of half a second. There may be no current game, or input may rest, and then the
    // round only lets time pass.
    for (int i = 0; i < 40; ++i) {
        LevelGame* playing = game.math.play().currentGame();
        if (playing && game.math.game.menu.buttonsActive()) test::tryOne(*finger, *playing, true);
        game.world.pass(500ms);
    }
    holds("a level is played", false);
    CHECK(game.world->problems().empty());
}
