/*
 * Checks where arrow keys lead, first on small hand-made fields and then through the arrangements
 * of the pairs game. fieldOf turns places into items that are all available, with the default
 * passes by distance, and the tests then switch passes or take items away. The first test compares
 * single steps with a table; the second follows every arrow from every item that is left, to show
 * that rowByRow cuts nothing off.
 */
#include "play/cursor_field.h"

#include "rules/card_traits.h"
#include "rules/matching/match_layout.h"

#include <doctest/doctest.h>

#include <vector>

using namespace ravoz;
using enum Direction;

namespace {

CursorField fieldOf(std::vector<Vec2> places) {
    CursorField field;
    for (const Vec2 place : places) field.items.push_back({.place = place});
    return field;
}

}  // namespace

TEST_CASE("arrow keys lead over the cards as a child sees them") {
    // 0 1 2
    // 3 4 5
    const CursorField grid =
        fieldOf({{0, 0}, {100, 0}, {200, 0}, {0, 100}, {100, 100}, {200, 100}});
    CursorField gap = grid;  // the third card has been found
    gap.items[2].available = false;
    //  0 1 2
    //   3 4
    const CursorField rows = fieldOf({{0, 0}, {100, 0}, {200, 0}, {50, 100}, {150, 100}});
    const CursorField row = fieldOf({{0, 0}, {100, 0}, {200, 0}});
    // With 500 allowed for a row, all three things share one, so left and right go by distance
    // alone. For down, a thing would have to lie more than 500 lower, so there is nothing below.
    CursorField basket = fieldOf({{200, 50}, {0, 80}, {100, 20}});  // things that lie about
    basket.passes = Passes::byDistance(500);

    //  0 1 2
    // 3 4  5
    const CursorField loose = fieldOf({{40, 0}, {110, 8}, {200, 0}, {0, 70}, {75, 62}, {270, 70}});
    // One uneven field serves two kinds of passes. Down from the card at (110, 8), withinRows
    // finds nothing in the exact column and takes the least aside: 35 for the card at (75, 62)
    // against 110 and 160 for its neighbours.
    CursorField counted = loose, chained = loose, above = gap;
    counted.passes = Passes::withinRows();
    chained.passes = Passes::chains();
    above.passes = Passes::oneRow();
    // The third card was already gone in the copy, so only 0 and 3 remain, both at x = 0. Neither
    // is ahead of or behind the other, and only the search for level items connects them.
    for (const std::size_t gone : {1, 4, 5}) above.items[gone].available = false;

    // Stands for an empty result, as no index is negative.
    constexpr int stays = -1;
    struct Case {
        const char* what;
        // Only a reference is kept, so the fields above must outlive the table.
        const CursorField& field;
        std::size_t from;
        Direction direction;
        int to;
    };
    for (const Case& c : {Case{"on", grid, 0, right, 1},
                          Case{"to the row's other end", grid, 2, right, 0},
                          Case{"back", grid, 0, left, 2},
                          Case{"down", grid, 1, down, 4},
                          Case{"to the column's other end", grid, 4, down, 1},
                          Case{"up from the top", grid, 1, up, 4},
                          Case{"over a card that is gone", gap, 1, right, 0},
                          Case{"up past a card that is gone", gap, 5, up, 0},
                          Case{"into a row that stands between", rows, 1, down, 3},
                          Case{"and out of it", rows, 4, up, 0},
                          Case{"nothing above a single row", row, 1, up, stays},
                          Case{"the nearest thing to the right", basket, 1, right, 2},
                          Case{"the last thing to the left", basket, 1, left, 0},
                          Case{"nothing below in the basket", basket, 2, down, stays},
                          Case{"counting stays in its row", counted, 2, right, 0},
                          Case{"and goes down to what is least aside", counted, 1, down, 4},
                          Case{"but not round", counted, 4, down, stays},
                          Case{"a chain runs to the row's other end", chained, 2, right, 0},
                          Case{"and through a loose column", chained, 4, up, 1},
                          Case{"or into another one", chained, 2, down, 5},
                          Case{"two things above each other in one row", above, 0, right, 3}}) {
        CAPTURE(c.what);
        const auto to = nextItem(c.field, c.from, c.direction);
        CHECK((to ? int(*to) : stays) == c.to);
    }
}

TEST_CASE("in every arrangement of pairs the hand comes to every card, whichever are gone") {
    for (int layout = 0; layout <= 17; ++layout) {
        CursorField field = fieldOf(matchLayout(layout, {}, cardTraits(PackId::Second)));
        field.passes = Passes::rowByRow();
        const std::size_t cards = field.items.size();
        // Each number is one set of cards that are left, with bit i for card i: 5 means that cards
        // 0 and 2 remain. Starting at 1 leaves out the empty set. The work doubles with each
        // further card.
        for (std::size_t left = 1; left < 1u << cards; ++left) {
            for (std::size_t i = 0; i < cards; ++i) field.items[i].available = left >> i & 1;
            for (std::size_t from = 0; from < cards; ++from) {
                if (!field.items[from].available) continue;
                std::size_t seen = 1u << from;
                // Follows all arrows from each card reached so far. A card is marked as seen when
                // it enters the list, so it enters only once and the loop ends.
                for (std::vector<std::size_t> reached{from}; !reached.empty();) {
                    const std::size_t at = reached.back();
                    reached.pop_back();
                    // Two names are written in full because the variable left hides the arrow of
                    // that name here.
                    for (const Direction arrow : {Direction::left, Direction::right, up, down})
                        if (const auto next = nextItem(field, at, arrow);
                            next && !(seen >> *next & 1)) {
                            seen |= 1u << *next;
                            reached.push_back(*next);
                        }
                }
                // Equality checks both ways: no remaining card is missed, and the hand never lands
                // on one that is gone.
                REQUIRE(seen == left);
            }
        }
    }
}
