#include <algorithm>
#include <array>

#include "content/content_file.h"
#include "content/notation/maker.h"

namespace ravoz {

namespace {

void touch(const Maker& make) { make.game.gameType = GameType::touchCounting; }
void basket(const Maker& make) { make.game.gameType = GameType::basket; }

void bubbles(const Maker& make) {
    make.game.gameType = GameType::bubbleCounting;
    make.game.cards.groupStartRange = make.game.cards.groupEndRange = make.count();
}

// "basketEven 4-5 in 1-20": 4 or 5 things with numbers from 1 to 20.
void ruleBasket(const Maker& make) {
    make.game.questions.emplace();  // may fix the rule: even or odd, greater or less
    make.game.gameType =
        make.parts.code == "basketEven" ? GameType::basketEvenOdd : GameType::basketGreaterLessThan;
    if (!make.parts.in) return make.wrong("say the numbers on the things: \"in 1-20\"");
    CardOptions& cards = make.game.cards;
    cards.numStartRange = make.parts.in->low;
    cards.numEndRange = make.parts.in->high;
    if (make.parts.code == "basketMore") {  // some things stay outside
        cards.numCorrectMin = 1;
        cards.numCorrectMax = std::max(1, cards.startRange - 1);
    }
}

void find(const Maker& make) {
    make.game.gameType = GameType::touchTheNumber;
    const std::string_view rows = make.parts.suffix;
    const auto dash = rows.find('-');
    const auto first = rows.starts_with('#') ? wholeNumber(rows.substr(1, dash - 1)) : std::nullopt;
    const auto last = dash == rows.npos ? first : wholeNumber(rows.substr(dash + 1));
    if (!first || !last) return make.wrong("say which rows of the plan to play: find#5, find#3-9");
    make.game.cards.startRange = *first;
    make.game.cards.endRange = *last;
}

// "puzzle 1-5", "puzzle shape".
void puzzle(const Maker& make) {
    make.game.gameType = GameType::puzzle;
    PuzzleOptions& puzzle = make.game.puzzle.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    const std::string& kind = make.parts.kind;
    if (kind.empty() && make.parts.range) return;
    puzzle.imageSet = "Objects";
    if (make.parts.range) make.wrong("pictures come in turn, or by puzzle.number=3: no range");
    if (kind == "shape")
        puzzle.typeSet = "Shapes";
    else if (kind == "color")
        puzzle.typeSet = "Color";
    else if (kind != "object")
        make.wrong("a puzzle shows a number (puzzle 1-5), an object, a color or a shape");
}

// Pieces for slots: "slots digits 20-60 +2", "slots order 1-10 /4", "slots a+?=c 5-10 +2".
void slots(const Maker& make) {
    GameEntry& game = make.game;
    const std::string& kind = make.parts.kind;
    game.gameType = GameType::puzzleSlots;
    PuzzleOptions& puzzle = game.puzzle.emplace();
    QuestionsOptions& questions = game.questions.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    puzzle.incorrectChoices = make.parts.extra.value_or(0);
    if (const auto form = EquationForm::from(kind)) {
        if (form->blanks.size() != 3) return make.wrong("an equation in slots has two terms");
        puzzle.imageSet = "CardsEquation";
        equation(make, *form);
        game.gameType = GameType::puzzleSlots;
        // The slots are a, sign, b, =, c; with no number shown every one of them is filled.
        if (form->numBlanks() == 1)
            for (int i = 0; i < 3; ++i)
                if (form->blanks[i]) puzzle.minSlotNum = puzzle.maxSlotNum = 2 * i + 1;
        if (form->numBlanks() == 2) make.wrong("one blank or all of them");
        return;
    }
    if (kind == "digits") {
        puzzle.imageSet = "Num";
        return;
    }
    if (!make.parts.count) return make.wrong("say how many slots there are, such as /4");
    make.slotRun("ascending");
    if (kind == "shapes") {
        puzzle.imageSet = "Shapes";
    } else if (kind == "order") {
        puzzle.imageSet = "CardsPutInOrder";
        questions.skip = NumberOrWord("none");  // another step for every number
        if (make.parts.down) questions.order = "descending";
    } else if (kind == "next" || kind == "gap") {
        puzzle.imageSet = "Cards";
        puzzle.minSlotNum = kind == "next" ? make.count() : 1;
        puzzle.maxSlotNum = make.count();
        questions.questionType1 =
            kind == "next" ? QuestionType::whatComesNext : QuestionType::whatsMissing;
    } else if (kind != "run") {
        make.wrong("there are no slots for \"" + kind + "\"");
    }
}

// Number cards for slots: "cards run by10 10-100 /6", "cards order 1-20 /5", "cards a+b=c 8-18 +1".
void cardSlots(const Maker& make) {
    GameEntry& game = make.game;
    game.gameType = GameType::cardSlots;
    QuestionsOptions& questions = game.questions.emplace();
    questions.numExtraChoices = make.parts.extra.value_or(0);
    if (const auto form = EquationForm::from(make.parts.kind)) {
        if (form->blanks.size() != 3 || form->numBlanks() != 0)
            make.wrong("cards build a whole equation: cards a+b=c");
        questions.isEquation = true;
        questions.sign = form->sign;
        return;
    }
    if (!make.parts.count) return make.wrong("say how many slots there are, such as /4");
    questions.minSlotsNum = questions.maxSlotsNum = make.count();
    questions.skip = make.parts.by.value_or(1);
    questions.ascending = !make.parts.down;
    questions.randomOrder = make.parts.kind == "order";
    if (make.parts.by) questions.placeMatch = *make.parts.by;
    if (make.parts.kind != "order" && make.parts.kind != "run")
        make.wrong("cards for what? run, order or an equation");
}

constexpr std::array kCodes{
    Code{"touch", touch, "R"},
    Code{"basket", basket, "R"},
    Code{"basketEven", ruleBasket, "RI"},
    Code{"basketMore", ruleBasket, "RI"},
    Code{"bubbles", bubbles, "RN"},
    Code{"find", find, "x"},
    Code{"puzzle", puzzle, "rk"},
    Code{"slots", slots, "Rn+bdK"},
    Code{"cards", cardSlots, "Rn+bdK"},
};

}  // namespace

std::span<const Code> miniGameCodes() { return kCodes; }

}  // namespace ravoz
