/*
 * Turns the parts of a mini-game line into the fields of its GameEntry. The table near the end
 * pairs each code with the function that makes its games and the parts it takes. Codes with
 * several kinds, such as slots and cards, branch on the kind and share the helpers that narrow a
 * range or refuse steps. A mistake is only noted as a reason and stops nothing, so a function
 * returns by itself where it cannot go on.
 */
#include <algorithm>
#include <array>

#include "content/content_file.h"
#include "content/notation/maker.h"
#include "rules/minigames/slot_sets.h"
#include "rules/traits.h"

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
    if (make.parts.code == "basketMore") {  // more than one is right, and some stay outside
        // The count of right things follows from the smallest number of things. With 4-5 it is 2
        // to 3, so one of four stays outside; with 2-3 both bounds come to 1.
        cards.numCorrectMax = std::max(1, cards.startRange - 1);
        cards.numCorrectMin = std::min(2, cards.numCorrectMax);
    }
}

void find(const Maker& make) {
    make.game.gameType = GameType::touchTheNumber;
    const std::string_view rows = make.parts.suffix;
    const auto dash = rows.find('-');
    // For "#20-21" the dash is at 3, which gives 20 and 21. For "#5" there is no dash: npos - 1 is
    // still far longer than the text, so substr takes all that is left, and the last row is the
    // first one.
    const auto first = rows.starts_with('#') ? wholeNumber(rows.substr(1, dash - 1)) : std::nullopt;
    const auto last = dash == rows.npos ? first : wholeNumber(rows.substr(dash + 1));
    if (!first || !last)
        return make.wrong("say which rows of the plan to play: find#5, find#20-21");
    make.game.cards.startRange = *first;
    make.game.cards.endRange = *last;
}

// "puzzle 1-5", "puzzle shape", "puzzle color 1-3".
void puzzle(const Maker& make) {
    make.game.gameType = GameType::puzzle;
    PuzzleOptions& puzzle = make.game.puzzle.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    const std::string& kind = make.parts.kind;
    // A range alone means numbers and leaves the pictures as they start out. With neither a kind
    // nor a range the code runs on to the last branch, which refuses the line.
    if (kind.empty() && make.parts.range) return;
    puzzle.pictures = JigsawOf::Objects;
    if (make.parts.range && kind != "color")
        make.wrong("pictures come in turn, or by puzzle.number=3: no range");
    if (kind == "shape")
        puzzle.pictures = JigsawOf::Shapes;
    else if (kind == "color")
        puzzle.pictures = JigsawOf::Colors;
    else if (kind != "object")
        make.wrong("a puzzle shows a number (puzzle 1-5), an object, a color or a shape");
}

// The slot games draw a run's first number from the record's bounds, so these end where the run
// would leave the line's range.
void narrowToFirstNumber(const Maker& make, int& low, int& high, bool falling) {
    // Four numbers have three steps. By 5 they span 15. With grow each step is one larger than the
    // last, so from 1 they span 3 * 1 + 3 * 2 / 2 = 6.
    const int steps = make.count() - 1, step = make.parts.by.value_or(1);
    const int length = steps * step + (make.parts.grow ? steps * (steps - 1) / 2 : 0);
    if (const int largest = packTraits(make.pack).largestNumber; high > largest)
        make.wrong("this pack ends at " + std::to_string(largest));
    // In 1-20 a span of 15 leaves the first numbers 1 to 5, or 16 to 20 for a run that falls. A
    // range exactly as long as the run leaves one start; a shorter one is refused and its bounds
    // stay as they are.
    if (high - low < length)
        make.wrong(std::to_string(make.count()) + " numbers in steps of " + std::to_string(step) +
                   " don't fit in " + std::to_string(low) + ".." + std::to_string(high));
    else if (falling)
        low += length;
    else
        high -= length;
}

void countsInNoSteps(const Maker& make) {
    if (make.parts.by || make.parts.down || make.parts.grow)
        make.wrong("\"" + make.parts.kind + "\" takes no by, down or grow here");
}

// The slots are a, sign, b, =, c; with no number shown every one of them is filled.
void slotsOfEquation(const Maker& make, const EquationForm& form) {
    if (form.blanks.size() != 3) return make.wrong("an equation in slots has two terms");
    // The type is set after this call, so that puzzleSlots is what stands in the record.
    equation(make, form);
    make.game.gameType = GameType::puzzleSlots;
    PuzzleOptions& puzzle = *make.game.puzzle;
    puzzle.imageSet = "CardsEquation";
    // The terms stand in the odd slots: in a+?=c the blank is term 1, counted from 0, so slot 3 is
    // the one to fill and both bounds name it.
    if (form.numBlanks() == 1)
        for (int i = 0; i < 3; ++i)
            if (form.blanks[i]) puzzle.minSlotNum = puzzle.maxSlotNum = 2 * i + 1;
    if (form.numBlanks() == 2) make.wrong("one blank or all of them");
}

