/*
 * Builds each frame as one mesh of coloured and textured triangles and hands a canvas only what
 * changed. Between begin and end, the drawing calls work out where a thing lands in pixels, get a
 * texture of that size from the cache and add quads to the mesh. When end answers false, the cache
 * has fetched something and the same frame has to be drawn once more from begin. After that,
 * present compares the frame with the one shown last, swaps the two, and sets how many coming
 * frames spares may skip.
 */
#include "engine/render/canvas_painter.h"

#include "engine/render/mesh.h"
#include "engine/render/texture_cache.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numbers>
#include <unordered_set>
#include <utility>
#include <vector>

namespace ravoz {
namespace {

constexpr int settlingFrames = 30;  // after which a screen is taken to keep its size
constexpr float unseenStep = 0.6f;  // in pixels; no eye can tell so small a move
// In pixels a frame. While nothing moves faster, every third frame is as smooth as all of them, or
// every other one.
constexpr float slow = 0.5f, brisk = 1.6f;
constexpr std::size_t spareTextures = 3 << 20;  // bytes

// Clamps before scaling, so values beyond 0 to 1 cannot wrap around: 0.5 gives 128, and 1.7 gives
// 255.
SDL_Color bytes(const Colour& colour) {
    const auto part = [](double value) {
        return static_cast<Uint8>(std::lround(std::clamp(value, 0.0, 1.0) * 255));
    };
    return {part(colour.r), part(colour.g), part(colour.b), part(colour.a)};
}

// Keeps the colour and drops only the alpha, so a soft edge fades out without shifting towards
// black.
SDL_Color clear(SDL_Color colour) { return {colour.r, colour.g, colour.b, 0}; }

// In the order top left, top right, bottom right, bottom left, as seen before the transform. The
// code below relies on it: 0 and 2 lie opposite each other, 1 and 3 next to 0.
std::array<Vec2, 4> corners(const Rect& box, const Transform& t) {
    return {t.apply({box.x, box.y}), t.apply({box.right(), box.y}),
            t.apply({box.right(), box.bottom()}), t.apply({box.x, box.bottom()})};
}

// A negative `by` shrinks the box, which is how outlines move inwards.
Rect grown(const Rect& box, double by) {
    return {box.x - by, box.y - by, box.w + 2 * by, box.h + 2 * by};
}

// True for mirrored and stretched things too, but not for quarter turns.
bool upright(const Transform& t) { return t.b == 0 && t.c == 0; }

// Lengths on the screen of one unit across and one unit down.
Size zoomOf(const Transform& t) { return {std::hypot(t.a, t.b), std::hypot(t.c, t.d)}; }

// Turns what is on the stage into a frame of triangles, and hands that to a canvas.
class CanvasPainter : public Painter {
public:
    CanvasPainter(std::unique_ptr<Canvas> canvas, Files files, bool patient)
        : canvas_(std::move(canvas)),
          patient_(patient),
          textures_(*canvas_, std::move(files), spareTextures, patient, report) {}

    // After an end that answered false this is a second pass over the same frame. Then the cache's
    // frame goes on, and neither the countdown nor the known places move, or a thing would seem to
    // rest just because it was drawn twice.
    void begin(const ScreenMetrics& metrics, Colour background) override {
        if (!again_) {
            textures_.beginFrame();
            unsettled_ = std::max(unsettled_ - 1, 0);
            placesBefore_ = std::exchange(places_, {});
        }
        const double s = metrics.scale;
        // From stage units to pixels: with a scale of 2 and an origin of (-10, 0), the stage's
        // point (0, 0) lands on pixel (20, 0).
        toScreen_ = {s, 0, 0, s, -metrics.origin.x * s, -metrics.origin.y * s};
        const PixelSize size{static_cast<int>(std::lround(metrics.screen.w * s)),
                             static_cast<int>(std::lround(metrics.screen.h * s))};
        // Each new size starts the countdown afresh, so it only runs out once the window has been
        // left alone.
        if (size != std::exchange(size_, size)) unsettled_ = settlingFrames;
        frame_.size = size;
        doubled_ = metrics.doubled;
        frame_.background = opaquePixel(bytes(background));
        frame_.mesh.clear();
        snapshots_.clear();
    }

