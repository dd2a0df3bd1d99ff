#pragma once

#include "engine/display.h"
#include "engine/render/pixels.h"
#include "engine/stage.h"

#include <filesystem>
#include <string>
#include <vector>

namespace ravoz::fonts {

// The font files of the "Fonts" folder. They never change while the program runs, so all engines
// of a process share them.
void open(const std::filesystem::path& folder);

struct Line {
    std::string text;
    double width = 0;
};
// How a text falls into lines, in units and the same at every resolution.
struct Layout {
    std::vector<Line> lines;
    double lineHeight = 0;
    Size size;
};
Layout layout(const std::string& text, const Text::Style& style);

// The text in white, its layout and its stroke filling `size` pixels and `margin` more on every
// side.
Pixels draw(const std::string& text, const Text::Style& style, PixelSize size, int margin);
// Fonts that were asked for and could not be read.
const std::vector<std::string>& problems();

}  // namespace ravoz::fonts
