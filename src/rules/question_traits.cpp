/*
 * Holds one constant table per pack that says how its questions are dealt, shown and spoken, and
 * hands out a reference to the one asked for. A table names just what departs from the defaults in
 * the header, and its entries must follow the order in which the fields are declared there. The
 * shared pops and card sizes stand first because the tables copy them while being built. Tables
 * with lists are filled at start-up, so no static initialiser in another source file may ask for
 * one.
 */
#include "rules/question_traits.h"

namespace ravoz {

using namespace std::chrono_literals;

namespace {

using Traits = QuestionTraits;

const Pop kBigPop{1.5, 1.15};
// For cards that kBig has already enlarged: 1.15 times 1.96 makes about 2.26 usual cards, where
// growing by 1.5 would make 2.94.
const Pop kLargeCardPop{1.15, 1.05};
// Growing and settling at the same size means that the card does not shrink back.
const Pop kStayingPop{1.15, 1.15};

// About 1.96. The decimal point matters, since 155 / 79 in whole numbers would be 1.
constexpr double kBig = 155.0 / 79;  // the cards on which small differences are to be seen
const Traits::LargeCards kThreeToCompare{{QuestionKind::NumberIs}, 3, 1.85, 1.8, 154};
const Traits::LargeCards kBigForTheYoungest{
    {QuestionKind::DifferentHidden, QuestionKind::ItemIs}, 3, kBig, kBig, 154};

// `compareHoldWithGroups` keeps its default, so the 1500 ms hold for cards with groups too, unlike
// in kFirst.
const QuestionTraits kSecond{
    .compareHold = 1500ms,
    .rowSlips = true,
    .asksForAbsent = true,
};

// The NumberIs sizes run from short rows to long ones because the first that fits holds: a row of
// four passes over the entry for three and takes 1.3. With the entry for five in front, a row of
// two would get the sizes meant for five.
const QuestionTraits kFirst{
    .staying = {QuestionKind::DifferentHidden, QuestionKind::DifferentCategory},
    .pop = kBigPop,
    .pops = {{{QuestionKind::Sequence}, {1.5, 1.1}}},
    .gridShadow = false,
    .compareHold = 1500ms,
    .compareHoldWithGroups = false,
    .largeCards =
        {kThreeToCompare,
         {{QuestionKind::NumberIs}, 4, 1.3, 1.3, 114},
         {{QuestionKind::NumberIs}, 5, 1, 1.1, 94},
         {{QuestionKind::DifferentHidden, QuestionKind::DifferentCategory}, 3, kBig, kBig, 154}},
    .numberPictures = true,
    .drawnNumbers = {QuestionKind::NumberIs, QuestionKind::GridNumber, QuestionKind::Story},
    .numbers = {1, 100},
    .gridRuleFromRecord = false,
    .blank = Traits::Blank::FromThird,
    .boardColours = 4,
    .coloursWithoutYellow = 3,
    .restingCategories = 3,
    .categoriesPerLevel = true,
    .hiddenSets = Range{16, 26},
    .hiddenSetsInTurn = true,
    .balanceRange = Range{1, 10},
    .whichIs = {1, 100},
    .whichIsWithinSteps = true,
    .storyResult = {1, 100},
    .storyLine = true,
    .sumsOfThree = false,
    .shortSideLine = true,
    .evenNumberLine = true,
    .rowVoicesInTurn = false,
};

const QuestionTraits kKindergarten{
    .staying = {QuestionKind::DifferentHidden, QuestionKind::ItemIs, QuestionKind::NumberIs,
                QuestionKind::OneHas, QuestionKind::Named},
    .praised = {QuestionKind::ItemIs},
    .pop = kBigPop,
    .pops = {{{QuestionKind::DifferentHidden, QuestionKind::ItemIs}, kLargeCardPop},
             {{QuestionKind::NumberIs, QuestionKind::Named}, kStayingPop},
             {{QuestionKind::Story}, {1.5, 1.3}}},
    .shadow = true,
    .longNumberFrom = 100,
    .closeUpAfter = 550ms,
    .trueFalse = {82, 100},
    .largeCards = {kBigForTheYoungest},
    .numbers = {1, 100},
    .blank = Traits::Blank::Inside,
    .rowCardsOnStep = true,
    .patternsInRange = true,
    .boardColours = 4,
    .coloursWithoutYellow = 2,
    .restingCategories = 3,
    .categoriesPerLevel = true,
    .rareOne = Traits::RareOne::Shown,
    .oneAppleMemory = true,
    .hiddenSets = Range{8, 18},
    .hiddenSetsInTurn = true,
    .balanceRange = Range{1, 10},
    .storyResult = {0, 100},
    .storyLine = true,
    .sumTarget = Traits::SumTarget::RoomForCards,
    .readsEquations = true,
};

// DifferentCategory is praised without being in `staying`, so its wrong cards fall. OneHas and
// Named stay but are still named.
const QuestionTraits kPreK{
    .staying = {QuestionKind::DifferentHidden, QuestionKind::ItemIs, QuestionKind::NumberIs,
                QuestionKind::OneHas, QuestionKind::Named},
    .praised = {QuestionKind::DifferentHidden, QuestionKind::DifferentCategory,
                QuestionKind::ItemIs, QuestionKind::NumberIs},
    .pop = kBigPop,
    .pops = {{{QuestionKind::DifferentHidden, QuestionKind::ItemIs}, kLargeCardPop},
             {{QuestionKind::NumberIs, QuestionKind::Named}, kStayingPop}},
    .shadow = true,
    .fewerStarsWithMoreCards = true,
    .largeCards = {kBigForTheYoungest},
    .numberPictures = true,
    .numbers = {1, 100},
    .gridRuleFromRecord = false,
    .blank = Traits::Blank::Inside,
    .smallRows = true,
    .itemsSpeak = true,
    .restingCategories = 3,
    .rareOne = Traits::RareOne::Never,
    .hiddenSets = Range{1, 9},
    .sumTarget = Traits::SumTarget::TwiceStart,
    .sumsOfThree = false,
    .readsEquations = true,
    .rowVoicesInTurn = false,
    .saysDiamond = true,
    .saysTouch = true,
};

// `numbers` is not narrowed here, so "Which is" can reach the 100 from which `praisedFrom`
// praises.
const QuestionTraits kStarter{
    .praisedFrom = 100,
    .trueFalse = {79, 99},
    .largeCards = {kThreeToCompare,
                   {{QuestionKind::NumberIs}, 4, 1.3, 1.25, 114},
                   {{QuestionKind::NumberIs}, 5, 1, 0.95, 83.2}},
    .asksForAbsent = true,
    .oddVariantInTurn = true,
    .readsEquations = true,
};

}  // namespace

// The first entry that has the kind wins, so a kind listed twice would follow the earlier one. In
// kKindergarten a Story settles at 1.3, while a GridNumber is in no entry and gets the pack's
// 1.15.
Pop QuestionTraits::popOf(QuestionKind kind) const {
    for (const KindPop& own : pops)
        if (own.kinds.has(kind)) return own.pop;
    return pop;
}

const QuestionTraits& questionTraits(PackId pack) {
    switch (pack) {
        case PackId::Starter: return kStarter;
        case PackId::PreK: return kPreK;
        case PackId::Kindergarten: return kKindergarten;
        case PackId::First: return kFirst;
        case PackId::Second: return kSecond;
    }
    // Reached by a value that is none of the enumerators.
    return kSecond;
}

}  // namespace ravoz