    // False means that the frame must be drawn again from begin, now that more textures are there.
    // The cache's frame is closed only after the last pass.
    bool end() override {
        again_ = textures_.fetch();
        if (!again_) textures_.endFrame();
        return !again_;
    }

    void picture(const std::string& file, Folder folder, const Picture::Mask& mask, Rect own,
                 const Transform& toStage, Colour tint) override {
        const Place place = placeOf(own, toStage);
        const bool seen = place.inSight && tint.a > 0;
        // While a window is being pulled, all hidden grounds would be read again for every size.
        if (!seen && unsettled_ > 0) return;
        // Hidden pictures are asked for as well, marked as not seen, so the cache knows of them
        // before they appear.
        const auto* texture = textures_.picture(
            {file, folder, mask, {own.w, own.h}, doubled_, sightOf(own, place, mask)}, place.pixels,
            seen);
        if (texture && seen) put(*texture, place, own, bytes(tint));
    }

    void text(const std::string& text, const Text::Style& style, Rect own, const Transform& toStage,
              Colour colour) override {
        const Place place = placeOf(own, toStage);
        if (own.empty() || !place.inSight || colour.a <= 0) return;
        if (const auto* texture = textures_.text(text, style, place.pixels))
            put(*texture, place, own, bytes(colour));
    }

    void swarm(const std::string& file, std::span<const Swarm::Item> items,
               const Transform& toStage, double alpha) override {
        // All items share one texture, made for the greatest width and the greatest height among
        // them, so none is blown up.
        Size largest;
        for (const auto& item : items)
            largest = {std::max(largest.w, item.width), std::max(largest.h, item.height)};
        if (largest.w <= 0 || largest.h <= 0) return;
        const Transform t = toStage.after(toScreen_);
        const auto* texture = textures_.picture({.file = file, .own = largest, .doubled = doubled_},
                                                pixels(largest, zoomOf(t)), alpha > 0);
        if (!texture || alpha <= 0) return;
        const Rect& part = texture->part;
        for (const auto& item : items) {
            Colour colour = item.tint;
            colour.a *= item.alpha * alpha;
            if (colour.a <= 0) continue;
            const double angle = item.rotation * std::numbers::pi / 180;
            const double cosine = item.rotation == 0 ? 1 : std::cos(angle);
            const double sine = item.rotation == 0 ? 0 : std::sin(angle);
            const Transform turned{cosine, sine, -sine, cosine, item.x, item.y};
            // An item turns about its middle, so the whole picture spans -0.5 to 0.5 of its width.
            // A texture that holds only a part keeps its place within that.
            const auto quad = corners({(part.x - 0.5) * item.width, (part.y - 0.5) * item.height,
                                       part.w * item.width, part.h * item.height},
                                      turned.after(t));
            if (!inSight(quad)) continue;
            frame_.mesh.use(texture->image.get());
            frame_.mesh.quad(quad, bytes(colour));
        }
    }

    void box(Rect own, double corner, const Transform& toStage, Colour fill, double strokeWidth,
             Colour stroke) override {
        // A corner can't be rounder than half the shorter side: a box of 160 by 60 allows 30 at
        // most.
        corner = std::clamp(corner, 0.0, std::min(own.w, own.h) / 2);
        shape(own, {corner, corner}, toStage, fill, strokeWidth, stroke);
    }

    void circle(Rect own, const Transform& toStage, Colour fill) override {
        // With radii of half the size the straight sides vanish, and the four quarters meet as an
        // ellipse.
        shape(own, {own.w / 2, own.h / 2}, toStage, fill, 0, {});
    }

