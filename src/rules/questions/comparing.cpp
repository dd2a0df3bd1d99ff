#include <algorithm>
#include <array>

#include "rules/questions/dealing.h"

// "Which number is greatest?", "Which card has the most items?", "Which one has fewer?" and "Which
// one is bigger?": the right card shows the largest or the smallest value of all.
namespace ravoz {

namespace {

// A pair of words from which a question draws one.
struct Words {
    std::string_view variant;  // of the record
    std::string_view largest, smallest;
};
constexpr std::array kNumberWords{
    Words{"FirstLast", "last", "first"},         Words{"MostLeast", "most", "least"},
    Words{"GreaterLess", "greater", "less"},     Words{"GreaterLess", "greatest", "least"},
    Words{"BiggerSmaller", "bigger", "smaller"},
};
constexpr std::array kFruitWords{Words{"random", "more", "fewer"}};
constexpr std::array kSizeWords{Words{"BiggerSmaller", "bigger", "smaller"}};

struct Comparison {
    std::string word;
    bool largest = false;
    bool ofNumbers = false;  // "Which number is least?", not "Which card has the least items?"
};

Dealt<Comparison> drawComparison(QuestionDraw& d, QuestionKind kind, std::span<const Words> all) {
    const QuestionsOptions& options = *d.record.questions;
    std::optional<Words> words;
    for (const Words& one : all) {
        // Of more than two cards one is the greatest; with two the child compares the pair.
        const bool forTwo = one.largest == "greater";
        if (one.variant == options.questionType2 &&
            (one.variant != "GreaterLess" || forTwo == (options.numChoices <= 2)))
            words = one;
    }
    const bool ofNumbers =
        options.questionType2 == "GreaterLess" || d.record.cards.category == "numbers";
    if (words) {
        const bool largest = d.memory[kind].draw({0, 1}, d.rng) == 1;
        return Comparison{std::string(largest ? words->largest : words->smallest), largest,
                          ofNumbers};
    }
    for (const Words& one : all)
        if (options.questionType2 == one.largest || options.questionType2 == one.smallest)
            return Comparison{options.questionType2, options.questionType2 == one.largest,
                              ofNumbers};
    return unplayable("\"" + std::string(wordOf(options.questionType1)) + "\" does not know \"" +
                      options.questionType2 + "\"");
}

// So many different numbers near each other.
std::vector<int> drawNumbers(QuestionDraw& d, Range shown) {
    const Range range = overlap(recordRange(d), shown);
    if (range.empty()) return {};
    const int count = d.record.questions->numChoices;
    const int first = d.rng.between(range.low, range.high);
    std::vector<int> numbers =
        pickNear(first, count - 1, 1, recordReach(d, count), range, {}, d.rng);
    numbers.push_back(first);
    return numbers;
}

void markRight(std::vector<Choice>& choices, bool largest) {
    const auto [least, most] = std::ranges::minmax_element(choices, {}, &Choice::value);
    (largest ? most : least)->right = true;
}

struct Asked {
    std::string line;
    const char* phrase;
};

Asked askNumbers(const Comparison& comparison, int cards) {
    const std::string& word = comparison.word;
    if (word == "first") return {"Which number comes first?", "whichNumberFirst"};
    if (word == "last") return {"Which number comes last?", "whichNumberLast"};
    if (word == "most") return {"Which card has the most items?", "whichCardMost"};
    if (word == "least" && !comparison.ofNumbers)
        return {"Which card has the least items?", "whichCardLeast"};
    if (word == "least") return {"Which number is least?", "whichNumberIsLeast"};
    if (word == "less") return {"Which number is less?", "whichNumberIsLess"};
    if (word == "greater") return {"Which number is greater?", "whichNumberIsGreater"};
    if (word == "greatest") return {"Which number is greatest?", "whichNumberIsGreatest"};
    if (word == "bigger")
        return cards > 2 ? Asked{"Which one is biggest?", "whichOneIsBiggest"}
                         : Asked{"Which one is bigger?", "whichOneIsBigger"};
    return cards > 2 ? Asked{"Which one is smallest?", "whichOneIsSmallest"}
                     : Asked{"Which one is smaller?", "whichOneIsSmaller"};
}

void ask(const QuestionDraw& d, QuestionRound& round, const Comparison& comparison) {
    const Asked asked = askNumbers(comparison, int(round.choices.size()));
    round.lines = linesOf(d, {asked.line, ""});
    round.instruction = speakPhrase(asked.phrase);
}

}  // namespace

Dealt<QuestionRound> numberIs(QuestionDraw& d) {
    const auto comparison = drawComparison(d, QuestionKind::NumberIs, kNumberWords);
    if (!comparison) return std::unexpected(comparison.error());
    const NumberCards cards(d, QuestionKind::NumberIs);
    QuestionRound round;
    for (int number : drawNumbers(d, cards.range()))
        round.choices.push_back(cards.card(number, false, d.rng));
    if (round.choices.empty()) return unplayable("no cards in " + rangeText(recordRange(d)));
    markRight(round.choices, comparison->largest);
    ask(d, round, *comparison);
    return round;
}

Dealt<QuestionRound> oneHas(QuestionDraw& d) {
    const auto comparison = drawComparison(d, QuestionKind::OneHas, kFruitWords);
    if (!comparison) return std::unexpected(comparison.error());
    const std::string& fruit = drawFruit(d);
    QuestionRound round;
    for (int number : drawNumbers(d, kFruitCards))
        round.choices.push_back(fruitCard(fruit, number, false));
    if (round.choices.empty()) return unplayable("no fruit in " + rangeText(recordRange(d)));
    markRight(round.choices, comparison->largest);
    const bool two = round.choices.size() == 2, most = comparison->largest;
    const Asked asked = two && most ? Asked{"Which one has more?", "whichOneHasMore"}
                        : two       ? Asked{"Which one has fewer?", "whichOneHasFewer"}
                        : most      ? Asked{"Which one has the most?", "whichOneHasTheMost"}
                                    : Asked{"Which one has the fewest?", "whichOneHasTheFewest"};
    round.lines = linesOf(d, {asked.line, ""});
    round.instruction = speakPhrase(asked.phrase);
    return round;
}

Dealt<QuestionRound> itemIs(QuestionDraw& d) {
    const auto comparison = drawComparison(d, QuestionKind::ItemIs, kSizeWords);
    if (!comparison) return std::unexpected(comparison.error());
    const auto& things = d.sets.biggerSmaller;
    if (things.empty()) return unplayable("there are no things of different sizes");
    const std::string& thing = things[std::size_t(
        d.memory.sizes.drawInTurn(numbersIn({0, int(things.size()) - 1}), d.rng))];

    QuestionRound round;
    const int count = d.record.questions->numChoices;
    const double smallest = count == 2 ? 0.8 : count == 3 ? 0.6 : 0.4;
    for (int rank = 0; rank < count; ++rank) {
        const double size = smallest + (1 - smallest) * rank / (count - 1);
        round.choices.push_back(
            {rank + 1, false, ThingFace{thing, size, d.rng.coin()}, speakWord(thing)});
    }
    markRight(round.choices, comparison->largest);
    ask(d, round, *comparison);
    return round;
}

}  // namespace ravoz
