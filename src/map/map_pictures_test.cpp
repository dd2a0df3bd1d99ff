/*
 * Draws the whole map without a screen and notes which pictures were asked for too late. Lookout
 * takes the painter's place: each frame begins with begin, and preload and picture report the
 * files that the map names or draws. The test then walks the row to one end and back, faster than
 * a child would, on a narrow and a wide screen.
 */
#include "engine/testing/blind_painter.h"
#include "support/map_visit.h"

#include <doctest/doctest.h>

#include <map>
#include <set>
#include <string>

using namespace ravoz;

namespace {

// Finds the pictures that come into sight before there has been time to read them.
class Lookout : public BlindPainter {
public:
    std::set<std::string> seen, late;

    void begin(const ScreenMetrics& metrics, Colour) override {
        screen_ = metrics.screen;
        ++frame_;
    }
    // Drawing counts as naming, so a picture that was never preloaded is late in its first visible
    // frame. Only the sides of the screen are checked, as the cards come in from there.
    void picture(const std::string& file, Folder folder, const Picture::Mask&, Rect own,
                 const Transform& toStage, Colour tint) override {
        preload(file, folder);
        const Rect box = toStage.around(own);
        if (tint.a <= 0 || box.right() <= screen_.x || box.x >= screen_.right()) return;
        seen.insert(file);
        if (frame_ - named_[file].since < kFramesToRead) late.insert(file);
    }
    void preload(const std::string& file, Folder) override {
        Named& named = named_[file];
        // A file that nobody has named for more than 30 frames has to be read anew. Named first in
        // frame 40 and seen in 43, it is late; seen from 46 on, it is in time.
        if (frame_ - named.last > kFramesKept) named.since = frame_;
        named.last = frame_;
    }

private:
    static constexpr int kFramesToRead = 6, kFramesKept = 30;
    struct Named {
        int since = 0, last = 0;
    };

    Rect screen_;
    int frame_ = 0;
    std::map<std::string, Named> named_;
};

}  // namespace

TEST_CASE("the pictures of the map are asked for before they are seen, however fast it goes") {
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1680, 768}}) {
        CAPTURE(screen.w);
        auto painter = std::make_unique<Lookout>();
        // The painter itself stays where it is when its pointer is moved into the visit, so this
        // reference holds.
        Lookout& lookout = *painter;
        const auto drawn = [](Engine& engine) {
            engine.step();
            engine.draw();
        };
        test::MapVisit v(
            {.finished = 2,
             .world = {.screen = screen, .painter = std::move(painter), .frame = drawn}});
        lookout.late.clear();  // this map came without a title before it
        const ScreenLayout edges = v.game.screen();
        for (const double edge : {edges.screenEdgeX - 5, edges.screenOriginX + 5})
            for (int card = 0; card < 55; ++card) {
                v.tap(edge);
                v.pass(170ms);
            }
        v.pass(5s);  // an awake host blinks
        CHECK(lookout.seen.size() > 70);
        CHECK(lookout.seen.contains("Images/UI/bgMoon.png"));
        for (const std::string& file : lookout.late) FAIL_CHECK(file);
    }
}
