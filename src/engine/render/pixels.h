#pragma once

#include "engine/display.h"
#include "engine/files.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

struct SDL_Surface;

namespace ravoz {

// A picture in memory: 0xAARRGGBB, row by row. Colours are not multiplied with alpha.
struct Pixels {
    int w = 0, h = 0;
    std::vector<std::uint32_t> data;

    Pixels() = default;
    Pixels(int width, int height)
        : w(width),
          h(height),
          data(static_cast<std::size_t>(width) * static_cast<std::size_t>(height)) {}
    std::uint32_t& at(int x, int y) { return data[index(x, y)]; }
    std::uint32_t at(int x, int y) const { return data[index(x, y)]; }
    const std::uint32_t* row(int y) const { return &data[index(0, y)]; }
    bool empty() const { return data.empty(); }
    bool opaque() const;  // nothing shines through
    bool allColumnsAlike() const;

private:
    std::size_t index(int x, int y) const {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(w) +
               static_cast<std::size_t>(x);
    }
};

// The file of a picture, or its double-resolution twin when that is wanted or all there is. Where
// there is neither, the path under which it was looked for, and `found` is false.
struct PictureFile {
    std::filesystem::path path;
    bool found = false;
};
PictureFile pictureFile(const Files& files, const std::string& name, Folder folder, bool doubled);

std::optional<Pixels> readPixels(const std::filesystem::path& file);
bool writePixels(const Pixels& opaque, const std::filesystem::path& png);
Pixels fromSurface(const SDL_Surface& surface);

// The same picture at another size, as sharp as it goes.
Pixels resized(Pixels picture, int w, int h);
struct PixelBox {
    int x = 0, y = 0, w = 0, h = 0;
};
// The least that holds all that can be seen.
PixelBox painted(const Pixels& picture);
// The largest through which nothing shines, and then those that hide most besides.
std::vector<PixelBox> solid(const Pixels& picture);
// That part with transparent pixels around it. All that is transparent gets the colour of its
// neighbours, so that edges stay clean when the picture is turned or scaled.
Pixels withMargin(const Pixels& picture, const PixelBox& part, int margin);
Pixels firstColumn(const Pixels& picture);
// Cuts a picture that is drawn at `shown` units.
void cut(Pixels& picture, Size shown, const Pixels& mask, const Picture::Mask& place);
// What is drawn in the place of a picture that is missing.
Pixels standIn();

}  // namespace ravoz
