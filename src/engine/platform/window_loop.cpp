/*
 * Opens the window, builds the painter and the engine for it, and runs the game until it quits.
 * Each turn of the loop first hands SDL's waiting events to the engine as touches, keys, axes and
 * system events, then makes the steps that are due and draws once. While the window is hidden or
 * minimized the loop sleeps until the next event. Places are turned from window shares into stage
 * coordinates through the same play area that the engine was given as its screen.
 */
#include "engine/platform/window_loop.h"

#include "engine/platform/window.h"
#include "engine/render/canvas_painter.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <iostream>
#include <map>
#include <string_view>
#include <thread>
#include <utility>

namespace ravoz {
namespace {

using Clock = std::chrono::steady_clock;

// A slow machine makes up for so many steps at a time; then the game runs slower instead.
constexpr int mostSteps = 4;

// A system takes no notice of a game controller, and would send its screen to sleep while a child
// plays. So long after its last use that may happen.
constexpr auto controllerRests = std::chrono::minutes(5);
constexpr int stickMoved = 8000;  // of 32767; less may be a worn stick at rest

// A screen wider than the backgrounds or taller than 5 to 4 would show what is not meant to be
// seen; the window keeps bars there.
PixelSize playArea(int w, int h) { return {std::min(w, h * 840 / 384), std::min(h, w * 4 / 5)}; }

// In `keys` the first number is an SDL keycode, in `buttons` it is a controller button, so the two
// tables cannot be searched as one.
struct Key {
    int sdl;
    std::string_view name;
    int nativeCode;  // as TV boxes number their keys
};

constexpr std::array keys{
    Key{SDLK_LEFT, "left", 21},
    Key{SDLK_RIGHT, "right", 22},
    Key{SDLK_UP, "up", 19},
    Key{SDLK_DOWN, "down", 20},
    Key{SDLK_RETURN, "enter", 23},
    Key{SDLK_KP_ENTER, "enter", 23},
    Key{SDLK_SELECT, "select", 23},
    Key{SDLK_SPACE, "space", 62},
    Key{SDLK_ESCAPE, "back", 4},
    Key{SDLK_AC_BACK, "back", 4},
    Key{SDLK_BACKSPACE, "deleteBack", 67},
    Key{SDLK_MENU, "menu", 82},
    Key{SDLK_APPLICATION, "menu", 82},
    Key{SDLK_AUDIOPLAY, "mediaPlayPause", 85},
    Key{SDLK_p, "mediaPlayPause", 85},  // most keyboards have no media keys
    Key{SDLK_AUDIOREWIND, "mediaRewind", 89},
    Key{SDLK_AUDIOFASTFORWARD, "mediaFastForward", 90},
};

// Directions, back and menu have the names and codes of their keyboard twins, so the game need not
// tell a controller from a keyboard there.
constexpr std::array buttons{
    Key{SDL_CONTROLLER_BUTTON_A, "buttonA", 96},
    Key{SDL_CONTROLLER_BUTTON_B, "buttonB", 97},
    Key{SDL_CONTROLLER_BUTTON_X, "buttonX", 99},
    Key{SDL_CONTROLLER_BUTTON_Y, "buttonY", 100},
    Key{SDL_CONTROLLER_BUTTON_DPAD_LEFT, "left", 21},
    Key{SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "right", 22},
    Key{SDL_CONTROLLER_BUTTON_DPAD_UP, "up", 19},
    Key{SDL_CONTROLLER_BUTTON_DPAD_DOWN, "down", 20},
    Key{SDL_CONTROLLER_BUTTON_BACK, "back", 4},
    Key{SDL_CONTROLLER_BUTTON_START, "menu", 82},
    Key{SDL_CONTROLLER_BUTTON_GUIDE, "buttonMode", 110},
    Key{SDL_CONTROLLER_BUTTON_LEFTSHOULDER, "leftShoulderButton1", 102},
    Key{SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "rightShoulderButton1", 103},
    Key{SDL_CONTROLLER_BUTTON_LEFTSTICK, "leftJoyStickButton", 106},
    Key{SDL_CONTROLLER_BUTTON_RIGHTSTICK, "rightJoyStickButton", 107},
};

KeyEvent keyEvent(const SDL_KeyboardEvent& event) {
    KeyEvent key{.phase = event.type == SDL_KEYDOWN ? KeyEvent::Phase::down : KeyEvent::Phase::up,
                 .isRepeat = event.repeat != 0};
    int code = event.keysym.sym;
    // The keys of the number pad are numbered from 1 to 9, and then comes 0.
    if (code >= SDLK_KP_1 && code <= SDLK_KP_0) code = '0' + (code - SDLK_KP_1 + 1) % 10;
    // The table goes before the plain characters, so "p" and the space bar get their entries there
    // and not their letters.
    if (const auto known = std::ranges::find(keys, code, &Key::sdl); known != keys.end()) {
        key.keyName = known->name;
        key.nativeKeyCode = known->nativeCode;
    } else if (code > ' ' && code < 127) {
        key.keyName = static_cast<char>(code);
        // "a" is 29 and "c" 31; the digits start at 7, so "5" is 12. Punctuation gets a name but
        // no code, and any other key keeps an empty name, by which the caller drops it.
        if (code >= 'a' && code <= 'z') key.nativeKeyCode = code - 'a' + 29;
        if (code >= '0' && code <= '9') key.nativeKeyCode = code - '0' + 7;
    }
    return key;
}

// Stands between SDL's events and the engine while the window is open.
class WindowLoop {
public:
    WindowLoop(SDL_Window* window, Painter& painter, Engine& engine)
        : window_(window), painter_(painter), engine_(engine) {
        engine_.urlOpener = [](const std::string& url) { SDL_OpenURL(url.c_str()); };
    }

