#include "rules/instruction.h"

#include <algorithm>
#include <array>

#include "rules/matching/match_deal.h"

namespace ravoz {

namespace {

using enum PairKind;

// What a matching game of a category says, by touch and with a remote.
struct MatchingVoice {
    PairKind category;
    const char *faceUp, *faceUpRemote;
    const char *faceDown, *faceDownRemote;
};

constexpr auto kTouchShape = "touchAShapeThenAnotherCard", kPickShape = "pickAShapeThenAnotherCard";
constexpr auto kTouchColor = "touchAColorThenAnotherCard", kPickColor = "pickAColorThenAnotherCard";
constexpr auto kTouchItem = "touchAColorItemThenAnotherCard";
constexpr auto kFindShapes = "findTheMatchingShapes", kFindColors = "findTheMatchingColors";
constexpr auto kFindItems = "findTheMatchingItems";
constexpr auto kTouchNumber = "touchANumberThenItems", kPickNumber = "pickANumberThenACard";
constexpr auto kSolveAll = "matchEquationsToTheirAnswer";
constexpr auto kMatchNumbers = "matchTheNumberCards";
constexpr auto kMatchDots = "findTheCardsWithTheSameNumberOfDots";
constexpr auto kTouchDots = "touchANumberThenDots", kPickDots = "pickANumberThenDots";
constexpr auto kTouchName = "touchAColorThenItsName", kPickName = "pickAColorThenItsName";
constexpr auto kTouchItsColor = "touchAnItemThenItsColor", kPickItsColor = "pickAnItemThenItsColor";
constexpr auto kMatchGroups = "matchPictureCardsThatHaveTheSameNumberOfItems";

constexpr std::array kMatchingVoices{
    MatchingVoice{NumbersToNumbers, kMatchNumbers, kMatchNumbers, kMatchNumbers, kMatchNumbers},
    MatchingVoice{GroupsToGroups, kMatchGroups, kMatchGroups, kMatchGroups, kMatchGroups},
    MatchingVoice{DotsToDots, kMatchDots, kMatchDots, kMatchDots, kMatchDots},
    MatchingVoice{NumbersToDots, kTouchDots, kPickDots, kTouchDots, kPickDots},
    MatchingVoice{NumbersToGroups, kTouchNumber, kPickNumber, kTouchNumber, kPickNumber},
    MatchingVoice{ShapeToShape, kFindShapes, kFindShapes, kFindShapes, kFindShapes},
    MatchingVoice{ShapeToShapeItem, kTouchShape, kPickShape, kTouchShape, kPickShape},
    MatchingVoice{ColorToColor, kFindColors, kFindColors, kFindColors, kFindColors},
    MatchingVoice{ColorToColorItem, kTouchColor, kPickColor, kTouchColor, kPickColor},
    MatchingVoice{ColorItemToColorItem, kTouchItem, kPickColor, kTouchItem, kPickColor},
    MatchingVoice{ColorToWord, kTouchName, kPickName, kTouchName, kPickName},
    MatchingVoice{ColorItemToWord, kTouchItsColor, kPickItsColor, kTouchItsColor, kPickItsColor},
    MatchingVoice{Pictures, kFindItems, kFindItems, kFindItems, kFindItems},
    MatchingVoice{NumbersToEquations, "touchAnEquationThenTheCardWithTheAnswer", "pickAnEquation",
                  kSolveAll, kSolveAll},
};

// Of the pack that says one thing face up and another face down, where it differs from the above.
constexpr std::array kMatchingVoicesByMode{
    MatchingVoice{ShapeToShape, kTouchShape, kPickShape, kFindShapes, kFindShapes},
    MatchingVoice{ShapeToShapeItem, kTouchShape, kPickShape, kFindShapes, kPickShape},
    MatchingVoice{ShapeItemToShapeItem, kTouchShape, kPickShape, kFindShapes, kPickShape},
    MatchingVoice{ColorToColor, kTouchColor, kPickColor, kFindColors, kFindColors},
    MatchingVoice{ColorToColorItem, kTouchColor, kPickColor, kFindColors, kFindColors},
    MatchingVoice{ColorItemToColorItem, kTouchItem, kPickColor, kFindColors, kFindColors},
};

const char* voiceIn(std::span<const MatchingVoice> voices, PairKind category, bool faceUp,
                    bool remote) {
    const auto found = std::ranges::find(voices, category, &MatchingVoice::category);
    if (found == voices.end()) return nullptr;
    if (faceUp) return remote ? found->faceUpRemote : found->faceUp;
    return remote ? found->faceDownRemote : found->faceDown;
}

// "Now touch the red cards."
Speech promptSpeech(PairKind category, const MatchPrompt& asked, bool faceUp, bool touch) {
    const Speech opening = !faceUp ? speakPhrase(asked.first ? "findThe" : "nowFindThe")
                           : touch ? speakPhrase(asked.first ? "touchThe" : "nowTouchThe")
                                   : speakPhrase(asked.first ? "pickThe" : "nowPickThe");
    const Speech name = opening + speakWord(asked.word);
    if (category == ColorToColor) return name + speakPhrase("cards");
    const bool items = category == ColorToColorItem || category == ColorItemToColorItem;
    return items ? name + speakPhrase("items") : name;
}

}  // namespace

void InstructionMemory::startGame(const GameEntry& record, int number,
                                  const QuestionTraits& traits) {
    if (traits.equationVoice == QuestionTraits::EquationVoice::InTurnAfterOthersAnew &&
        (number == 1 || record.gameType != GameType::equation))
        equation = 0;
}

Speech composeInstruction(const Instruction& instruction, bool replay, InstructionMemory& memory,
                          Rng& rng) {
    using Turns = Instruction::Turns;
    const auto& ways = instruction.ways;
    if (ways.empty()) return {};

    auto nextOf = [&](int& next) -> const Speech& {
        const Speech& way = ways[std::size_t(next) % ways.size()];
        next = (next + 1) % int(ways.size());
        return way;
    };
    Speech speech = ways.front();
    switch (instruction.turns) {
        case Turns::None: break;
        case Turns::Equation:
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
    PairKind category = record.matching->pairs;
    if (asked) return promptSpeech(category, *asked, faceUp, traits.questions.saysTouch && !remote);

    const char* file = nullptr;
    if (traits.questions.matchingByMode)
        file = voiceIn(kMatchingVoicesByMode, category, faceUp, remote);
    if (!file && record.question.line1 == "Find the matching shapes!") category = ShapeToShape;
    if (!file && record.question.line1 == "Find the matching colors!") category = ColorToColor;
    if (!file) file = voiceIn(kMatchingVoices, category, faceUp, remote);
    return file ? Instruction(speakPhrase(file)) : Instruction();
}

Instruction equationInstruction(const GameEntry& record, const QuestionTraits& traits) {
    if (traits.equationVoice == QuestionTraits::EquationVoice::ByLine)
        return speakPhrase(record.question.line1 == "What's missing?" ? "solveTheEquation2"
                                                                      : "keepItUp");
    return {{speakPhrase("keepItUp"), speakPhrase("solveTheEquation"),
             speakPhrase("solveTheEquation2"), speakPhrase("whatsMissing")},
            Instruction::Turns::Equation};
}

Lines equationLines(const GameEntry& record, const InstructionMemory& memory) {
    if (!record.question.line1.empty()) return {record.question.line1, record.question.line2};
    return {memory.equation < 2 ? "Solve the equation." : "What's missing?", ""};
}

}  // namespace ravoz
