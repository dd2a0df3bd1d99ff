#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/minigames/puzzle_set.h"
#include "rules/place.h"
#include "rules/rng.h"

namespace ravoz {

// The window through which a piece shows the picture.
struct PuzzleMask {
    std::string image;  // "Images/" + image + ".png"
    PictureSize size;
    Place centre;
    double rotation = 0;
};

// Where a piece waits after the picture has broken.
struct BreakSpot {
    Place at;
    double scale = 1;
};

// Its places count from the middle of the whole picture.
struct PuzzlePiece {
    PuzzleMask mask;
    Place slot;           // its own middle, when the picture is whole
    PictureSize grip;     // around its middle: takes the finger
    PictureSize slotBox;  // around `slot`: let go here, it is placed
    BreakSpot spot;
    Place cursorOffset;  // of the hand, from `slot`
};

// The pieces of `picture` by the way `choice` of its `maskSet`, in reading order. Nothing: there is
// no such way to cut, or the hand would not know where to point.
std::optional<std::vector<PuzzlePiece>> cutPuzzle(const PuzzleSet& picture, bool isNumber,
                                                  std::size_t choice, Rng& rng);

}  // namespace ravoz
