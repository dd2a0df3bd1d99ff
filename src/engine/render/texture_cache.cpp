/*
 * Holds a source for each distinct picture or text, with its textures in one or more sizes.
 * `choose` finds the one that serves best and says whether another size should be made; pictures
 * are then loaded by workers and uploaded by `accept`, while texts are drawn and uploaded at once.
 * A frame runs from `beginFrame` through the requests to `endFrame`; as long as `fetch` returns
 * true, the requests have to be made again. Textures are dropped in `endFrame` alone, so the
 * pointers given out hold until then. `frame_` is the clock by which age and steadiness are
 * measured.
 */
#include "engine/render/texture_cache.h"

#include "engine/render/fonts.h"
#include "engine/time.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <initializer_list>
#include <utility>

namespace ravoz {
namespace {

// What was seen within a second stays; for a minute what is so small that keeping it costs less
// than fetching it, such as an animal's closed eyes.
constexpr long unseenFrames = 60, smallUnseenFrames = 3600;
// Bytes: 32768, which is 8192 pixels of four bytes, such as 128 by 64.
constexpr std::size_t small = 32 << 10;
constexpr auto uploadTime = 3ms;  // a frame, for what can wait
constexpr int pictureMargin = 1, textMargin = 2;
constexpr double longestText = 2048;  // pixels; a text that is blown up further is only stretched
// So long a thing keeps its size before it gets a texture of its own; longer where there is one
// that is nearly as large, for what breathes hardly changes.
constexpr long steadyFrames = 8, restingFrames = 90;
constexpr double nearly = 0.04;

// Even an empty size becomes one pixel. The limit must be at least 1 by 1, as std::clamp needs its
// bounds in order.
PixelSize within(PixelSize size, PixelSize limit) {
    return {std::clamp(size.w, 1, limit.w), std::clamp(size.h, 1, limit.h)};
}

// What a texture with a margin holds of a picture, as shares of its sides.
Rect shareOf(const PixelBox& part, int margin, PixelSize whole) {
    // The shares may go beyond 0 and 1: a whole picture 100 wide with a margin of 1 starts at
    // -0.01 and is 1.02 wide.
    const double w = whole.w, h = whole.h;
    return {(part.x - margin) / w, (part.y - margin) / h, (part.w + 2 * margin) / w,
            (part.h + 2 * margin) / h};
}

// How much of a picture hides all behind it, where its `kept` pixels hold the `part` of it. The
// outer half of the last solid pixels is mixed with others when it is drawn.
std::vector<Rect> solidShares(const Pixels& kept, const Rect& part) {
    // One kept pixel as a share of the whole picture. A solid box 10 pixels wide gives a share of
    // 9, starting half a pixel in.
    const double w = part.w / kept.w, h = part.h / kept.h;
    std::vector<Rect> shares;
    for (const PixelBox& box : solid(kept))
        shares.push_back({part.x + (box.x + 0.5) * w, part.y + (box.y + 0.5) * h, (box.w - 1) * w,
                          (box.h - 1) * h});
    return shares;
}

// The pixels that have to be kept of a picture.
PixelBox inSight(const Pixels& picture, const Rect& sight) {
    // What is both painted and within sight, rounded outward to whole pixels. Of 100 columns,
    // painted from 30 to 90 and seen from 0.25 to 0.5, it keeps 30 to 50. Where nothing is left,
    // one pixel inside the picture stands for it, so that no texture is empty.
    const PixelBox seen = painted(picture);
    const auto common = [](int from, int length, double low, double high, int whole) {
        const int first = std::max(from, static_cast<int>(std::floor(low * whole)));
        const int end = std::min(from + length, static_cast<int>(std::ceil(high * whole)));
        return std::pair{std::min(first, whole - 1), std::max(end - first, 1)};
    };
    const auto [x, w] = common(seen.x, seen.w, sight.x, sight.right(), picture.w);
    const auto [y, h] = common(seen.y, seen.h, sight.y, sight.bottom(), picture.h);
    return {x, y, w, h};
}

// The values go in as their raw bytes, so numbers that differ in the last digit make different
// keys. The zero byte parts them from the name.
std::string keyOf(std::string name, std::initializer_list<double> values) {
    name += '\0';
    for (const double value : values)
        name.append(reinterpret_cast<const char*>(&value), sizeof value);
    return name;
}

}  // namespace

TextureCache::TextureCache(Canvas& canvas, Files files, std::size_t budget, bool patient,
                           const std::function<void(const std::string&)>& report)
    : canvas_(canvas),
      files_(std::move(files)),
      budget_(budget),
      patient_(patient),
      report_(report),
      workers_(3) {}  // more would mostly take memory

// Works for the workers and so touches no member: all it needs is passed in, and a problem is
// handed back for `accept` to report.
TextureCache::Loaded TextureCache::load(const Files& files, const Wanted& wanted, PixelSize size) {
    const auto open = [&](const std::string& name, Folder folder, std::string& problem) {
        const PictureFile file = pictureFile(files, name, folder, wanted.doubled);
        auto pixels = file.found ? readPixels(file.path) : std::nullopt;
        if (!pixels)
            problem = (file.found ? "Picture broken: " : "Picture missing: ") + file.path.string();
        return pixels;
    };
    Loaded loaded;
    auto picture = open(wanted.file, wanted.folder, loaded.problem);
    if (!picture) {
        // `whole` stays unset here; by that `accept` knows that the picture could not be read.
        loaded.pixels = standIn();
        loaded.size = {loaded.pixels.w, loaded.pixels.h};
        return loaded;
    }
    loaded.whole = {picture->w, picture->h};
    loaded.size = within(size, loaded.whole);
    loaded.pixels = resized(std::move(*picture), loaded.size.w, loaded.size.h);
    // Cut after scaling, so the mask's edge is made at the final size. If the mask cannot be read,
    // the picture stays uncut and the problem is passed on.
    if (!wanted.mask.file.empty())
        if (const auto mask = open(wanted.mask.file, Folder::Resources, loaded.problem))
            cut(loaded.pixels, wanted.own, *mask, wanted.mask);
    loaded.opaque = loaded.pixels.opaque();
    // One column is enough where all are alike; `part` still spans the whole picture, over which
    // the column is stretched. Otherwise only what is painted and seen is kept: of 100 by 80
    // pixels, a part of 40 by 30 at (20, 10) with a margin of 1 is held as 0.19, 0.1125, 0.42,
    // 0.4.
    if (loaded.pixels.allColumnsAlike()) {
        loaded.pixels = firstColumn(loaded.pixels);
    } else if (const PixelBox part = inSight(loaded.pixels, wanted.sight);
               !loaded.opaque || part.w < loaded.size.w || part.h < loaded.size.h) {
        const int margin = loaded.opaque ? 0 : pictureMargin;
        loaded.part = shareOf(part, margin, loaded.size);
        loaded.pixels = withMargin(loaded.pixels, part, margin);
    }
    // Comes last, because it measures the pixels as they are finally kept against the part that
    // they cover.
    loaded.solid = solidShares(loaded.pixels, loaded.part);
    return loaded;
}

TextureCache::Choice TextureCache::choose(Source& source, PixelSize size) {
    // Until a file has been read the limit is 16384 a side, then it is the file's own size. A
    // picture 300 wide that is asked for at 500 is thus exact at 300 and not loaded again.
    const PixelSize exact = within(size, source.whole);
    // How badly a texture serves: one too small is blurred, one too large flickers a little.
    const auto flaw = [&](const Texture& t) {
        // The worse side counts. If 200 is wanted, 400 scores 2 and 196 scores 0.98, but 100
        // scores 200: below 0.95 the score is always above 100, which the choice of a larger size
        // further down relies on.
        const double ratio = std::min(double(t.size.w) / exact.w, double(t.size.h) / exact.h);
        return t.size == exact ? 0 : ratio < 0.95 ? 100 / ratio : ratio;
    };
    Choice choice;
    for (const auto& texture : source.textures)
        if (!choice.best || flaw(*texture) < flaw(*choice.best)) choice.best = texture.get();
    // Being chosen is what keeps a texture from growing old in `endFrame`.
    if (choice.best) choice.best->seen = frame_;
    // While a thing grows and shrinks, one size serves for many frames.
    std::erase_if(source.asked, [&](const Asked& a) { return a.last < frame_ - 1; });
    // One source may be shown in several sizes in the same frame, each with its own count. A size
    // that was not asked for in the last frame has just been erased, so its count starts anew.
    auto asked = std::ranges::find(source.asked, size, &Asked::size);
    if (asked == source.asked.end()) asked = source.asked.insert(asked, {size, frame_});
    asked->last = frame_;
    const auto alike = [](int a, int b) { return std::abs(a - b) <= nearly * b; };
    const bool near =
        choice.best && alike(choice.best->size.w, exact.w) && alike(choice.best->size.h, exact.h);
    // If 200 by 200 is wanted and 195 by 195 is there, the size must hold for 90 frames; if only
    // 150 by 150 is there, for 8. With no texture at all there is no waiting.
    const bool steady =
        patient_ || !choice.best || frame_ - asked->since >= (near ? restingFrames : steadyFrames);
    if (source.final || (choice.best && choice.best->size == exact)) return choice;
    // Unsteady implies that there is a `best`, so it can be read below. If that is too small, half
    // as much again is made: what grows past 100 gets 150, which serves until about 157 instead of
    // being made anew at every step.
    if (steady)
        choice.better = exact;
    else if (flaw(*choice.best) > 100)
        choice.better = within({exact.w * 3 / 2, exact.h * 3 / 2}, source.whole);
    return choice;
}

const TextureCache::Texture* TextureCache::picture(const Wanted& wanted, PixelSize size,
                                                   bool inSight) {
    const Picture::Mask& m = wanted.mask;
    // Two flags packed into one number from 0 to 3.
    const double kind = (wanted.folder == Folder::Documents) + 2 * wanted.doubled;
    const Rect& sight = wanted.sight;
    const std::string key =
        m.file.empty()
            ? keyOf(wanted.file, {kind, sight.x, sight.y, sight.w, sight.h})
            : keyOf(wanted.file + '|' + m.file, {kind, m.size.w, m.size.h, m.centre.x, m.centre.y,
                                                 m.rotation, wanted.own.w, wanted.own.h});
    Source& from = sources_[key];
    const Choice choice = choose(from, size);
    // One job at a time for each source. A size wanted meanwhile is not queued; it is found again
    // by `choose` at a later request. The job gets copies of `files_` and `wanted`, as it may
    // outlast this call.
    if (choice.better && !from.coming.pending())
        from.coming = workers_.run<Loaded>(
            [files = files_, wanted, size = *choice.better] { return load(files, wanted, size); },
            inSight && !choice.best);
    // Only what is in sight can hold up the frame. The pointer stays good while other sources are
    // added, since an unordered_map does not move its elements.
    if (inSight && choice.better && (!choice.best || patient_)) {
        lacking_.push_back(&from);
        return nullptr;
    }
    return choice.best;
}

const TextureCache::Texture* TextureCache::text(const std::string& text, const Text::Style& style,
                                                PixelSize size) {
    Source& from =
        sources_[keyOf(style.font + '|' + text, {style.size, style.wrapWidth, style.stroke,
                                                 static_cast<double>(style.align)})];
    // Both sides shrink alike: 4096 by 1024 becomes 2048 by 512.
    if (const double part = longestText / std::max(size.w, size.h); part < 1)
        size = {std::max(1, int(size.w * part)), std::max(1, int(size.h * part))};
    const Choice choice = choose(from, size);
    if (!choice.better) return choice.best;
    const PixelSize letters = *choice.better;
    // Drawn within this call, so a text is never among what the frame lacks.
    return upload(from, {.pixels = fonts::draw(text, style, letters, textMargin),
                         .size = letters,
                         .part = shareOf({0, 0, letters.w, letters.h}, textMargin, letters)});
}

TextureCache::Texture* TextureCache::upload(Source& source, Loaded loaded) {
    auto texture = std::make_unique<Texture>();
    // Counted before the pixels are moved away.
    texture->bytes = loaded.pixels.data.size() * 4;
    texture->image = canvas_.keep(std::move(loaded.pixels));
    if (!texture->image) {
        source.final = true;  // nothing of this size can be shown here
        return nullptr;
    }
    texture->size = loaded.size;
    texture->part = loaded.part;
    texture->solid = loaded.solid;
    texture->opaque = loaded.opaque;
    texture->seen = frame_;
    bytes_ += texture->bytes;
    return source.textures.emplace_back(std::move(texture)).get();
}

void TextureCache::accept(Source& source) {
    Loaded loaded = source.coming.take();
    if (!loaded.problem.empty() && report_) report_(loaded.problem);
    // Has to be set before the upload, which may itself set it to true when the canvas keeps no
    // image.
    source.final = loaded.whole.w == 0;
    if (!source.final) source.whole = loaded.whole;
    upload(source, std::move(loaded));
}

void TextureCache::beginFrame() {
    ++frame_;
    const auto start = std::chrono::steady_clock::now();
    for (auto& [key, source] : sources_)
        if (source.coming.ready()) {
            // The time is checked after each upload, so at least one waiting picture gets in each
            // frame, however slow it is; the others stay ready for the next.
            accept(source);
            if (std::chrono::steady_clock::now() - start > uploadTime) break;
        }
}

void TextureCache::hideEarlier() { lacking_.clear(); }

bool TextureCache::fetch() {
    if (lacking_.empty()) return false;
    // Waits for this one alone, then takes whatever else is ready. The rest is forgotten here and
    // noted again when the caller asks anew, unless it turns out to be hidden.
    lacking_.back()->coming.finish();
    for (Source* source : lacking_)
        if (source->coming.ready()) accept(*source);
    lacking_.clear();
    return true;
}

void TextureCache::endFrame() {
    struct Old {
        long seen;
        Source* source;
        Texture* texture;
    };
    // Only textures unseen for long enough count against the budget; those in use may take more
    // than that.
    std::vector<Old> old;
    std::size_t spare = 0;
    for (auto& [key, source] : sources_)
        for (const auto& texture : source.textures)
            if (texture->seen <
                frame_ - (texture->bytes < small ? smallUnseenFrames : unseenFrames)) {
                old.push_back({texture->seen, &source, texture.get()});
                spare += texture->bytes;
            }
    if (spare <= budget_) return;
    // The longest unseen go first, and no more than it takes to get within the budget.
    std::ranges::sort(old, {}, &Old::seen);
    for (const Old& o : old) {
        if (spare <= budget_) break;
        spare -= o.texture->bytes;
        bytes_ -= o.texture->bytes;
        std::erase_if(o.source->textures, [&](const auto& t) { return t.get() == o.texture; });
    }
    // Sources go only after the loop, which still points into them. One with a job under way
    // stays, as its picture is yet to come.
    std::erase_if(sources_, [](const auto& entry) {
        return entry.second.textures.empty() && !entry.second.coming.pending();
    });
}

}  // namespace ravoz
