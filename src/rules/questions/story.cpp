#include <array>

#include "rules/questions/dealing.h"

// Word problems: the child finds the result, or the operation that leads to it.
namespace ravoz {

namespace {

struct Told {
    int first = 0, second = 0, result = 0;
};

Dealt<Told> drawTold(QuestionDraw& d, bool adds) {
    const Range results = d.pack.questions.storyResult;
    const Range record = recordRange(d);
    const Range first{std::max(2, record.low), record.high};
    // Where a result may be 0 the story may also take away a single thing.
    const Range second{!adds && results.low == 0 ? std::max(1, record.low) : first.low, first.high};

    // All second numbers that go with a first one.
    auto secondsFor = [&](int a) {
        return overlap(second, adds ? Range{results.low - a, results.high - a}
                                    : Range{a - results.high, a - results.low});
    };
    const auto last = d.memory.storyResult;
    auto bringsBack = [&](int a, int b) { return last && (adds ? a + b : a - b) == *last; };
    std::vector<int> firsts;
    for (int a : numbersIn(first))
        if (!secondsFor(a).empty()) firsts.push_back(a);
    if (firsts.empty()) return unplayable("no story with numbers in " + rangeText(record));
    firsts = preferred(std::move(firsts), [&](int a) {
        const Range seconds = secondsFor(a);
        return seconds.size() > 1 || !bringsBack(a, seconds.low);
    });
    const int a = d.rng.pick(firsts);
    const std::vector<int> seconds =
        preferred(numbersIn(secondsFor(a)), [&](int one) { return !bringsBack(a, one); });
    const int b = d.rng.pick(seconds);
    const Told told{a, b, adds ? a + b : a - b};
    d.memory.storyResult = told.result;
    return told;
}

void replaceAll(std::string& text, std::string_view token, int number) {
    const std::string digits = std::to_string(number);
    for (std::size_t at = text.find(token); at != std::string::npos;
         at = text.find(token, at + digits.size()))
        text.replace(at, token.size(), digits);
}

Dealt<Story> drawStory(QuestionDraw& d, const Told& told, bool adds) {
    const auto& buckets = adds ? d.sets.wordProblemsAddition : d.sets.wordProblemsSubtraction;
    const std::array sizes{std::pair{10, &buckets.num10}, std::pair{25, &buckets.num25},
                           std::pair{50, &buckets.num50}, std::pair{100, &buckets.num100},
                           std::pair{1000, &buckets.num1000}};
    const int size = adds ? told.result : told.first;
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        if (size > sizes[i].first) continue;
        if (sizes[i].second->empty()) break;
        const int number = d.memory.stories[adds][i].drawInTurn(*sizes[i].second, d.rng);
        const auto& stories = adds ? d.sets.wordProblems.addition : d.sets.wordProblems.subtraction;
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
    auto choices = numberChoices(d, cards, told->result, {1, 3, numbers});
    if (!choices) return std::unexpected(choices.error());
    round.choices = std::move(*choices);
    round.lines = linesOf(d, {d.pack.questions.storyLine ? "Solve the word problem." : "", ""});
    round.instruction = speakPhrase("solveTheWordProblem");
    return round;
}

}  // namespace ravoz
