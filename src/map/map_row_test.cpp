/*
 * Checks the reckoning of MapRow against rows written out by hand, with and without the parents'
 * cards, and the end of a map that has no ring. Progress is kept by place, so a card between the
 * hosts must not shift what they own.
 */
#include "map/map_row.h"

#include <doctest/doctest.h>

#include <vector>

using namespace ravoz;

namespace {

constexpr auto kLevel = MapPlace::Kind::level, kSlot = MapPlace::Kind::ringSlot;

}  // namespace

TEST_CASE("each card of the map keeps its own progress, whatever stands between the cards") {
    // 5 levels and a ring of 3 hosts, whose rows are 6 to 8.
    struct Case {
        bool rate, promotion;
        // In the order of the row: the position in this list is the index that is asked for.
        std::vector<MapCard> cards;
    };
    const MapCard rate{.kind = MapCard::Kind::rate}, promotion{.kind = MapCard::Kind::promotion};
    const auto level = [](int n) { return MapCard{.levelID = n, .place = {kLevel, n}}; };
    // The row of a host comes round again, while the slot counts on: ring(6, 6) and ring(6, 9) are
    // the same host with separate progress.
    const auto ring = [](int row, int slot) {
        return MapCard{.levelID = row, .place = {kSlot, slot}};
    };
    const std::vector<Case> cases{
        {false,
         false,
         {level(1), level(2), level(3), level(4), level(5), ring(6, 6), ring(7, 7), ring(8, 8),
          ring(6, 9)}},
        {false,
         true,
         {level(1), level(2), level(3), level(4), level(5), promotion, ring(6, 6), ring(7, 7),
          ring(8, 8), ring(6, 9), ring(7, 10)}},
        {true,
         true,
         {level(1), level(2), level(3), rate, level(4), level(5), promotion, ring(6, 6), ring(7, 7),
          ring(8, 8), ring(6, 9), ring(7, 10)}},
    };
    for (const Case& c : cases) {
        CAPTURE(c.rate);
        CAPTURE(c.promotion);
        const MapRow row(
            {.levels = 5, .ringHosts = 3, .rateCard = c.rate, .promotionCard = c.promotion});
        for (int index = 0; index < std::ssize(c.cards); ++index) {
            CAPTURE(index);
            const MapCard& card = c.cards[std::size_t(index)];
            CHECK(row.at(index) == card);
            // A card for parents has no place of its own to be found by.
            if (card.host()) CHECK(row.indexOf(card.place) == index);
        }
        // The ring has no end, but the row still has a beginning.
        CHECK(row.contains(1000));
        CHECK_FALSE(row.contains(-1));
    }
}

TEST_CASE("a map without a ring ends with its last card") {
    const MapRow plain({.levels = 4}), offering({.levels = 4, .promotionCard = true});
    // Four levels end at index 3; the promotion card behind them makes it 4.
    CHECK(plain.nearest(9) == 3);
    CHECK(offering.nearest(9) == 4);
    CHECK(offering.at(4).kind == MapCard::Kind::promotion);
    CHECK_FALSE(plain.contains(4));
}
