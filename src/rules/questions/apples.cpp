/*
 * Deals the questions about adding fruit or taking it away. It first lists every pair of shown and
 * target numbers that the record, the layouts and the fruit cards allow, then draws an answer,
 * then a target that gives this answer, and works out the shown number from both. The answer
 * cards, the board and the spoken and written lines follow from that pair. An empty list ends the
 * deal before anything is drawn from it.
 */
#include <algorithm>
#include <cstdlib>
#include <set>

#include "rules/questions/dealing.h"

// "How many more apples do you need to make 7 apples?" and "How many apples do you need to take
// away to leave 2 apples?"
namespace ravoz {

using RareOne = QuestionTraits::RareOne;

namespace {

struct Apples {
    // Adding has `shown` below `target`, taking away has it above; the two are never equal, so the
    // answer is at least 1.
    int shown = 0, target = 0;
    int answer() const { return std::abs(target - shown); }
};

// All questions that the record allows.
std::vector<Apples> openQuestions(const QuestionDraw& d, bool more) {
    const auto [low, high] = recordRange(d);
    // placed() looks up its layout by the number of pictures, so `shown` must stay within 1 and
    // the number of layouts.
    const Range pictures{1, int(d.sets.howManyPositions.size())};
    std::vector<Apples> open;
    // For adding, the record's range binds the target but not what is shown: with 5 to 7, a target
    // of 5 can start from 1 to 4. For taking away it binds both: with 1 to 5, a target of 2 is
    // left from 3, 4 or 5.
    for (int target : numbersIn(more ? Range{std::max(2, low), high} : Range{low, high - 1}))
        for (int shown :
             numbersIn(overlap(more ? Range{1, target - 1} : Range{target + 1, high}, pictures)))
            if (const Apples one{shown, target}; kFruitCards.has(one.answer())) open.push_back(one);
    return open;
}

// The set drops duplicates and sorts, so front and back are the smallest and the largest answer;
// apples() relies on this.
std::vector<int> answersOf(const std::vector<Apples>& questions) {
    std::set<int> answers;
    for (const Apples& one : questions) answers.insert(one.answer());
    return {answers.begin(), answers.end()};
}

// The answer is drawn first, so that a small one is no more likely than others.
Apples drawApples(QuestionDraw& d, bool more, std::vector<Apples> open) {
    Resting<int>& targets = d.memory.appleTargets[more || d.pack.questions.oneAppleMemory ? 0 : 1];
    // Before the first draw `last()` is empty and differs from every target, so nothing is held
    // back.
    if (open.size() > 3)  // fewer would only take turns
        open = preferred(std::move(open), [&](auto& one) { return one.target != targets.last(); });
    std::vector<int> answers = answersOf(open);
    // With three cards this takes at least five different answers: 1 to 5 may lose the 1, but 1 to
    // 4 keeps it.
    if (d.pack.questions.rareOne == RareOne::Answer &&
        std::ssize(answers) > d.record.questions->numChoices + 1 && !d.rng.oneIn(10))
        std::erase(answers, 1);
    // Adding within 1 to 5 can give ten pairs, four with the answer 1 and one with the answer 4.
    // Drawn by pairs, 1 would come four times as often as 4.
    const int answer = d.rng.pick(answers);
    open = preferred(std::move(open), [&](auto& one) { return one.answer() == answer; });
    if (more && d.pack.questions.rareOne == RareOne::Shown && !d.rng.oneIn(100))
        open = preferred(std::move(open), [](auto& one) { return one.shown > 1; });
    // With the answer fixed, each target belongs to one shown number, so the target alone settles
    // the question. For the answer 3, adding up to 7 shows 4, and taking away down to 2 shows 5.
    std::vector<int> possible;
    for (const Apples& one : open) possible.push_back(one.target);
    const int target = targets.draw(possible, d.rng);
    return {more ? target - answer : target + answer, target};
}

}  // namespace

Dealt<QuestionRound> apples(QuestionDraw& d) {
    const auto& sign = d.record.questions->sign;
    // Without a sign, the first question goes either way and later ones alternate.
    const bool more = sign ? sign == Sign::Plus : d.memory.appleWays.draw({0, 1}, d.rng) == 0;
    const std::vector<Apples> open = openQuestions(d, more);
    if (open.empty()) return unplayable("no question about fruit in " + rangeText(recordRange(d)));
    // Taken from the full list, not the narrowed one, so that wrong cards may show any answer the
    // record allows.
    const std::vector<int> answers = answersOf(open);
    const Apples drawn = drawApples(d, more, open);
    const std::string& fruit = drawFruit(d);
    const int answer = drawn.answer();

    QuestionRound round;
    const CardKind category = d.record.cards.category;
    const bool numbers = category == CardKind::Numbers || category == CardKind::NumbersDots;
    const NumberCards cards(d);
    const int reach = recordReach(d, d.record.questions->numChoices);
    std::vector<int> values{answer};
    for (int wrong :
         wrongNumbers(answer, d.record.questions->numChoices - 1,
                      {1, reach, {answers.front(), answers.back()}, kFruitCards}, {}, d.rng))
        values.push_back(wrong);
    for (int value : values)
        round.choices.push_back(numbers ? cards.card(value, value == answer, d.rng)
                                        : fruitCard(fruit, value, value == answer));

    const std::vector<std::string> images(std::size_t(drawn.shown), fruit);
    round.board = Things{58, placed(d, images)};

    const bool isApples = fruit == "apples";
    const std::string one = isApples ? "apple" : "banana";
    const std::string target = std::to_string(drawn.target);
    Speech speech;
    // An adding target is at least 2, so its written line needs no singular; taking away can leave
    // 1.
    if (more) {
        round.lines = {"How many more " + fruit + " do ",
                       "you need to make " + target + " " + fruit + "?"};
        speech = speakPhrase(isApples ? "howManyMoreApples" : "howManyMoreBananas");
    } else {
        round.lines = {
            "How many " + fruit + " do you need ",
            "to take away to leave " + target + " " + (drawn.target == 1 ? one : fruit) + "?"};
        speech = speakPhrase(isApples ? "howManyApplesTakeAway" : "howManyBananasTakeAway");
    }
    round.instruction =
        speech + speakNumber(drawn.target) + speakWord(drawn.target == 1 ? one : fruit);
    return round;
}

}  // namespace ravoz
