#pragma once

#include "engine/files.h"
#include "engine/render/canvas.h"
#include "engine/render/painter.h"

#include <memory>

namespace ravoz {

// Shows every frame in the canvas's window, with the best pictures that are at hand.
std::unique_ptr<Painter> paintWindow(std::unique_ptr<Canvas> canvas, Files files);
// Shows nothing and waits for the best pictures: for screenshots that don't depend on the machine.
std::unique_ptr<Painter> paintOffscreen(std::unique_ptr<Canvas> canvas, Files files);

}  // namespace ravoz
