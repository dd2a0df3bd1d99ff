/*
 * Checks the arithmetic of the display list without drawing anything: how the content area is laid
 * on a screen, where a node ends up through its groups, what a finger touches and how nodes change
 * groups. The stages here have no painter, so only places, sizes, alpha and ownership are looked
 * at. Within a case the steps build on each other: later checks count on the scale, place or alpha
 * that earlier lines left behind.
 */
#include "engine/display.h"
#include "engine/stage.h"

#include <doctest/doctest.h>

#include <cmath>
#include <vector>

using namespace ravoz;

namespace {
// Places pass through turns and divisions, so rounding is allowed for, up to a millionth of a
// unit.
bool near(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 1e-6; }
bool near(const Rect& a, const Rect& b) {
    return near(Vec2{a.x, a.y}, Vec2{b.x, b.y}) && near(Vec2{a.w, a.h}, Vec2{b.w, b.h});
}
}  // namespace

TEST_CASE("The content area lies on every screen as wide as it may") {
    struct Case {
        PixelSize pixels;
        double scale;
        Vec2 origin;
        Size visible;
        bool letterBox, doubled;
    };
    for (const Case& c : {
             // The widest screens take their scale from the height: 864 / 384 = 2.25 leaves 1536 /
             // 2.25 = 682.7 units across, so the screen begins 85.3 units left of the content. The
             // 3:2 screen takes it from the width, 1152 / 512 = 2.25, and shows only 341.3 of the
             // 384 units of height.
             Case{{1024, 768}, 2, {0, 0}, {512, 384}, false, true},
             Case{{512, 384}, 1, {0, 0}, {512, 384}, false, false},
             Case{{1536, 864}, 2.25, {256 - 1536 / 4.5, 0}, {512, 384}, true, true},
             Case{{1152, 768}, 2.25, {0, 192 - 768 / 4.5}, {512, 768 / 2.25}, false, true},  // 3:2
             Case{{1280, 1024}, 1024 / 384.0, {16, 0}, {480, 384}, false, true},
             Case{{800, 480}, 1.25, {-64, 0}, {512, 384}, true, false},
         }) {
        CAPTURE(c.pixels.w);
        const auto m = ScreenMetrics::of(c.pixels);
        CHECK(m.scale == doctest::Approx(c.scale));
        CHECK(near(m.origin, c.origin));
        CHECK(near(Rect{0, 0, m.visible.w, m.visible.h}, Rect{0, 0, c.visible.w, c.visible.h}));
        CHECK(m.letterBox == c.letterBox);
        CHECK(m.doubled == c.doubled);
        CHECK(near(m.toPixels({m.screen.right(), m.screen.bottom()}),
                   {double(c.pixels.w), double(c.pixels.h)}));
        CHECK(near(m.fromPixels(m.toPixels({100, 50})), {100, 50}));
    }
    // At scale 2 the screen is 800 units wide and begins at -144. The insets are given in pixels
    // and halve to 44, 22 and 21 units, which leaves 734 by 363.
    const auto notched = ScreenMetrics::of({1600, 768}, {.left = 88, .right = 44, .bottom = 42});
    CHECK(near(notched.safe, {-144 + 44, 0, 800 - 66, 384 - 21}));
}

