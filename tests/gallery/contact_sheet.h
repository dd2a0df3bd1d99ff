/*
 * Collects shrunken shots of the screen and lays them out row by row in one PNG. Each add takes a
 * screenshot through a temporary file, cuts out the wanted part and stretches it into a cell of
 * fixed size. The cells stay in memory in the order they were added; save leaves them there, so
 * clear must be called before a new sheet is begun.
 */
#pragma once

#include "engine/testing/headless.h"

#include <SDL_image.h>

#include <unistd.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace ravoz::gallery {

// Many small pictures of the screen side by side, in one file.
class ContactSheet {
public:
    ContactSheet(PixelSize cell, int columns) : cell_(cell), columns_(columns) {}

    // Takes what the screen shows, or a part of it, given in content units.
    void add(Headless& world) { add(world, world->stage().metrics().screen); }
    void add(Headless& world, const Rect& part) {
        const ScreenMetrics& metrics = world->stage().metrics();
        // The process id keeps galleries that run side by side from overwriting each other's shot.
        const std::string shot = (std::filesystem::temp_directory_path() /
                                  ("ravoz-shot-" + std::to_string(getpid()) + ".png"))
                                     .string();
        world.screenshot(shot);
        const Surface whole(IMG_Load(shot.c_str()), SDL_FreeSurface);
        std::filesystem::remove(shot);
        // SDL's soft stretch needs source and target in the same format, and the cells are RGBA32.
        const Surface plain(SDL_ConvertSurfaceFormat(whole.get(), SDL_PIXELFORMAT_RGBA32, 0),
                            SDL_FreeSurface);
        const Vec2 corner = metrics.toPixels({part.x, part.y});
        // From content units to pixels: at a scale of 1.5, a part 100 wide covers 150 pixels.
        const SDL_Rect from{int(corner.x), int(corner.y), int(part.w * metrics.scale),
                            int(part.h * metrics.scale)};
        Surface& small = cells_.emplace_back(blank(cell_));
        // Fills the whole cell, so a part with other proportions than the cell is distorted.
        SDL_SoftStretchLinear(plain.get(), &from, small.get(), nullptr);
    }
    void clear() { cells_.clear(); }

    void save(const std::filesystem::path& file) const {
        // Rounds up, so a started row counts: 17 cells in 8 columns need (17 + 7) / 8 = 3 rows.
        const int rows = (int(cells_.size()) + columns_ - 1) / columns_;
        const Surface sheet = blank({columns_ * (cell_.w + kGap), rows * (cell_.h + kGap)});
        for (int i = 0; i < int(cells_.size()); ++i) {
            // With 8 columns and cells of 320 by 240, cell 9 goes to column 1, row 1, at 322,242.
            SDL_Rect to{i % columns_ * (cell_.w + kGap), i / columns_ * (cell_.h + kGap), cell_.w,
                        cell_.h};
            SDL_BlitSurface(cells_[std::size_t(i)].get(), nullptr, sheet.get(), &to);
        }
        IMG_SavePNG(sheet.get(), file.string().c_str());
    }

private:
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    static constexpr int kGap = 2;

    // SDL fills a new surface with zeros, so in this format the gaps and unused cells stay
    // transparent.
    static Surface blank(PixelSize size) {
        return {SDL_CreateRGBSurfaceWithFormat(0, size.w, size.h, 32, SDL_PIXELFORMAT_RGBA32),
                SDL_FreeSurface};
    }

    PixelSize cell_;
    // Must be at least 1, as save divides by it.
    int columns_;
    std::vector<Surface> cells_;
};

}  // namespace ravoz::gallery
