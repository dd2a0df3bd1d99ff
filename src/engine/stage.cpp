/*
 * Works out how the content area lies on the screen and has the painter draw the node tree by it.
 * draw, capture and screenshot all go through compose; without a painter nothing is drawn, but the
 * metrics are still kept.
 */
#include "engine/stage.h"

#include "engine/render/painter.h"

#include <algorithm>
#include <utility>

namespace ravoz {

ScreenMetrics ScreenMetrics::of(PixelSize pixels, const PixelInsets& insets) {
    // At least 1, so that an empty window causes no division by zero.
    const double w = std::max(pixels.w, 1), h = std::max(pixels.h, 1);
    ScreenMetrics m;
    m.letterBox = w / h > 1.5;
    // 1920 by 1080 takes the smaller scale, 2.8125, and shows 682.7 units from x = -85.3. 960 by
    // 640 is exactly 1.5 and takes the larger, 1.875, so 341.3 of the 384 units are visible.
    m.scale = m.letterBox ? std::min(w / content.w, h / content.h)
                          : std::max(w / content.w, h / content.h);
    const Size screen{w / m.scale, h / m.scale};
    m.origin = {(content.w - screen.w) / 2, (content.h - screen.h) / 2};
    m.visible = {std::min(content.w, screen.w), std::min(content.h, screen.h)};
    m.screen = {m.origin.x, m.origin.y, screen.w, screen.h};
    m.safe = {m.origin.x + insets.left / m.scale, m.origin.y + insets.top / m.scale,
              screen.w - (insets.left + insets.right) / m.scale,
              screen.h - (insets.top + insets.bottom) / m.scale};
    m.doubled = m.scale >= 1.5;
    return m;
}

Stage::Stage(Painter* painter, PixelSize pixels, PixelInsets insets)
    : painter_(painter), root_(std::make_shared<Group>()) {
    root_->name = "stage";
    root_->shown_ = true;
    resize(pixels, insets);
}

void Stage::resize(PixelSize pixels, PixelInsets insets) {
    metrics_ = ScreenMetrics::of(pixels, insets);
}

bool Stage::compose() {
    if (!painter_) return false;
    // Draws the whole picture again until end gives true. With a root alpha of 0 only the
    // background is left.
    do {
        painter_->begin(metrics_, background);
        if (const double alpha = root_->stageAlpha(); alpha > 0)
            root_->draw(*painter_, root_->local(), alpha);
    } while (!painter_->end());
    return true;
}

void Stage::draw() {
    if (painter_ && painter_->spares()) return;
    if (compose()) painter_->present();
}

std::shared_ptr<Snapshot> Stage::capture(double sharpness) {
    // Without a painter the Snapshot has a null picture but still the screen's size.
    return std::make_shared<Snapshot>(compose() ? painter_->capture(sharpness) : nullptr,
                                      Size{metrics_.screen.w, metrics_.screen.h});
}

void Stage::preload(const std::string& file) {
    if (painter_) painter_->preload(file, Folder::Resources);
}

bool Stage::screenshot(const std::string& path) { return compose() && painter_->savePng(path); }

}  // namespace ravoz
