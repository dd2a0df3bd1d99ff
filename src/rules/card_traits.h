#pragma once

#include <vector>

#include "rules/pack_id.h"

namespace ravoz {

// How the number cards, matching games and equation games of one pack differ from those of the
// others. Whatever is not listed here is the same in all five. The values written here are those
// of the second grade.
struct CardTraits {
    // Number cards
    enum class Numbers {
        Drawn,     // digits on a blank card
        Pictures,  // the ready pictures of `firstImageSet`
    };
    Numbers matchingNumbers = Numbers::Drawn;
    Numbers answerNumbers = Numbers::Drawn;
    bool sandNumbers = false;               // numbers to be matched with groups lie on sand
    bool groupsSpeakForThemselves = false;  // "apples", where the others say "three"

    // Matching games
    enum class AskedValue {
        Never,          // any card may be picked
        UnlessClassic,  // the game names a value first where the record's `classic` is false
        Always,
    };
    AskedValue askedValue = AskedValue::Never;
    struct Steps {
        int layout;
        double across, down;  // from card to card
    };
    std::vector<Steps> matchSteps{{1, 84, 106}};  // of the layouts that are not 85 by 100
    double matchCardsEnd = 91;          // over the hosts' heads, from the middle of the screen
    int groupSets = 3;                  // groupsToGroups deals from all three sets or the first two
    bool skipsSmallEndings = true;      // equation cards leave out 11 to 13, 21 to 23 and so on
    bool hintsAtOpenEquations = false;  // an idle child is shown a card of equations face up, too
    bool wiggleSound = true;
    std::vector<int> cardBacks{11, 12, 16, 17, 18, 19};

    // Equations with blanks
    enum class Facts {
        None,
        ByLevel,  // equations up to 5 come from lists of facts that each level deals anew
        ByRun,    // one list for both signs, which goes on from level to level
    };
    Facts facts = Facts::None;
    bool partsFromStart = false;  // both parts of a shown sum lie in the record's range, too
    bool newResults = true;       // no result twice running, whatever the game
    bool oneTotalMemory = false;  // sums and differences share the last total; a level forgets it
    int largestDistractor = 999;
    int differenceCardsFrom = 1;    // the lowest card beside a difference with several blanks
    bool anyPartnersCount = false;  // see ChoiceRound::judge

    // "Which 2 numbers add up to"
    bool sumCardsBelowTotal = true;

    // Equations of three terms
    bool threeTermsFromTwiceStart = true;  // results begin at twice the record's `startRange`
    bool sortsThreeTermCards = false;      // where the record's `choicesRandom` is false
    bool forgetsThreeTerms = false;        // a new level may begin with the last result
};

const CardTraits& cardTraits(PackId pack);

}  // namespace ravoz
