/*
 * Turns a record into one round built around a word problem, such as 8 - 5 told in a few lines.
 * The sign is drawn first, then a result and two numbers that fit it, then a text written for
 * numbers of that size, into which they are filled. The category of the cards decides last whether
 * the child picks an operation or a number. A step that finds nothing playable returns its error,
 * and no round is built.
 */
#include <array>

#include "rules/questions/dealing.h"

// Word problems: the child finds the result, or the operation that leads to it.
namespace ravoz {

namespace {

// When adding, first + second is the result; when taking away, first - second is.
struct Told {
    int first = 0, second = 0, result = 0;
    Range results;  // of all stories that the record allows
};

// The result is drawn first, so that a small one is no more likely than others.
Dealt<Told> drawTold(QuestionDraw& d, bool adds) {
    const Range allowed = d.pack.questions.storyResult;
    const Range record = recordRange(d);
    const Range first{std::max(2, record.low), record.high};
    // Where a result may be 0 the story may also take away a single thing.
    const Range second{!adds && allowed.low == 0 ? std::max(1, record.low) : first.low, first.high};
    // These are the extremes that the two ranges can make. With numbers from 1 to 10 and results
    // from 0, taking away gives 2 - 10 = -8 up to 10 - 1 = 9, and the overlap cuts off what is
    // below 0.
    const Range results =
        overlap(allowed, adds ? Range{first.low + second.low, first.high + second.high}
                              : Range{first.low - second.high, first.high - second.low});
    if (first.empty() || results.empty())
        return unplayable("no story with numbers in " + rangeText(record));

    const int result = *drawFresh(numbersIn(results), d.memory.storyResult, d.rng);
    // Only first numbers whose partner stays in its own range: for a sum of 13 with numbers up to
    // 10, the first must be at least 3. Every result drawn above has such a pair, so `between` is
    // not given an empty range.
    const Range firsts = overlap(first, adds ? Range{result - second.high, result - second.low}
                                             : Range{result + second.low, result + second.high});
    const int a = d.rng.between(firsts.low, firsts.high);
    return Told{a, adds ? result - a : a - result, result, results};
}

void replaceAll(std::string& text, std::string_view token, int number) {
    const std::string digits = std::to_string(number);
    // The search goes on behind the digits just written, so they are not read again.
    for (std::size_t at = text.find(token); at != std::string::npos;
         at = text.find(token, at + digits.size()))
        text.replace(at, token.size(), digits);
}

Dealt<Story> drawStory(QuestionDraw& d, const Told& told, bool adds) {
    const auto& buckets = adds ? d.sets.wordProblemsAddition : d.sets.wordProblemsSubtraction;
    // The limits must rise, as the first one that fits is taken. The index also picks the memory
    // of the stories already told.
    const std::array sizes{std::pair{10, &buckets.num10}, std::pair{25, &buckets.num25},
                           std::pair{50, &buckets.num50}, std::pair{100, &buckets.num100},
                           std::pair{1000, &buckets.num1000}};
    // The sum, or the number that is taken from, picks the list: 18 - 5 goes by 18 and so into the
    // list up to 25.
    const int size = adds ? told.result : told.first;
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        if (size > sizes[i].first) continue;
        // A larger list does not stand in for an empty one: the round is unplayable then, as it is
        // above 1000.
        if (sizes[i].second->empty()) break;
        const int number = d.memory.stories[adds][i].drawInTurn(*sizes[i].second, d.rng);
        const auto& stories = adds ? d.sets.wordProblems.addition : d.sets.wordProblems.subtraction;
        // Stories are numbered from 1. The text is copied, because the set must keep its
        // placeholders for the next time.
        Story story{stories.at(std::size_t(number) - 1)};
        for (std::string& line : story.lines) {
            replaceAll(line, "firstNum", told.first);
            replaceAll(line, "secondNum", told.second);
        }
        return story;
    }
    return unplayable("no story about " + std::to_string(size));
}

}  // namespace

Dealt<QuestionRound> story(QuestionDraw& d) {
    const CardKind category = d.record.cards.category;
    if (category != CardKind::Numbers && category != CardKind::Operations)
        return unplayable("\"Word problem\" has no cards \"" + std::string(wordOf(category)) +
                          "\"");
    const bool adds = drawSign(d.record.questions->sign, d.rng) == Sign::Plus;
    const Dealt<Told> told = drawTold(d, adds);
    if (!told) return std::unexpected(told.error());
    Dealt<Story> text = drawStory(d, *told, adds);
    if (!text) return std::unexpected(text.error());

    QuestionRound round;
    round.board = std::move(*text);
    // The operation is the answer here, so `adds` and `!adds` make just one of the two cards
    // right, and no number cards are dealt.
    if (category == CardKind::Operations) {
        round.choices = {{1, adds, PictureFace{"addCard"}, speakWord("add")},
                         {0, !adds, PictureFace{"subtractCard"}, speakWord("subtract")}};
        round.lines = linesOf(d, {"Which operation would you use", "to solve this problem?"});
        round.instruction = speakPhrase("whatOperationWouldYouUse");
        return round;
    }
    const Range numbers{1,
                        std::min(d.pack.questions.storyResult.high, d.pack.questions.numbers.high)};
    const NumberCards cards(d, QuestionKind::Story);
    auto choices =
        numberChoices(d, cards, told->result,
                      {.reach = 3, .bounds = overlap(numbers, told->results), .oneByTen = true});
    if (!choices) return std::unexpected(choices.error());
    round.choices = std::move(*choices);
    // Without a printed line the task is still spoken.
    round.lines = linesOf(d, {d.pack.questions.storyLine ? "Solve the word problem." : "", ""});
    round.instruction = speakPhrase("solveTheWordProblem");
    return round;
}

}  // namespace ravoz
