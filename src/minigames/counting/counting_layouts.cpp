/*
 * Works out where pictures stand on the screen and how large they are, from tables picked by count
 * minus one. For things of one size the table's scale is an upper bound, lowered where neighbours
 * would overlap. The group is then shrunk and moved up or down into the room that freeRoom
 * measures, except inside a container, where places count from the container itself. Numbers
 * differ in size, so they are centred, spread along their rows and centred again before they are
 * fitted. foundPlace relies on the shift that numberLayout stores.
 */
#include "minigames/counting/counting_layouts.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ravoz {

namespace {

using Row = CountingTraits::Row;

constexpr Vec2 kMiddle{256, 192};
// The free room starts no higher than this, even if the question is short or empty.
constexpr double kBelowOneLine = 51;
// The narrowest window loses 16 at each side, the lowest 21 at the top and at the bottom.
constexpr double kSideMargin = 18, kLowest = 360;
// Lower end of the room for four containers, in place of kLowest.
constexpr double kHostsHead = 268;
// The things of a container stand askew: in it, where they bob, and larger in their line-up.
constexpr double kBetweenThings = 5, kBetweenLinedUp = 10;

// Place counted from a middle that the caller adds. Only spotsToCount reads `lower`; at 0 the
// thing keeps its height.
struct Slot {
    double x, y, rotation;
    int lower = 0;  // it stands up to so much lower, by chance
};
// One scale for the whole group, which standApart and fitted may lower but never raise.
struct Slots {
    double scale;
    std::vector<Slot> slots;
};

// clang-format off
const std::array kCountingLayouts{
    Slots{1, {{0, 15, -2}}},
    Slots{0.9, {{-85, 1, -5, 19}, {85, 1, 5, 19}}},
    Slots{0.7, {{-120, -20, 9, 50}, {0, -20, 5, 50}, {120, -20, 4, 50}}},
    Slots{0.55, {{-120, -32, -3, 5}, {36, -25, 0, 5},
                 {-44, 37, 3, 5}, {120, 30, -2, 5}}},
    Slots{0.5, {{-149, 30, 3}, {-75, -25, -3}, {0, 29, -4}, {75, -22, 2}, {149, 35, -2}}},
    Slots{0.5, {{-90, -35, 0}, {0, -28, 3}, {90, -30, 0},
                {-90, 52, -3}, {0, 58, 0}, {90, 54, -3}}},
    Slots{0.5, {{-110, -35, 3}, {0, -40, 0}, {110, -35, 0},
                {-160, 45, 3}, {-54, 40, -3}, {54, 40, -3}, {160, 45, -3}}},
    Slots{0.5, {{-130, -35, 0}, {-42.5, -28, 3}, {42.5, -39, -3}, {130, -30, 0},
                {-130, 52, -3}, {-42.5, 58, 0}, {42.5, 49, 3}, {130, 54, -3}}},
    Slots{0.5, {{-130, -35, 0}, {-42.5, -28, 3}, {42.5, -39, -3}, {130, -30, 0},
                {-170, 40, -3}, {-86, 60, 0}, {0, 50, 3}, {86, 60, -3}, {170, 45, -3}}},
    Slots{0.5, {{-170, -40, -3}, {-86, -30, 0}, {0, -35, 3}, {86, -30, -3}, {170, -40, -3},
                {-170, 45, -3}, {-86, 60, 0}, {0, 50, 3}, {86, 60, -3}, {170, 45, -3}}},
};

// These count from the middle of the container, not of the screen.
const std::array kGameImagePositions{
    Slots{0.95, {{0, -2, 0}}},
    Slots{0.61, {{-45, -37, -5}, {45, 33, 5}}},
    Slots{0.55, {{-50, -5, -5}, {40, -45, 5}, {35, 45, 2}}},
    Slots{0.525, {{48, -39, 3}, {-42, -50, 0}, {42, 48, 2}, {-46, 35, -2}}},
    Slots{0.4, {{-55, -55, -3}, {-55, 55, 3}, {0, 0, 0}, {55, -55, 3}, {55, 55, -3}}},
    Slots{0.4, {{-35, -66, -3}, {-35, -3, 3}, {-35, 60, -3}, {35, -60, 3}, {35, 3, -3}, {35, 66, 3}}},
    Slots{0.39, {{-41, -60, -3}, {41, -60, 3}, {-70, 0, 0}, {0, 0, -3}, {70, 0, 0},
                 {-41, 60, 3}, {41, 60, -3}}},
    Slots{0.35, {{-65, -52, -3}, {0, -52, 3}, {65, -52, -3}, {-65, 4, 3}, {0, 4, -3}, {65, 4, 3},
                 {-33, 60, 0}, {32, 60, 0}}},
    Slots{0.3475, {{-60, -61, 0}, {-60, -3, 0}, {-60, 55, 0}, {0, -53, 0}, {0, 4, 0}, {0, 63, 0},
                   {60, -61, 0}, {60, -3, 0}, {60, 55, 0}}},
    Slots{0.3475, {{-60, -57, 0}, {-60, -2, 0}, {-60, 53, 0}, {0, -86, 0}, {0, -30, 0}, {0, 26, 0},
                   {0, 82, 0}, {60, -56, 0}, {60, -2, 0}, {60, 52, 0}}},
};

// Four stand above the host and its path, five to ten all over the screen. They are as large as
// their places allow.
const std::array kManyContainers{
    Row{1, {{-168, -50}, {-56, 22}, {56, -50}, {168, 22}}},
    Row{1, {{-160, -77}, {0, -77}, {160, -77}, {-80, 77}, {80, 77}}},
    Row{1, {{-160, -77}, {0, -77}, {160, -77}, {-160, 77}, {0, 77}, {160, 77}}},
    Row{1, {{-87, -91}, {87, -91}, {-174, 0}, {0, 0}, {174, 0}, {-87, 91}, {87, 91}}},
    Row{1, {{-174, -91}, {0, -91}, {174, -91}, {-87, 0}, {87, 0}, {-174, 91}, {0, 91}, {174, 91}}},
    Row{1, {{-177, -95}, {-35, -95}, {107, -95}, {-107, 0}, {35, 0}, {177, 0},
            {-177, 95}, {-35, 95}, {107, 95}}},
    Row{1, {{-120, -97}, {0, -97}, {120, -97}, {-180, 0}, {-60, 0}, {60, 0}, {180, 0},
            {-120, 97}, {0, 97}, {120, 97}}},
};
// clang-format on

std::vector<Pose> spotsOf(const Row& row, Vec2 middle) {
    std::vector<Pose> spots;
    for (const Vec2 place : row.places) spots.push_back({middle + place, row.scale});
    return spots;
}

// Gives them the largest scale, up to their own, at which things of this size stay `gap` apart.
void standApart(std::vector<Pose>& spots, Size size, bool square = false, double gap = 0) {
    // All spots come from one table row and share its scale, so the first speaks for all; there
    // must be at least one.
    double most = spots.front().scale;
    for (std::size_t i = 0; i < spots.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
            // Finds the scale at which this pair would just touch. Square things are apart as soon
            // as they clear each other along one axis, round ones by the distance between their
            // middles. For things of 100 by 100 that are 60 and 80 apart, square gives 0.8 and
            // round gives 1.
            const Vec2 way = spots[i].at - spots[j].at;
            const double x = std::max(std::abs(way.x) - gap, 0.0) / size.w;
            const double y = std::max(std::abs(way.y) - gap, 0.0) / size.h;
            most = std::min(most, square ? std::max(x, y) : std::hypot(x, y));
        }
    // The tightest pair decides for all, so the things stay equally large.
    for (Pose& spot : spots) spot.scale = most;
}

// `at` is the middle of the picture. The rotation is left out, so a tilted picture can reach a
// little beyond its box.
Rect boxOf(const Pose& spot, Size size) {
    const Size shown = size * spot.scale;
    return {spot.at.x - shown.w / 2, spot.at.y - shown.h / 2, shown.w, shown.h};
}

Rect boxAround(const std::vector<Pose>& spots, const std::vector<Size>& sizes) {
    Rect all;
    for (std::size_t i = 0; i < spots.size(); ++i) all = all.united(boxOf(spots[i], sizes[i]));
    return all;
}

// Shrinks them all together if they are too large for the room, and moves them up or down into it.
std::vector<Pose> fitted(std::vector<Pose> spots, const std::vector<Size>& sizes, Rect room) {
    // `sizes` needs one entry for each spot, in the same order.
    const Rect all = boxAround(spots, sizes);
    // The 1.0 keeps a small group from being enlarged. A group 595 wide in a room 476 wide gets
    // 0.8, if its height asks for no less.
    const double shrunk = std::min({1.0, room.w / all.w, room.h / all.h});
    const double half = all.h * shrunk / 2;
    // Across, the middle stays where it was; only the height is clamped, by half of the shrunk
    // group at either end.
    const Vec2 middle{all.centre().x,
                      std::min(std::max(all.centre().y, room.y + half), room.bottom() - half)};
    for (Pose& spot : spots) {
        // Distances shrink by the same factor as the pictures, so things that stood apart still
        // do.
        spot.at = middle + (spot.at - all.centre()) * shrunk;
        spot.scale *= shrunk;
    }
    return spots;
}

std::vector<Pose> fitted(const std::vector<Pose>& spots, Size size, Rect room) {
    return fitted(spots, std::vector(spots.size(), size), room);
}

// Numbers that stand close would be read as one.
void spreadRows(NumberLayout& layout, const std::vector<Size>& sizes) {
    constexpr double gap = 30, sameRow = 30;
    std::vector<Pose>& spots = layout.spots;
    // Compares the table's places, as the spots have already been moved by the offsets of
    // two-digit numbers.
    const auto inRowOf = [&](std::size_t i, std::size_t j) {
        return std::abs(layout.places[i].y - layout.places[j].y) <= sameRow;
    };
    // Each number is checked against the one before it, so the numbers of a row must come from
    // left to right.
    for (std::size_t i = 1; i < spots.size(); ++i) {
        const double lacking =
            boxOf(spots[i - 1], sizes[i - 1]).right() + gap - boxOf(spots[i], sizes[i]).x;
        if (lacking <= 0 || !inRowOf(i, i - 1)) continue;
        // Everything before the narrow gap goes left by half and the rest goes right, so gaps
        // already widened stay wide. With edges at 200 and 210, 20 are lacking: each side moves by
        // 10 and the gap becomes 30.
        for (std::size_t j = 0; j < spots.size(); ++j)
            if (inRowOf(i, j)) spots[j].at.x += j < i ? -lacking / 2 : lacking / 2;
    }
}

}  // namespace

