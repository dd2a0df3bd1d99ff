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
constexpr double kUnseen = 1.0 / 64;  // of a pixel: closer than an eye could tell

template <class Value>
Value load(const std::uint32_t* from) {
    Value value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

void store(std::uint32_t* to, Four four) { std::memcpy(to, &four, sizeof four); }

Four all(std::uint32_t value) { return Four{} + std::bit_cast<std::int32_t>(value); }

bool none(Four four) {
    const auto pairs = std::bit_cast<Pairs>(four);
    return (pairs[0] | pairs[1]) == 0;
}

Four within(Four four, int most) {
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

// A value all over a triangle.
struct Plane {
    double atZero = 0, across = 0, down = 0;

    Plane(std::span<const Vec2, 4> p, const std::array<double, 4>& value, double twiceTheArea) {
        const Vec2 b = p[1] - p[0], c = p[2] - p[0];
        const double toB = value[1] - value[0], toC = value[2] - value[0];
        across = (toB * c.y - toC * b.y) / twiceTheArea;
        down = (toC * b.x - toB * c.x) / twiceTheArea;
        atZero = value[0] + across * (0.5 - p[0].x) + down * (0.5 - p[0].y);
    }
    double at(int x, int y) const { return atZero + across * x + down * y; }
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

// The pixels of a polygon, row by row.
struct Outline {
    std::array<Side, 4> sides;
    int begin, end;  // rows
    bool upright = true;

    Outline(std::span<const Vec2> corners, int top, int bottom) : begin(bottom), end(top) {
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Side& side =
                sides[i] = {corners[i], corners[(i + 1) % corners.size()], top, bottom};
            begin = std::min(begin, side.begin);
            end = std::max(end, side.end);
            upright &= side.slope == 0;
        }
    }
    Region::Run at(int y, int width) const {
        Region::Run run{width, 0};
        for (const Side& side : sides) {
            if (y < side.begin || y >= side.end) continue;
            const int x = pixelFrom(side.at(y), 0, width);
            run = {std::min(run.from, x), std::max(run.end, x)};
        }
        return run;
    }
};

// What a polygon shows of a picture. How each pixel is found does not depend on the part that is
// asked for, so that any part comes out the same.
class View {
public:
    // From a pixel of the sheet to the place on the picture, in its pixels.
    View(const Pixels& picture, const Plane& u, const Plane& v, std::span<const Vec2> corners)
        : picture_(picture), u_(u), v_(v) {
        Size reach;
        for (const Vec2 corner : corners)
            reach = {std::max(reach.w, std::abs(corner.x - corners[0].x)),
                     std::max(reach.h, std::abs(corner.y - corners[0].y))};
        const auto grows = [&reach](const Plane& plane, double across, double down) {
            return std::abs(plane.across - across) * reach.w +
                       std::abs(plane.down - down) * reach.h <
                   kUnseen;
        };
        plain_ = picture.w == 1 && std::abs(v.across) * reach.w < kUnseen;
        if (plain_ || picture.w == 1 || picture.h == 1 || !grows(u, 1, 0) || !grows(v, 0, 1))
            return;
        const auto moved = [](const Plane& plane, Vec2 corner, double along) {
            const double by = plane.atZero + plane.across * (corner.x - 0.5) +
                              plane.down * (corner.y - 0.5) - (along - 0.5);
            const double whole = std::round(by);
            return static_cast<int>(
                std::lround((std::abs(by - whole) < kUnseen ? whole : by) * 256));
        };
        moved_ = {moved(u, corners[0], corners[0].x), moved(v, corners[0], corners[0].y)};
    }

    // The same colour all along each row, as of a ground that only changes from top to bottom.
    bool plain() const { return plain_; }
    std::uint32_t colour(int y) const {
        const double place = std::clamp(v_.at(0, y), 0.0, picture_.h - 1.0);
        const int top = std::min(static_cast<int>(place), std::max(picture_.h - 2, 0));
        const int next = std::min(top + 1, picture_.h - 1);
        return between(*picture_.row(top), *picture_.row(next),
                       static_cast<int>(std::lround((place - top) * 256)));
    }

    // What the pixels of `run` show, of a row that begins at `left`. The picture's own where they
    // fall on the sheet's, else `line`, of which up to three more are written.
    const std::uint32_t* row(std::uint32_t* line, int left, Region::Run run, int y) const {
        if (!moved_) {
            mix(line, left, run, y);
            return line;
        }
        const auto [across, down] = *moved_;
        const int top = y + (down >> 8), below = down & 255;
        const std::uint32_t* upper = picture_.row(std::clamp(top, 0, picture_.h - 1));
        const std::uint32_t* lower = picture_.row(std::clamp(top + 1, 0, picture_.h - 1));
        const int first = run.from + (across >> 8), end = run.end + (across >> 8);
        if ((across & 255) == 0 && below == 0 && first >= 0 && end <= picture_.w)
            return upper + first;
        // Beside the picture its edge goes on.
        const int last = picture_.w - 1;
        const int from = std::clamp(0, first, end), to = std::clamp(last, from, end);
        if (first < from) std::fill_n(line, from - first, between(upper[0], lower[0], below));
        shift(line + (from - first), to - from, upper + from, lower + from, across & 255, below);
        if (to < end)
            std::fill_n(line + (to - first), end - to, between(upper[last], lower[last], below));
        return line;
    }

private:
    static std::uint32_t between(std::uint32_t one, std::uint32_t other, int share) {
        return std::uint32_t(
            mixed(Wide::of(all(one)), Wide::of(all(other)), Four{} + share).pixels()[0]);
    }

    // Each pixel lies just as far from the picture's own as the others: it is mixed from those at
    // `upper` and `lower` and their right neighbours.
    static void shift(std::uint32_t* line, int count, const std::uint32_t* upper,
                      const std::uint32_t* lower, int right, int below) {
        const auto four = [&](std::uint32_t* to, const std::uint32_t* above,
                              const std::uint32_t* under) {
            const auto row = [&](const std::uint32_t* from) {
                return mixed(Wide::of(load<Four>(from)), Wide::of(load<Four>(from + 1)),
                             Four{} + right);
            };
            store(to, mixed(row(above), row(under), Four{} + below).pixels());
        };
        int i = 0;
        for (; i + 4 <= count; i += 4) four(line + i, upper + i, lower + i);
        if (i == count) return;
        if (count >= 4) return four(line + count - 4, upper + count - 4, lower + count - 4);
        std::array<std::uint32_t, 5> above{}, under{};
        std::copy_n(upper, count + 1, above.begin());
        std::copy_n(lower, count + 1, under.begin());
        four(line, above.data(), under.data());
    }

    // Each pixel from the four of the picture around its place, which is counted in 65,536ths.
    void mix(std::uint32_t* line, int left, Region::Run run, int y) const {
        const auto fixed = [](double value) {
            constexpr double most = 1 << 30;
            return static_cast<std::uint32_t>(
                static_cast<std::int32_t>(std::clamp(value * (1 << 16), -most, most)));
        };
        // Only the first lanes may be sure to lie on the picture; the others may run over.
        using Count [[gnu::vector_size(16)]] = std::uint32_t;
        const auto places = [&](const Plane& plane, std::uint32_t step) {
            const std::uint32_t first =
                fixed(plane.at(left, y)) + 128 + step * static_cast<std::uint32_t>(run.from - left);
            return first + Count{0, 1, 2, 3} * step;
        };
        const std::uint32_t stepU = fixed(u_.across), stepV = fixed(v_.across);
        Count us = places(u_, stepU), vs = places(v_, stepV);
        const int lastU = std::max(((picture_.w - 1) << 16) - 1, 0);
        const int lastV = std::max(((picture_.h - 1) << 16) - 1, 0);
        const std::uint32_t* pixels = picture_.data.data();
        const int pitch = picture_.w, nextRow = picture_.h > 1 ? pitch : 0;
        const auto two = [pitch](const std::uint32_t* one, const std::uint32_t* other) {
            if (pitch == 1) return std::bit_cast<Four>(std::array{*one, *one, *other, *other});
            return std::bit_cast<Four>(Pairs{load<std::uint64_t>(one), load<std::uint64_t>(other)});
        };
        for (int i = 0; i < run.end - run.from; i += 4, us += 4 * stepU, vs += 4 * stepV) {
            const Four u = within(std::bit_cast<Four>(us), lastU);
            const Four v = within(std::bit_cast<Four>(vs), lastV);
            const Four at = (v >> 16) * pitch + (u >> 16);
            const std::uint32_t *a = pixels + at[0], *b = pixels + at[1], *c = pixels + at[2],
                                *d = pixels + at[3];
            const Four ab = two(a, b), cd = two(c, d);
            const Four abBelow = two(a + nextRow, b + nextRow);
            const Four cdBelow = two(c + nextRow, d + nextRow);
            // Much of a drawing is plain, and needs no mixing.
            const Four one = __builtin_shufflevector(ab, ab, 0, 0, 0, 0);
            if (none((ab ^ one) | (cd ^ one) | (abBelow ^ one) | (cdBelow ^ one))) {
                store(line + i, one);
                continue;
            }
            const auto row = [&u](Four first, Four second) {
                return mixed(Wide::of(__builtin_shufflevector(first, second, 0, 2, 4, 6)),
                             Wide::of(__builtin_shufflevector(first, second, 1, 3, 5, 7)),
                             u >> 8 & 255);
            };
            store(line + i, mixed(row(ab, cd), row(abBelow, cdBelow), v >> 8 & 255).pixels());
        }
    }

    const Pixels& picture_;
    const Plane &u_, &v_;
    bool plain_ = false;
    std::optional<std::array<int, 2>> moved_;  // where it has only moved: by 256ths of a pixel
};

// How a polygon's pixels are laid over the sheet's.
class Glaze {
public:
    Glaze(std::uint32_t tint, const Plane& alpha, bool even)
        : tint_(Wide::of(all(tint))),
          alpha_(alpha),
          white_(tint == kWhite),
          whole_(even && alpha.atZero >= 1) {}

    bool whole() const { return white_ && whole_; }  // opaque pixels stay as they are

    void lay(std::uint32_t* row, const std::uint32_t* line, int x, int y, int count) const {
        const float first = whole_ ? 1 : float(alpha_.at(x, y));
        const auto over = [&](Four under, Four pixels, int i) {
            if (none(pixels & kOpaque)) return under;
            if (white_ && whole_ && none(~pixels & kOpaque)) return pixels;
            const Wide laid = white_ ? Wide::of(pixels) : tinted(Wide::of(pixels), tint_);
            return mixed(Wide::of(under), laid, share(laid.alpha(), first, i)).pixels() | kOpaque;
        };
        if (count < 4) {
            std::array<std::uint32_t, 4> under{}, pixels{};
            std::copy_n(row, count, under.begin());
            std::copy_n(line, count, pixels.begin());
            store(under.data(), over(load<Four>(under.data()), load<Four>(pixels.data()), 0));
            std::copy_n(under.begin(), count, row);
            return;
        }
        // The last four may overlap those before, and are found first.
        const int last = count - 4;
        const Four end = over(load<Four>(row + last), load<Four>(line + last), last);
        for (int i = 0; i < last; i += 4)
            store(row + i, over(load<Four>(row + i), load<Four>(line + i), i));
        store(row + last, end);
    }

private:
    // Of 256.
    Four share(Four alpha, float first, int i) const {
        if (whole_) return alpha + (alpha >> 7);
        FourFloats part = first + float(alpha_.across) * (float(i) + FourFloats{0, 1, 2, 3});
        part = part > 0 ? part : 0;
        part = part < 1 ? part : 1;
        return __builtin_convertvector(
            __builtin_convertvector(alpha, FourFloats) * part * (256.f / 255) + 0.5f, Four);
    }

    Wide tint_;
    const Plane& alpha_;
    bool white_, whole_;
};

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
    bool even = true;
    for (std::size_t i = 0; i < count; ++i) {
        const SDL_Vertex& corner = corners[i];
        p[i] = Vec2{corner.position.x * zoom_.w, corner.position.y * zoom_.h};
        alphas[i] = corner.color.a / 255.0;
        even &= corner.color.a == corners[0].color.a;
        if (!picture) continue;
        us[i] = double(corner.tex_coord.x) * picture->w - 0.5;
        vs[i] = double(corner.tex_coord.y) * picture->h - 0.5;
    }
    const Vec2 b = p[1] - p[0], c = p[2] - p[0];
    const double twiceTheArea = b.x * c.y - b.y * c.x;
    if (!std::isfinite(twiceTheArea) || std::abs(twiceTheArea) < 1e-9) return;
    const Plane u(p, us, twiceTheArea), v(p, vs, twiceTheArea), alpha(p, alphas, twiceTheArea);
    const std::uint32_t tint = opaquePixel(corners[0].color);
    const Glaze glaze(picture ? tint : kWhite, alpha, even);
    std::optional<View> view;
    const std::span outer(p.data(), count);
    if (picture) view.emplace(*picture, u, v, outer);

    const Outline outline(outer, top_, end_);
    Region::Run whole;
    for (int y = outline.begin; y < outline.end; ++y) {
        const auto runs = part.runs(y);
        if (runs.empty()) continue;
        if (!outline.upright || whole.end == 0) whole = outline.at(y, sheet_.w);
        std::optional<std::uint32_t> colour;  // where it is the same all along the row
        if (!view)
            colour = tint;
        else if (view->plain())
            colour = view->colour(y);
        auto next = std::ranges::upper_bound(runs, whole.from, {}, &Region::Run::end);
        for (; next != runs.end() && next->from < whole.end; ++next) {
            const Region::Run run{std::max(whole.from, next->from), std::min(whole.end, next->end)};
            const int pixels = run.end - run.from;
            std::uint32_t* row = sheet_.row(y) + run.from;
            if (colour) {
                if (glaze.whole() && *colour >= 0xFF000000) {
                    std::fill_n(row, pixels, *colour);
                    continue;
                }
                std::fill_n(line_.begin(), pixels, *colour);
                glaze.lay(row, line_.data(), run.from, y, pixels);
                continue;
            }
            const auto* line = view->row(line_.data(), whole.from, run, y);
            if (opaque && glaze.whole())
                std::copy_n(line, pixels, row);
            else
                glaze.lay(row, line, run.from, y, pixels);
        }
    }
}

}  // namespace ravoz
