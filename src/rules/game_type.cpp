#include "rules/game_type.h"

#include <algorithm>
#include <utility>

namespace ravoz {

static_assert(std::ranges::is_sorted(kGameTypes, {}, &GameTypeRow::type) &&
              std::to_underlying(kGameTypes.back().type) == kGameTypes.size() - 1);

std::string_view wordOf(GameType type) { return kGameTypes.at(std::to_underlying(type)).word; }

bool packHas(PackId pack, GameType type) {
    using enum GameTypeRow::Packs;
    switch (kGameTypes.at(std::to_underlying(type)).packs) {
        case all: return true;
        case butPreK: return pack != PackId::PreK;
        case youngest: return pack == PackId::PreK || pack == PackId::Kindergarten;
    }
    return false;
}

std::string_view wordOf(QuestionType type) {
    using enum QuestionType;
    switch (type) {
        case none: break;
        case howMany: return "How many";
        case howManyAre: return "How many are";
        case howManyApples: return "How many apples";
        case whichNumberIs: return "Which number is";
        case whichOneHas: return "Which one has";
        case whichItemIs: return "Which item is";
        case whichOneIs: return "Which one is";
        case whichOneIsA: return "Which one is a";
        case whichIsTheSame: return "Which one is the same";
        case whichIsDifferent: return "Which one is different";
        case whatAnimal: return "What animal makes this sound";
        case whichIs: return "Which is";
        case greaterLessEqual: return "Greater Less Equal";
        case whichSignIsMissing: return "Which sign is missing";
        case trueOrFalse: return "TrueOrFalse";
        case whichSentence: return "Which sentence";
        case whichAdditionSentence: return "Which addition sentence";
        case whichNumberIsMissing: return "Which number is missing";
        case wordProblem: return "Word problem";
        case pickEvenOdd: return "PickEvenOdd";
        case allGreaterLessThan: return "AllGreaterLessThan";
        case whichAddUpTo: return "Which 2 numbers add up to";
        case whatComesNext: return "What comes next?";
        case whatsMissing: return "What's missing?";
    }
    return "";
}

}  // namespace ravoz
