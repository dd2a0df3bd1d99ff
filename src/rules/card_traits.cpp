/*
 * Keeps one constant table of traits for each pack and hands it out by reference. A table names
 * only what departs from the initialisers in CardTraits, in the order of declaration, as
 * designated initialisers require.
 */
#include "rules/card_traits.h"

namespace ravoz {

namespace {

// Takes every default. Being const, it compiles only while each plain member of CardTraits has an
// initialiser.
const CardTraits kSecond;

// The empty `matchSteps` removes the default entry for layout 1, which a table without that line
// would inherit.
const CardTraits kFirst{
    .matchingNumbers = CardTraits::Numbers::Pictures,
    .answerNumbers = CardTraits::Numbers::Pictures,
    .groupsSpeakForThemselves = true,
    .matchSteps = {},
    .skipsSmallEndings = false,
    .hintsAtOpenEquations = true,
    .newResults = false,
    .largestDistractor = 100,
    .sumCardsBelowTotal = false,
    .sortsThreeTermCards = true,
};

const CardTraits kKindergarten{
    .sandNumbers = true,
    .askedValue = CardTraits::AskedValue::UnlessClassic,
    .matchSteps = {{1, 80, 95}, {3, 76, 95}, {5, 78, 95}, {6, 80, 95}, {9, 77, 95}},
    .matchCardsEnd = 72,
    .groupSets = 2,
    .wiggleSound = false,
    .cardBacks = {11, 17, 18, 19},
    .facts = CardTraits::Facts::ByLevel,
    .newResults = false,
    .largestDistractor = 100,
    .anyPartnersCount = true,
    .threeTermsFromTwiceStart = false,
    .forgetsThreeTerms = true,
};

const CardTraits kPreK{
    .matchingNumbers = CardTraits::Numbers::Pictures,
    .groupsSpeakForThemselves = true,
    .askedValue = CardTraits::AskedValue::Always,
    .matchSteps = {{3, 80, 95}, {9, 80, 95}},
    .matchCardsEnd = 86,
    .wiggleSound = false,
    .facts = CardTraits::Facts::ByLevel,
    .partsFromStart = true,
    .newResults = false,
    .oneTotalMemory = true,
    .largestDistractor = 100,
    .anyPartnersCount = true,
    .sumCardsBelowTotal = false,
};

// The one table that lets 0 appear beside a difference with several blanks.
const CardTraits kStarter{
    .wiggleSound = false,
    .facts = CardTraits::Facts::ByRun,
    .differenceCardsFrom = 0,
    .anyPartnersCount = true,
};

}  // namespace

// The tables hold vectors built at start-up, so don't call this while another file's globals are
// being initialised.
const CardTraits& cardTraits(PackId pack) {
    switch (pack) {
        case PackId::Starter: return kStarter;
        case PackId::PreK: return kPreK;
        case PackId::Kindergarten: return kKindergarten;
        case PackId::First: return kFirst;
        case PackId::Second: break;
    }
    return kSecond;
}

}  // namespace ravoz
