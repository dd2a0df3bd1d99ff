/*
 * Builds three kinds of number rounds: finding the even or odd card, finding the number that is a
 * step away from another, and filling the gap in a piece of the hundred chart. Each narrows the
 * record's range to what the cards can show, returns an unplayable error if nothing fits, draws
 * the right answer from memory and adds wrong ones. For the step question the answer is drawn
 * first and the start number worked back from it. The chart is built from a drawn start number,
 * and its hidden square gives the answer.
 */
#include <algorithm>
#include <array>
#include <cstdlib>

#include "rules/questions/dealing.h"

// "Which one is even?", "Which one is 10 more than 45?" and "Which number is missing?"
namespace ravoz {

Dealt<QuestionRound> parity(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const CardKind category = d.record.cards.category;
    const bool fruitFits = kFruitCards.has(recordRange(d).high);
    // The coin is tossed only if the category allows both kinds of cards and the fruit cards reach
    // the top of the range. All cards of a round are of one kind.
    const bool fruits = category == CardKind::Fruit ||
                        (category == CardKind::NumbersOrFruit && fruitFits && d.rng.coin());
    const NumberCards cards(d, category == CardKind::NumbersOrFruit ? CardKind::Numbers : category);
    const Range range = overlap(recordRange(d), fruits ? kFruitCards : cards.range());

    std::array<std::vector<int>, 2> numbers;  // even, odd
    for (int n : numbersIn(range)) numbers[std::size_t(n % 2)].push_back(n);
    // Both halves are needed: one gives the right card, the other the wrong ones. A range of a
    // single number ends here.
    if (numbers[0].empty() || numbers[1].empty())
        return unplayable("no even and odd cards in " + rangeText(recordRange(d)));
    // The remainder that the right number leaves when divided by 2: 0 for even, 1 for odd. It is
    // also the index into `numbers`, so 1 - rest is the half with the wrong cards.
    const int rest = d.memory[QuestionKind::Parity].draw(
        options.rule ? std::vector{options.rule == Rule::Odd ? 1 : 0} : std::vector{0, 1}, d.rng);

    const int right = d.memory.parityNumbers.draw(numbers[std::size_t(rest)], d.rng);
    std::vector<int> values =
        drawSome(numbers[std::size_t(1 - rest)], std::size_t(options.numChoices - 1), d.rng);
    values.push_back(right);
    QuestionRound round;
    const std::string& fruit = drawFruit(d);
    for (int value : values)
        round.choices.push_back(fruits ? fruitCard(fruit, value, value == right)
                                       : cards.card(value, value == right, d.rng));
    const bool even = rest == 0;
    const bool ofNumbers = d.pack.questions.evenNumberLine && category == CardKind::Numbers;
    const std::string which = ofNumbers ? "Which number is " : "Which one is ";
    round.lines = linesOf(d, {which + (even ? "even?" : "odd?"), ""});
    round.instruction = speakPhrase(even ? "whichOneIsEven" : "whichOneIsOdd");
    return round;
}

namespace {

// "5 more than 20": the step, negative for "less than", and the number that it starts from.
struct Step {
    int by, from;
    int answer() const { return from + by; }
};

// The answers for which the start number, answer - by, stays in the record's range. With a range
// of 1 to 20 and a step of 5 the answers run from 6 to 25, cut to what `answers` allows; with -5
// they run from -4 to 15, cut likewise.
std::vector<int> answersOf(const QuestionDraw& d, Range answers, int by) {
    const Range range = recordRange(d);
    return numbersIn(overlap(answers, {range.low + by, range.high + by}));
}

Dealt<std::vector<int>> stepSizes(const QuestionsOptions& options) {
    if (options.skip.isNumber()) return std::vector{options.skip.number()};
    if (options.skip.is(Drawn::Random)) return std::vector{2, 4, 5, 10, 20};
    if (options.skip.is(Drawn::InRange)) return numbersIn({options.skipMin, options.skipMax});
    return unplayable("only a row draws each step anew");
}

Dealt<Step> drawStep(QuestionDraw& d, Range answers) {
    const QuestionsOptions& options = *d.record.questions;
    Dealt<std::vector<int>> sizes = stepSizes(options);
    if (!sizes) return std::unexpected(sizes.error());
    // A step of 0 would ask for a number neither more nor less than the start.
    std::erase(*sizes, 0);

    std::vector<int> steps;
    // Each size is tried in both directions, and a direction is kept only if the asked sign allows
    // it and at least one answer is left. The draws below thus never face an empty list.
    for (int size : *sizes)
        for (int by : {size, -size})
            if ((!options.sign || (by > 0) == (options.sign == Sign::Plus)) &&
                !answersOf(d, answers, by).empty())
                steps.push_back(by);
    if (steps.empty()) return unplayable("no answer for a step from " + rangeText(recordRange(d)));
    // The step is picked before the answer, so that a step with many possible answers has no
    // advantage over one with few.
    const int by = d.rng.pick(steps);
    const int answer = d.memory[QuestionKind::WhichIs].draw(answersOf(d, answers, by), d.rng);
    // Worked back from the answer: an answer of 25 with a step of 5 starts from 20, and with a
    // step of -5 from 30.
    return Step{by, answer - by};
}

}  // namespace

Dealt<QuestionRound> whichIs(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const NumberCards cards(d);
    const Dealt<Step> step = drawStep(d, overlap(d.pack.questions.whichIs, cards.range()));
    if (!step) return std::unexpected(step.error());

    const int place = options.placeMatch.value_or(0);
    const int size = std::abs(step->by), wrong = options.numChoices - 1;
    Near near = place > 0 ? Near{place, wrong, cards.range()}
                          : Near{1, recordReach(d, options.numChoices), cards.range()};
    // Keeps the wrong answers within as many steps as there are wrong cards: 3 wrong cards and a
    // step of 5 give a reach of 15 when near.step is 1. The reach set above remains the upper
    // limit.
    if (d.pack.questions.whichIsWithinSteps)
        near.reach = std::clamp(wrong * size / near.step, 1, near.reach);
    near.oneByTen = place == 0;
    QuestionRound round;
    const std::array named{step->from};
    auto choices = numberChoices(d, cards, step->answer(), near, named);
    if (!choices) return std::unexpected(choices.error());
    round.choices = std::move(*choices);

    const bool more = step->by > 0;
    round.lines =
        linesOf(d, {"Which one is " + std::to_string(size) +
                        (more ? " more than " : " less than ") + std::to_string(step->from) + "?",
                    ""});
    round.instruction = speakPhrase("whichOneIs2") + speakNumber(size) +
                        speakPhrase(more ? "moreThan" : "lessThan") + speakNumber(step->from);
    return round;
}

Dealt<QuestionRound> gridNumber(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const int cells = options.imageCount.maybe().value_or(0);
    // An unset count became 0 above and is turned away here with the other sizes that don't make
    // two equal rows.
    if (cells < 4 || cells > 20 || cells % 2 != 0)
        return unplayable("a chart needs an even number of squares, from 4 to 20");
    if (options.rowSkip < 1 || options.columnSkip < 1)
        return unplayable("a chart needs steps of at least 1");
    const NumberCards cards(d, QuestionKind::GridNumber);
    // The distance from the first number to the last. Ten squares with a row step of 1 and a
    // column step of 10 give 4 * 1 + 10 = 14: a chart from 21 ends at 35. The start must lie that
    // far below the top of the range.
    const int last = (cells / 2 - 1) * options.rowSkip + options.columnSkip;
    const Range range = overlap(recordRange(d), cards.range());
    const std::vector<int> inside = numbersIn({range.low, range.high - last});
    if (inside.empty()) return unplayable("the chart does not fit into " + rangeText(range));

    NumberChart chart;
    const int start = d.memory[QuestionKind::GridNumber].draw(inside, d.rng);
    for (int row = 0; row < 2; ++row)
        for (int i = 0; i < cells / 2; ++i)
            chart.numbers.push_back(start + row * options.columnSkip + i * options.rowSkip);
    chart.hidden = std::size_t(d.rng.between(0, cells - 1));
    const int right = chart.numbers[chart.hidden];

    // Numbers that are near but not in the chart, one of them a row away; or so many whole tens or
    // hundreds away.
    const bool byPlace = options.placeMatch.value_or(0) > 0;
    const Near near{byPlace ? *options.placeMatch : options.rowSkip,
                    std::max(3, options.numChoices), cards.range(), cards.range(), chart.numbers};
    std::vector<int> wrong = wrongNumbers(right, options.numChoices - 1, near, {}, d.rng);
    // Works on the list in place, so it has to come before the cards are made from it. With a
    // place to match, the wrong numbers stay as drawn.
    if (!byPlace) missOneByTen(wrong, right, cards.range(), chart.numbers, options.columnSkip);
    QuestionRound round;
    round.choices.push_back(cards.card(right, true, d.rng));
    for (int number : wrong) round.choices.push_back(cards.card(number, false, d.rng));

    // Moved only now, because the wrong numbers are checked against chart.numbers up to here.
    round.board = std::move(chart);
    round.lines = linesOf(d, {"Which number is missing?", ""});
    round.instruction = {
        {speakPhrase("whichNumberIsMissing2"), speakPhrase("whichNumberIsMissing")},
        Instruction::Turns::Random};
    return round;
}

}  // namespace ravoz
