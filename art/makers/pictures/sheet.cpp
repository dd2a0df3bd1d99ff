/*
 * Lays the finished pictures out in rows, in the order of the jobs, and paints them with their
 * names onto one or more PNG sheets. The places are all worked out first, because the number of
 * sheets decides the file names and the lowest cell decides each sheet's height. The pictures are
 * read back from the @2x files, so those must have been rendered before.
 */
#include "sheet.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <iostream>

#include "text.h"

namespace fs = std::filesystem;

namespace {

constexpr int sheetWidth = 1400, sheetHeight = 1500, gap = 14, nameHeight = 16;

struct Cell {
    const Job* job;
    int x, y, w, h;
};

// Small outlined letters, through librsvg like everything else.
void write(cairo_t* cairo, Typeface& typeface, const std::string& text, double x, double y,
           double room) {
    auto& letters = typeface.set(text, 500);
    // Shrinks long names to fit: ink 800 wide at size 100, with room for 70, gives size 8.75. The
    // shift by ink.x below puts the visible left edge on x.
    double size = std::min(11.0, room / letters.ink.w * 100);
    cairo_save(cairo);
    auto svg = svgDocument("<path fill=\"#223\" transform=\"translate(" +
                               num(x - letters.ink.x * size / 100) + " " + num(y) + ") scale(" +
                               num(size / 100) + ")\" d=\"" + letters.path + "\"/>",
                           {0, 0, sheetWidth, sheetHeight}, sheetWidth, sheetHeight);
    paintSvg(svg, cairo, sheetWidth, sheetHeight);
    cairo_restore(cairo);
}

}  // namespace

void writeSheets(const std::vector<Job>& jobs, const fs::path& images, const fs::path& file,
                 Typeface& typeface, double scale) {
    std::vector<std::vector<Cell>> sheets(1);
    int x = gap, y = gap, row = 0;
    for (auto& job : jobs) {
        // The double resolution is what a window of 1024 by 768 shows.
        int w = int(std::ceil(job.size.w) * 2 * scale), h = int(std::ceil(job.size.h) * 2 * scale);
        // Shrinks both sides alike to at most 1372 by 900: a picture of 2000 by 1800 gets the
        // factor 0.5 and becomes 1000 by 900.
        if (double fit = std::min({1.0, double(sheetWidth - 2 * gap) / w, 900.0 / h}); fit < 1) {
            w = int(w * fit);
            h = int(h * fit);
        }
        // Narrow pictures still take 60 pixels, which leaves room for a name.
        int cell = std::max(w, 60);
        if (x + cell + gap > sheetWidth) {
            x = gap;
            y += row + nameHeight + gap;
            row = 0;
        }
        // A picture too tall for what is left opens a new sheet, even in the middle of a row. An
        // empty sheet takes its first picture in any case, so none stays blank before it.
        if (y + std::max(row, h) + nameHeight + gap > sheetHeight && !sheets.back().empty()) {
            sheets.emplace_back();
            x = y = gap;
            row = 0;
        }
        sheets.back().push_back({&job, x, y, w, h});
        x += cell + gap;
        row = std::max(row, h);
    }
    for (std::size_t s = 0; s < sheets.size(); ++s) {
        int height = 0;
        for (auto& cell : sheets[s]) height = std::max(height, cell.y + cell.h + nameHeight + gap);
        auto* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, sheetWidth, height);
        auto* cairo = cairo_create(surface);
        cairo_set_source_rgb(cairo, 0.70, 0.86, 0.93);  // near the play scene's sky
        cairo_paint(cairo);
        for (auto& cell : sheets[s]) {
            auto* picture = cairo_image_surface_create_from_png(
                (images / (cell.job->name + "@2x.png")).c_str());
            cairo_save(cairo);
            cairo_translate(cairo, cell.x, cell.y);
            // Goes by the size of the PNG itself, as a job's twin may be other than 2. The move
            // comes before the scaling, so that x and y stay in sheet pixels.
            cairo_scale(cairo, double(cell.w) / cairo_image_surface_get_width(picture),
                        double(cell.h) / cairo_image_surface_get_height(picture));
            cairo_set_source_surface(cairo, picture, 0, 0);
            // The filter belongs to the source pattern, so it can only be set once the picture is
            // the source.
            cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_GOOD);
            cairo_paint(cairo);
            cairo_restore(cairo);
            cairo_surface_destroy(picture);
            write(cairo, typeface, cell.job->name, cell.x, cell.y + cell.h + 12,
                  std::max(cell.w, 60) + gap - 4);
        }
        auto name = file;
        // With two sheets, all.png becomes all-1.png and all-2.png.
        if (sheets.size() > 1)
            name.replace_filename(file.stem().string() + "-" + std::to_string(s + 1) +
                                  file.extension().string());
        cairo_destroy(cairo);
        if (cairo_surface_write_to_png(surface, name.c_str()) != CAIRO_STATUS_SUCCESS)
            throw std::runtime_error("cannot write " + name.string());
        cairo_surface_destroy(surface);
        std::cout << name.string() << std::endl;
    }
}
