#include "engine/render/raster.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <optional>
#include <utility>

namespace ravoz {
namespace {

// Four pixels are worked on at a time, in the compiler's vectors: every processor has them.
using Four [[gnu::vector_size(16)]] = std::int32_t;
using FourFloats [[gnu::vector_size(16)]] = float;
using Halves [[gnu::vector_size(16)]] = std::uint16_t;
using Pairs [[gnu::vector_size(16)]] = std::uint64_t;

constexpr std::uint32_t kWhite = 0xFFFFFFFF;
constexpr std::int32_t kOpaque = std::bit_cast<std::int32_t>(0xFF000000);

template <class Value>
Value load(const std::uint32_t* from) {
    Value value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

void store(std::uint32_t* to, Four four) { std::memcpy(to, &four, sizeof four); }

bool none(Four four) {
    const auto pairs = std::bit_cast<Pairs>(four);
    return (pairs[0] | pairs[1]) == 0;
}

Four whole(FourFloats four) { return __builtin_convertvector(four, Four); }

FourFloats within(FourFloats four, float most) {
    four = four > 0 ? four : 0;
    return four < most ? four : most;
}

// Four pixels with sixteen bits for every channel, which leaves room to multiply.
struct Wide {
    Halves blueRed, greenAlpha;

    static Wide of(Four pixels) {
        const auto halves = std::bit_cast<Halves>(pixels);
        return {halves & 255, halves >> 8};
    }
    Four pixels() const { return std::bit_cast<Four>(blueRed | greenAlpha << 8); }
    Four alpha() const { return std::bit_cast<Four>(greenAlpha) >> 16; }
};

// `share` of `to`, from 0 to 256, and the rest of `from`.
Wide mixed(const Wide& from, const Wide& to, Four share) {
    const auto part = std::bit_cast<Halves>(share | share << 16);
    const auto mix = [&](Halves a, Halves b) { return ((a << 8) + (b - a) * part + 128) >> 8; };
    return {mix(from.blueRed, to.blueRed), mix(from.greenAlpha, to.greenAlpha)};
}

Wide tinted(const Wide& pixels, const Wide& tint) {
    const auto times = [](Halves a, Halves b) {
        const Halves product = a * b + 128;
        return (product + (product >> 8)) >> 8;  // divided by 255
    };
    return {times(pixels.blueRed, tint.blueRed), times(pixels.greenAlpha, tint.greenAlpha)};
}

// A value along a row: what it is at the first pixel, and how much more at each next one.
struct Ramp {
    float first = 0, step = 0;

    FourFloats at(int pixel) const {
        return first + step * (static_cast<float>(pixel) + FourFloats{0, 1, 2, 3});
    }
    // For so many pixels it is `start + slope * pixel`, closer than an eye could tell.
    bool follows(float start, float slope, int count) const {
        return std::abs(first - start) + std::abs(step - slope) * float(count) < 1.f / 32;
    }
};

// A value all over a triangle.
struct Plane {
    double atZero = 0, across = 0, down = 0;

    Plane(const std::array<Vec2, 4>& p, const std::array<double, 4>& value, double twiceTheArea) {
        const Vec2 b = p[1] - p[0], c = p[2] - p[0];
        const double toB = value[1] - value[0], toC = value[2] - value[0];
        across = (toB * c.y - toC * b.y) / twiceTheArea;
        down = (toC * b.x - toB * c.x) / twiceTheArea;
        atZero = value[0] + across * (0.5 - p[0].x) + down * (0.5 - p[0].y);
    }
    Ramp from(int x, int y) const { return {float(atZero + across * x + down * y), float(across)}; }
};

// The first pixel whose middle lies at `place` or behind it.
int pixelFrom(double place, int least, int most) {
    const double corner = std::clamp(place - 0.5, double(least), double(most));
    const int before = static_cast<int>(corner);
    return before + (before < corner);
}

// A polygon's side, and the rows that it crosses. Two polygons that share one find the same pixels
// for it, and leave no seam.
struct Side {
    Vec2 top;
    double slope = 0;
    int begin = 0, end = 0;

    Side() = default;
    Side(Vec2 a, Vec2 b, int least, int most) {
        const auto [upper, lower] = a.y < b.y ? std::pair{a, b} : std::pair{b, a};
        top = upper;
        slope = lower.y > upper.y ? (lower.x - upper.x) / (lower.y - upper.y) : 0;
        begin = pixelFrom(upper.y, least, most);
        end = pixelFrom(lower.y, least, most);
    }
    double at(int y) const { return top.x + slope * (y + 0.5 - top.y); }
};

// Each pixel of `line` from the four of the picture around (u, v), from the ramps' pixel `first`
// on. Writes up to three too many.
void mixFromPicture(std::uint32_t* line, int first, int count, const Pixels& picture, Ramp u,
                    Ramp v) {
    const std::uint32_t* pixels = picture.data.data();
    const float w = float(picture.w), h = float(picture.h);
    const std::ptrdiff_t pitch = picture.w, nextRow = picture.h > 1 ? pitch : 0;
    const float lastLeft = std::max(w - 2, 0.f), lastTop = std::max(h - 2, 0.f);
    for (int i = 0; i < count; i += 4) {
        const FourFloats x = within(u.at(first + i), w - 1), y = within(v.at(first + i), h - 1);
        const Four left = whole(within(x, lastLeft)), top = whole(within(y, lastTop));
        const Four right = whole(x * 256 + 0.5f) - (left << 8);
        const Four below = whole(y * 256 + 0.5f) - (top << 8);
        const std::uint32_t* a = pixels + top[0] * pitch + left[0];
        const std::uint32_t* b = pixels + top[1] * pitch + left[1];
        const std::uint32_t* c = pixels + top[2] * pitch + left[2];
        const std::uint32_t* d = pixels + top[3] * pitch + left[3];
        const auto row = [&](std::ptrdiff_t down) {
            const auto two = [&](const std::uint32_t* one, const std::uint32_t* other) {
                if (pitch == 1)
                    return std::bit_cast<Four>(
                        std::array{one[down], one[down], other[down], other[down]});
                return std::bit_cast<Four>(
                    Pairs{load<std::uint64_t>(one + down), load<std::uint64_t>(other + down)});
            };
            const Four ab = two(a, b), cd = two(c, d);
            return mixed(Wide::of(__builtin_shufflevector(ab, cd, 0, 2, 4, 6)),
                         Wide::of(__builtin_shufflevector(ab, cd, 1, 3, 5, 7)), right);
        };
        store(line + i, mixed(row(0), row(nextRow), below).pixels());
    }
}

// The same where each pixel lies just as far from the picture's own as the others: from the pixels
// at `from` and their right neighbours, and those of the next row. Reads and writes up to three too
// many.
void mixAlike(std::uint32_t* line, int count, const std::uint32_t* from, std::ptrdiff_t nextRow,
              Four right, Four below) {
    for (int i = 0; i < count; i += 4) {
        const auto row = [&](const std::uint32_t* left) {
            return mixed(Wide::of(load<Four>(left)), Wide::of(load<Four>(left + 1)), right);
        };
        store(line + i, mixed(row(from + i), row(from + i + nextRow), below).pixels());
    }
}

// What a row shows of the picture, from end to end. How each pixel is found does not depend on the
// part that is asked for, so that any part comes out the same.
class PictureRow {
public:
    PictureRow(const Pixels& picture, Ramp u, Ramp v, int count) : picture_(picture), u_(u), v_(v) {
        const float x = std::floor(u.first + 0.5f), y = std::floor(v.first + 0.5f);
        const bool level = v.follows(v.first, 0, count);
        if (u.follows(x, 1, count) && v.follows(y, 0, count) && x >= 0 && y >= 0 &&
            x + float(count) <= float(picture.w) && y < float(picture.h)) {
            own_ = picture.row(int(y)) + int(x);
        } else if (picture.w == 1 && level) {
            std::array<std::uint32_t, 4> four{};
            mixFromPicture(four.data(), 0, 1, picture, u, v);
            plain_ = four[0];
        } else if (level && u.follows(u.first, 1, count)) {
            findBeside(count);
        }
    }

    // The picture's own pixels where they fall on the row's, else `line`.
    const std::uint32_t* part(std::uint32_t* line, int first, int count) const {
        if (own_) return own_ + first;
        if (plain_) {
            std::fill_n(line, count, *plain_);
            return line;
        }
        if (!beside_) {
            mixFromPicture(line, first, count, picture_, u_, v_);
            return line;
        }
        const int end = first + count, from = std::clamp(beside_->from, first, end);
        const int last = std::clamp(beside_->end, from, end);
        const std::uint32_t* row = picture_.row(beside_->top);
        const Four below = Four{} + beside_->below;
        mixAlike(line + (from - first), last - from, row + (beside_->left + from), picture_.w,
                 Four{} + beside_->right, below);
        const auto column = [&](const std::uint32_t* pixel) {
            const Four upper = Four{} + std::bit_cast<std::int32_t>(pixel[0]);
            const Four lower = Four{} + std::bit_cast<std::int32_t>(pixel[picture_.w]);
            return std::uint32_t(mixed(Wide::of(upper), Wide::of(lower), below).pixels()[0]);
        };
        if (from > first) std::fill_n(line, from - first, column(row));
        if (end > last)
            std::fill_n(line + (last - first), end - last, column(row + picture_.w - 1));
        return line;
    }

private:
    // Where the picture has only moved, by a part of a pixel.
    struct Beside {
        int left, top;              // its pixel for the row's first
        int from, end;              // of the row; what is outside shows the picture's edge
        std::int32_t right, below;  // how much of the neighbours is seen, of 256
    };

    void findBeside(int count) {
        const float y = std::clamp(v_.first, 0.f, float(picture_.h - 1));
        const int left = int(std::floor(u_.first)), top = std::min(int(y), picture_.h - 2);
        const int from = std::max(-left, 0), end = std::min(picture_.w - 1 - left, count);
        // Near its end there would be nothing to read behind the last pixels.
        if (from >= end || top + 3 > picture_.h - 1) return;
        beside_ = {left,
                   top,
                   from,
                   end,
                   std::int32_t(std::lround((u_.first - float(left)) * 256)),
                   std::int32_t(std::lround((y - float(top)) * 256))};
    }

    const Pixels& picture_;
    Ramp u_, v_;
    const std::uint32_t* own_ = nullptr;
    std::optional<std::uint32_t> plain_;  // a ground that only changes from top to bottom
    std::optional<Beside> beside_;
};

// Lays `line` over the row, tinted and as opaque as `alpha` says from its pixel `first` on, from 0
// to 1.
void blend(std::uint32_t* row, const std::uint32_t* line, int first, int count, std::uint32_t tint,
           Ramp alpha) {
    const Wide colour = Wide::of(Four{} + std::bit_cast<std::int32_t>(tint));
    const bool asItIs = tint == kWhite && alpha.step == 0 && alpha.first >= 1;
    const auto four = [&](std::uint32_t* under, Four over, int pixel) {
        if (none(over & kOpaque)) return;
        if (asItIs && none(~over & kOpaque)) return store(under, over);
        const Wide laid = tint == kWhite ? Wide::of(over) : tinted(Wide::of(over), colour);
        const FourFloats share =
            __builtin_convertvector(laid.alpha(), FourFloats) * within(alpha.at(first + pixel), 1);
        const Wide both =
            mixed(Wide::of(load<Four>(under)), laid, whole(share * (256.f / 255) + 0.5f));
        store(under, both.pixels() | kOpaque);
    };
    const int rest = count % 4, most = count - rest;
    for (int i = 0; i < most; i += 4) four(row + i, load<Four>(line + i), i);
    if (rest == 0) return;
    // The last pixels are fewer than four.
    std::array<std::uint32_t, 4> under{}, over{};
    for (std::size_t i = 0; i < 3; ++i) {
        if (int(i) == rest) break;
        under[i] = row[most + int(i)], over[i] = line[most + int(i)];
    }
    four(under.data(), load<Four>(over.data()), most);
    for (std::size_t i = 0; i < 3; ++i) {
        if (int(i) == rest) break;
        row[most + int(i)] = under[i];
    }
}

}  // namespace

Raster::Raster(Sheet sheet, Size zoom, int top, int end)
    : sheet_(sheet),
      zoom_(zoom),
      top_(top),
      end_(end),
      line_(static_cast<std::size_t>(sheet.w) + 3) {}

void Raster::fill(const Region& part, std::uint32_t colour) {
    for (int y = top_; y < end_; ++y)
        for (const Region::Run& run : part.runs(y))
            std::fill_n(sheet_.row(y) + run.from, run.end - run.from, colour);
}

void Raster::polygon(const Region& part, std::span<const SDL_Vertex> corners, const Pixels* picture,
                     bool opaque) {
    const std::size_t count = corners.size();
    std::array<Vec2, 4> p;
    std::array<double, 4> us{}, vs{}, alphas{};
    for (std::size_t i = 0; i < count; ++i) {
        const SDL_Vertex& corner = corners[i];
        p[i] = Vec2{corner.position.x * zoom_.w, corner.position.y * zoom_.h};
        alphas[i] = corner.color.a / 255.0;
        if (!picture) continue;
        us[i] = double(corner.tex_coord.x) * picture->w - 0.5;
        vs[i] = double(corner.tex_coord.y) * picture->h - 0.5;
    }
    const Vec2 b = p[1] - p[0], c = p[2] - p[0];
    const double twiceTheArea = b.x * c.y - b.y * c.x;
    if (!std::isfinite(twiceTheArea) || std::abs(twiceTheArea) < 1e-9) return;
    const Plane u(p, us, twiceTheArea), v(p, vs, twiceTheArea), alpha(p, alphas, twiceTheArea);
    const std::uint32_t tint = opaquePixel(corners[0].color);

    std::array<Side, 4> sides;
    int begin = end_, end = top_;
    for (std::size_t i = 0; i < count; ++i) {
        sides[i] = {p[i], p[(i + 1) % count], top_, end_};
        begin = std::min(begin, sides[i].begin);
        end = std::max(end, sides[i].end);
    }
    for (int y = begin; y < end; ++y) {
        const auto runs = part.runs(y);
        if (runs.empty()) continue;
        int left = sheet_.w, right = 0;
        for (const Side& side : sides) {
            if (y < side.begin || y >= side.end) continue;
            const int x = pixelFrom(side.at(y), 0, sheet_.w);
            left = std::min(left, x);
            right = std::max(right, x);
        }
        auto run = std::ranges::upper_bound(runs, left, {}, &Region::Run::end);
        if (left >= right || run == runs.end() || run->from >= right) continue;
        const Ramp alphaHere = alpha.from(left, y);
        std::optional<PictureRow> pictured;
        if (picture) pictured.emplace(*picture, u.from(left, y), v.from(left, y), right - left);
        for (; run != runs.end() && run->from < right; ++run) {
            const int x = std::max(left, run->from), pixels = std::min(right, run->end) - x;
            std::uint32_t* row = sheet_.row(y) + x;
            if (!pictured) {
                std::fill_n(line_.begin(), pixels, tint);
                blend(row, line_.data(), x - left, pixels, kWhite, alphaHere);
                continue;
            }
            const auto* line = pictured->part(line_.data(), x - left, pixels);
            if (opaque && tint == kWhite)
                std::copy_n(line, pixels, row);
            else
                blend(row, line, x - left, pixels, tint, alphaHere);
        }
    }
}

}  // namespace ravoz
