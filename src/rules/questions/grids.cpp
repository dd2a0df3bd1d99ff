/*
 * Fills a grid with number cards and marks which of them are right. Each question first settles
 * its numbers inside the range that the record and the cards share, then hands them to layGrid
 * with a test for right ones. pickParity and pickSide let asksFor choose between two opposite
 * rules and drawNumbers mix right with wrong numbers; countInOrder lays a run in which all cards
 * are right and their order counts. Failures travel up as unplayable results, so each step is
 * checked before the next.
 */
#include "rules/questions/dealing.h"

// Counting grids: all cards in order, or all that are even, odd, greater or less.
namespace ravoz {

namespace {

// Cards keep the order of `numbers`. The first number without a card gives up the whole grid, as a
// gap would leave fewer cards than cells.
Dealt<QuestionRound> layGrid(QuestionDraw& d, const NumberCards& cards,
                             const std::vector<int>& numbers, auto isRight) {
    QuestionRound round;
    for (int number : numbers) {
        if (!cards.has(number)) return noCardFor(number, d);
        round.choices.push_back(cards.card(number, isRight(number), d.rng));
    }
    round.across = std::size_t(d.record.counting->rowNum);
    return round;
}

// So many different numbers, about half of them right.
template <class IsRight>
Dealt<std::vector<int>> drawNumbers(QuestionDraw& d, Range range, int count, IsRight isRight) {
    if (range.size() < count)
        return unplayable(std::to_string(count) + " cards, but only " +
                          std::to_string(range.size()) + " numbers in " + rangeText(range));
    // Both lists start as the full range and lose opposite halves, so each number ends up in
    // exactly one of them.
    std::vector<int> right = numbersIn(range), wrong = right;
    std::erase_if(right, [&](int n) { return !isRight(n); });
    std::erase_if(wrong, isRight);
    if (right.empty()) return unplayable("no right card in " + rangeText(range));
    return drawHalves(right, wrong, count, d.rng);
}

int cells(const QuestionDraw& d) {
    return d.record.counting->rowNum * d.record.counting->columnNum;
}

// Whether it is `one` that is asked: as the record wants it, or by chance.
bool asksFor(Rule one, QuestionDraw& d) {
    // The record's rule counts only if the pack allows it. A wanted Odd then answers no to
    // Rule::Even, and pickParity asks for odd numbers.
    const std::optional<Rule>& wanted = d.record.questions->rule;
    return wanted && d.pack.questions.gridRuleFromRecord ? wanted == one : d.rng.coin();
}

}  // namespace

Dealt<QuestionRound> countInOrder(QuestionDraw& d) {
    const CountingOptions& options = *d.record.counting;
    const NumberCards cards(d);
    const int count = cells(d), skip = options.skip;
    // A step of 0 would repeat one number in all cells.
    if (skip < 1) return unplayable("a grid needs a step of at least 1");
    const Range range = overlap(recordRange(d), cards.range());

    // The 0 is never used: without a fixed number, the block below draws the start. A fixed start
    // is not held against the range; layGrid refuses it if a card is missing.
    int start = options.startNum.maybe().value_or(0);
    if (!options.startNum.isNumber()) {
        // The whole run stays inside the range, by preference with a step to spare.
        std::vector<int> starts = numbersIn({range.low, range.high - (count - 1) * skip});
        // Keeps starts that are multiples of `placeMatch`. Anything below 1 counts as 1, which
        // keeps them all and avoids a remainder by zero.
        std::erase_if(starts, [&](int n) { return n % std::max(1, options.placeMatch) != 0; });
        if (starts.empty())
            return unplayable(std::to_string(count) + " cards in steps of " + std::to_string(skip) +
                              " do not fit into " + rangeText(range));
        // For 6 cards in steps of 10 within 1 to 100, starts may go up to 50, but those up to 41
        // are preferred.
        starts =
            preferred(std::move(starts), [&](int n) { return n <= range.high - count * skip + 1; });
        start = d.rng.pick(starts);
    }
    std::vector<int> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(start + i * skip);
    Dealt<QuestionRound> round = layGrid(d, cards, numbers, [](int) { return true; });
    if (!round) return round;
    round->inOrder = true;
    round->lines =
        linesOf(d, {d.remote ? "Pick the numbers in order." : "Touch the numbers in order.", ""});
    round->instruction = speakPhrase(d.remote ? "pickTheNumbersInOrder" : "touchTheNumbersInOrder");
    return round;
}

Dealt<QuestionRound> pickParity(QuestionDraw& d) {
    const NumberCards cards(d);
    const bool even = asksFor(Rule::Even, d);
    auto isRight = [even](int n) { return (n % 2 == 0) == even; };
    // The test that splits the numbers here must be the one that marks the cards below, or the mix
    // and the marks would disagree.
    const auto numbers = drawNumbers(d, overlap(recordRange(d), cards.range()), cells(d), isRight);
    if (!numbers) return std::unexpected(numbers.error());
    Dealt<QuestionRound> round = layGrid(d, cards, *numbers, isRight);
    if (!round) return round;
    round->lines = linesOf(d, {even ? "Pick the even numbers." : "Pick the odd numbers.", ""});
    round->instruction = speakPhrase(even ? "pickTheEvenNumbers" : "pickTheOddNumbers");
    return round;
}

Dealt<QuestionRound> pickSide(QuestionDraw& d) {
    const NumberCards cards(d);
    const bool greater = asksFor(Rule::Greater, d);
    const Range range = overlap(recordRange(d), cards.range());
    // Leaving out both ends guarantees a number on either side of the threshold: 1 to 20 gives 2
    // to 19.
    const Range inner{range.low + 1, range.high - 1};
    if (inner.empty()) return unplayable("no number inside " + rangeText(range));
    const int count = cells(d);
    // From the middle: there are numbers enough on both sides.
    const std::vector<int> thresholds = preferred(numbersIn(inner), [&](int n) {
        // Numbers on the asked side; the threshold itself belongs to the wrong ones.
        const int rightOnes = greater ? range.high - n : n - range.low;
        // Either group should be able to fill about two thirds of the grid. For 12 cards from 1 to
        // 20 that means 8 each, so "greater than" prefers thresholds from 8 to 12.
        return std::min(rightOnes, range.size() - rightOnes) >= count - count / 3;
    });
    const int threshold = d.memory.thresholds.draw(thresholds, d.rng);
    auto isRight = [=](int n) { return greater ? n > threshold : n < threshold; };
    const auto numbers = drawNumbers(d, range, count, isRight);
    if (!numbers) return std::unexpected(numbers.error());
    Dealt<QuestionRound> round = layGrid(d, cards, *numbers, isRight);
    if (!round) return round;
    const std::string side = (greater ? "greater than " : "less than ") + std::to_string(threshold);
    round->lines =
        linesOf(d, {d.pack.questions.shortSideLine ? "Pick the numbers " + side
                                                   : "Pick the numbers that are " + side + ".",
                    ""});
    Speech speech =
        speakPhrase(greater ? "pickTheNumbersThatAreGreaterThan" : "pickTheNumbersThatAreLessThan");
    round->instruction = speech + speakNumber(threshold);
    return round;
}

}  // namespace ravoz
