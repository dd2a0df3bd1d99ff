#include "engine/render/raster.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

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

    Plane(const std::array<Vec2, 3>& p, const std::array<double, 3>& value, double twiceTheArea) {
        const Vec2 b = p[1] - p[0], c = p[2] - p[0];
        const double toB = value[1] - value[0], toC = value[2] - value[0];
        across = (toB * c.y - toC * b.y) / twiceTheArea;
        down = (toC * b.x - toB * c.x) / twiceTheArea;
        atZero = value[0] + across * (0.5 - p[0].x) + down * (0.5 - p[0].y);
    }
    Ramp from(int x, int y) const { return {float(atZero + across * x + down * y), float(across)}; }
};

// The first pixel whose middle lies at `place` or behind it.
int pixelFrom(double place, int most) {
    const double corner = std::clamp(place - 0.5, 0.0, double(most));
    const int before = static_cast<int>(corner);
    return before + (before < corner);
}

// A triangle's side. Two triangles that share one find the same pixels for it, and leave no seam.
struct Side {
    Vec2 top;
    double slope;

    Side(Vec2 upper, Vec2 lower)
        : top(upper), slope(lower.y > upper.y ? (lower.x - upper.x) / (lower.y - upper.y) : 0) {}
    double at(int y) const { return top.x + slope * (y + 0.5 - top.y); }
};

// Each pixel of `line` from the four of the picture around (u, v). Writes up to three too many.
void mixFromPicture(std::uint32_t* line, int count, const Pixels& picture, Ramp u, Ramp v) {
    const std::uint32_t* pixels = picture.data.data();
    const float w = float(picture.w), h = float(picture.h);
    const std::ptrdiff_t pitch = picture.w, nextRow = picture.h > 1 ? pitch : 0;
    const float lastLeft = std::max(w - 2, 0.f), lastTop = std::max(h - 2, 0.f);
    for (int i = 0; i < count; i += 4) {
        const FourFloats x = within(u.at(i), w - 1), y = within(v.at(i), h - 1);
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

// What a row shows of the picture: its own pixels where they fall on the row's, else `line`.
const std::uint32_t* sample(std::uint32_t* line, int count, const Pixels& picture, Ramp u, Ramp v) {
    const float x = std::floor(u.first + 0.5f), y = std::floor(v.first + 0.5f);
    if (u.follows(x, 1, count) && v.follows(y, 0, count) && x >= 0 && y >= 0 &&
        x + float(count) <= float(picture.w) && y < float(picture.h))
        return picture.row(int(y)) + int(x);
    // A ground that only changes from top to bottom has one colour a row.
    const bool plain = picture.w == 1 && v.follows(v.first, 0, count);
    mixFromPicture(line, plain ? 1 : count, picture, u, v);
    if (plain) std::fill_n(line, count, line[0]);
    return line;
}

// Lays `line` over the row, tinted and as opaque as `alpha` says, from 0 to 1.
void blend(std::uint32_t* row, const std::uint32_t* line, int count, std::uint32_t tint,
           Ramp alpha) {
    const Wide colour = Wide::of(Four{} + std::bit_cast<std::int32_t>(tint));
    const bool asItIs = tint == kWhite && alpha.step == 0 && alpha.first >= 1;
    const auto four = [&](std::uint32_t* under, Four over, int pixel) {
        if (none(over & kOpaque)) return;
        if (asItIs && none(~over & kOpaque)) return store(under, over);
        const Wide laid = tint == kWhite ? Wide::of(over) : tinted(Wide::of(over), colour);
        const FourFloats share =
            __builtin_convertvector(laid.alpha(), FourFloats) * within(alpha.at(pixel), 1);
        const Wide both =
            mixed(Wide::of(load<Four>(under)), laid, whole(share * (256.f / 255) + 0.5f));
        store(under, both.pixels() | kOpaque);
    };
    std::array<std::uint32_t, 4> under{}, over{};  // for the last pixels, which are fewer than four
    const int rest = count % 4, most = count - rest;
    for (int i = 0; i < most; i += 4) four(row + i, load<Four>(line + i), i);
    if (rest == 0) return;
    std::copy_n(row + most, rest, under.begin());
    std::copy_n(line + most, rest, over.begin());
    four(under.data(), load<Four>(over.data()), most);
    std::copy_n(under.begin(), rest, row + most);
}

}  // namespace

Raster::Raster(Sheet sheet, Size zoom, Vec2 shift)
    : sheet_(sheet), zoom_(zoom), shift_(shift), line_(static_cast<std::size_t>(sheet.w) + 3) {}

void Raster::triangle(const std::array<SDL_Vertex, 3>& corners, const Pixels* picture,
                      bool opaque) {
    std::array<Vec2, 3> p;
    std::array<double, 3> us{}, vs{}, alphas{};
    for (std::size_t i = 0; i < 3; ++i) {
        const SDL_Vertex& corner = corners[i];
        p[i] = Vec2{corner.position.x * zoom_.w, corner.position.y * zoom_.h} + shift_;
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

    std::ranges::sort(p, {}, &Vec2::y);
    const Side longest(p[0], p[2]), upper(p[0], p[1]), lower(p[1], p[2]);
    const int bend = pixelFrom(p[1].y, sheet_.h), end = pixelFrom(p[2].y, sheet_.h);
    for (int y = pixelFrom(p[0].y, sheet_.h); y < end; ++y) {
        const int one = pixelFrom(longest.at(y), sheet_.w);
        const int other = pixelFrom((y < bend ? upper : lower).at(y), sheet_.w);
        const int x = std::min(one, other), count = std::abs(one - other);
        if (count == 0) continue;
        std::uint32_t* row = sheet_.row(y) + x;
        if (!picture) {
            std::fill_n(line_.begin(), count, tint);
            blend(row, line_.data(), count, kWhite, alpha.from(x, y));
            continue;
        }
        const auto* line = sample(line_.data(), count, *picture, u.from(x, y), v.from(x, y));
        if (opaque && tint == kWhite)
            std::copy_n(line, count, row);
        else
            blend(row, line, count, tint, alpha.from(x, y));
    }
}

}  // namespace ravoz
