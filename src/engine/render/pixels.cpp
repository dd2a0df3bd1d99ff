/*
 * Keeps pictures in memory as plain 32-bit pixels and makes new ones from them. Files come in
 * through readPixels, which checks the header, lets SDL_image unpack and hands the surface to
 * fromSurface. Scaling works out the weights for columns and rows first and then mixes in colours
 * multiplied with alpha. The search for solid boxes runs on a coarse copy, which it clears bit by
 * bit as boxes are found. Nothing is shared between calls: the functions work on their arguments,
 * and cut is the public one that changes a picture in place.
 */
#include "engine/render/pixels.h"

#include "engine/render/picture_header.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numbers>
#include <span>
#include <utility>

namespace ravoz {
namespace {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Also serves as a test: find_if(row, alphaOf) stops at the first pixel that is not wholly
// transparent.
int alphaOf(std::uint32_t pixel) { return static_cast<int>(pixel >> 24); }

// Gives what is wholly transparent the colour of the things beside it.
void bleed(Pixels& picture) {
    for (int y = 0; y < picture.h; ++y) {
        for (int x = 0; x < picture.w; ++x) {
            // Filled pixels keep alpha 0, so they are still passed over as neighbours. This is why
            // working in place is fine, and why colour spreads by one pixel only.
            if (alphaOf(picture.at(x, y))) continue;
            unsigned r = 0, g = 0, b = 0, count = 0;
            for (int v = std::max(y - 1, 0); v <= std::min(y + 1, picture.h - 1); ++v) {
                for (int u = std::max(x - 1, 0); u <= std::min(x + 1, picture.w - 1); ++u) {
                    const std::uint32_t pixel = picture.at(u, v);
                    if (!alphaOf(pixel)) continue;
                    r += pixel >> 16 & 255, g += pixel >> 8 & 255, b += pixel & 255, ++count;
                }
            }
            // The mean of the neighbours that can be seen, with alpha left at 0. Without such
            // neighbours the pixel becomes 0, whatever colour it had.
            picture.at(x, y) = count ? r / count << 16 | g / count << 8 | b / count : 0;
        }
    }
}

// For every pixel of a row or column of the new size: which old ones it is made of.
struct Mix {
    // shares[k] belongs to the old pixel first + k.
    int first = 0;
    std::vector<float> shares;
};

std::vector<Mix> mixes(int from, int to) {
    // When shrinking, the curve is stretched by the step so that every old pixel has its say; when
    // enlarging it keeps its own width. From 100 to 50 the step is 2, and new pixel 10 has its
    // centre at 20.5 and is made of old pixels 17 to 24.
    const double step = static_cast<double>(from) / to, blur = std::max(step, 1.0);
    const auto curve = [](double x) {  // Catmull and Rom's, which keeps edges crisp
        x = std::abs(x);
        if (x < 1) return 1.5 * x * x * x - 2.5 * x * x + 1;
        return x < 2 ? -0.5 * x * x * x + 2.5 * x * x - 4 * x + 2 : 0;
    };
    std::vector<Mix> all(static_cast<std::size_t>(to));
    for (int i = 0; i < to; ++i) {
        Mix& mix = all[static_cast<std::size_t>(i)];
        // Pixels are measured at their middles, hence the halves; without them the picture would
        // shift as it is scaled.
        const double centre = (i + 0.5) * step - 0.5;
        mix.first = std::max(0, static_cast<int>(std::ceil(centre - 2 * blur)));
        const int last = std::min(from - 1, static_cast<int>(std::floor(centre + 2 * blur)));
        float sum = 0;
        for (int j = mix.first; j <= last; ++j)
            sum += mix.shares.emplace_back(static_cast<float>(curve((j - centre) / blur)));
        // The curve is cut off at the borders and sampled at uneven places, so the shares are
        // brought to a sum of 1. Otherwise a plain area would change its brightness.
        for (float& share : mix.shares) share /= sum;
    }
    return all;
}

using Light = std::array<float, 4>;  // colour multiplied with alpha, and alpha

// Weighting colour by alpha keeps the hidden colour of transparent pixels out of the mix. Alpha
// itself stays within 0 to 255.
Light lightOf(std::uint32_t pixel) {
    const float a = static_cast<float>(pixel >> 24), f = a / 255;
    return {static_cast<float>(pixel >> 16 & 255) * f, static_cast<float>(pixel >> 8 & 255) * f,
            static_cast<float>(pixel & 255) * f, a};
}

std::uint32_t pixelOf(const Light& light) {
    // The curve dips below zero between 1 and 2, so sums can leave the range on either side.
    const float a = std::clamp(light[3], 0.0f, 255.0f);
    if (a < 0.5f) return 0;
    // NOLINTNEXTLINE(bugprone-incorrect-roundings): never negative, and quicker than lround
    const auto rounded = [](float value) { return static_cast<std::uint32_t>(value + 0.5f); };
    // Undoes the multiplication of lightOf: a red of 64 at alpha 128 gives 64 * 255 / 128 = 127.5,
    // rounded to 128.
    const auto part = [&](std::size_t i) {
        return rounded(std::clamp(light[i] * 255 / a, 0.0f, 255.0f));
    };
    return rounded(a) << 24 | part(0) << 16 | part(1) << 8 | part(2);
}

// The largest box that is solid, with so many pixels on each side at least.
PixelBox largestSolid(const Pixels& picture, int least) {
    // In every row each column stands on it as high as its pixels are solid without a gap. The
    // boxes on that row are found by going along it with those that are still open on the right.
    struct Open {
        int left, height;
    };
    PixelBox largest;
    // Carried over from row to row: a solid pixel adds one to its column, any other sets it back
    // to 0.
    std::vector<int> heights(static_cast<std::size_t>(picture.w));
    std::vector<Open> open;
    for (int y = 0; y < picture.h; ++y) {
        // Goes one step past the last column, where the height of 0 closes every box, so that the
        // next row starts with none open.
        for (int x = 0; x <= picture.w; ++x) {
            int height = 0;
            if (x < picture.w) {
                int& column = heights[static_cast<std::size_t>(x)];
                height = column = alphaOf(picture.at(x, y)) == 255 ? column + 1 : 0;
            }
            int left = x;
            // Heights on the stack rise strictly from bottom to top. A lower column closes the
            // higher boxes and takes over their left edge, since it fits under them. With heights
            // 3 and 2, the box 1 wide and 3 high closes first, then one of height 2 goes on from
            // column 0 and ends up 2 wide.
            for (; !open.empty() && open.back().height >= height; open.pop_back()) {
                left = open.back().left;
                const int w = x - left, h = open.back().height;
                if (std::min(w, h) >= least && w * h > largest.w * largest.h)
                    largest = {left, y - h + 1, w, h};
            }
            if (height > 0) open.push_back({left, height});
        }
    }
    return largest;
}

}  // namespace

// A picture without pixels counts as opaque.
bool Pixels::opaque() const {
    return std::ranges::all_of(data, [](std::uint32_t pixel) { return alphaOf(pixel) == 255; });
}

bool Pixels::allColumnsAlike() const {
    for (int y = 0; y < h; ++y)
        if (std::ranges::any_of(std::span(row(y), static_cast<std::size_t>(w)),
                                [&](std::uint32_t pixel) { return pixel != at(0, y); }))
            return false;
    return true;
}

PictureFile pictureFile(const Files& files, const std::string& name, Folder folder, bool doubled) {
    const auto place = [&](const std::string& file) {
        return folder == Folder::Documents ? files.document(file) : files.resource(file);
    };
    const std::size_t dot = std::min(name.rfind('.'), name.size());
    const auto single = place(name), twin = place(name.substr(0, dot) + "@2x" + name.substr(dot));
    std::error_code error;
    // The wanted resolution is tried first. Errors of the file system go into `error` instead of
    // being thrown, and count as not found.
    for (const auto& path : {doubled ? twin : single, doubled ? single : twin})
        if (std::filesystem::is_regular_file(path, error)) return {path, true};
    return {single.empty() ? std::filesystem::path(name) : single, false};
}

Pixels fromSurface(const SDL_Surface& surface) {
    // SDL_ConvertPixels takes no palette, so indexed pictures go through a surface conversion,
    // which knows it. The result is not indexed, so this calls itself once at most.
    if (SDL_ISPIXELFORMAT_INDEXED(surface.format->format)) {
        const Surface coloured(SDL_ConvertSurfaceFormat(const_cast<SDL_Surface*>(&surface),
                                                        SDL_PIXELFORMAT_ARGB8888, 0));
        return coloured ? fromSurface(*coloured) : Pixels{};
    }
    Pixels picture(surface.w, surface.h);
    SDL_ConvertPixels(surface.w, surface.h, surface.format->format, surface.pixels, surface.pitch,
                      SDL_PIXELFORMAT_ARGB8888, picture.data.data(), surface.w * 4);
    return picture;
}

std::optional<Pixels> readPixels(const std::filesystem::path& file) {
    // A small file may unpack to more than the memory holds. Our widest pictures have 1800.
    constexpr std::uint32_t kLongestSide = 2560;
    // Read before IMG_Load, as the memory would otherwise be taken before the size is known. A
    // side of exactly 2560 still passes.
    const auto header = readPictureHeader(file);
    if (!header || std::max(header->w, header->h) > kLongestSide) return std::nullopt;
    const Surface surface(IMG_Load(file.c_str()));
    if (!surface || surface->w <= 0 || surface->h <= 0) return std::nullopt;
    Pixels picture = fromSurface(*surface);
    // fromSurface gives an empty picture if a palette could not be converted.
    if (picture.empty()) return std::nullopt;
    return picture;
}

// Alpha is dropped, as RGB24 has no room for it. Both SDL calls report success with 0.
bool writePixels(const Pixels& opaque, const std::filesystem::path& png) {
    if (opaque.empty()) return false;
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormat(0, opaque.w, opaque.h, 24, SDL_PIXELFORMAT_RGB24));
    return surface &&
           SDL_ConvertPixels(opaque.w, opaque.h, SDL_PIXELFORMAT_ARGB8888, opaque.data.data(),
                             opaque.w * 4, SDL_PIXELFORMAT_RGB24, surface->pixels,
                             surface->pitch) == 0 &&
           IMG_SavePNG(surface.get(), png.c_str()) == 0;
}

