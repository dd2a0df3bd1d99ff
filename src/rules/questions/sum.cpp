/*
 * Settles what a question about numbers that add up asks for, and words it for the screen and the
 * voice. How many numbers are needed is decided before the total, since three different numbers
 * need a larger one than two. A count or a total fixed in the record replaces the draw. What
 * cannot be played comes back as an error.
 */
#include <algorithm>

#include "rules/questions/dealing.h"

// "Which 2 numbers add up to 12?"
namespace ravoz {

using SumTarget = QuestionTraits::SumTarget;

namespace {

int drawNumbers(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    if (options.numAnswers.isNumber()) return options.numAnswers.number();
    // The coin is tossed only where three numbers are possible; elsewhere the draw uses up no
    // chance.
    const bool three = options.numChoices >= 4 && d.pack.questions.sumsOfThree;
    return three && d.rng.coin() ? 3 : 2;
}

Dealt<int> drawTotal(QuestionDraw& d, int numbers) {
    const QuestionsOptions& options = *d.record.questions;
    const Range range = recordRange(d);
    // A fixed total is taken as it is, past all the rules below.
    if (options.total) return *options.total;
    const SumTarget rule = d.pack.questions.sumTarget;
    // The smallest sums of different numbers from 1 on: 1 + 2 = 3 and 1 + 2 + 3 = 6.
    int low = std::max(range.low, numbers == 3 ? 6 : 3);
    // The smallest number and its successor make the lowest total: from 5 on that is 5 + 6 = 11.
    if (rule == SumTarget::TwiceStart) low = std::max(low, 2 * range.low + 1);
    std::vector<int> totals = numbersIn({low, range.high});
    if (totals.empty()) return unplayable("no total in " + rangeText(range));
    // Without carrying, no three different numbers make 21.
    if (numbers == 3) totals = preferred(std::move(totals), [](int total) { return total != 21; });
    // Only numbers below the total make sense on the cards.
    if (rule == SumTarget::RoomForCards)
        totals =
            preferred(std::move(totals), [&](int total) { return total > options.numChoices; });
    // One time in five the lowest and the highest total are held back in favour of those between
    // them.
    if (rule != SumTarget::TwiceStart && d.rng.oneIn(5))
        totals = preferred(std::move(totals),
                           [&](int total) { return total > low && total < range.high; });
    return d.memory[QuestionKind::Sum].draw(totals, d.rng);
}

}  // namespace

bool asksForSum(const GameEntry& record) {
    // `questions` must be tested before its kind is read.
    return record.gameType == GameType::question && record.questions &&
           record.questions->kind == QuestionKind::Sum;
}

Dealt<SumQuestion> makeSumQuestion(QuestionDraw d) {
    // This check comes first because the helpers read `questions` without testing it.
    if (!asksForSum(d.record)) return unplayable("the record does not ask for a sum");
    d.memory.board.reset();
    const int numbers = drawNumbers(d);
    // A count fixed in the record can be any number, but there are phrases for two and three only.
    if (numbers != 2 && numbers != 3)
        return unplayable(std::to_string(numbers) + " numbers that add up");
    const Dealt<int> total = drawTotal(d, numbers);
    if (!total) return std::unexpected(total.error());

    SumQuestion question{*total, numbers, {}, {}};
    question.lines = linesOf(d, {"Which " + std::to_string(numbers) + " numbers add up to " +
                                     std::to_string(*total) + "?",
                                 ""});
    // The number follows the phrase as a clip of its own. A total above 999 has no words, so the
    // phrase would then stand alone.
    question.instruction =
        speakPhrase(numbers == 2 ? "whichTwoAdd" : "whichThreeAddUpTo") + speakNumber(*total);
    return question;
}

}  // namespace ravoz