    void snapshot(const std::shared_ptr<Image>& image, Rect own, const Transform& toStage,
                  Colour tint) override {
        const Place place = placeOf(own, toStage);
        if (!place.inSight) return;
        put({.image = image, .size = image->size, .opaque = true}, place, own, bytes(tint));
        // The mesh gets only a plain pointer to the image, so the painter must hold it as long as
        // the frame may be drawn.
        snapshots_.push_back(image);
    }

    void present() override {
        if (patient_) return;
        // The flag is taken back here even if the size has changed as well. In each of these cases
        // nothing on the screen can be kept.
        if (std::exchange(exposed_, false) || frame_.size != shown_.size ||
            frame_.background != shown_.background) {
            changed_ = Region::all(frame_.size);
            spare_ = 0;
        } else {
            changed_.clear(frame_.size);
            const float change = frame_.mesh.settle(shown_.mesh, unseenStep, changed_);
            // Movement is spread over the frames since the last one shown: 1.8 pixels in 3 frames
            // is 0.6 a frame, above `slow` and below `brisk`, so one frame is spared and every
            // other one is shown.
            const float speed = change / float(passed_);
            spare_ = speed <= slow ? 2 : speed <= brisk ? 1 : 0;
        }
        passed_ = 0;
        if (!changed_.empty()) canvas_->show(frame_, changed_);
        // From here on shown_ is the frame to compare with, and frame_ holds the older one until
        // begin clears it. The snapshots move along with their frame.
        std::swap(shown_, frame_);
        shownSnapshots_ = std::exchange(snapshots_, {});
    }

    void exposed() override { exposed_ = true; }
    // Counts as it answers, so it must be asked once a frame. With spare_ at 2 it says yes twice
    // and no the third time, which lets the next frame be shown.
    bool spares() override { return ++passed_ <= spare_ && !exposed_; }

    // Works from frame_, so in a window it must come before present, which swaps the new frame
    // away. A sharpness of 0.5 turns a frame of 1024 by 768 into 512 by 384.
    std::shared_ptr<Image> capture(double sharpness) override {
        const Size size{double(size_.w), double(size_.h)};
        return canvas_->capture(frame_, pixels(size, {sharpness, sharpness}));
    }

    bool savePng(const std::string& path) override {
        return writePixels(canvas_->read(frame_), path);
    }

    // Nothing is known yet of where the picture will stand, so it is asked for at the greatest
    // size that pixels() allows, and as not seen.
    void preload(const std::string& file, Folder folder) override {
        textures_.picture({.file = file, .folder = folder, .doubled = doubled_}, {1 << 14, 1 << 14},
                          false);
    }

private:
    // Where something stands on the screen.
    struct Place {
        Transform t;  // own coordinates to pixels
        PixelSize pixels;
        bool inSight = true;
        bool resting = false;  // it stood just there in the last frame
    };

    // At least one pixel each way, so that thin things keep a texture. The upper limit is applied
    // before the cast, which keeps huge zooms within an int.
    static PixelSize pixels(Size own, Size zoom) {
        const auto whole = [](double length) {
            return std::max(1, static_cast<int>(std::lround(std::min(length, 16384.0))));
        };
        return {whole(own.w * zoom.w), whole(own.h * zoom.h)};
    }

    // Out of sight only if all points lie beyond the same side. A turned quad that passes just
    // outside a corner of the screen still counts as seen, which costs a little drawing but never
    // drops something visible.
    bool inSight(std::span<const Vec2> points) const {
        const auto outside = [&](auto beyond) { return std::ranges::all_of(points, beyond); };
        return !outside([](Vec2 p) { return p.x <= 0; }) &&
               !outside([](Vec2 p) { return p.y <= 0; }) &&
               !outside([&](Vec2 p) { return p.x >= size_.w; }) &&
               !outside([&](Vec2 p) { return p.y >= size_.h; });
    }

