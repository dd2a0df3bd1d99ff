#pragma once

#include "engine/display.h"

#include <cstddef>
#include <limits>
#include <optional>
#include <vector>

namespace ravoz {

enum class Direction { left, right, up, down };

// One search of an arrow key through the list of items. Distances count from the item that has the
// hand: along the arrow, and aside from it (downwards for left and right, else to the right).
struct Pass {
    static constexpr double kAny = std::numeric_limits<double>::infinity();
    enum class Side { ahead, behind, level };
    enum class Takes {
        first,  // of the list
        last,
        chainForward,  // goes on through the list, and measures from each item that it has found
        chainBackward,
        leastAside,
        rearmost,  // ahead, the nearest; behind, the one at the other end; of a row, the least
                   // aside
    };

    Side side = Side::ahead;
    Takes takes = Takes::first;
    double asideFrom = -kAny, asideTo = kAny;  // both included
    double beyond = 0;                         // along the arrow, an item lies further than this
};

// The searches of each arrow; the first that finds an item holds.
struct Passes {
    std::vector<Pass> left, right, up, down;

    // Onward in the row or column, round to its other end, then anything further that way. An item
    // shares the row or column when it lies at most so far aside.
    static Passes rowsAndColumns(double row = 0.5, double column = 0.5);
    // The same by distance, in whatever order the items are listed.
    static Passes byDistance(double row = 0.5, double column = 0.5);
    // All items are one row, and up and down do nothing.
    static Passes oneRow();
    // Never out of the row sideways; up and down end on the item that is least aside.
    static Passes withinRows();
    // Round in the row, and from row to row: whatever the arrangement, everything can be reached.
    static Passes rowByRow();
    // Onward and round in loose rows and columns, by chains.
    static Passes chains();
};

// What the hand of a remote or a controller walks over, in reading order. A game lists the same
// things in the same order as long as it runs; what is gone is not available.
struct CursorItem {
    NodeRef node;
    Vec2 point;             // where the hand points, in the node's own units
    Vec2 place;             // tells rows and columns
    bool available = true;  // can take the hand now
};
struct CursorField {
    std::vector<CursorItem> items;
    Passes passes = Passes::byDistance();
    std::size_t first = 0;  // where the hand starts
    bool hint = false;      // on touch screens too the hand shows where to start
    bool handless = false;  // no hand is seen: the select key picks `first`
};

// Where the hand is, or was when it went.
struct HandSpot {
    std::size_t item = 0;  // of the cursor field
    Vec2 onStage;
    double alpha = 0;
};

// Where an arrow key leads from item `from`. Nothing: the hand stays.
std::optional<std::size_t> nextItem(const CursorField& field, std::size_t from,
                                    Direction direction);

}  // namespace ravoz