    void run();

private:
    void handle(const SDL_Event& event);
    void handle(const SDL_WindowEvent& event);
    void handle(const SDL_KeyboardEvent& event);
    void mouse(const SDL_MouseButtonEvent& event);
    void finger(const SDL_TouchFingerEvent& event);
    void controller(const SDL_Event& event);
    void suspend(bool suspended);
    void fit();
    Vec2 onStage(double x, double y) const;  // from shares of the window
    Vec2 mousePlace(int x, int y) const;

    SDL_Window* window_;
    Painter& painter_;
    Engine& engine_;
    bool suspended_ = false, mouseDown_ = false, awake_ = false;
    Clock::time_point controllerAwake_{};  // it keeps the screen awake until then
    // The last known place on the stage, needed when a touch is cancelled without a place of its
    // own.
    Vec2 mouse_;
    std::map<SDL_FingerID, int> fingers_;  // the mouse is finger 0
};

// `due` is the time of the next step. It moves on by whole frames, so small delays are made up for
// and do not add up.
void WindowLoop::run() {
    auto due = Clock::now();
    const auto frame = std::chrono::duration_cast<Clock::duration>(kFrame);
    while (!engine_.quitting()) {
        for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
        if (suspended_ && !engine_.quitting()) {
            // With a null pointer the event stays in the queue, and the next turn handles it.
            SDL_WaitEvent(nullptr);
            // Time spent suspended is not made up for.
            due = Clock::now();
            continue;
        }
        int steps = 0;
        for (; steps < mostSteps && due <= Clock::now() + 1ms; due += frame, ++steps)
            engine_.step();
        // With frames of 16 ms and a delay of 200, four steps bring `due` only to 64; it is then
        // moved to now and the rest is forgotten. After a delay of 50 it stays at 64, ahead of the
        // clock.
        if (steps == mostSteps) due = std::max(due, Clock::now());
        if (steps) engine_.draw();
        const bool awake = engine_.keptAwake() || Clock::now() < controllerAwake_;
        if (std::exchange(awake_, awake) != awake_)
            awake_ ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
        // Wakes a millisecond early, which the same millisecond in the step loop above allows for.
        std::this_thread::sleep_until(due - 1ms);
    }
    // The loop no longer steps, so one more step is made for the game to hear of its end.
    engine_.system({SystemEvent::Type::exiting});
    engine_.step();
}

void WindowLoop::handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: return engine_.quit();
        case SDL_WINDOWEVENT: return handle(event.window);
        case SDL_APP_WILLENTERBACKGROUND: return suspend(true);
        case SDL_APP_DIDENTERFOREGROUND: return suspend(false);
        case SDL_KEYDOWN:
        case SDL_KEYUP: return handle(event.key);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return mouse(event.button);
        case SDL_MOUSEMOTION:
            mouse_ = mousePlace(event.motion.x, event.motion.y);
            // Moving without the button only updates the place, since a touch has no hovering.
            if (mouseDown_) engine_.touch(TouchEvent::Phase::moved, 0, mouse_);
            return;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return finger(event.tfinger);
        default: return controller(event);
    }
}

