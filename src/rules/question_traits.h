#pragma once

#include <chrono>
#include <cstddef>
#include <optional>
#include <vector>

#include "rules/draw.h"
#include "rules/pack_id.h"
#include "rules/questions/question_kind.h"

namespace ravoz {

// How a right card shows itself: it grows to `grow`, is named, and settles at `settle`.
struct Pop {
    double grow = 1.2, settle = 1;
    bool operator==(const Pop&) const = default;
};

// How the question games, number rows and counting grids of one pack differ from those of the
// others. Everything that is not listed here is the same in all five.
struct QuestionTraits {
    // What a pick looks like
    QuestionKinds
        staying;  // a wrong card stays and may be picked again; of the other kinds it falls
    QuestionKinds praised;           // the right card is praised instead of named
    std::optional<int> praisedFrom;  // "Which is": praised as soon as a card shows this much
    Pop pop;
    struct KindPop {
        QuestionKinds kinds;
        Pop pop;
    };
    std::vector<KindPop> pops;                    // kinds with a pop of their own
    bool shadow = false;                          // under a right card
    bool gridShadow = true;                       // under a right card of a grid
    int longNumberFrom = 101;                     // a grid waits for such a last card to be read
    bool fewerStarsWithMoreCards = false;         // at the end of a grid
    std::chrono::milliseconds compareHold{0};     // from the burst to the win, comparisons
    bool compareHoldWithGroups = true;            // also when the cards show groups
    std::chrono::milliseconds closeUpAfter{500};  // from a wrong pick to the closing of the row
    struct WideCards {
        double width = 108, height = 132;
    } trueFalse;
    // Rows of up to so many cards have cards of a size of their own. The first that fits holds.
    struct LargeCards {
        QuestionKinds kinds;
        std::size_t upTo = 3;
        double pictures = 1, numbers = 1;  // times the usual card
        double pitch = 0;                  // from card to card
    };
    std::vector<LargeCards> largeCards;

    // What is dealt
    bool numberPictures = false;     // number cards are ready pictures, as far as there are any
    QuestionKinds drawnNumbers;      // but not in these kinds
    Range numbers{1, 999};           // what answer cards may show
    bool gridRuleFromRecord = true;  // "even" or "odd"; else always a coin
    enum class Blank { Anywhere, FromThird, Inside };
    Blank blank = Blank::Anywhere;  // a drawn blank of a row
    bool smallRows = false;       // a drawn row starts low and has no wrong number above `endRange`
    bool rowCardsOnStep = false;  // wrong numbers of a row keep its step
    bool rowSlips = false;        // some wrong numbers come from losing a row's step
    bool patternsInRange = false;  // pictures of a pattern are entries of the record's range
    bool itemsSpeak = false;       // a touch on a shown item of a row names it
    int boardColours = 3;          // colours of "How many are"
    std::optional<int> coloursWithoutYellow;  // the record may leave yellow out
    int restingCategories = 1;                // colours and shapes asked last are not asked again
    bool categoriesPerLevel = false;          // and are forgotten when a level starts
    bool asksForAbsent = false;  // a colour or shape that is not there; the answer is 0
    enum class RareOne { Answer, Shown, Never };
    RareOne rareOne = RareOne::Answer;  // apples: 1 is seldom the answer, or seldom what is shown
    bool oneAppleMemory = false;        // adding and taking away share the last target
    std::optional<Range> hiddenSets;    // entries of `whichDifferentHSets`, from 1; absent: all
    bool hiddenSetsInTurn = false;      // one after the other, from a start that each level draws
    bool oddVariantInTurn = false;      // the odd card shows either variant; else the second
    std::optional<Range> balanceRange;  // numbers of two-sided equations; absent: the record's
    Range whichIs{1, 998};              // answers of "Which is"
    bool whichIsWithinSteps =
        false;  // wrong cards lie no more of its steps away than they are many
    Range storyResult{1, 1000};
    bool storyLine = false;  // "Solve the word problem." stands above a story
    enum class SumTarget { Common, RoomForCards, TwiceStart };
    SumTarget sumTarget = SumTarget::Common;
    bool sumsOfThree = true;  // where the record leaves open how many numbers add up

    // What is written
    bool shortSideLine = false;   // "Pick the numbers greater than 7"
    bool evenNumberLine = false;  // "Which number is even?" where the record wants number cards

    // What is spoken
    bool readsEquations = false;  // "One plus two is?"; else the child is told to solve them
    bool rowVoicesInTurn = true;  // two recordings of "What comes next?"; else the first
    bool saysDiamond = false;     // where the others say "rhombus"
    bool saysTouch = false;       // "Touch the ..." where the others say "Pick the ..."

    Pop popOf(QuestionKind kind) const;
};

const QuestionTraits& questionTraits(PackId pack);

}  // namespace ravoz