    Place placeOf(const Rect& own, const Transform& toStage) {
        Place place{.t = toStage.after(toScreen_)};
        place.pixels = pixels({own.w, own.h}, zoomOf(place.t));
        const auto quad = corners(own, place.t);
        place.inSight = inSight(quad);
        if (place.inSight && upright(place.t)) {
            // Two opposite corners tell an upright box fully. Multiplying between the steps makes
            // the order count, so x and y can't trade places unnoticed. Only the exact same
            // numbers match, and a rare clash merely puts a moving thing on whole pixels for a
            // frame.
            std::size_t mark = 0;
            for (const double part : {quad[0].x, quad[0].y, quad[2].x, quad[2].y})
                mark = mark * 1000003 ^ std::hash<double>()(part);
            places_.insert(mark);
            place.resting = patient_ || placesBefore_.contains(mark);
        }
        return place;
    }

    // Within a fiftieth of a pixel, which forgives the rounding of the transforms.
    static bool near(double a, double b) { return std::abs(a - b) < 0.02; }
    static bool onWholePixels(Vec2 p) {
        return near(p.x, std::round(p.x)) && near(p.y, std::round(p.y));
    }

    // Nothing behind it can be seen, if it is opaque.
    bool coversAll(const Place& place, std::span<const Vec2, 4> quad) const {
        if (!upright(place.t)) return false;
        constexpr double tiny = 0.02;
        // Sorted, because a mirrored picture has its first corner on the right or at the bottom.
        const auto [left, right] = std::minmax(quad[0].x, quad[2].x);
        const auto [top, bottom] = std::minmax(quad[0].y, quad[2].y);
        return left < tiny && top < tiny && right > size_.w - tiny && bottom > size_.h - tiny;
    }

    // What a ground has beyond the screen is not kept: that would be two fifths of it where the
    // screen is 4 to 3. In coarse steps, so that it is not fetched anew for every small move.
    Rect sightOf(const Rect& own, const Place& place, const Picture::Mask& mask) const {
        const auto quad = corners(own, place.t);
        if (!coversAll(place, quad) || !mask.file.empty() || place.t.a < 0 || place.t.d < 0)
            return {0, 0, 1, 1};
        const auto part = [](double from, double to, double screen) {
            constexpr double steps = 32;
            // Rounded outwards to 32nds of the picture. A ground from pixel -328 to 1352 on a
            // screen 1024 wide starts at 6.2 steps and ends at 25.8, so 6/32 to 26/32 of it is
            // kept.
            const double first = std::floor(-from / (to - from) * steps) / steps;
            const double end = std::ceil((screen - from) / (to - from) * steps) / steps;
            return std::pair{std::max(first, 0.0), std::min(end, 1.0)};
        };
        const auto [left, right] = part(quad[0].x, quad[2].x, size_.w);
        const auto [top, bottom] = part(quad[0].y, quad[2].y, size_.h);
        return {left, top, right - left, bottom - top};
    }

    // The pixels that lie wholly in a parallelogram, but for those at its edge. None are found in
    // one that is turned far.
    static PixelBox within(const std::array<Vec2, 4>& quad) {
        const auto between = [&](double Vec2::*part, std::array<std::size_t, 4> sides) {
            // The first two corners are one side and the last two the side across from it. Taking
            // the inner end of each side leaves only what lies between them however the shape
            // leans.
            const auto at = [&](std::size_t i) { return quad[sides[i]].*part; };
            const bool mirrored = at(0) > at(2);
            const double from = mirrored ? std::max(at(2), at(3)) : std::max(at(0), at(1));
            const double to = mirrored ? std::min(at(0), at(1)) : std::min(at(2), at(3));
            // One more pixel is left out at either end: from 10 to 20 this gives pixels 11 to 18.
            // The clamp keeps wild coordinates within an int.
            const int first = static_cast<int>(std::ceil(std::clamp(from, -1e6, 1e6))) + 1;
            return std::pair{first, static_cast<int>(std::clamp(to, -1e6, 1e6)) - 1 - first};
        };
        const auto [x, w] = between(&Vec2::x, {0, 3, 1, 2});
        const auto [y, h] = between(&Vec2::y, {0, 1, 3, 2});
        return w > 0 && h > 0 ? PixelBox{x, y, w, h} : PixelBox{};
    }

