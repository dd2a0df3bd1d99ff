/*
 * Runs whole windows and checks what reaches the game. Two tests open one on SDL's offscreen
 * driver, push SDL events into the queue while the game is being set up, and let the window loop
 * turn them into engine events. A timer ends each run, and the findings are carried out in
 * variables that outlive the window. The last test takes every display away and expects that no
 * game is started.
 */
#include "engine/platform/window_loop.h"

#include <SDL.h>
#include <doctest/doctest.h>

#include <cstdlib>
#include <sstream>

using namespace ravoz;

namespace {

// What a game in a window heard of the player's input, in short words.
struct Listener {
    // The handlers refer to this object itself, so it must stay at one address while they are
    // registered.
    explicit Listener(Engine& engine) : run(engine) {
        run.onTouch([&](const TouchEvent& e) {
            // Indexed by the number of the phase, so the order here must match the enum's.
            const char* phases[] = {"down", "move", "up", "cancel"};
            heard << "finger" << e.finger << phases[static_cast<int>(e.phase)] << '('
                  << std::lround(e.position.x) << ',' << std::lround(e.position.y) << ") ";
            return true;
        });
        run.onKey([&](const KeyEvent& e) {
            heard << e.keyName << e.nativeKeyCode << (e.down() ? "+ " : "- ");
            return true;
        });
        run.onAxis([&](const AxisEvent& e) { heard << "axis" << e.axis << '=' << e.value << ' '; });
        run.onSystem([&](const SystemEvent& e) {
            if (e.type == SystemEvent::Type::exiting) heard << "exiting";
        });
    }
    Scope run;
    std::ostringstream heard;
};

SDL_Event mouse(Uint32 type, int x, int y) {
    SDL_Event e{.type = type};
    if (type == SDL_MOUSEMOTION)
        e.motion.x = x, e.motion.y = y;
    else
        e.button.button = SDL_BUTTON_LEFT, e.button.x = x, e.button.y = y;
    return e;
}
// Takes x and y as shares of the window, from 0 to 1, where mouse() takes pixels.
SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event e{.type = type};
    e.tfinger.fingerId = id, e.tfinger.x = x, e.tfinger.y = y;
    return e;
}
SDL_Event key(Uint32 type, SDL_Keycode code) {
    SDL_Event e{.type = type};
    e.key.keysym.sym = code;
    return e;
}

}  // namespace

TEST_CASE("A window hands on mouse, fingers, keys and sticks, and closes cleanly") {
    // SDL reads this when its video starts, so it must be set before the window opens.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    std::string heard;
    EngineOptions options;
    options.resources = options.documents = "/nowhere";
    const int status = playInWindow({.title = "Test"}, std::move(options), [&](Engine& engine) {
        auto listener = std::make_shared<Listener>(engine);
        SDL_Event stick{.type = SDL_CONTROLLERAXISMOTION};
        stick.caxis.axis = SDL_CONTROLLER_AXIS_LEFTY;
        stick.caxis.value = -32768;
        // SDL copies each event into its queue, so the loop variable need not outlive the push.
        for (SDL_Event event : {
                 mouse(SDL_MOUSEMOTION, 10, 10),  // no button is down
                 mouse(SDL_MOUSEBUTTONDOWN, 512, 384),
                 mouse(SDL_MOUSEMOTION, 0, 768),
                 finger(SDL_FINGERDOWN, 77, 0.5f, 0.5f),
                 finger(SDL_FINGERDOWN, 99, 0.25f, 0.5f),
                 finger(SDL_FINGERUP, 77, 0.5f, 0.25f),
                 mouse(SDL_MOUSEBUTTONUP, 0, 768),
                 key(SDL_KEYDOWN, SDLK_ESCAPE),
                 key(SDL_KEYUP, SDLK_b),
                 stick,
             })
            SDL_PushEvent(&event);
        // A plain pointer, because a shared one held by the listener's own scope would make the
        // listener own itself.
        listener->run.after(50ms, [&heard, &engine, listener = listener.get()] {
            // Registered after the listener's own handler and expected to run after it, since the
            // text copied out must already end in "exiting".
            listener->run.onSystem(
                [&heard, listener](const SystemEvent&) { heard = listener->heard.str(); });
            SDL_Event quit{.type = SDL_QUIT};
            SDL_PushEvent(&quit);
        });
        return listener;
    });
    CHECK(status == 0);
    // The press at pixel (512, 384) is heard at (256, 192), two pixels to a unit. The mouse takes
    // finger 0, so SDL's fingers 77 and 99 become 1 and 2.
    CHECK(heard ==
          "finger0down(256,192) finger0move(0,384) finger1down(256,192) finger2down(128,192) "
          "finger1up(256,96) finger0up(0,384) back4+ b30- axis2=-1 exiting");
}

TEST_CASE("A game controller keeps the screen awake, as a keyboard does") {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    SDL_Event worn{.type = SDL_CONTROLLERAXISMOTION}, pressed{.type = SDL_CONTROLLERBUTTONDOWN};
    // Less than a tenth of the stick's 32768 steps, so it must not count as playing.
    worn.caxis.value = -3000;
    for (SDL_Event event : {worn, pressed}) {
        EngineOptions options;
        options.resources = options.documents = "/nowhere";
        bool maySleep = false;
        playInWindow({.title = "Test"}, std::move(options), [&](Engine& engine) {
            auto run = std::make_shared<Scope>(engine);
            SDL_PushEvent(&event);
            run->after(100ms, [&] {
                maySleep = SDL_IsScreenSaverEnabled();
                engine.quit();
            });
            return run;
        });
        CHECK(maySleep == (event.type == worn.type));
    }
}

TEST_CASE("Without a display a program says so and ends") {
    // The other tests set this for the whole process, so it has to go first.
    unsetenv("SDL_VIDEODRIVER");
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    CHECK(playInWindow({.title = "Test"}, {}, [](Engine&) {
              FAIL("there is nothing to play on");
              return nullptr;
          }) == 1);
}