TEST_CASE("A turned, mirrored and anchored thing stands where its group puts it") {
    Stage stage(nullptr, {1024, 768}, {});
    const auto group = stage.root().add<Group>();
    group->place({100, 100});
    group->rotation = 90;
    group->xScale = -2;
    const auto box = group->add<Box>(Size{20, 10}, Colour{});
    box->place({30, 5});
    box->anchor(0, 0);

    // Its corner is mirrored to (-60, 5) and turned by a quarter to (-5, -60).
    CHECK(near(box->toStage(), {95, 40}));
    // The opposite corner (20, 10) is (50, 15) in the group, mirrored to (-100, 15), turned to
    // (-15, -100) and so lands on (85, 0).
    CHECK(near(box->stageBounds(), {85, 0, 10, 40}));
    CHECK(near(box->fromStage(box->toStage({3, 4})), {3, 4}));

    group->alpha = 0.5;
    box->alpha = 0.5;
    // 0.5 * 0.5 has no rounding in binary, so this one may be compared exactly.
    CHECK(box->stageAlpha() == 0.25);
    group->visible = false;
    CHECK(box->stageAlpha() == 0);
    CHECK(box->isOnStage());
    group->remove();
    CHECK_FALSE(box->isOnStage());

    SUBCASE("children that are anchored together hang on the middle of their box") {
        Group row;
        row.anchorChildren = true;
        row.place({256, 192});
        for (const double x : {0, 40, 100}) row.add<Box>(Size{20, 20}, Colour{})->place({x, 300});
        // The boxes reach from -10 to 110 across and from 290 to 310 down. Their middle (50, 300)
        // stands on (256, 192), so the first child lies 50 units to the left of that.
        CHECK(near(row.children()[0]->toStage(), {206, 192}));
        row.anchor(0, 0.5);
        CHECK(near(row.stageBounds(), {256, 182, 120, 20}));
    }
}

TEST_CASE("A finger finds the front thing first and nothing hidden") {
    Stage stage(nullptr, {1024, 768}, {});
    auto put = [](Group& group, const char* name) {
        auto box = group.add<Box>(Size{100, 100}, Colour{});
        box->name = name;
        return box;
    };
    const auto touched = [&](Vec2 at) {
        std::string names;
        for (const auto& node : stage.root().touchedAt(at)) names += node->name + " ";
        return names;
    };
    const auto ground = put(stage.root(), "ground");
    const auto cards = stage.root().add<Group>();
    cards->name = "cards";
    const auto lower = put(*cards, "lower");
    const auto upper = put(*cards, "upper");
    put(stage.root(), "far")->place({400, 0});

    CHECK(touched({0, 0}) == "upper lower cards ground ");
    lower->toFront();
    CHECK(touched({0, 0}) == "lower upper cards ground ");
    cards->xScale = -1;
    // In the group it now reaches from 10 to 110, on the mirrored stage from -110 to -10: the
    // point -20 meets it, the point 20 does not.
    lower->x = 60;
    CHECK(touched({-20, 0}) == "lower upper cards ground ");
    CHECK(touched({20, 0}) == "upper cards ground ");

    // Alpha 0 hides as `visible` does. With `upper` gone nothing in `cards` lies under the point,
    // so the group drops out as well.
    upper->alpha = 0;
    ground->alpha = 0;
    ground->touchableWhenInvisible = true;
    CHECK(touched({20, 0}) == "ground ");
    // A group scaled to nothing has no inverse, so no point of the stage leads back into it,
    // though `lower` is still opaque.
    cards->scale(0);
    CHECK(touched({0, 0}) == "ground ");

    const auto ball = stage.root().add<Circle>(50, Colour{});
    ball->place({400, 200});
    ball->name = "ball";
    // This point is 42.4 units from the middle, within the radius of 50. The next is 56.6 away, in
    // a corner of the square around the circle.
    CHECK(touched({430, 230}) == "ball ");
    CHECK(touched({440, 240}) == "");
}

TEST_CASE("Things can be moved about and removed at any moment") {
    const auto outer = std::make_shared<Group>(), inner = outer->add<Group>();
    const auto box = inner->add<Box>(Size{1, 1}, Colour{});
    inner->insert(outer);  // nothing can hold itself
    CHECK(outer->parent() == nullptr);
    // The box leaves `inner` without a call to remove(), and `inner` itself moves up to index 1.
    outer->insert(box, 0);
    CHECK(inner->empty());
    CHECK(outer->children()[0] == box);
    box->toFront();
    CHECK(outer->children()[1] == box);
    // The local references keep the nodes alive, so the calls below run on a node that has no
    // group.
    outer->clear();
    box->remove();
    box->toFront();
    CHECK(box->parent() == nullptr);
}