    // Called before something that covers the screen is added, so that nothing beneath it is
    // drawn.
    void hideEarlier() {
        frame_.mesh.clear();
        textures_.hideEarlier();
    }

    void put(const TextureCache::Texture& texture, const Place& place, const Rect& own,
             SDL_Color colour) {
        if (colour.a == 0) return;
        auto quad = corners(own, place.t);
        // What rests stands on whole pixels: crisp, and quick to draw.
        if (place.resting)
            for (Vec2& p : quad) p = {std::floor(p.x + 0.501), std::floor(p.y + 0.501)};
        // One texel for each pixel, so no smoothing is needed. The size is checked again after
        // snapping: a picture 10.4 pixels wide at 0.3 has a texture of 10 but now spans 0 to 11,
        // and must be smoothed.
        const bool exact = upright(place.t) && texture.size == place.pixels &&
                           std::ranges::all_of(quad, onWholePixels) &&
                           near(std::abs(quad[2].x - quad[0].x), texture.size.w) &&
                           near(std::abs(quad[2].y - quad[0].y), texture.size.h);
        const bool ground = coversAll(place, quad);
        const bool hidesAll = ground && texture.opaque && colour.a == 255;
        if (hidesAll) hideEarlier();

        const Rect& part = texture.part;
        // Two sides describe the whole parallelogram, so shares from 0 to 1 of the picture can be
        // placed on it even when it is turned or mirrored.
        const Vec2 corner = quad[0], across = quad[1] - corner, down = quad[3] - corner;
        const auto placed = [&](const Rect& share) {
            const auto at = [&](double x, double y) { return corner + across * x + down * y; };
            return std::array{at(share.x, share.y), at(share.right(), share.y),
                              at(share.right(), share.bottom()), at(share.x, share.bottom())};
        };
        quad = placed(part);
        frame_.mesh.use(texture.image.get(), !exact, hidesAll);
        if (hidesAll)
            frame_.mesh.hides({0, 0, size_.w, size_.h});
        else if (colour.a == 255)
            for (const Rect& solid : texture.solid) frame_.mesh.hides(within(placed(solid)));
        // Only a whole picture that is off the pixel grid shows its own edge and needs softening.
        // Exact ones end between pixels, a ground ends at or beyond the screen's sides, and the
        // edge of a part is a cut.
        if (part == Rect{0, 0, 1, 1} && !exact && !ground)
            frame_.mesh.softQuad(quad, colour);
        else
            frame_.mesh.quad(quad, colour);
    }

