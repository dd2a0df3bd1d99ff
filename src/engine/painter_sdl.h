#pragma once

#include "engine/files.h"
#include "engine/painter.h"

#include <memory>

struct SDL_Window;

namespace ravoz {

// Before the window that is to be painted opens.
void prepareToPaint();
// Draws into a window, which it owns from then on. Null when no driver can.
std::unique_ptr<Painter> paintWindow(SDL_Window* window, Files files);
// Draws into memory, with the same driver where it can do without a display.
std::unique_ptr<Painter> paintOffscreen(Files files);

}  // namespace ravoz
