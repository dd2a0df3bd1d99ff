/*
 * Deals the questions whose right card has the largest or the smallest value. The direction is
 * settled first, then all cards are made as wrong ones, and markRight picks the right one by
 * comparing their values. The wording comes last because it depends on the direction and on how
 * many cards were really dealt. Numbers and fruit share drawNumbers, while things of different
 * sizes get their rank as their value so that the same marking works.
 */
#include <algorithm>

#include "rules/questions/dealing.h"

// "Which number is greatest?", "Which card has the most items?", "Which one has fewer?" and "Which
// one is bigger?": the right card shows the largest or the smallest value of all.
namespace ravoz {

namespace {

// Whether the largest is asked for: as the record wants it, or else by turns.
bool drawLargest(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    if (options.rule) return options.rule == Rule::Greater;
    // Of two candidates the last one rests, so after a random start largest and smallest
    // alternate.
    return d.memory[options.kind].draw({0, 1}, d.rng) == 1;
}

// So many different numbers near each other.
std::vector<int> drawNumbers(QuestionDraw& d, Range shown) {
    // `shown` is what there are cards for. If it has nothing in common with the record's range,
    // the empty result leaves the caller without cards, and the caller then gives up.
    const Range range = overlap(recordRange(d), shown);
    if (range.empty()) return {};
    const int count = d.record.questions->numChoices;
    // The first number may lie anywhere in the range and the others are picked around it. In a
    // narrow range they can be fewer than asked for.
    const int first = d.rng.between(range.low, range.high);
    std::vector<int> numbers =
        pickNear(first, count - 1, 1, recordReach(d, count), range, {}, d.rng);
    numbers.push_back(first);
    return numbers;
}

// Needs at least one card, since it dereferences what it finds, and different values, since it
// marks a single card: with two equal largest ones the other would count as wrong.
void markRight(std::vector<Choice>& choices, bool largest) {
    const auto [least, most] = std::ranges::minmax_element(choices, {}, &Choice::value);
    (largest ? most : least)->right = true;
}

struct Asked {
    const char *line, *phrase;
};

// Two cards take the comparative and more take the superlative. itemIs uses this, and so does
// numberIs for the pair BiggerSmaller.
Asked askSizes(bool largest, bool ofTwo) {
    if (ofTwo)
        return largest ? Asked{"Which one is bigger?", "whichOneIsBigger"}
                       : Asked{"Which one is smaller?", "whichOneIsSmaller"};
    return largest ? Asked{"Which one is biggest?", "whichOneIsBiggest"}
                   : Asked{"Which one is smallest?", "whichOneIsSmallest"};
}

// Of more than two cards one is the greatest; with two the child compares the pair.
Asked askNumbers(QuestionsOptions::Pair pair, bool largest, bool ofTwo) {
    using enum QuestionsOptions::Pair;
    // FirstLast and MostLeast have one wording for any number of cards; for FirstLast the largest
    // number is the one that comes last. BiggerSmaller leaves the switch for the wording about
    // sizes.
    switch (pair) {
        case FirstLast:
            return largest ? Asked{"Which number comes last?", "whichNumberLast"}
                           : Asked{"Which number comes first?", "whichNumberFirst"};
        case MostLeast:
            return largest ? Asked{"Which card has the most items?", "whichCardMost"}
                           : Asked{"Which card has the least items?", "whichCardLeast"};
        case GreaterLess:
            if (ofTwo)
                return largest ? Asked{"Which number is greater?", "whichNumberIsGreater"}
                               : Asked{"Which number is less?", "whichNumberIsLess"};
            return largest ? Asked{"Which number is greatest?", "whichNumberIsGreatest"}
                           : Asked{"Which number is least?", "whichNumberIsLeast"};
        case BiggerSmaller: break;
    }
    return askSizes(largest, ofTwo);
}

void ask(const QuestionDraw& d, QuestionRound& round, const Asked& asked) {
    round.lines = linesOf(d, {asked.line, ""});
    round.instruction = speakPhrase(asked.phrase);
}

}  // namespace

Dealt<QuestionRound> numberIs(QuestionDraw& d) {
    const bool largest = drawLargest(d);
    // Built for the kind and not just the category, so that a pack's `drawnNumbers` can turn ready
    // pictures off for this question.
    const NumberCards cards(d, QuestionKind::NumberIs);
    QuestionRound round;
    for (int number : drawNumbers(d, cards.range()))
        round.choices.push_back(cards.card(number, false, d.rng));
    // Has to come before markRight, which cannot work on an empty list.
    if (round.choices.empty()) return unplayable("no cards in " + rangeText(recordRange(d)));
    markRight(round.choices, largest);
    // Counts the dealt cards, not `numChoices`: if three were wanted but the range gave two, the
    // line still says "greater" and not "greatest".
    ask(d, round, askNumbers(d.record.questions->pair, largest, round.choices.size() == 2));
    return round;
}

Dealt<QuestionRound> oneHas(QuestionDraw& d) {
    const bool largest = drawLargest(d);
    const std::string& fruit = drawFruit(d);
    QuestionRound round;
    // Bounded by the fruit cards, because fruitCard builds a picture name from the number without
    // checking that there is such a picture.
    for (int number : drawNumbers(d, kFruitCards))
        round.choices.push_back(fruitCard(fruit, number, false));
    if (round.choices.empty()) return unplayable("no fruit in " + rangeText(recordRange(d)));
    markRight(round.choices, largest);
    const bool ofTwo = round.choices.size() == 2;
    ask(d, round,
        ofTwo && largest ? Asked{"Which one has more?", "whichOneHasMore"}
        : ofTwo          ? Asked{"Which one has fewer?", "whichOneHasFewer"}
        : largest        ? Asked{"Which one has the most?", "whichOneHasTheMost"}
                         : Asked{"Which one has the fewest?", "whichOneHasTheFewest"});
    return round;
}

Dealt<QuestionRound> itemIs(QuestionDraw& d) {
    const bool largest = drawLargest(d);
    const auto& things = d.sets.biggerSmaller;
    // Drawing from no candidates is not allowed, so an empty list must stop here.
    if (things.empty()) return unplayable("there are no things of different sizes");
    const std::string& thing = things[std::size_t(
        d.memory.sizes.drawInTurn(numbersIn({0, int(things.size()) - 1}), d.rng))];

    QuestionRound round;
    const int count = d.record.questions->numChoices;
    // The fewer the cards, the closer the smallest may come to full size while neighbours still
    // differ by 0.2. From five cards on, the steps get smaller.
    const double smallest = count == 2 ? 0.8 : count == 3 ? 0.6 : 0.4;
    for (int rank = 0; rank < count; ++rank) {
        // Spreads the sizes evenly up to 1: three cards get 0.6, 0.8 and 1, five get 0.4, 0.55,
        // 0.7, 0.85 and 1. `count` must be at least 2, or this divides by zero.
        const double size = smallest + (1 - smallest) * rank / (count - 1);
        // The value is the rank from 1, which grows with the size, so the card with the largest
        // value is also the biggest thing.
        round.choices.push_back(
            {rank + 1, false, ThingFace{thing, size, d.rng.coin()}, speakWord(thing)});
    }
    markRight(round.choices, largest);
    ask(d, round, askSizes(largest, count == 2));
    return round;
}

}  // namespace ravoz
