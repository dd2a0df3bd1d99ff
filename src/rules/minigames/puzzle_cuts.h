#pragma once

#include <optional>
#include <string>
#include <vector>

#include "geometry/geometry.h"
#include "rules/minigames/puzzle_set.h"
#include "rules/rng.h"

namespace ravoz {

// The window through which a piece shows the picture.
struct PuzzleMask {
    std::string image;  // "Images/" + image + ".png"
    Size size;
    Vec2 centre;
    double rotation = 0;
};

// Where a piece waits after the picture has broken.
struct BreakSpot {
    Vec2 at;
    double scale = 1;
};

// Its places count from the middle of the whole picture.
struct PuzzlePiece {
    PuzzleMask mask;
    Vec2 slot;     // its own middle, when the picture is whole
    Size grip;     // around its middle: takes the finger
    Size slotBox;  // around `slot`: let go here, it is placed
    BreakSpot spot;
    Vec2 cursorOffset;  // of the hand, from `slot`
};

// The pieces of `picture` by the way `choice` of its `maskSet`, in reading order. Nothing: there is
// no such way to cut, or the hand would not know where to point.
std::optional<std::vector<PuzzlePiece>> cutPuzzle(const PuzzleSet& picture, bool isNumber,
                                                  std::size_t choice, Rng& rng);

}  // namespace ravoz