Pixels resized(Pixels picture, int w, int h) {
    if (picture.w == w && picture.h == h) return picture;
    const auto columns = mixes(picture.w, w), rows = mixes(picture.h, h);
    const auto width = static_cast<std::size_t>(w);
    // Rows that have their new width. Only those are kept that one row of the result is made of.
    std::vector<std::vector<Light>> narrow(
        std::ranges::max(rows, {}, [](const Mix& mix) { return mix.shares.size(); }).shares.size(),
        std::vector<Light>(width));
    // A ring: row y lies in slot y modulo the size. The size is the greatest number of rows that
    // any result row needs, so those never share a slot. With five slots, rows 3 to 7 lie in 3, 4,
    // 0, 1 and 2.
    const auto narrowed = [&](int y) -> std::vector<Light>& {
        return narrow[static_cast<std::size_t>(y) % narrow.size()];
    };
    std::vector<Light> line(static_cast<std::size_t>(picture.w));
    const auto makeNarrow = [&](int y) {
        std::ranges::transform(std::span(picture.row(y), line.size()), line.begin(), lightOf);
        for (std::size_t x = 0; x < width; ++x) {
            Light sum{};
            const Light* from = &line[static_cast<std::size_t>(columns[x].first)];
            for (const float share : columns[x].shares) {
                for (std::size_t c = 0; c < 4; ++c) sum[c] += share * (*from)[c];
                ++from;
            }
            narrowed(y)[x] = sum;
        }
    };
    Pixels result(w, h);
    std::vector<Light> sums(width);
    for (int y = 0, made = 0; y < h; ++y) {
        const Mix& mix = rows[static_cast<std::size_t>(y)];
        std::ranges::fill(sums, Light{});
        int from = mix.first;
        for (const float share : mix.shares) {
            // mix.first never goes back as y grows, so old rows are narrowed once, in order, and a
            // row that is overwritten is not needed again.
            for (; made <= from; ++made) makeNarrow(made);
            const Light* light = narrowed(from++).data();
            for (Light& sum : sums) {
                for (std::size_t c = 0; c < 4; ++c) sum[c] += share * (*light)[c];
                ++light;
            }
        }
        std::ranges::transform(sums, &result.at(0, y), pixelOf);
    }
    return result;
}

