/*
 * Holds the table of card layouts and works out where and how large the cards of a matching game
 * lie. matchLayout turns a table entry into places around their own middle, and extent measures
 * those to get the space needed. layMatchCards uses that to choose a size and a height on the
 * screen, while matchCardsFit tests a size and place already in the record. A layout number is an
 * index into the table; numbers outside it have no cards and no places.
 */
#include "rules/matching/match_layout.h"

#include <algorithm>

namespace ravoz {

namespace {

struct Layout {
    bool inSteps;  // places count steps from card to card; else content units
    std::vector<Vec2> places;
};

// The position in this list is the layout number that records refer to, so a new layout belongs at
// the end. Places need not be centred, as matchLayout does that, but their order counts. Larger y
// lies lower.
const std::vector<Layout> kLayouts{
    {true, {{0, 0}, {1, 0}}},
    {true, {{0, 0}, {1, 0}, {0, 1}, {1, 1}}},
    // a column of two, then two in a row
    {false, {{164, 0}, {328, 0}, {82, -50}, {82, 50}}},
    {true, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
    // two rows, corner to corner
    {false, {{0, 0}, {180, 0}, {69, 86}, {249, 86}}},
    {true, {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {1, 1}, {2, 1}}},
    // a pyramid
    {true, {{0, 0}, {-.5, 1}, {.5, 1}, {-1, 2}, {0, 2}, {1, 2}}},
    // rows of 2, 3 and 1
    {false, {{0, 0}, {-85, -100}, {0, -100}, {85, -100}, {-85, -200}, {85, -200}}},
    // a square and a pair to its lower right
    {false, {{85, 0}, {170, 0}, {85, 100}, {170, 100}, {255, 200}, {340, 200}}},
    {true, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 1}, {1, 1}, {2, 1}, {3, 1}}},
    // a ring
    {false,
     {{85, 200}, {85, 400}, {170, 200}, {170, 400}, {0, 250}, {255, 250}, {0, 350}, {255, 350}}},
    // rows of 3, 2 and 3, wide apart
    {false,
     {{375, 200}, {225, 200}, {75, 200}, {300, 100}, {150, 100}, {375, 0}, {225, 0}, {75, 0}}},
    // rows of 2, 4 and 2
    {false,
     {{340, 200}, {85, 200}, {340, 100}, {255, 100}, {170, 100}, {85, 100}, {340, 0}, {85, 0}}},
    // rows of 2, 5 and 3
    {false,
     {{289.5, 200},
      {85, 200},
      {0, 200},
      {374.5, 100},
      {289.5, 100},
      {204.5, 100},
      {119.5, 100},
      {-34.5, 100},
      {85, 0},
      {0, 0}}},
    // two rows of 5
    {false,
     {{85, 100},
      {170, 100},
      {255, 100},
      {340, 100},
      {425, 100},
      {85, 200},
      {170, 200},
      {255, 200},
      {340, 200},
      {425, 200}}},
    // a frame
    {false,
     {{340, 200},
      {255, 200},
      {170, 200},
      {85, 200},
      {340, 100},
      {85, 100},
      {340, 0},
      {255, 0},
      {170, 0},
      {85, 0}}},
    // rows of 2, 5 and 3, evenly
    {false,
     {{425, 200},
      {255, 200},
      {85, 200},
      {425, 100},
      {340, 100},
      {255, 100},
      {170, 100},
      {85, 100},
      {340, 0},
      {170, 0}}},
    // two diamonds side by side
    {false,
     {{524, 190},
      {388, 190},
      {272, 190},
      {136, 190},
      {456, 95},
      {204, 95},
      {524, 0},
      {388, 0},
      {272, 0},
      {136, 0}}},
};

// Upper limit for the scale, at which a card is about 98 by 122.
constexpr double kLargest = 1.42;

// Where cards may lie, from the middle of the screen: below the buttons of a low screen, or between
// them, right below a question of one line.
std::vector<Rect> roomsFor(const GameEntry& record, const CardTraits& traits) {
    // A room lies evenly about the middle of the screen, so its left edge gives the width: -244
    // makes 488. The second room is 100 narrower but begins 16 higher.
    const auto room = [&](double left, double top) {
        return Rect{left, top, -2 * left, traits.matchCardsEnd - top};
    };
    std::vector<Rect> rooms{room(-244, -121)};
    if (record.question.line2.empty()) rooms.push_back(room(-194, -137));
    return rooms;
}

// The space that a layout needs at size 1.
Size extent(int layout, const CardOptions& cards, const CardTraits& traits) {
    // The places are centred, so the farthest one to the right and down gives half the spread. Two
    // cards 85 apart lie at -42.5 and 42.5 and need 85 + 69 = 154 across and 86 down.
    Size half;
    for (const Vec2 place : matchLayout(layout, cards, traits))
        half = {std::max(half.w, place.x), std::max(half.h, place.y)};
    return {2 * half.w + kMatchCard.w, 2 * half.h + kMatchCard.h};
}

}  // namespace

