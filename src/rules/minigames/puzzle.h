#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/instruction.h"
#include "rules/lines.h"
#include "rules/minigames/puzzle_cuts.h"
#include "rules/minigames/puzzle_set.h"

namespace ravoz {

// What the jigsaws of one level remember, so that each shows something new.
struct PuzzleMemory {
    std::size_t currentObjectSet = 0;  // the next picture, of whichever list
    std::vector<int> usedPuzzleNums;
};

// Lasts for the whole run: no two pieces in a row get the same praise.
struct PuzzlePraise {
    std::optional<std::string> prevPuzzleGoodJobVO;
};
Speech praisePiece(PuzzlePraise& memory, Rng& rng);

// A jigsaw: a picture or a number, and its pieces. Each piece fits its own slot and no other.
struct PuzzleDeal {
    PuzzleSet picture;
    std::optional<int> number;  // none: a picture
    std::vector<PuzzlePiece> pieces;

    Lines lines() const;
    // Its name, and "uh-oh" when it has broken.
    Speech opening() const;
    Speech nameAgain() const;  // when it is whole again: a colour without its thing
    // The first jigsaw of its kind is explained in the same words each time.
    Instruction instruction(bool firstGame, bool isPutNumTogetherFirstPlay) const;
};

Dealt<PuzzleDeal> dealPuzzle(const PuzzleOptions& options, const PuzzleSets& sets,
                             PuzzleMemory& memory, Rng& rng);

}  // namespace ravoz
