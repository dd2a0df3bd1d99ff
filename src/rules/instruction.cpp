#include "rules/instruction.h"

#include <algorithm>
#include <array>

#include "rules/matching/match_deal.h"

namespace ravoz {

namespace {

// What a matching game of a category says, by touch and with a remote.
struct MatchingVoice {
    std::string_view category;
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
    MatchingVoice{"numbersToNumbers", kMatchNumbers, kMatchNumbers, kMatchNumbers, kMatchNumbers},
    MatchingVoice{"groupsToGroups", kMatchGroups, kMatchGroups, kMatchGroups, kMatchGroups},
    MatchingVoice{"dotsToDots", kMatchDots, kMatchDots, kMatchDots, kMatchDots},
    MatchingVoice{"numbersToDots", kTouchDots, kPickDots, kTouchDots, kPickDots},
    MatchingVoice{"numbersToGroups", kTouchNumber, kPickNumber, kTouchNumber, kPickNumber},
    MatchingVoice{"shapeToShape", kFindShapes, kFindShapes, kFindShapes, kFindShapes},
    MatchingVoice{"shapeToShapeItem", kTouchShape, kPickShape, kTouchShape, kPickShape},
    MatchingVoice{"colorToColor", kFindColors, kFindColors, kFindColors, kFindColors},
    MatchingVoice{"colorToColorItem", kTouchColor, kPickColor, kTouchColor, kPickColor},
    MatchingVoice{"colorItemToColorItem", kTouchItem, kPickColor, kTouchItem, kPickColor},
    MatchingVoice{"colorToWord", kTouchName, kPickName, kTouchName, kPickName},
    MatchingVoice{"colorItemToWord", kTouchItsColor, kPickItsColor, kTouchItsColor, kPickItsColor},
    MatchingVoice{"item", kFindItems, kFindItems, kFindItems, kFindItems},
    MatchingVoice{"numbersToEquations", "touchAnEquationThenTheCardWithTheAnswer", "pickAnEquation",
                  kSolveAll, kSolveAll},
};

// Of the pack that says one thing face up and another face down, where it differs from the above.
constexpr std::array kMatchingVoicesByMode{
    MatchingVoice{"shapeToShape", kTouchShape, kPickShape, kFindShapes, kFindShapes},
    MatchingVoice{"shapeToShapeItem", kTouchShape, kPickShape, kFindShapes, kPickShape},
    MatchingVoice{"shapeItemToShapeItem", kTouchShape, kPickShape, kFindShapes, kPickShape},
    MatchingVoice{"colorToColor", kTouchColor, kPickColor, kFindColors, kFindColors},
    MatchingVoice{"colorToColorItem", kTouchColor, kPickColor, kFindColors, kFindColors},
    MatchingVoice{"colorItemToColorItem", kTouchItem, kPickColor, kFindColors, kFindColors},
};

const char* voiceIn(std::span<const MatchingVoice> voices, std::string_view category, bool faceUp,
                    bool remote) {
    const auto found = std::ranges::find(voices, category, &MatchingVoice::category);
    if (found == voices.end()) return nullptr;
    if (faceUp) return remote ? found->faceUpRemote : found->faceUp;
    return remote ? found->faceDownRemote : found->faceDown;
}

// "Now touch the red cards."
Speech promptSpeech(std::string_view category, const MatchPrompt& asked, bool faceUp, bool touch) {
    const Speech opening = !faceUp ? speakPhrase(asked.first ? "findThe" : "nowFindThe")
                           : touch ? speakPhrase(asked.first ? "touchThe" : "nowTouchThe")
                                   : speakPhrase(asked.first ? "pickThe" : "nowPickThe");
    const Speech name = opening + speakWord(asked.word);
    if (category == "colorToColor") return name + speakPhrase("cards");
    const bool items = category == "colorToColorItem" || category == "colorItemToColorItem";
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
    const bool faceUp = record.matching && record.matching->mode == "showme";
    std::string_view category = record.cards.category;
    if (asked) return promptSpeech(category, *asked, faceUp, traits.questions.saysTouch && !remote);

    const char* file = nullptr;
    if (traits.questions.matchingByMode)
        file = voiceIn(kMatchingVoicesByMode, category, faceUp, remote);
    if (!file && record.question.line1 == "Find the matching shapes!") category = "shapeToShape";
    if (!file && record.question.line1 == "Find the matching colors!") category = "colorToColor";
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