    // An ellipse, or a box whose corners are quarters of one, with a soft edge one pixel wide.
    void shape(const Rect& own, Size round, const Transform& toStage, const Colour& fill,
               double strokeWidth, const Colour& stroke) {
        if (fill.a <= 0 && stroke.a <= 0) return;
        const Place place = placeOf(own, toStage);
        if (!place.inSight || own.empty()) return;
        const SDL_Color inside = bytes(fill), edge = bytes(stroke);
        // A plain box over the whole screen needs no soft edge, as its sides can't be seen, so one
        // quad does.
        if (const auto quad = corners(own, place.t);
            round.w == 0 && strokeWidth <= 0 && coversAll(place, quad)) {
            if (inside.a == 255) hideEarlier();
            frame_.mesh.use(nullptr);
            return frame_.mesh.quad(quad, inside);
        }

        const Size zoom = zoomOf(place.t);
        // Takes the mean of both zooms: at a zoom of 2 each way this is a quarter of a unit. The
        // lower limit prevents a division by zero.
        const double half = 1 / std::max(zoom.w + zoom.h, 1e-3);  // of a pixel, in units
        const double radius = std::max(round.w * zoom.w, round.h * zoom.h);
        // Rounder corners get more pieces: a radius of 48 pixels gives 13 for each quarter. Square
        // corners need a single point each.
        const int steps =
            radius <= 0 ? 0 : std::clamp(static_cast<int>(std::sqrt(radius) * 2), 2, 40);
        // The shape's rim moved inwards by `inset` units, or outwards if negative. It has the same
        // number of points for every inset, so that bands can join two outlines point by point.
        const auto outline = [&](double inset) {
            // Beyond half the shorter side the box would turn inside out.
            inset = std::min(inset, std::min(own.w, own.h) / 2);
            const Rect box = grown(own, -inset);
            const Size r{round.w > 0 ? std::max(round.w - inset, 0.0) : 0,
                         round.h > 0 ? std::max(round.h - inset, 0.0) : 0};
            std::vector<Vec2> points;
            for (int corner = 0; corner < 4; ++corner) {
                const Vec2 centre{corner == 0 || corner == 3 ? box.x + r.w : box.right() - r.w,
                                  corner < 2 ? box.y + r.h : box.bottom() - r.h};
                for (int i = 0; i <= steps; ++i) {
                    // Starts at the left end of the top left quarter and goes clockwise on the
                    // screen, with each corner a quarter turn further on.
                    const double angle =
                        (corner + 2 + (steps ? double(i) / steps : 0)) * std::numbers::pi / 2;
                    points.push_back(place.t.apply(
                        {centre.x + r.w * std::cos(angle), centre.y + r.h * std::sin(angle)}));
                }
            }
            return points;
        };
        frame_.mesh.use(nullptr);
        if (inside.a) {
            // The fill ends under the middle of the stroke, or at the rim if there is none. It is
            // solid up to half a pixel inside that line and fades to nothing half a pixel outside
            // it.
            const double under = std::max(strokeWidth, 0.0) / 2;
            const auto body = outline(under + half);
            frame_.mesh.convex(body, inside);
            frame_.mesh.band(outline(under - half), clear(inside), body, inside);
        }
        if (edge.a && strokeWidth > 0) {
            // For strokes thinner than a pixel the solid part shrinks to a line, where a full half
            // would make the two outlines cross.
            const double soft = std::min(half, strokeWidth / 2);
            const auto outer = outline(soft), inner = outline(strokeWidth - soft);
            frame_.mesh.band(outline(-soft), clear(edge), outer, edge);
            frame_.mesh.band(outer, edge, inner, edge);
            frame_.mesh.band(inner, edge, outline(strokeWidth + soft), clear(edge));
        }
    }

    // Declared before the cache and the snapshots, so it is destroyed after them: the cache
    // borrows it, and an image belongs to the canvas that made it.
    std::unique_ptr<Canvas> canvas_;
    bool patient_;
    TextureCache textures_;

    Transform toScreen_;
    // exposed_ starts true, so the first frame is shown in full.
    bool doubled_ = true, again_ = false, exposed_ = true;
    PixelSize size_;
    int unsettled_ = 0;  // frames
    Frame frame_, shown_;
    Region changed_;              // from the one to the other
    int passed_ = 0, spare_ = 0;  // frames since then, and how many of them need not be shown
    std::vector<std::shared_ptr<Image>> snapshots_, shownSnapshots_;  // those frames show them
    std::unordered_set<std::size_t> places_, placesBefore_;
};

}  // namespace

std::unique_ptr<Painter> paintWindow(std::unique_ptr<Canvas> canvas, Files files) {
    return std::make_unique<CanvasPainter>(std::move(canvas), std::move(files), false);
}

std::unique_ptr<Painter> paintOffscreen(std::unique_ptr<Canvas> canvas, Files files) {
    // Being patient, it treats upright things as resting from their first frame on, and present
    // leaves the frame in place for capture and savePng.
    return std::make_unique<CanvasPainter>(std::move(canvas), std::move(files), true);
}

}  // namespace ravoz
