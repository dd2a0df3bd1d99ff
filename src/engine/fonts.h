#pragma once

#include "engine/display.h"

#include <filesystem>
#include <string>
#include <vector>

struct _TTF_Font;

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

// The font at a size in pixels, for drawing; null when it is missing or broken.
_TTF_Font* face(const std::string& name, int pixels);
// Fonts that were asked for and could not be read.
const std::vector<std::string>& problems();

}  // namespace ravoz::fonts