PixelBox painted(const Pixels& picture) {
    int left = picture.w, right = 0, top = picture.h, bottom = 0;
    for (int y = 0; y < picture.h; ++y) {
        const std::span row(picture.row(y), static_cast<std::size_t>(picture.w));
        const auto first = std::ranges::find_if(row, alphaOf);
        if (first == row.end()) continue;
        // base() points just behind the last visible pixel, so `right` is exclusive like `bottom`.
        const auto last = std::ranges::find_if(row.rbegin(), row.rend(), alphaOf).base();
        left = std::min(left, static_cast<int>(first - row.begin()));
        right = std::max(right, static_cast<int>(last - row.begin()));
        top = std::min(top, y);
        bottom = y + 1;
    }
    // Any visible pixel makes `right` at least 1. With none, the box is a single pixel, or has no
    // size where the picture has none.
    if (right == 0) return {0, 0, std::min(picture.w, 1), std::min(picture.h, 1)};
    return {left, top, right - left, bottom - top};
}

std::vector<PixelBox> solid(const Pixels& picture) {
    if (picture.opaque()) return {{0, 0, picture.w, picture.h}};
    // Cells of a few pixels are quicker to search. They are solid where all their pixels are.
    constexpr int kCell = 4, kLeast = 5;
    constexpr std::size_t kMost = 8;
    // Rounded down: up to three pixels at the right and bottom belong to no cell and are never
    // reported.
    Pixels cells(picture.w / kCell, picture.h / kCell);
    for (int y = 0; y < cells.h; ++y)
        for (int x = 0; x < cells.w; ++x) {
            // The AND of sixteen pixels has alpha 255 only if all of them have. The colour bits
            // mean nothing here.
            cells.at(x, y) = ~0U;
            for (int i = 0; i < kCell * kCell; ++i)
                cells.at(x, y) &= picture.at(x * kCell + i % kCell, y * kCell + i / kCell);
        }
    std::vector<PixelBox> boxes;
    while (boxes.size() < kMost) {
        const PixelBox box = largestSolid(cells, kLeast);
        if (box.w == 0) break;
        // A box of 10 by 6 cells at (2, 1) becomes 40 by 24 pixels at (8, 4). Its inner cells are
        // cleared next; with at least five cells a side there are some, so the same box is not
        // found again.
        boxes.push_back({box.x * kCell, box.y * kCell, box.w * kCell, box.h * kCell});
        // The next may overlap its edge, so that nothing is left between them.
        for (int y = box.y + 1; y < box.y + box.h - 1; ++y)
            std::fill_n(&cells.at(box.x + 1, y), box.w - 2, 0);
    }
    return boxes;
}

