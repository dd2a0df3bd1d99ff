#pragma once

#include "engine/render/canvas.h"
#include "engine/render/pixels.h"
#include "engine/stage.h"
#include "engine/workers.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace ravoz {

// Pictures and texts as textures of the size at which they are seen, so that small ones are as
// crisp as large ones. Files are read and scaled beside the game; a frame waits only for what it
// cannot show at all. Belongs to a painter.
class TextureCache {
public:
    // Of what is no longer asked for it keeps `budget` bytes. `patient`: always waits for the best
    // picture, so that screenshots do not depend on the machine.
    TextureCache(Canvas& canvas, Files files, std::size_t budget, bool patient,
                 const std::function<void(const std::string&)>& report);

    struct Texture {
        std::shared_ptr<Image> image;
        PixelSize size;           // of the whole picture
        Rect part{0, 0, 1, 1};    // of the picture that the texture holds; the rest is transparent
        std::vector<Rect> solid;  // of the picture, through which nothing shines
        bool opaque = false;
        std::size_t bytes = 0;
        long seen = 0;
    };

    struct Wanted {
        std::string file;
        Folder folder = Folder::Resources;
        Picture::Mask mask;
        Size own;  // what it measures on the stage; matters for masks only
        bool doubled = false;
        Rect sight{0, 0, 1, 1};  // all that will ever be seen of it, as shares of its sides
    };
    // The texture that fits `size` best; null when there is none yet. Then `fetch` brings it,
    // unless it is out of sight.
    const Texture* picture(const Wanted& wanted, PixelSize size, bool inSight = true);
    const Texture* text(const std::string& text, const Text::Style& style, PixelSize size);

    void beginFrame();
    void hideEarlier();  // what was asked for so far in this frame cannot be seen
    // Waits for the last thing that the frame lacks, which may hide the others; false when there is
    // none. Then ask anew.
    bool fetch();
    void endFrame();

    std::size_t bytes() const { return bytes_; }

private:
    struct Loaded {
        Pixels pixels;
        PixelSize size;
        Rect part{0, 0, 1, 1};
        std::vector<Rect> solid;
        PixelSize whole;  // in its file
        bool opaque = false;
        std::string problem;
    };
    struct Asked {
        PixelSize size;
        long since = 0, last = 0;  // frames
    };
    struct Source {
        std::vector<std::unique_ptr<Texture>> textures;
        PixelSize whole{1 << 14, 1 << 14};  // the largest size worth having
        std::vector<Asked> asked;
        Job<Loaded> coming;
        bool final = false;  // nothing better will come
    };
    struct Choice {
        Texture* best = nullptr;
        std::optional<PixelSize> better;  // what should be made
    };

    static Loaded load(const Files& files, const Wanted& wanted, PixelSize size);
    Choice choose(Source& source, PixelSize size);
    void accept(Source& source);
    Texture* upload(Source& source, Loaded loaded);

    Canvas& canvas_;
    Files files_;
    std::size_t budget_, bytes_ = 0;
    bool patient_;
    const std::function<void(const std::string&)>& report_;
    long frame_ = 0;
    std::unordered_map<std::string, Source> sources_;
    std::vector<Source*> lacking_;
    Workers workers_;
};

}  // namespace ravoz