void WindowLoop::handle(const SDL_WindowEvent& event) {
    switch (event.event) {
        // A new size also needs a fresh picture, hence the fall into the next case.
        case SDL_WINDOWEVENT_SIZE_CHANGED: fit(); [[fallthrough]];
        case SDL_WINDOWEVENT_EXPOSED: return painter_.exposed();
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: return suspend(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_SHOWN: return suspend(false);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            // The release may go to another window, so the touch is cancelled now. If it does come
            // later, mouse() ignores it, as the button already counts as up.
            if (std::exchange(mouseDown_, false))
                engine_.touch(TouchEvent::Phase::cancelled, 0, mouse_);
            return;
        default: return;
    }
}

void WindowLoop::handle(const SDL_KeyboardEvent& event) {
    const int code = event.keysym.sym;
    if (code == SDLK_F11 || (code == SDLK_RETURN && event.keysym.mod & KMOD_ALT)) {
        const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
        // Repeats and the release change nothing but are still swallowed, so the game never sees
        // half of this shortcut.
        if (event.type == SDL_KEYDOWN && !event.repeat)
            SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
        return;
    }
    if (auto key = keyEvent(event); !key.keyName.empty()) engine_.key(std::move(key));
}

void WindowLoop::mouse(const SDL_MouseButtonEvent& event) {
    const bool down = event.type == SDL_MOUSEBUTTONDOWN;
    // Drops a second press and a release without a press, so the engine gets began and ended in
    // pairs.
    if (event.button != SDL_BUTTON_LEFT || down == mouseDown_) return;
    mouseDown_ = down;
    mouse_ = mousePlace(event.x, event.y);
    engine_.touch(down ? TouchEvent::Phase::began : TouchEvent::Phase::ended, 0, mouse_);
}

void WindowLoop::finger(const SDL_TouchFingerEvent& event) {
    const Vec2 place = onStage(event.x, event.y);
    if (event.type == SDL_FINGERDOWN) {
        int number = 1;
        // Takes the smallest free number: if fingers 1 and 2 are down and 1 is lifted, the next
        // one down is 1 again.
        while (std::ranges::any_of(fingers_, [&](const auto& f) { return f.second == number; }))
            ++number;
        fingers_[event.fingerId] = number;
        return engine_.touch(TouchEvent::Phase::began, number, place);
    }
    const auto known = fingers_.find(event.fingerId);
    // A finger whose start was not seen has no number, and its events are left out.
    if (known == fingers_.end()) return;
    const bool up = event.type == SDL_FINGERUP;
    engine_.touch(up ? TouchEvent::Phase::ended : TouchEvent::Phase::moved, known->second, place);
    if (up) fingers_.erase(known);
}

void WindowLoop::controller(const SDL_Event& event) {
    // Each press or clear push of a stick puts the end off to five minutes from now; slight drift
    // does not count.
    if (event.type == SDL_CONTROLLERBUTTONDOWN ||
        (event.type == SDL_CONTROLLERAXISMOTION && std::abs(event.caxis.value) > stickMoved))
        controllerAwake_ = Clock::now() + controllerRests;
    // SDL sends buttons and axes only of controllers that were opened. Here `which` is a device
    // index, but on removal it is an instance id, so the controller has to be looked up by it.
    if (event.type == SDL_CONTROLLERDEVICEADDED) SDL_GameControllerOpen(event.cdevice.which);
    if (event.type == SDL_CONTROLLERDEVICEREMOVED)
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
    if (event.type == SDL_CONTROLLERAXISMOTION)
        engine_.axis(
            {.axis = event.caxis.axis + 1, .value = std::max(event.caxis.value / 32767.0, -1.0)});
    if (event.type == SDL_CONTROLLERBUTTONDOWN || event.type == SDL_CONTROLLERBUTTONUP) {
        const auto known = std::ranges::find(buttons, int{event.cbutton.button}, &Key::sdl);
        if (known == buttons.end()) return;
        engine_.key({.keyName = std::string(known->name),
                     .phase = event.cbutton.state ? KeyEvent::Phase::down : KeyEvent::Phase::up,
                     .nativeKeyCode = known->nativeCode});
    }
}

void WindowLoop::suspend(bool suspended) {
    // Minimizing may bring several such events; only a real change goes on to the engine.
    if (std::exchange(suspended_, suspended) == suspended) return;
    engine_.system({suspended ? SystemEvent::Type::suspended : SystemEvent::Type::resumed});
    if (suspended) engine_.step();  // the game hears of it before it is held
    engine_.audio().suspend(suspended);
}

void WindowLoop::fit() {
    int w = 0, h = 0;
    SDL_GetWindowSizeInPixels(window_, &w, &h);
    engine_.resize(playArea(w, h));
}

// In a window of 2560 by 1080 the play area is 2362 wide with bars of 99 at both sides, so a share
// of 0.5 is pixel 1280 and place 1181, the middle. Places on the bars fall outside the stage and
// are passed on as they are.
Vec2 WindowLoop::onStage(double x, double y) const {
    int w = 0, h = 0;
    SDL_GetWindowSizeInPixels(window_, &w, &h);
    const PixelSize area = playArea(w, h);
    return engine_.stage().metrics().fromPixels(
        {x * w - (w - area.w) / 2.0, y * h - (h - area.h) / 2.0});
}

// Mouse places come in window units, which are larger than pixels on dense displays, so they are
// first made shares of the window, as touches already are. The half aims at the middle of the
// unit.
Vec2 WindowLoop::mousePlace(int x, int y) const {
    int w = 1, h = 1;
    SDL_GetWindowSize(window_, &w, &h);
    return onStage((x + 0.5) / w, (y + 0.5) / h);
}

}  // namespace