// "next", "gap" and "order".
void slotsOfRun(const Maker& make) {
    const GameParts& parts = make.parts;
    PuzzleOptions& puzzle = *make.game.puzzle;
    QuestionsOptions& run = *make.game.questions;
    run.skip = parts.by.value_or(1);
    run.placeMatch = parts.by;
    run.falling = parts.down;
    run.growing = parts.grow;
    narrowToFirstNumber(make, make.game.cards.startRange, make.game.cards.endRange, parts.down);
    if (parts.kind == "order") {
        puzzle.imageSet = "CardsPutInOrder";
        // Without a step of the line's own, the step is drawn anew; by5 or grow keeps the one set
        // above.
        if (!parts.by && !parts.grow) run.skip = Drawn::EachAnew;
        return;
    }
    const bool next = parts.kind == "next";
    puzzle.imageSet = "Cards";
    // With /4, "next" leaves slot 4 to fill, and "gap" can take a slot from 1 to 4.
    puzzle.minSlotNum = next ? make.count() : 1;
    puzzle.maxSlotNum = make.count();
    run.mayMissAny = !next;
}

// Pieces for slots: "slots digits 20-60 +2", "slots order 1-10 /4", "slots a+?=c 5-10 +2".
void slots(const Maker& make) {
    GameEntry& game = make.game;
    const std::string& kind = make.parts.kind;
    game.gameType = GameType::puzzleSlots;
    PuzzleOptions& puzzle = game.puzzle.emplace();
    puzzle.minRand = make.parts.low();
    puzzle.maxRand = make.parts.high();
    puzzle.incorrectChoices = make.parts.extra.value_or(0);
    game.questions.emplace().numAnswers = make.count();

    const auto form = EquationForm::from(kind);
    const bool isRun = kind == "next" || kind == "gap" || kind == "order";
    // Next, gap and order read by, down and grow in slotsOfRun; the other kinds refuse them.
    // Equations and digits are dealt with before the count is asked for, so they need no /4.
    if (!isRun) countsInNoSteps(make);
    if (form) return slotsOfEquation(make, *form);
    if (kind == "digits") {
        puzzle.imageSet = "Num";
    } else if (!make.parts.count) {
        make.wrong("say how many slots there are, such as /4");
    } else if (isRun) {
        slotsOfRun(make);
    } else if (kind == "shapes") {
        puzzle.imageSet = "Shapes";
    } else if (kind == "run") {
        // A copy, since only the slot set tells whether the slots count on from a first number.
        // With 1-20 /5 it ends at 16.
        int lastStart = puzzle.maxRand;
        narrowToFirstNumber(make, puzzle.minRand, lastStart, false);
        if (slotSet(puzzle, slotTraits(make.pack), false)->task == SlotSet::Task::CountOn)
            puzzle.maxRand = lastStart;
    } else {
        make.wrong("there are no slots for \"" + kind + "\"");
    }
}

// Number cards for slots: "cards run by10 10-100 /6", "cards order 1-20 /5", "cards a+b=c 8-18 +1".
void cardSlots(const Maker& make) {
    GameEntry& game = make.game;
    game.gameType = GameType::cardSlots;
    QuestionsOptions& questions = game.questions.emplace();
    // An equation leaves before the count is asked for: its size is fixed by three terms, and it
    // is the one kind here that takes extra cards.
    if (const auto form = EquationForm::from(make.parts.kind)) {
        if (form->blanks.size() != 3 || form->numBlanks() != 0)
            make.wrong("cards build a whole equation: cards a+b=c");
        countsInNoSteps(make);
        questions.isEquation = true;
        questions.sign = form->sign;
        questions.numExtraChoices = make.parts.extra.value_or(0);
        return;
    }
    if (!make.parts.count) return make.wrong("say how many slots there are, such as /4");
    if (make.parts.extra) make.wrong("only an equation takes extra cards");
    if (make.parts.regroup != Regroup::Either)
        make.wrong("only an equation takes \"regroup\" or \"plain\"");
    questions.minSlotsNum = questions.maxSlotsNum = make.count();
    questions.falling = make.parts.down;
    if (make.parts.kind == "order") {
        questions.randomOrder = true;
        if (make.parts.by) make.wrong("numbers in steps are a run: cards run by5");
    } else if (make.parts.kind == "run") {
        questions.skip = make.parts.by.value_or(1);
        questions.placeMatch = make.parts.by;
        // Also when it counts down, the lowest number is the one that is drawn.
        narrowToFirstNumber(make, game.cards.startRange, game.cards.endRange, false);
    } else {
        make.wrong("cards for what? run, order or an equation");
    }
}

// basketEven and basketMore share a function, which tells them apart by the code itself. The x
// lets find carry its rows in its own word: find#20-21.
constexpr std::array kCodes{
    Code{"touch", touch, "R"},
    Code{"basket", basket, "R"},
    Code{"basketEven", ruleBasket, "RI"},
    Code{"basketMore", ruleBasket, "RI"},
    Code{"bubbles", bubbles, "RN"},
    Code{"find", find, "x"},
    Code{"puzzle", puzzle, "rk"},
    Code{"slots", slots, "Rn+bdgK"},
    Code{"cards", cardSlots, "Rn+bdmK"},
};

}  // namespace

std::span<const Code> miniGameCodes() { return kCodes; }

}  // namespace ravoz