Rect freeRoom(const Game& game) {
    const Text &first = *game.layers.questionText, &second = *game.layers.questionTextTwo;
    // An empty second line must not count, so the first one then sets the top.
    const Text& last = second.text().empty() ? first : second;
    const double top = std::max(kBelowOneLine, last.stageBounds().bottom());
    // The bottom stays at 360 however far the question reaches. Below one line the room is 476
    // wide and 309 high.
    return {kSideMargin, top, 2 * (kMiddle.x - kSideMargin), kLowest - top};
}

std::vector<Pose> spotsToCount(int count, Size thing, Rect room, Rng& rng) {
    // at() throws for a count of 0 or above 10.
    const Slots& layout = kCountingLayouts.at(std::size_t(count - 1));
    std::vector<Pose> spots;
    for (const Slot& slot : layout.slots)
        spots.push_back({kMiddle + Vec2{5 + slot.x, -60 + slot.y + rng.between(0, slot.lower)},
                         layout.scale, slot.rotation});
    // Has to follow the random lowering, which changes the distances between the things.
    standApart(spots, thing);
    return fitted(spots, thing, room);
}

std::vector<Pose> containerSpots(int count, Size container, Rect room,
                                 const CountingTraits::Bubbles& traits) {
    // Counts 1 to 3 take the pack's own rows, and 4 to 10 take entries 0 to 6 of kManyContainers.
    const auto row = std::size_t(count - 1), few = traits.containers.size();
    std::vector<Pose> spots = spotsOf(
        row < few ? traits.containers[row] : kManyContainers.at(row - few), kMiddle + Vec2{0, -20});
    // The pack's rows bring scales that suit their places; the shared ones all say 1 and need
    // theirs worked out.
    if (row >= few) standApart(spots, container);
    // With the top at 51 this leaves a height of 217 instead of 309.
    if (count == 4) room.h = kHostsHead - room.y;
    return fitted(spots, container, room);
}