// The order of the locals matters, as they go in reverse: the game before the engine, the engine
// with its painter before the window. Returns 1 when there is nothing to draw on, otherwise 0
// after the game has quit.
int playInWindow(const WindowOptions& options, EngineOptions engineOptions,
                 const std::function<std::shared_ptr<void>(Engine&)>& start) {
    const Window opened(options.title, options.size);
    auto canvas = opened.canvas();
    if (!canvas) {
        std::cerr << options.title << " needs a display to play on, and found none.\n";
        return 1;
    }
    SDL_Window* window = opened.handle();
    SDL_StopTextInput();
    // SDL holds the screen saver off by itself; letting it run matches awake_, which starts as
    // false.
    SDL_EnableScreenSaver();
    SDL_SetWindowMinimumSize(window, 320, 240);

    auto painter =
        paintWindow(std::move(canvas), Files(engineOptions.resources, engineOptions.documents));
    // Taken before the engine becomes the owner, because the loop still has to tell the painter
    // when the window is exposed.
    Painter& screen = *painter;
    int w = 0, h = 0;
    SDL_GetWindowSizeInPixels(window, &w, &h);
    engineOptions.screen = playArea(w, h);
    engineOptions.painter = std::move(painter);
    if (options.openAudio) engineOptions.audio = options.openAudio();
    Engine engine(std::move(engineOptions));
    WindowLoop loop(window, screen, engine);
    // The game is set up while the window is still hidden. What showing it brings, such as a new
    // size, is handled in the loop's first turn.
    const auto game = start(engine);
    opened.show();
    loop.run();
    return 0;
}

}  // namespace ravoz
