#pragma once

#include <array>
#include <string>
#include <vector>

#include "rules/pack_id.h"

namespace ravoz {

// How the number cards, matching games and equation games of one pack differ from those of the
// others. Everything that is not listed here is the same in all five.
struct CardTraits {
    // number cards and voices
    enum class Numbers { Drawn, Pictures };
    Numbers matchingNumbers = Numbers::Drawn;  // number faces in matching games
    Numbers answerNumbers = Numbers::Drawn;    // "numbers" answer cards of equations
    double leadingOneNudge = 0;  // moves the digits of answers like 10 or 152 to the optical middle
    bool digitsGrowWithCard = true;

    // matching
    enum class AskedValue { Never, UnlessClassic, Always };
    AskedValue askedValue = AskedValue::Never;  // show which value is to be picked, refuse others
    int firstLayout = 1, lastCategory = 15;
    struct LayoutStep {
        int layout;
        double across, down;
    };
    std::vector<LayoutStep> layoutSteps;
    int groupSets = 3;               // how many sets groupsToGroups deals from
    bool coinFlipFirstFace = false;  // either face of an item pair may name the target
    bool dropEndings123 = false;     // answers above 10 that end in 1, 2 or 3 are not dealt
    bool easyEquationCards = true;   // equation cards neither carry nor borrow
    bool wiggleSound = false;
    std::vector<int> cardBacks;

    // equations
    enum class FactSource { None, PerLevel, PerRun };
    enum class TermSource { CommonDraw, RangeTable };
    FactSource factSource = FactSource::None;  // equations up to 5 come from lists
    TermSource termSource = TermSource::CommonDraw;
    bool sumMayReachEnd = false;
    bool easyDigits = false;
    bool avoidLastResult = false;
};

const CardTraits& cardTraits(PackId pack);

}  // namespace ravoz
