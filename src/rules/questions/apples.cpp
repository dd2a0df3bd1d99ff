#include <cstdlib>

#include "rules/questions/dealing.h"

// "How many more apples do you need to make 7 apples?" and "How many apples do you need to take
// away to leave 2 apples?"
namespace ravoz {

using RareOne = QuestionTraits::RareOne;

namespace {

struct Apples {
    int shown = 0, target = 0;
    int answer() const { return std::abs(target - shown); }
};

// Games up to 5 come from lists of facts in the pack that has them.
std::optional<Apples> drawFact(QuestionDraw& d, bool more) {
    const Range range = recordRange(d);
    if (!d.pack.questions.appleFacts || range.high > 5) return std::nullopt;
    const auto& sets = d.sets;
    const auto& facts =
        more ? (range.high == 5 ? sets.additionEquations5Apples : sets.additionEquations3Apples)
             : (range.high == 5 ? sets.subtractionEquations5Apples
                                : sets.subtractionEquations3Apples);
    if (facts.empty()) return std::nullopt;
    Resting<int>& memory = more ? d.memory.appleSums : d.memory.appleDifferences;
    const auto fact =
        facts[std::size_t(memory.drawInTurn(numbersIn({0, int(facts.size()) - 1}), d.rng))];
    return Apples{fact.a, more ? fact.a + fact.b : fact.a - fact.b};
}

// What may be shown with a target: all answers have cards, and 1 is rare where it can be avoided.
std::vector<Apples> openDeals(const QuestionDraw& d, bool more, int target, bool rare) {
    const int end = recordRange(d).high, pictures = int(d.sets.howManyPositions.size());
    const Range shown = more ? Range{1, target - 1} : Range{target + 1, end};
    std::vector<Apples> deals;
    for (int n : numbersIn(overlap(shown, {1, pictures})))
        if (kFruitCards.has(Apples{n, target}.answer())) deals.push_back({n, target});
    if (rare) return deals;
    return preferred(std::move(deals), [&](const Apples& apples) {
        switch (d.pack.questions.rareOne) {
            case RareOne::Never: return true;
            case RareOne::Shown:
                if (more) return apples.shown > 1;
                [[fallthrough]];
            case RareOne::Answer: return apples.answer() > 1;
        }
        return true;
    });
}

Dealt<Apples> drawApples(QuestionDraw& d, bool more) {
    if (const auto fact = drawFact(d, more)) return *fact;
    const Range range = recordRange(d);
    const Range targets =
        more ? Range{std::max(2, range.low), range.high} : Range{range.low, range.high - 1};
    std::vector<int> possible;
    for (int target : numbersIn(targets))
        if (!openDeals(d, more, target, true).empty()) possible.push_back(target);
    if (possible.empty()) return unplayable("no question about fruit in " + rangeText(range));

    const bool first = more || d.pack.questions.oneAppleMemory;
    const int target = d.memory.appleTargets[first ? 0 : 1].draw(possible, d.rng);
    const bool shown = more && d.pack.questions.rareOne == RareOne::Shown;
    const std::vector<Apples> deals = openDeals(d, more, target, d.rng.oneIn(shown ? 100 : 10));
    return d.rng.pick(deals);
}

}  // namespace

Dealt<QuestionRound> apples(QuestionDraw& d) {
    const auto& sign = d.record.questions->sign;
    const bool more = sign ? sign == Sign::Plus : d.memory.appleWays.draw({0, 1}, d.rng) == 0;
    const Dealt<Apples> drawn = drawApples(d, more);
    if (!drawn) return std::unexpected(drawn.error());
    const std::string& fruit = drawFruit(d);
    const int answer = drawn->answer();

    QuestionRound round;
    const CardKind category = d.record.cards.category;
    const bool numbers = category == CardKind::Numbers || category == CardKind::NumbersDots;
    const NumberCards cards(d);
    const int reach = recordReach(d, d.record.questions->numChoices);
    std::vector<int> values{answer};
    for (int wrong : wrongNumbers(answer, d.record.questions->numChoices - 1,
                                  {1, reach, kFruitCards, kFruitCards}, {}, d.rng))
        values.push_back(wrong);
    for (int value : values)
        round.choices.push_back(numbers ? cards.card(value, value == answer, d.rng)
                                        : fruitCard(fruit, value, value == answer));

    const std::vector<std::string> images(std::size_t(drawn->shown), fruit);
    round.board = Things{58, placed(d, images)};

    const bool isApples = fruit == "apples";
    const std::string one = isApples ? "apple" : "banana";
    const std::string target = std::to_string(drawn->target);
    Speech speech;
    if (more) {
        round.lines = {"How many more " + fruit + " do ",
                       "you need to make " + target + " " + fruit + "?"};
        speech = speakPhrase(isApples ? "howManyMoreApples" : "howManyMoreBananas");
    } else {
        round.lines = {
            "How many " + fruit + " do you need ",
            "to take away to leave " + target + " " + (drawn->target == 1 ? one : fruit) + "?"};
        speech = speakPhrase(isApples ? "howManyApplesTakeAway" : "howManyBananasTakeAway");
    }
    round.instruction =
        speech + speakNumber(drawn->target) + speakWord(drawn->target == 1 ? one : fruit);
    return round;
}

}  // namespace ravoz
