#pragma once

#include "rules/equation_deal.h"
#include "rules/instruction.h"
#include "rules/match_memory.h"
#include "rules/question_memory.h"
#include "rules/traits.h"

namespace ravoz {

// What the games remember from the start of the program to its end, so that they ask something new.
// Owned by the play scene.
struct RunMemory {
    QuestionMemory questions;
    MatchMemory matching;
    EquationMemory equations;
    InstructionMemory instructions;

    void startLevel(const PackTraits& traits) {
        questions.startLevel(traits.questions);
        matching.startLevel(traits.cards);
        equations.startLevel(traits.cards);
    }
};

// The same for one level. A new one for every level.
struct LevelMemory {
    int gamesWon = 0;
};

}  // namespace ravoz
