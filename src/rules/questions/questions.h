#pragma once

#include "rules/dealt.h"
#include "rules/game_entry.h"
#include "rules/image_sets.h"
#include "rules/questions/question_memory.h"
#include "rules/questions/question_round.h"
#include "rules/rng.h"
#include "rules/traits.h"

namespace ravoz {

// What a round is dealt from.
struct QuestionDraw {
    const GameEntry& record;
    const PackTraits& pack;
    const ImageSets& sets;
    QuestionMemory& memory;
    Rng& rng;
    bool remote = false;  // played with a remote or a controller: "Pick" in place of "Touch"
};

// Deals a "question", a "sequence" or a "counting" game.
Dealt<QuestionRound> makeRound(QuestionDraw draw);

// "Which 2 numbers add up to 12?": what is asked. The cards are dealt and judged like those of an
// equation, by dealSum and ChoiceRound.
struct SumQuestion {
    int total = 0, numbers = 2;
    Lines lines;
    Instruction instruction;
};
bool asksForSum(const GameEntry& record);
Dealt<SumQuestion> makeSumQuestion(QuestionDraw draw);

// Whether the game of `next` asks about the board that stands on the screen. If so the screen
// keeps it when it clears the game that was just won; if not, the board is forgotten.
bool keepsBoard(const GameEntry& next, QuestionMemory& memory);

}  // namespace ravoz
