/*
 * Works out what a game says when it starts and which of several recordings is heard. The matching
 * and equation functions build an Instruction, a list of ways to say it with a rule for taking
 * turns; composeInstruction then picks one and moves the counters in InstructionMemory. That
 * memory has to outlive a single game, since the turns for equations and rows run on as long as
 * instructions begin with the same way.
 */
#include "rules/instruction.h"

#include <algorithm>
#include <array>

#include "rules/matching/match_deal.h"

namespace ravoz {

namespace {

using enum PairKind;

// What a matching game of a category says: while its cards lie open, by touch and with a remote,
// and while they lie face down.
struct MatchingVoice {
    PairKind pairs;
    const char *open, *openRemote, *memory;
};

constexpr auto kFindShapes = "findTheMatchingShapes", kFindColors = "findTheMatchingColors";
constexpr auto kFindItems = "findTheMatchingItems", kMatchNumbers = "matchTheNumberCards";
constexpr auto kMatchDots = "findTheCardsWithTheSameNumberOfDots";
constexpr auto kMatchGroups = "matchPictureCardsThatHaveTheSameNumberOfItems";

// Rows are found by their kind and not by position, so their order is free. Each PairKind has a
// row; a kind without one would leave the game silent unless a card is asked for by name.
constexpr std::array kMatchingVoices{
    MatchingVoice{NumbersToNumbers, kMatchNumbers, kMatchNumbers, kMatchNumbers},
    MatchingVoice{GroupsToGroups, kMatchGroups, kMatchGroups, kMatchGroups},
    MatchingVoice{DotsToDots, kMatchDots, kMatchDots, kMatchDots},
    MatchingVoice{NumbersToDots, "touchANumberThenDots", "pickANumberThenDots",
                  "findTheNumberAndItsDots"},
    MatchingVoice{NumbersToGroups, "touchANumberThenItems", "pickANumberThenACard",
                  "findTheNumberAndItsItems"},
    MatchingVoice{ShapeToShape, kFindShapes, kFindShapes, kFindShapes},
    MatchingVoice{ShapeToShapeItem, "touchAShapeThenAnotherCard", "pickAShapeThenAnotherCard",
                  kFindShapes},
    MatchingVoice{ShapeItemToShapeItem, kFindShapes, kFindShapes, kFindShapes},
    MatchingVoice{ColorToColor, kFindColors, kFindColors, kFindColors},
    MatchingVoice{ColorToColorItem, "touchAColorThenAnotherCard", "pickAColorThenAnotherCard",
                  kFindColors},
    MatchingVoice{ColorItemToColorItem, "touchAColorItemThenAnotherCard",
                  "pickAColorThenAnotherCard", kFindColors},
    MatchingVoice{ColorToWord, "touchAColorThenItsName", "pickAColorThenItsName",
                  "findTheColorAndItsName"},
    MatchingVoice{ColorItemToWord, "touchAnItemThenItsColor", "pickAnItemThenItsColor",
                  "findTheItemAndItsColor"},
    MatchingVoice{Pictures, kFindItems, kFindItems, kFindItems},
    MatchingVoice{NumbersToEquations, "touchAnEquationThenTheCardWithTheAnswer", "pickAnEquation",
                  "matchEquationsToTheirAnswer"},
};

// "Now touch the red cards."
Speech promptSpeech(PairKind category, const MatchPrompt& asked, bool faceUp, bool touch) {
    // Face-down cards come first in the choice, so `touch` counts only while the cards lie open.
    const Speech opening = !faceUp ? speakPhrase(asked.first ? "findThe" : "nowFindThe")
                           : touch ? speakPhrase(asked.first ? "touchThe" : "nowTouchThe")
                                   : speakPhrase(asked.first ? "pickThe" : "nowPickThe");
    const Speech name = opening + speakWord(asked.word);
    // In these three kinds the color gets a noun, "red, cards" or "red, items"; the others end
    // with the word itself, as in "findThe, stars".
    if (category == ColorToColor) return name + speakPhrase("cards");
    const bool items = category == ColorToColorItem || category == ColorItemToColorItem;
    return items ? name + speakPhrase("items") : name;
}

}  // namespace

Speech composeInstruction(const Instruction& instruction, bool replay, InstructionMemory& memory,
                          Rng& rng) {
    using Turns = Instruction::Turns;
    const auto& ways = instruction.ways;
    if (ways.empty()) return {};

    // The counter is wrapped before use as well as after, because `odd` may have been left by an
    // instruction with more ways: a 3 left over with two ways reads way 1 and stores 0.
    auto nextOf = [&](int& next) -> const Speech& {
        const Speech& way = ways[std::size_t(next) % ways.size()];
        next = (next + 1) % int(ways.size());
        return way;
    };
    // Stands for Turns::None and for the replays that give the first way without moving a counter.
    Speech speech = ways.front();
    switch (instruction.turns) {
        case Turns::None: break;
        case Turns::Equation:
            // The first way identifies the kind of equation, and another kind starts over at its
            // first way. This comes before the replay test, so a replay of a new kind resets the
            // counter too.
            if (memory.lastEquation != ways.front()) memory.equation = 0;
            memory.lastEquation = ways.front();
            if (!replay) speech = nextOf(memory.equation);
            break;
        case Turns::Row:
            if (memory.lastRow != ways.front()) memory.row = 0;
            memory.lastRow = ways.front();
            if (!replay) speech = nextOf(memory.row);
            break;
        case Turns::Odd: speech = nextOf(memory.odd); break;
        case Turns::Random: speech = rng.pick(ways); break;
    }
    for (SpeechStep& step : speech) step.speaker = SpeechStep::Speaker::Instruction;
    return speech;
}

Instruction matchingInstruction(const GameEntry& record, const PackTraits& traits,
                                const MatchPrompt* asked, bool remote) {
    const bool faceUp = record.matching->faceUp;
    const PairKind pairs = record.matching->pairs;
    if (asked) return promptSpeech(pairs, *asked, faceUp, traits.questions.saysTouch && !remote);

    const auto voice = std::ranges::find(kMatchingVoices, pairs, &MatchingVoice::pairs);
    if (voice == kMatchingVoices.end()) return {};
    return speakPhrase(!faceUp ? voice->memory : remote ? voice->openRemote : voice->open);
}

Instruction equationInstruction(const Equation& equation, const QuestionTraits& traits) {
    if (traits.readsEquations) return speakEquation(equation);
    // True when the result is the open number; a result of 0 counts as given. The two first ways
    // have to differ, because composeInstruction tells the kinds apart by them.
    const bool result = !equation.result;
    return {{speakPhrase(result ? "keepItUp" : "solveTheEquation2"),
             speakPhrase(result ? "solveTheEquation" : "whatsMissing"),
             speakPhrase("hereComesAnotherEquation"), speakPhrase("nowTryThisOne")},
            Instruction::Turns::Equation};
}

Lines equationLines(const GameEntry& record, const Equation& equation) {
    return record.question.lines({equation.result ? "What's missing?" : "Solve the equation.", ""});
}

}  // namespace ravoz