int matchCardCount(int layout) {
    if (layout < 0 || layout >= std::ssize(kLayouts)) return 0;
    return static_cast<int>(kLayouts[std::size_t(layout)].places.size());
}

std::vector<int> matchLayoutsOf(int cards) {
    std::vector<int> layouts;
    for (int layout = 0; layout < std::ssize(kLayouts); ++layout)
        if (matchCardCount(layout) == cards) layouts.push_back(layout);
    return layouts;
}

std::vector<Vec2> matchLayout(int layout, const CardOptions& cards, const CardTraits& traits) {
    if (matchCardCount(layout) == 0) return {};
    // A copy, so the steps and the centring below leave the table alone.
    auto [inSteps, places] = kLayouts[std::size_t(layout)];
    if (inSteps) {
        // The record's own spacing comes before the pack's steps for this layout, and those before
        // 85 and 100. Layouts in content units ignore all three.
        CardTraits::Steps steps{layout, 85, 100};
        for (const CardTraits::Steps& own : traits.matchSteps)
            if (own.layout == layout) steps = own;
        const double across = cards.spacing.value_or(steps.across);
        const double down = cards.vSpacing.value_or(steps.down);
        for (Vec2& place : places) place = {place.x * across, place.y * down};
    }
    auto byX = [](Vec2 a, Vec2 b) { return a.x < b.x; };
    auto byY = [](Vec2 a, Vec2 b) { return a.y < b.y; };
    const auto [left, right] = std::ranges::minmax(places, byX);
    const auto [top, bottom] = std::ranges::minmax(places, byY);
    // The middle of the outer edges, not the average of the cards. Rows of 2, 3 and 1 run from -85
    // to 85 and from -200 to 0, so (0, -100) is taken away and the first card lands at (0, 100).
    const Vec2 middle{(left.x + right.x) / 2, (top.y + bottom.y) / 2};
    for (Vec2& place : places) place = place - middle;
    return places;
}

void layMatchCards(GameEntry& record, int layout, const CardTraits& traits) {
    // The record must have matching options. The layout is stored for later calls, while extent
    // gets it directly.
    record.matching->layout = layout;
    record.cards.offsetX = 0;
    // Starts the search below: any room that gives a positive size beats 0.
    record.cards.scale = 0;
    const Size needed = extent(layout, record.cards, traits);
    for (const Rect& room : roomsFor(record, traits)) {
        const double scale = std::min({kLargest, room.w / needed.w, room.h / needed.h});
        // On a tie the first, wider room stays. Four in a row at steps of 85 need 324 across, so
        // by width alone the first room allows the full 1.42 and the second about 1.2.
        if (scale <= record.cards.scale) continue;
        record.cards.scale = scale;
        record.cards.offsetY = room.centre().y;
    }
}

bool matchCardsFit(const GameEntry& record, const CardTraits& traits) {
    const CardOptions& cards = record.cards;
    const Size taken = extent(record.matching->layout, cards, traits) * cards.scale;
    // The record's offsets mark the middle of the group, hence half the size is taken off.
    const Rect all{cards.offsetX - taken.w / 2, cards.offsetY - taken.h / 2, taken.w, taken.h};
    return std::ranges::any_of(roomsFor(record, traits), [&](const Rect& room) {
        constexpr double rounding = 0.5;
        // Cards inside the room leave the union as large as the room. Half a unit of growth is let
        // through: in a width of 488, 488.4 still fits and 489 does not.
        const Rect both = room.united(all);
        return both.w < room.w + rounding && both.h < room.h + rounding;
    });
}

}  // namespace ravoz
