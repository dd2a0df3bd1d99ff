#include "engine/platform/window.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <string_view>

namespace ravoz {
namespace {

constexpr Uint32 kParts = SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER;

// The system's devices tell. Asking OpenGL would load 60 MB of a stand-in that never leaves again.
bool hasGraphicsCard() {
    namespace fs = std::filesystem;
    std::error_code error;
    for (const auto& device : fs::directory_iterator("/dev/dri", error))
        if (device.path().filename().string().starts_with("renderD")) return true;
    return fs::exists("/dev/nvidiactl", error) || fs::exists("/dev/dxg", error);
}

// Without a display SDL falls back on drivers that show nothing.
bool hasDisplay() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    const char* wanted = std::getenv("SDL_VIDEODRIVER");
    return (driver != "offscreen" && driver != "dummy") || (wanted && driver == wanted);
}

void prepare() {
#ifdef __GLIBC__
    // Pictures come and go by the megabyte: their memory is not kept in reserve.
    mallopt(M_MMAP_THRESHOLD, 1 << 17);
#endif
    // Where Mesa has to stand in for a card after all, it would wake every core for every frame,
    // which takes longer than the drawing itself.
    setenv("LP_NUM_THREADS", "3", 0);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Wayland's library complains aloud when it is asked where there is none.
    if (!std::getenv("WAYLAND_DISPLAY") && !std::getenv("SDL_VIDEODRIVER"))
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,KMSDRM");
}

}  // namespace

Window::Window(const std::string& title, PixelSize size) {
    prepare();
    begun_ = SDL_Init(kParts) == 0;
    if (!begun_ || !hasDisplay()) return;
    SDL_Rect room{0, 0, size.w, size.h};
    SDL_GetDisplayUsableBounds(0, &room);
    const double fit = std::min({1.0, double(room.w) / size.w, double(room.h) / size.h});
    const Uint32 flags = SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    const auto open = [&](Uint32 with) {
        return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                static_cast<int>(size.w * fit), static_cast<int>(size.h * fit),
                                flags | with);
    };
    if (hasGraphicsCard()) handle_ = open(SDL_WINDOW_OPENGL);
    if (!handle_) handle_ = open(0);
}

Window::~Window() {
    if (handle_) SDL_DestroyWindow(handle_);
    if (begun_) SDL_QuitSubSystem(kParts);
}

// The system tells how large the frame is when the window is shown.
void Window::show() const {
    SDL_ShowWindow(handle_);
    SDL_PumpEvents();
    int top = 0, left = 0, bottom = 0, right = 0, w = 0, h = 0;
    SDL_Rect room;
    if (SDL_GetWindowBordersSize(handle_, &top, &left, &bottom, &right) != 0 ||
        SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(handle_), &room) != 0)
        return;
    SDL_GetWindowSize(handle_, &w, &h);
    const double fit =
        std::min(double(room.w - left - right) / w, double(room.h - top - bottom) / h);
    if (fit >= 1 || fit <= 0) return;
    w = int(w * fit), h = int(h * fit);
    SDL_SetWindowSize(handle_, w, h);
    SDL_SetWindowPosition(handle_, room.x + (room.w - w) / 2, room.y + top);
}

std::unique_ptr<Canvas> Window::canvas() const {
    if (!handle_) return nullptr;
    if (!(SDL_GetWindowFlags(handle_) & SDL_WINDOW_OPENGL))
        if (auto inMemory = memoryCanvas(handle_)) return inMemory;
    auto onGpu = gpuCanvas(handle_);
#ifdef __GLIBC__
    malloc_trim(0);  // what the driver needed only to begin
#endif
    return onGpu;
}

}  // namespace ravoz
