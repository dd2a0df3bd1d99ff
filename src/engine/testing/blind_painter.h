/*
 * Answers the calls of Painter with empty bodies, so that a subclass need only write out the ones
 * it wants to watch.
 */
#pragma once

#include "engine/render/painter.h"

namespace ravoz {

// Draws nothing. For those who only want to know which pictures are named.
class BlindPainter : public Painter {
public:
    void begin(const ScreenMetrics&, Colour) override {}
    bool end() override { return true; }
    void present() override {}
    void swarm(const std::string&, std::span<const Swarm::Item>, const Transform&,
               double) override {}
    void text(const std::string&, const Text::Style&, Rect, const Transform&, Colour) override {}
    void box(Rect, double, const Transform&, Colour, double, Colour) override {}
    void circle(Rect, const Transform&, Colour) override {}
    void snapshot(const std::shared_ptr<Image>&, Rect, const Transform&, Colour) override {}
    std::shared_ptr<Image> capture(double) override { return nullptr; }
    // Nothing has been drawn, so there is nothing to write, and the caller is told of a failure.
    bool savePng(const std::string&) override { return false; }
};

}  // namespace ravoz
