#pragma once

#include "engine/render/canvas.h"
#include "engine/stage.h"

#include <memory>
#include <string>

namespace ravoz {

// SDL's part of the program, from the first call to the last, and its one window, hidden at first.
// It outlives what draws in it.
class Window {
public:
    // As large as `size` where the display has room.
    Window(const std::string& title, PixelSize size);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void show() const;  // smaller if its frame would leave the display

    // Both null where there is no display.
    SDL_Window* handle() const { return handle_; }
    std::unique_ptr<Canvas> canvas() const;  // the quickest that this machine has

private:
    bool begun_ = false;
    SDL_Window* handle_ = nullptr;
};

}  // namespace ravoz
