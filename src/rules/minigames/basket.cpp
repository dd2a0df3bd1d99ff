/*
 * Deals basket games and judges each thing that is put into the basket. dealBasket() refuses an
 * unplayable record, then draws the count, the rule, the threshold and the numbers in this order,
 * as each draw limits the next. basketLines() and basketInstruction() word the same deal for the
 * eye and the ear, and BasketRound plays it. The counts and thresholds used before belong to the
 * caller, so they carry over from deal to deal.
 */
#include "rules/minigames/basket.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace ravoz {

namespace {

using namespace std::chrono_literals;
using Kind = BasketRule::Kind;
using Walk = BasketTraits::Walk;

constexpr Range kSpoken{1, 999};

const BasketTraits kMost;
const BasketTraits kFirst{.counted = Walk::twoRows, .numbered = Walk::twoRows};
const BasketTraits kKindergarten{
    .afterRuleClap = 300ms,
    .scaleOfThree = 0.6,
    .digitSize = 75,
    .numberSize = 85,
    .handNearer = {"heartCount", "starCount", "raspberry", "basketStrawberry", "watermelon"},
    .counted = Walk::chains,
};

Range numbersOf(const CardOptions& cards) { return {cards.numStartRange, cards.numEndRange}; }
// Two zeros mean that no limits are set; then every thing in the deal fits the rule.
bool allRight(const CardOptions& cards) {
    return cards.numCorrectMin == 0 && cards.numCorrectMax == 0;
}

// The rules that a record allows; none when it names one of the other baskets.
std::vector<Kind> kindsOf(const GameEntry& record) {
    if (record.gameType == GameType::basket) return {Kind::all};
    const bool parity = record.gameType == GameType::basketEvenOdd;
    const Kind one = parity ? Kind::even : Kind::greater, other = parity ? Kind::odd : Kind::less;
    const auto wanted = record.questions ? record.questions->rule : std::nullopt;
    if (!wanted) return {one, other};
    if (wanted == (parity ? Rule::Even : Rule::Greater)) return {one};
    if (wanted == (parity ? Rule::Odd : Rule::Less)) return {other};
    return {};
}

// There are numbers enough for as many right and as many wrong things as may be drawn.
Range thresholdsOf(const CardOptions& cards, Kind kind, int count) {
    // With numbers 1 to 20, 5 things and 2 to 3 right ones, up to 3 are right and up to 3 wrong.
    // "Greater" then takes thresholds 3 to 17: 3 leaves 1, 2, 3 as wrong ones and 17 leaves 18,
    // 19, 20 as right ones. "Less" takes 4 to 18.
    const int right = allRight(cards) ? count : std::min(cards.numCorrectMax, count);
    const int wrong = allRight(cards) ? 0 : count - cards.numCorrectMin;
    // The threshold itself is wrong, and neither the first number nor the last.
    return kind == Kind::greater
               ? Range{cards.numStartRange - 1 + std::max(wrong, 2), cards.numEndRange - right}
               : Range{cards.numStartRange + right, cards.numEndRange + 1 - std::max(wrong, 2)};
}

std::optional<std::string> flawOf(const GameEntry& record) {
    const CardOptions& cards = record.cards;
    const int most = cards.endRange;
    if (cards.startRange < 1 || most > BasketDeal::kMostThings || cards.startRange > most)
        return "there is room for 1 to 10 things";
    // A counting basket makes its own numbers from 1 up, so the checks of the number range don't
    // concern it.
    if (record.gameType == GameType::basket) return {};

    const Range numbers = numbersOf(cards);
    if (kindsOf(record).empty())
        return "this basket takes " + std::string(record.gameType == GameType::basketEvenOdd
                                                      ? "even or odd"
                                                      : "greater or less");
    if (!kSpoken.has(numbers.low) || !kSpoken.has(numbers.high))
        return "things have numbers from 1 to 999";
    const std::string tooFew =
        rangeText(numbers) + " has too few numbers for " + std::to_string(most) + " things";
    // Two neighbouring numbers always include an even and an odd one, so two are needed even for a
    // single thing.
    if (record.gameType == GameType::basketEvenOdd)
        return numbers.size() < std::max(most, 2) ? std::optional(tooFew) : std::nullopt;
    // The largest count needs the most right and wrong numbers, so thresholds that exist for it
    // exist for smaller counts, too. Every allowed kind must pass, since any of them may be drawn.
    for (const Kind kind : kindsOf(record))
        if (thresholdsOf(cards, kind, most).empty()) return tooFew;
    // The minimum is held against the smallest count, or a deal of few things could need more
    // right ones than it has.
    if (!allRight(cards) && (cards.numCorrectMin < 1 ||
                             cards.numCorrectMin > std::min(cards.startRange, cards.numCorrectMax)))
        return "cannot have " + std::to_string(cards.numCorrectMin) + " to " +
               std::to_string(cards.numCorrectMax) + " right things among " +
               std::to_string(cards.startRange);
    return {};
}

// No count comes again until the range is used up, and then not the last two.
int drawCount(Range counts, std::vector<int>& before, Rng& rng) {
    const auto usedUp = [&] { return int(before.size()) >= counts.size(); };
    // With counts 1 to 3 and 2, 1, 3 drawn before, only 1 and 3 are kept and 2 must come next. A
    // range of one or two counts is still used up after this, so all of it is open again.
    if (usedUp() && before.size() > 2) before.erase(before.begin(), before.end() - 2);
    const std::vector<int> open = usedUp() ? numbersIn(counts) : numbersBut(before, counts);
    return before.emplace_back(rng.pick(open));
}

std::vector<int> those(Range range, const BasketRule& rule, bool fitting) {
    std::vector<int> numbers = numbersIn(range);
    std::erase_if(numbers, [&](int number) { return rule.fits(number) != fitting; });
    return numbers;
}

std::vector<int> drawBySide(const CardOptions& cards, const BasketRule& rule, int count, Rng& rng) {
    // flawOf() keeps the minimum within the smallest count, so the lower bound never exceeds the
    // upper one.
    const int right = allRight(cards)
                          ? count
                          : rng.between(cards.numCorrectMin, std::min(cards.numCorrectMax, count));
    std::vector<int> numbers =
        drawSome(those(numbersOf(cards), rule, true), std::size_t(right), rng);
    // The wrong numbers go behind the right ones; dealBasket() shuffles them afterwards.
    for (const int wrong :
         drawSome(those(numbersOf(cards), rule, false), std::size_t(count - right), rng))
        numbers.push_back(wrong);
    return numbers;
}

}  // namespace

