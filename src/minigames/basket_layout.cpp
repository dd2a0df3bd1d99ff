/*
 * Works out where the things lie, where the basket stands and which spots wait inside it. The
 * number of things picks a row of kRows, whose offsets are added to the middle of the screen for
 * the ground and the basket. Spots are in the basket's own units and are left without that offset.
 * When counting, they come from the row, one for each thing; with a rule, pileUp() makes them for
 * the fitting numbers only. The game uses them up from the front.
 */
#include "minigames/basket_layout.h"

#include <algorithm>
#include <array>

namespace ravoz {

namespace {

constexpr Vec2 kGround{5, -105}, kBasket{0, 53};  // from the middle
constexpr double kBasketScale = 0.45;
constexpr int kMostTilt = 12;  // degrees

// lower varies the height by chance: {-112, 0, -4, 20} lies somewhere from 0 to 20 below its row's
// line.
struct Lying {
    double x, y, rotation = 0;
    int lower = 0;  // by up to so much
};
// The row at index n - 1 is for n things and needs n entries in both ground and spots. A row's
// basket multiplies kBasketScale: 1.5 makes 0.675.
struct Row {
    double scale, inside;  // of a thing: on the ground, and in the basket's own units
    double basket, basketY;
    std::vector<Lying> ground;
    std::vector<Vec2> spots;
};

// clang-format off
const std::array<Row, BasketDeal::kMostThings> kRows{{
    {0.6, 1, 1.5, -20, {{-10, 15, -2}}, {{0, -45}}},
    {0.6, 0.7, 1.5, -20, {{-53, 14, -5, 4}, {53, 13, 5, 5}}, {{-40, -45}, {40, -55}}},
    {0.57, 0.65, 1.5, -20,
     {{-112, 0, -4, 20}, {-5, 0, 2, 20}, {102, 8, 5, 12}},
     {{-52, -50}, {52, -45}, {0, -65}}},
    {0.57, 0.6, 1.5, -20,
     {{-158, 0, -4, 20}, {-56, 5, 3, 15}, {46, 0, -3, 20}, {148, 5, 6, 15}},
     {{-60, -42}, {-22, -60}, {22, -58}, {62, -42}}},
    {0.54, 0.58, 1.3, -10,
     {{-180, 40, -5}, {-93, 12, -2}, {-5, 34, 3}, {83, 10, -3}, {170, 40, 7}},
     {{-60, -42}, {-32, -62}, {0, -38}, {32, -62}, {62, -42}}},
    {0.49, 0.58, 1.2, -10,
     {{-180, 54, -5}, {-111, 4, -2}, {-40, 52, 3}, {30, 2, -3}, {101, 54, 2}, {170, 8, 9}},
     {{-60, -44}, {-40, -62}, {-20, -37}, {8, -65}, {30, -38}, {62, -48}}},
    {0.45, 0.55, 1.2, -10,
     {{-95, -6, -3}, {-5, -9, 2}, {85, -6, 4},
      {-140, 64, -4}, {-50, 62, 2}, {40, 65, -2}, {130, 62, 5}},
     {{-60, -42}, {-42, -62}, {-22, -37}, {0, -65}, {22, -37}, {42, -62}, {64, -42}}},
    {0.39, 0.5, 1.2, -10,
     {{-101, -10}, {-33.5, -8.5, 3}, {33.5, -14, -3}, {101, -8},
      {-101, 59, -3}, {-33.5, 60}, {33.5, 55.5, 3}, {101, 60, -3}},
     {{-60, -40}, {-48, -60}, {-22, -36}, {-14, -65}, {18, -63}, {22, -36}, {48, -58}, {66, -40}}},
    {0.39, 0.5, 1.2, -10,
     {{-110, -8, -3}, {-40, -10, 2}, {30, -7}, {100, -10, 3},
      {-145, 60, -4}, {-75, 63}, {-5, 59, 3}, {65, 63, -2}, {135, 60, 4}},
     {{-60, -40}, {-48, -60}, {-30, -37}, {-16, -65}, {2, -35}, {18, -63}, {34, -37}, {48, -58},
      {66, -40}}},
    {0.39, 0.5, 1.2, -10,
     {{-140, -8}, {-70, -5}, {0, -10}, {70, -5}, {140, -8},
      {-134, 64}, {-70, 66}, {0, 58}, {70, 65}, {134, 60}},
     {{-60, -40}, {-40, -45}, {-20, -55}, {-6, -35}, {3, -60}, {20, -58}, {40, -45}, {66, -40},
      {-15, -40}, {15, -40}}},
}};
// clang-format on

// Numbers are to be read in the basket, too: things that bear them are piled up like fruit in a
// shop.
std::vector<Pose> pileUp(int things) {
    // Rows of three and two take turns, from the bottom up. Three lie at -56, 0 and 56, two at -28
    // and 28. A fourth thing alone in the second row goes to -28, as the first of two would; a
    // sixth, alone in the third, goes to 0. Nothing to pile gives an empty list.
    constexpr double kInside = 0.5, kApart = 56, kFront = -58, kHigher = 56;
    std::vector<Pose> pile;
    for (int row = 0; things > 0; ++row) {
        const int most = row % 2 == 0 ? 3 : 2, here = std::min(things, most);
        // A single thing lies in a gap of those below it.
        const double first = (here == 1 && row % 2 != 0 ? most : here) - 1;
        for (int i = 0; i < here; ++i)
            pile.push_back({{(i - first / 2) * kApart, kFront - row * kHigher}, kInside});
        things -= here;
    }
    return pile;
}

// Both other walks start from a single row; twoRows replaces just its up and down.
Passes passesOf(BasketTraits::Walk walk) {
    if (walk == BasketTraits::Walk::chains) return Passes::chains();
    Passes passes = Passes::oneRow();
    if (walk == BasketTraits::Walk::twoRows) {
        const Passes rows = Passes::withinRows();
        passes.up = rows.up;
        passes.down = rows.down;
    }
    return passes;
}

}  // namespace

BasketLayout::BasketLayout(const BasketDeal& deal, const BasketTraits& traits, Vec2 middle,
                           Rng& rng)
    : passes(passesOf(deal.rule.counts() ? traits.counted : traits.numbered)) {
    // A deal without numbers wraps round to a huge index, and at() throws for that as for more
    // things than there are rows.
    const Row& row = kRows.at(deal.numbers.size() - 1);
    const double scale = deal.count() == 3 ? traits.scaleOfThree : row.scale;
    for (const Lying& thing : row.ground) {
        const Vec2 at{thing.x, thing.y + rng.between(0, thing.lower)};
        ground.push_back({middle + kGround + at, scale, thing.rotation});
    }
    basket = {middle + kBasket + Vec2{0, row.basketY}, kBasketScale * row.basket};
    if (deal.rule.counts()) {
        for (const Vec2 spot : row.spots) spots.push_back({spot, row.inside});
        // Shuffling makes the heap grow differently each time. The pile is left in order, since a
        // lower row has to be there before the one that rests on it.
        rng.shuffle(spots);
    } else {
        spots = pileUp(int(std::ranges::count_if(
            deal.numbers, [&](int number) { return deal.rule.fits(number); })));
    }
    for (Pose& spot : spots) spot.rotation = rng.between(-kMostTilt, kMostTilt);
}

}  // namespace ravoz
