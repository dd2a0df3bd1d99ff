#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/dealt.h"
#include "rules/draw.h"
#include "rules/equations/equation.h"
#include "rules/face.h"
#include "rules/game_entry.h"
#include "rules/traits.h"

namespace ravoz {

// What equation games remember of earlier ones, so that they ask something new. One for the run,
// owned by the game.
struct EquationMemory {
    std::optional<int> sum, difference;  // the last total: what was added up to, or taken from
    std::optional<int> result;           // of the last equation or question for numbers
    std::optional<int> threeTerms;       // the last result of an equation of three terms
    std::map<std::string, Cycle<ImageSets::Pair>> facts;
    std::optional<Calculation> fact;  // the last one in this level

    void startLevel(const CardTraits& traits);
};

struct AnswerCard {
    int value = 0;
    Face face;
    Speech speech;  // read aloud when the card is right
};

// An equation and the cards for its blanks, in the order in which they lie (see answerPlaces).
struct EquationDeal {
    Equation equation;
    std::vector<AnswerCard> cards;
    bool picksStayInRow = false;  // no equation is shown: the picked cards float where they lie
};

// A game of the type "equation" or "complex equation".
Dealt<EquationDeal> dealEquation(const GameEntry& record, const PackTraits& traits,
                                 const ImageSets& sets, EquationMemory& memory, Rng& rng);

// "Which 2 numbers add up to 10?", or 3 numbers.
Dealt<EquationDeal> dealSum(int total, int numbers, const GameEntry& record,
                            const PackTraits& traits, const ImageSets& sets, EquationMemory& memory,
                            Rng& rng);

}  // namespace ravoz
