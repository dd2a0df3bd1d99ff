#pragma once

#include "engine/display.h"
#include "engine/stage.h"

#include <functional>
#include <memory>
#include <span>
#include <string>

namespace ravoz {

// Puts pixels on a screen or into memory. Nodes call it while the stage is drawn; `own` maps a
// node's own coordinates (its anchor at 0, 0) to the stage.
class Painter {
public:
    virtual ~Painter() = default;

    // Between these, all that is on the stage is named, from the back to the front: also what has
    // faded out or lies beside the screen, whose pictures are kept ready. `end` answers false when
    // something had to be fetched first and the stage must be gone through again.
    virtual void begin(const ScreenMetrics& metrics, Colour background) = 0;
    virtual bool end() = 0;
    virtual void present() = 0;  // shows what was named last
    virtual void exposed() {}    // the screen has lost what it showed
    // Asked once a frame: whether it may be left out, for nothing moves fast enough to need it.
    virtual bool spares() { return false; }

    virtual void picture(const std::string& file, Folder folder, const Picture::Mask& mask,
                         Rect own, const Transform& toStage, Colour tint) = 0;
    virtual void swarm(const std::string& file, std::span<const Swarm::Item> items,
                       const Transform& toStage, double alpha) = 0;
    virtual void text(const std::string& text, const Text::Style& style, Rect own,
                      const Transform& toStage, Colour colour) = 0;
    virtual void box(Rect own, double corner, const Transform& toStage, Colour fill,
                     double strokeWidth, Colour stroke) = 0;
    virtual void circle(Rect own, const Transform& toStage, Colour fill) = 0;
    virtual void snapshot(const std::shared_ptr<Image>& image, Rect own, const Transform& toStage,
                          Colour tint) = 0;

    // Keep what was named last.
    virtual std::shared_ptr<Image> capture(double sharpness) = 0;
    virtual bool savePng(const std::string& path) = 0;
    virtual void preload(const std::string& file, Folder folder) = 0;

    // Told of pictures and fonts that are missing or broken.
    std::function<void(const std::string&)> report;
};

}  // namespace ravoz
