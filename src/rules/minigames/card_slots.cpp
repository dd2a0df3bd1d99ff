/*
 * Turns a record into slots and the number cards that go into them. dealCardSlots checks the range
 * and hands over to `equation` or to `row`, which gets its numbers either from a free draw or from
 * `run`. Each of them returns a reason instead of a deal when the record can't be played. Limits
 * are tested against the longest row or the smallest total before anything is drawn for them, so
 * that those refusals depend on the record and not on chance. The cards are shuffled last, for
 * both kinds.
 */
#include "rules/minigames/card_slots.h"

#include <algorithm>
#include <string>
#include <vector>

#include "rules/draw.h"

namespace ravoz {

namespace {

constexpr int kMostCards = 10, kHighest = 999;
constexpr int kLowestTotal = 5;  // a smaller one could fall apart into 0 and itself

// From a fifth to four fifths of the total, rounded down: 12 gives 2..9, and 5 gives 1..4. A total
// of 4 would give 0..3 and so allow 0 + 4.
Range firstParts(int total) { return {total / 5, total * 4 / 5}; }

// The three numbers of an equation and up to `extra` more, none of which makes another true
// equation with the others: no sum and no difference of two of them.
std::vector<int> withDistractors(int part, int total, int extra, Rng& rng) {
    std::vector<int> numbers{part, total - part, total};
    for (int drawn = 0; drawn < extra; ++drawn) {
        // No number here exceeds the total, so the largest sum is twice the total and still has
        // its place. The table is made anew for each extra card, because that card brings sums and
        // differences of its own.
        std::vector<bool> banned(std::size_t(2 * total + 1));
        // With 2, 8 and 10 this bans 2, 4, 6, 8 and 10 among the candidates and leaves 1, 3, 5, 7
        // and 9. If 3 is picked, then 1, 5 and 7 go as well, and only 9 is left. Negative
        // differences become 0, which is no candidate anyway.
        for (const int a : numbers)
            for (const int b : numbers)
                for (const int n : {a, a + b, std::max(a - b, 0)}) banned[std::size_t(n)] = true;
        std::vector<int> candidates;
        for (int n = 1; n <= total; ++n)
            if (!banned[std::size_t(n)]) candidates.push_back(n);
        // The list then stays shorter than asked for; leavesDistractors tells by its length.
        if (candidates.empty()) break;
        numbers.push_back(rng.pick(candidates));
    }
    return numbers;
}

// Small totals leave few numbers that fit nowhere. Tried by a chance of its own, so that a record
// is always refused or never.
bool leavesDistractors(int total, int extra) {
    constexpr int kRoomy = 60;
    if (total > kRoomy || extra == 0) return true;
    // The fixed seed gives the same answer for the same total and number of extras, and the
    // caller's random numbers are not used up.
    Rng trial(1);
    return std::ranges::all_of(numbersIn(firstParts(total)), [&](int part) {
        return std::ssize(withDistractors(part, total, extra, trial)) == 3 + extra;
    });
}

Dealt<SlotDeal> equation(const QuestionsOptions& options, Range totals, Regroup regroup, Rng& rng) {
    const int extra = options.numExtraChoices;
    if (totals.low < kLowestTotal) return unplayable("equations of cards start at 5");
    if (3 + extra > kMostCards)
        return unplayable(std::to_string(3 + extra) + " cards, but at most 10");
    // Only the smallest total is tried, as it leaves the fewest numbers to choose from.
    if (!leavesDistractors(totals.low, extra))
        return unplayable("a total of " + std::to_string(totals.low) + " leaves no " +
                          std::to_string(extra) + " extra cards that fit nowhere");

    const bool plus = drawSign(options.sign, rng) == Sign::Plus;
    // The same three numbers serve both signs: a total of 12 with the part 5 is 5 + 7 or 12 - 5.
    const auto calculation = [&](int total, int part) {
        return plus ? Calculation{part, Sign::Plus, total - part}
                    : Calculation{total, Sign::Minus, part};
    };
    // A total whose parts all regroup, or none, gives way to another.
    std::vector<int> open = numbersIn(totals);
    // The totals are tried in random order, each at most once, so the search ends even if none
    // suits.
    rng.shuffle(open);
    for (const int total : open) {
        std::vector<int> parts = numbersIn(firstParts(total));
        std::erase_if(parts, [&](int one) { return !suits(regroup, calculation(total, one)); });
        if (parts.empty()) continue;
        const int part = rng.pick(parts);
        SlotDeal deal = equationSlots(calculation(total, part));
        // Slots 1 and 3 hold the signs, which no card fills.
        deal.slots[1].open = deal.slots[3].open = false;
        for (const int number : withDistractors(part, total, extra, rng))
            deal.pieces.push_back(number);
        return deal;
    }
    return unplayable("no such equation in " + rangeText(totals));
}

Dealt<std::vector<int>> run(const QuestionsOptions& options, Range starts, int count, Rng& rng) {
    const int skip = options.skip.maybe().value_or(0);
    if (skip < 1) return unplayable("a run of cards needs a step of 1 or more");
    // A start has to be a multiple of this. Unset or 0 becomes 1, which admits every start and
    // keeps the remainder below from dividing by zero.
    const int on = std::max(1, options.placeMatch.value_or(0));
    const auto startsOf = [&](int length) {
        std::vector<int> fitting = numbersIn(starts);
        // The number one step after the last card must not pass 999 either: four cards in tens may
        // start at 950 but not at 960.
        std::erase_if(fitting, [&](int n) { return n % on != 0 || n + length * skip > kHighest; });
        return fitting;
    };
    // Asked for the longest run. A shorter one has at least the same starts, so the draw below,
    // with a count no greater, finds one.
    if (startsOf(options.maxSlotsNum).empty())
        return unplayable("no run of " + std::to_string(options.maxSlotsNum) + " in steps of " +
                          std::to_string(skip) + " can start in " + rangeText(starts));
    std::vector<int> numbers{*drawOne(startsOf(count), rng)};
    while (std::ssize(numbers) < count) numbers.push_back(numbers.back() + skip);
    return numbers;
}

Dealt<SlotDeal> row(const QuestionsOptions& options, Range range, Rng& rng) {
    const int most = options.maxSlotsNum;
    if (options.minSlotsNum < 1 || options.minSlotsNum > most || most > kMostCards)
        return unplayable("there are 1 to 10 slots");
    // Drawn numbers are all different, so the range must be enough for the most slots, whatever
    // count comes up.
    if (options.randomOrder && range.size() < most)
        return unplayable(std::to_string(most) + " slots, but only " +
                          std::to_string(range.size()) + " numbers in " + rangeText(range));

    const int count = rng.between(options.minSlotsNum, most);
    Dealt<std::vector<int>> numbers = options.randomOrder
                                          ? drawSome(numbersIn(range), std::size_t(count), rng)
                                          : run(options, range, count, rng);
    if (!numbers) return std::unexpected(numbers.error());
    // "Random order" concerns which numbers are drawn; in the slots they always rise or fall. A
    // run rises already, as its step is at least 1.
    std::ranges::sort(*numbers);
    if (options.falling) std::ranges::reverse(*numbers);
    SlotDeal deal;
    for (const int number : *numbers) {
        deal.slots.push_back({number});
        deal.pieces.push_back(number);
    }
    return deal;
}

}  // namespace

Dealt<SlotDeal> dealCardSlots(const GameEntry& record, Rng& rng) {
    if (!record.questions) return unplayable("it doesn't say what the cards are for");
    const Range range = record.cards.range();
    if (range.empty() || range.low < 0 || range.high > kHighest)
        return unplayable("the cards have numbers from 0 to 999");
    Dealt<SlotDeal> deal = record.questions->isEquation
                               ? equation(*record.questions, range, record.cards.regroup, rng)
                               : row(*record.questions, range, rng);
    if (!deal) return deal;
    // The cards of a row were added in the order of its slots and would otherwise give the answer
    // away.
    rng.shuffle(deal->pieces);
    keepFromFront(*deal, rng);
    return deal;
}

}  // namespace ravoz