const BasketTraits& basketTraits(PackId pack) {
    switch (pack) {
        case PackId::Kindergarten: return kKindergarten;
        case PackId::First: return kFirst;
        case PackId::Starter:
        case PackId::PreK:
        case PackId::Second: break;
    }
    return kMost;
}

bool BasketRule::fits(int number) const {
    switch (kind) {
        case Kind::even: return number % 2 == 0;
        case Kind::odd: return number % 2 != 0;
        case Kind::greater: return number > threshold;
        case Kind::less: return number < threshold;
        case Kind::all: break;
    }
    return true;
}

std::string BasketRule::caption() const {
    if (compares()) return (kind == Kind::greater ? ">" : "<") + std::to_string(threshold);
    return counts() ? "" : kind == Kind::even ? "even" : "odd";
}

Dealt<BasketDeal> dealBasket(const GameEntry& record, BasketMemory& memory,
                             Resting<int>& thresholds, Rng& rng) {
    if (auto flaw = flawOf(record)) return unplayable(std::move(*flaw));
    const CardOptions& cards = record.cards;
    const int count = drawCount({cards.startRange, cards.endRange}, memory.prevBasketItems, rng);
    // The drawn kind is used without a check, because flawOf() has refused records that allow
    // none.
    BasketDeal deal{.rule = {*drawOne(kindsOf(record), rng)}, .asksPolitely = rng.coin()};
    BasketRule& rule = deal.rule;
    // The threshold depends on the count drawn above: more things leave fewer thresholds.
    if (rule.compares())
        rule.threshold = thresholds.draw(numbersIn(thresholdsOf(cards, rule.kind, count)), rng);
    deal.numbers = rule.counts()     ? numbersIn({1, count})
                   : rule.compares() ? drawBySide(cards, rule, count, rng)
                                     : drawHalves(those(numbersOf(cards), rule, true),
                                                  those(numbersOf(cards), rule, false), count, rng);
    // Without this the right numbers of a comparing basket would come first, and counted things
    // would stand in order.
    rng.shuffle(deal.numbers);
    return deal;
}

Lines basketLines(const BasketDeal& deal, const Noun& things, bool remote) {
    const BasketRule& rule = deal.rule;
    if (rule.compares())
        return {rule.kind == Kind::greater ? "Put numbers greater than" : "Put numbers less than",
                std::to_string(rule.threshold) + " into the basket."};
    // The caption is part of the sentence here, so changing it changes this line as well.
    if (!rule.counts()) return {"Put the " + rule.caption() + " numbers into the basket.", ""};
    const std::string what = std::to_string(deal.count()) + " " + things.written(deal.count());
    return {remote ? "Put " + what + " into the basket." : "Drag " + what + " to the basket.", ""};
}

Speech basketInstruction(const BasketDeal& deal, const Noun& things, bool remote) {
    const BasketRule& rule = deal.rule;
    if (rule.compares())
        return speakPhrase(rule.kind == Kind::greater ? "putNumbersGreaterThan"
                                                      : "putNumbersLessThan") +
               speakNumber(rule.threshold) + speakPhrase("intoTheBasket");
    if (!rule.counts())
        return speakPhrase(rule.kind == Kind::even ? "putTheEvenNumbersIntoTheBasket"
                                                   : "putTheOddNumbersIntoTheBasket");
    const Speech what = speakNumber(deal.count()) + things.spoken(deal.count());
    if (remote) return speakPhrase("put1") + what + speakPhrase("intoTheBasket");
    // The polite form is only spoken, and only to players without a remote; the written line stays
    // the same.
    return deal.asksPolitely ? speakPhrase("canYouDrag") + what + speakPhrase("toTheBasket2")
                             : speakPhrase("drag") + what + speakPhrase("toTheBasket");
}

// The size is taken from deal_, as the parameter has been moved from by then.
BasketRound::BasketRound(BasketDeal deal)
    : deal_(std::move(deal)), inBasket_(deal_.numbers.size()) {}

// A thing in the basket no longer fits, so putting it there again is wrong, and put() can use this
// to look for what is left.
bool BasketRound::fits(std::size_t thing) const {
    return !inBasket_[thing] && deal_.rule.fits(deal_.numbers[thing]);
}

BasketRound::Put BasketRound::put(std::size_t thing) {
    if (!fits(thing)) return Put::wrong;
    inBasket_[thing] = true;
    // The game is won once nothing outside fits; wrong things stay where they are. When all things
    // fit, every one has to be in.
    for (std::size_t other = 0; other < inBasket_.size(); ++other)
        if (fits(other)) return Put::taken;
    return Put::won;
}

int BasketRound::taken() const { return int(std::ranges::count(inBasket_, true)); }

}  // namespace ravoz