std::vector<Pose> spotsInContainer(int count, const BubbleImageOption& thing) {
    const Slots& layout = kGameImagePositions.at(std::size_t(count - 1));
    std::vector<Pose> spots;
    for (const Slot& slot : layout.slots)
        spots.push_back({{slot.x, slot.y}, layout.scale, slot.rotation});
    // No fitting here, as these places are not on the screen.
    standApart(spots, thing.item.size, thing.square, kBetweenThings);
    return spots;
}

std::vector<Pose> lineUpSpots(int count, const BubbleImageOption& thing, Rect room,
                              const CountingTraits::Bubbles& traits) {
    std::vector<Pose> spots =
        spotsOf(traits.lineUp.at(std::size_t(count - 1)), kMiddle + Vec2{0, -40});
    const Size size = thing.item.size;
    standApart(spots, size, thing.square, kBetweenLinedUp);
    return fitted(spots, size, room);
}

NumberLayout numberLayout(std::span<const int> shown, std::span<const ColorfulNumber> pictures,
                          Rect room, const CountingTraits::Numbers& traits) {
    // Takes one to four numbers; at() throws for none or more.
    const CountingTraits::NumberRow& row = traits.rows.at(shown.size() - 1);
    NumberLayout layout;
    std::vector<Size> sizes;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const int number = shown[i];
        // Numbers start at 1, and this access is unchecked, so each needs its picture in the span.
        const ColorfulNumber& picture = pictures[std::size_t(number - 1)];
        const CountingTraits::NumberPlace& place = row.places[i];
        // In a row with scale 0.53 and teens 1.2, a 13 gets 0.636 times the picture's own cScale.
        const double factor = number < 10 ? 1 : number < 20 ? row.teens : row.twenty;
        layout.places.push_back(place.place);
        layout.spots.push_back(
            {kMiddle + Vec2{0, -20} + place.place + (number < 10 ? Vec2{} : place.wideOffset),
             row.scale * picture.cScale * factor, place.rotation});
        sizes.push_back(picture.size);
    }
    // Brings the middle of the box around all numbers to the screen's middle, raised by the row's
    // rise: with 50 that is y 142.
    const auto centre = [&] {
        const Vec2 shift = kMiddle - Vec2{0, row.rise} - boxAround(layout.spots, sizes).centre();
        for (Pose& spot : layout.spots) spot.at = spot.at + shift;
        return shift;
    };
    // Only this first shift is kept; what spreading, the second centring and fitting add is not in
    // it.
    layout.shift = centre();
    spreadRows(layout, sizes);
    // Spreading one row of two can move the middle of the whole box.
    centre();
    layout.spots = fitted(layout.spots, sizes, room);
    return layout;
}

Pose taughtSpot(const ColorfulNumber& picture, Rect room, Rng& rng) {
    const Pose spot{kMiddle + Vec2{0, -50}, picture.tScale, double(rng.between(-3, 3))};
    // One spot goes in and one comes out, so front() is there.
    return fitted({spot}, picture.size, room).front();
}

Vec2 foundPlace(int number, const NumberLayout& layout, const CountingTraits::Numbers& traits) {
    // Comes first because this place ignores the shift, whatever the count.
    if (traits.fliesToMiddle) return kMiddle + Vec2{0, -40};
    if (layout.spots.size() == 4) return kMiddle + Vec2{0, -70} + layout.shift;
    // A 5 with a shift of 10 and 4 lands at 239, 156.
    return kMiddle + Vec2{number >= 3 && number <= 9 ? -27.0 : -37.0, -40} + layout.shift;
}

}  // namespace ravoz
