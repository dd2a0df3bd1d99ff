#pragma once

#include "engine/engine.h"

#include <functional>
#include <memory>
#include <string>

namespace ravoz {

struct WindowOptions {
    std::string title;
    PixelSize size{1024, 768};
    std::function<std::unique_ptr<Audio>()> openAudio;  // once there is a display to play on
};

// Opens a window, feeds an engine with the player's input and lets it step at a steady 60 a second.
// `start` makes the game once the engine stands; what it returns lives until the window closes.
// Answers the program's exit status: 1, after one clear sentence, when there is no display.
int playInWindow(const WindowOptions& window, EngineOptions options,
                 const std::function<std::shared_ptr<void>(Engine&)>& start);

}  // namespace ravoz
