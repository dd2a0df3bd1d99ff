/*
 * Checks line breaking through layout() alone, then drawing through a whole game whose screenshot
 * is searched for lit pixels. The first case opens the font folder and makes sure that a font
 * really loads, since the estimate used for missing fonts would also yield widths.
 */
#include "engine/render/fonts.h"

#include "engine/testing/headless.h"
#include "support/paths.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// Joins the lines with "/", so an empty line between two others shows as "//".
std::string lines(const std::string& text, double wrapWidth, double size = 20) {
    std::string result;
    for (const auto& line : fonts::layout(text, {.size = size, .wrapWidth = wrapWidth}).lines)
        result += (result.empty() ? "" : "/") + line.text;
    return result;
}

}  // namespace

TEST_CASE("Texts fall into lines alike at every size") {
    fonts::open(test::assets() / "Fonts");
    REQUIRE(fonts::layout("8", {}).size.w > 5);
    REQUIRE_MESSAGE(fonts::problems().empty(), fonts::problems().front());

    // The hundredth on top keeps rounding from pushing the third word off its line.
    const double three = fonts::layout("one two three", {.size = 20}).size.w + 0.01;
    CHECK(lines("one two three four", 0) == "one two three four");
    CHECK(lines("one two three four", three) == "one two three/four");
    // Three times the size in three times the width must break at the same word.
    CHECK(lines("one two three four", three * 3, 60) == "one two three/four");
    CHECK(lines("one two three  ", three) == "one two three");
    CHECK(lines("one\n\ntwo three", three) == "one//two three");
    CHECK(lines("", three) == "");
    CHECK(lines("\u00e9\u00e9\u00e9", 1) == "\u00e9/\u00e9/\u00e9");  // too narrow for two letters

    const auto two = fonts::layout("Hello\nyou", {.size = 20});
    CHECK(two.size.h == doctest::Approx(2 * two.lineHeight));
    CHECK(two.size.w == two.lines[0].width);
}

TEST_CASE("Letters fill the place that was measured for them") {
    for (const PixelSize size : {PixelSize{512, 384}, {1024, 768}, {1600, 900}}) {
        CAPTURE(size.w);
        Headless game({.screen = size, .drawing = true});
        const auto text =
            game->stage().root().add<Text>("HHHHH\nHHHHH", Text::Style{.size = 30}, Vec2{256, 192});
        const auto file = std::filesystem::temp_directory_path() / "ravoz-letters.png";
        REQUIRE(game.screenshot(file));
        const Pixels shot = *readPixels(file);
        std::filesystem::remove(file);

        // The bounds start inside out, so the first lit pixel sets all four; right and bottom lie
        // one past the last lit pixel.
        int left = size.w, right = 0, top = size.h, bottom = 0;
        for (int y = 0; y < shot.h; ++y)
            for (int x = 0; x < shot.w; ++x)
                if ((shot.at(x, y) & 0xFF) > 128) {
                    left = std::min(left, x), right = std::max(right, x + 1);
                    top = std::min(top, y), bottom = std::max(bottom, y + 1);
                }
        const auto& metrics = game->stage().metrics();
        const Rect box = text->stageBounds();
        const Vec2 low = metrics.fromPixels({double(left), double(top)});
        const Vec2 high = metrics.fromPixels({double(right), double(bottom)});
        // The gaps left and right of the letters may differ by about 2 units: 0.02 of the scale of
        // 100.
        CHECK(low.x - box.x == doctest::Approx(box.right() - high.x).epsilon(0.02).scale(100));
        CHECK(high.x - low.x > 0.9 * box.w);
        // Less than for the width, because line height includes space above and below the
        // capitals.
        CHECK(high.y - low.y > 0.7 * box.h);
        CHECK(low.y >= box.y);
        CHECK(high.y <= box.bottom());
    }
}
