/*
 * Finds the item that an arrow key leads to. nextItem takes the list of passes for the arrow and
 * runs search for each in turn until one finds something, so a later pass is only a fallback for
 * the earlier ones. search turns each distance into the view of the arrow, which lets one set of
 * rules serve all four directions. The builders of Passes differ only in how they combine side,
 * tolerance and choice, and those that take the first or last item rely on the list being in
 * reading order.
 */
#include "play/cursor_field.h"

#include <array>
#include <cmath>
#include <utility>

namespace ravoz {

namespace {

using enum Pass::Side;
using enum Pass::Takes;

// From one item to another: `x` along the arrow, `y` aside from it.
Vec2 seenAlong(Direction direction, Vec2 way) {
    // Positive x is ahead whatever the arrow, and y on the screen grows downwards. For up, an item
    // 30 to the right and 80 higher has the way (30, -80) and becomes (80, 30): 80 ahead, 30
    // aside.
    switch (direction) {
        case Direction::left: return {-way.x, way.y};
        case Direction::right: break;
        case Direction::up: return {-way.y, way.x};
        case Direction::down: return {way.y, way.x};
    }
    return way;
}

bool meets(const Pass& pass, Vec2 way) {
    // Without this slack, tiny errors in computed places could push an item out of its row or make
    // one at the same height count as ahead.
    constexpr double rounding = 0.01;
    const Pass::Side side = std::abs(way.x) <= pass.beyond + rounding ? level
                            : way.x > 0                               ? ahead
                                                                      : behind;
    return side == pass.side && way.y >= pass.asideFrom - rounding &&
           way.y <= pass.asideTo + rounding;
}

std::optional<std::size_t> search(const CursorField& field, std::size_t from, Direction direction,
                                  const Pass& pass) {
    const bool backward = pass.takes == last || pass.takes == chainBackward;
    std::optional<std::size_t> found;
    // Ranks compare by the first number, then by the second. Only a smaller rank replaces the
    // find, so of two equal items the one listed earlier stays.
    std::pair least{Pass::kAny, Pass::kAny};
    for (std::size_t n = 0; n < field.items.size(); ++n) {
        const std::size_t i = backward ? field.items.size() - 1 - n : n;
        const Vec2 way = seenAlong(direction, field.items[i].place - field.items[from].place);
        if (i == from || !field.items[i].available || !meets(pass, way)) continue;
        if (pass.takes == first || pass.takes == last) return i;
        // The smallest way along the arrow is the nearest item ahead but the furthest one behind:
        // of -100 and -200, -200 wins. That is how a key goes round to the other end.
        const std::pair rank{pass.takes == rearmost ? way.x : 0, std::abs(way.y)};
        // The next link is measured from the item just found, and the scan doesn't turn back. With
        // 40 allowed aside, a row may drift by far more than 40 in all as long as each step stays
        // within it. The last link is the result.
        if (pass.takes == chainForward || pass.takes == chainBackward)
            found = from = i;
        else if (rank < least)
            found = i, least = rank;
    }
    return found;
}

Pass inLine(Pass::Side side, Pass::Takes takes, double aside, double beyond = 0) {
    return {side, takes, -aside, aside, beyond};
}

}  // namespace

Passes Passes::rowsAndColumns(double row, double column) {
    const auto along = [](Pass::Takes takes, double aside) {
        return std::vector{inLine(ahead, takes, aside), inLine(behind, takes, aside), Pass{}};
    };
    return {along(last, row), along(first, row), along(last, column), along(first, column)};
}

Passes Passes::byDistance(double row, double column) {
    const auto along = [](double aside, double beyond) {
        // Here beyond is the tolerance of the other axis: items that share a row are level for up
        // and down, even when their heights differ a little. The last pass takes the first item of
        // the list that lies ahead, not the nearest.
        return std::vector{inLine(ahead, rearmost, aside, beyond),
                           inLine(behind, rearmost, aside, beyond), Pass{.beyond = beyond}};
    };
    return {along(row, column), along(row, column), along(column, row), along(column, row)};
}

// Without the last search, one of two things that lie above each other could never be reached.
Passes Passes::oneRow() {
    // The passes for up and down stay empty, so nextItem finds nothing for them.
    return {.left = {{ahead, last}, {behind, last}, {level, last}},
            .right = {{ahead, first}, {behind, first}, {level, first}}};
}

Passes Passes::withinRows() {
    // An item must be more than 15 lower or higher to count for down or up, so neighbours in a
    // slightly uneven row are not mistaken for another row.
    constexpr double row = 30, column = 0.5, below = 15;
    const auto sideways = [](Pass::Takes takes) {
        return std::vector{inLine(ahead, takes, row), inLine(behind, takes, row)};
    };
    const auto upright = [](Pass::Takes takes) {
        return std::vector{inLine(ahead, takes, column, below),
                           inLine(behind, takes, column, below),
                           inLine(ahead, leastAside, Pass::kAny, below)};
    };
    return {sideways(last), sideways(first), upright(last), upright(first)};
}

Passes Passes::rowByRow() {
    constexpr double row = 0.5;
    const std::vector<Pass> sideways{
        inLine(ahead, rearmost, row), inLine(behind, rearmost, row), {.takes = leastAside}};
    // The nearest row ahead wins, and in it the item least aside; with none ahead, the furthest
    // row behind. No limit aside applies, so a row with a single item left is not skipped.
    const std::vector<Pass> upright{{.takes = rearmost, .beyond = row},
                                    {.side = behind, .takes = rearmost, .beyond = row}};
    return {sideways, sideways, upright, upright};
}

Passes Passes::chains() {
    constexpr double row = 40, column = 60;
    const Pass anyColumn = inLine(ahead, leastAside, Pass::kAny, row);  // or rows would be cut off
    return {.left = {inLine(ahead, last, row), inLine(behind, chainForward, row), {}},
            .right = {inLine(ahead, first, row), inLine(behind, chainBackward, row), {}},
            .up = {inLine(ahead, chainBackward, column), inLine(behind, chainForward, column),
                   anyColumn},
            .down = {inLine(ahead, chainForward, column), inLine(behind, chainBackward, column),
                     anyColumn}};
}

std::optional<std::size_t> nextItem(const CursorField& field, std::size_t from,
                                    Direction direction) {
    if (from >= field.items.size()) return std::nullopt;
    const Passes& all = field.passes;
    // Direction serves as the index, so the order here must match that of the enumerators.
    const std::array byArrow{&all.left, &all.right, &all.up, &all.down};
    for (const Pass& pass : *byArrow[std::size_t(direction)])
        if (const auto found = search(field, from, direction, pass)) return found;
    return std::nullopt;
}

}  // namespace ravoz