Pixels withMargin(const Pixels& picture, const PixelBox& part, int margin) {
    // Starts out transparent, so bleed colours the innermost ring of the margin as well as gaps
    // within the part. The part must lie inside the picture.
    Pixels result(part.w + 2 * margin, part.h + 2 * margin);
    for (int y = 0; y < part.h; ++y)
        std::copy_n(picture.row(part.y + y) + part.x, part.w, &result.at(margin, y + margin));
    bleed(result);
    return result;
}

Pixels firstColumn(const Pixels& picture) {
    Pixels column(1, picture.h);
    for (int y = 0; y < picture.h; ++y) column.at(0, y) = picture.at(0, y);
    return column;
}

void cut(Pixels& picture, Size shown, const Pixels& mask, const Picture::Mask& place) {
    if (place.size.w <= 0 || place.size.h <= 0 || shown.w <= 0 || shown.h <= 0) return;
    // A mask without any transparency opens by its green channel, others by their alpha.
    const bool byWhite = mask.opaque();
    const auto open = [&](int x, int y) -> double {
        // Beyond the mask all is closed, so what it does not cover vanishes, and its border is
        // softened by the mixing below.
        if (x < 0 || y < 0 || x >= mask.w || y >= mask.h) return 0;
        const std::uint32_t pixel = mask.at(x, y);
        return (byWhite ? pixel >> 8 & 255 : pixel >> 24) / 255.0;
    };
    const double angle = place.rotation * std::numbers::pi / 180;
    const double cosine = std::cos(angle), sine = std::sin(angle);
    for (int y = 0; y < picture.h; ++y) {
        for (int x = 0; x < picture.w; ++x) {
            // From the pixel's middle to its distance from the mask's centre, in shown units. This
            // is then turned back by the mask's angle and scaled to mask pixels: a distance of 0
            // on a mask 50 pixels wide gives 24.5, midway between pixels 24 and 25.
            const double dx = ((x + 0.5) / picture.w - 0.5) * shown.w - place.centre.x;
            const double dy = ((y + 0.5) / picture.h - 0.5) * shown.h - place.centre.y;
            const double u = ((cosine * dx + sine * dy) / place.size.w + 0.5) * mask.w - 0.5;
            const double v = ((cosine * dy - sine * dx) / place.size.h + 0.5) * mask.h - 0.5;
            const int left = static_cast<int>(std::floor(u)), top = static_cast<int>(std::floor(v));
            const double fx = u - left, fy = v - top;
            const double share =
                (open(left, top) * (1 - fx) + open(left + 1, top) * fx) * (1 - fy) +
                (open(left, top + 1) * (1 - fx) + open(left + 1, top + 1) * fx) * fy;
            std::uint32_t& pixel = picture.at(x, y);
            // Multiplies the alpha that is there, so transparent parts stay so. Colour needs no
            // change, as it is not multiplied with alpha.
            const auto alpha = static_cast<std::uint32_t>(std::lround(alphaOf(pixel) * share));
            pixel = (pixel & 0xFFFFFF) | alpha << 24;
        }
    }
}

Pixels standIn() {
    Pixels chequer(64, 64);
    // Squares of eight pixels, magenta at the top left and black beside it, all opaque.
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x)
            chequer.at(x, y) = (x / 8 + y / 8) % 2 ? 0xFF000000 : 0xFFFF00FF;
    return chequer;
}

}  // namespace ravoz
