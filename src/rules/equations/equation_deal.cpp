/*
 * Deals equation games and questions for sums from a game's record, or gives the reason why one
 * can't be played. The entry functions check the options and the number of cards, then let a
 * short-lived dealer work. It finds numbers that make a true equation, leaves the blanks open,
 * puts wrong values beside the right ones and draws a face and speech for each card. What was
 * dealt goes into an `EquationMemory` that outlives the dealer, so that later games can avoid it;
 * `startLevel` clears parts of it.
 */
#include "rules/equations/equation_deal.h"

#include <algorithm>
#include <array>
#include <utility>

#include "rules/answer_row.h"

namespace ravoz {

namespace {

std::string inRange(Range range) { return " in " + rangeText(range); }

// Deals one game. It lives only while one of the functions below runs.
class Dealer {
public:
    // What is passed in is kept by reference and must outlive the dealer. `upwards` puts a range
    // given backwards in order, so the code below can count on its lower end.
    Dealer(const GameEntry& record, const PackTraits& traits, const ImageSets& sets,
           EquationMemory& memory, Rng& rng)
        : record_(record),
          traits_(traits.cards),
          sets_(sets),
          memory_(memory),
          rng_(rng),
          faces_(record.cards.category, traits.cards, sets),
          range_(upwards(record.cards.range())) {}

    Dealt<EquationDeal> twoTerms();
    Dealt<EquationDeal> threeTerms();
    Dealt<EquationDeal> sum(int total, int numbers);

private:
    // A two-term equation without blanks.
    struct Solved {
        Calculation calculation;
        bool fact = false;  // from a list
    };

    std::optional<Solved> drawFact(Sign sign, const std::vector<int>& blanks);
    std::optional<Solved> drawSolved(Sign sign, const std::vector<int>& blanks);
    bool fits(const Calculation& calculation, const std::vector<int>& blanks) const;
    bool partsInRange(const Calculation& calculation, const std::vector<int>& blanks) const;

    // The values in `range` for which there is a card. Where they are fewer than `wanted`, lower
    // and then higher ones join them.
    std::vector<int> cardsIn(Range range, int wanted = 0) const;
    std::vector<int> near(int right, int others, int step, int reach, Range bounds);
    std::vector<AnswerCard> cards(std::vector<int> values, bool shuffled = true);
    int highestNear(int right) const {
        return right <= traits_.largestDistractor ? traits_.largestDistractor : 999;
    }

    const GameEntry& record_;
    const CardTraits& traits_;
    const ImageSets& sets_;
    EquationMemory& memory_;
    Rng& rng_;
    AnswerFaces faces_;
    Range range_;
};

int valueAt(const Calculation& calculation, int place) {
    return place == 0 ? calculation.first : place == 1 ? calculation.second : calculation.result();
}

// The number that a difference is taken from, or that a sum comes to.
int totalOf(const Calculation& calculation) {
    return calculation.sign == Sign::Minus ? calculation.first : calculation.result();
}

// The values come in ascending order, which `drawSum` and `threeTerms` rely on when they take the
// first and last as bounds. With cards for all numbers, 4 to 6 and 5 wanted gives 2 to 6.
std::vector<int> Dealer::cardsIn(Range range, int wanted) const {
    std::vector<int> values;
    for (int value : numbersIn(range))
        if (faces_.has(value)) values.push_back(value);
    for (int value = range.low - 1; value >= 1 && std::ssize(values) < wanted; --value)
        if (faces_.has(value)) values.insert(values.begin(), value);
    for (int value = range.high + 1; faces_.has(value) && std::ssize(values) < wanted; ++value)
        values.push_back(value);
    return values;
}

std::vector<int> Dealer::near(int right, int others, int step, int reach, Range bounds) {
    while (!bounds.empty() && !faces_.has(bounds.low)) ++bounds.low;
    while (!bounds.empty() && !faces_.has(bounds.high)) --bounds.high;
    std::vector<int> wrong = pickNear(right, others, step, reach, bounds, {}, rng_);
    if (step > 1 || wrong.empty()) return wrong;
    // Where ten more would leave the bounds, one of them has to lie below.
    if (right > 10 && right + 10 > bounds.high && std::ranges::min(wrong) > right)
        wrong.front() = right - 10;
    // The lower bound is 1, so ten less may lie below `bounds`. With 18 right, an upper bound of
    // 20 and 19 and 20 drawn, 8 has already replaced the first one here.
    missOneByTen(wrong, right, {1, bounds.high}, {});
    return wrong;
}

std::vector<AnswerCard> Dealer::cards(std::vector<int> values, bool shuffled) {
    if (shuffled)
        rng_.shuffle(values);
    else
        std::ranges::sort(values);
    std::vector<AnswerCard> cards;
    for (int value : values) {
        Face face = faces_.draw(value, rng_);
        // Spoken from the very face drawn, and before that face is moved into the card.
        Speech speech = faces_.speech(value, face);
        cards.push_back({value, std::move(face), std::move(speech)});
    }
    return cards;
}

// Whether the blanks can be filled with cards, each with one of its own.
bool Dealer::fits(const Calculation& calculation, const std::vector<int>& blanks) const {
    std::vector<int> values;
    for (int place : blanks) {
        const int value = valueAt(calculation, place);
        // Two blanks can't share a card: 3 + 3 = 6 doesn't fit where both threes are blank, but
        // may where only one is.
        if (!faces_.has(value) || contains(values, value)) return false;
        values.push_back(value);
    }
    return true;
}

std::optional<Dealer::Solved> Dealer::drawFact(Sign sign, const std::vector<int>& blanks) {
    using Facts = CardTraits::Facts;
    if (traits_.facts == Facts::None || range_.high > 5) return std::nullopt;

    struct List {
        const char* name;
        const std::vector<ImageSets::Pair>& pairs;
    };
    const bool plus = sign == Sign::Plus;
    // By run, the range alone decides, whatever the sign: 3 to 5 takes "3-5", 2 to 5 takes "1-5".
    // Otherwise the sign counts, and an upper end other than 5 takes a list for 3.
    const List list =
        traits_.facts == Facts::ByRun ? range_.high <= 3  ? List{"1-3", sets_.oneToThreeEquations}
                                        : range_.low == 3 ? List{"3-5", sets_.threeToFiveEquations}
                                                          : List{"1-5", sets_.oneToFiveEquations}
        : range_.high == 5
            ? plus ? List{"+5", sets_.additionEquations5} : List{"-5", sets_.subtractionEquations5}
        : plus ? List{"+3", sets_.additionEquations3}
               : List{"-3", sets_.subtractionEquations3};
    // The cycle stays in the memory under the name of its list. `try_emplace` leaves one that is
    // there untouched, so the next game goes on where the last one stopped.
    Cycle<ImageSets::Pair>& cycle =
        memory_.facts.try_emplace(list.name, Cycle(list.pairs)).first->second;

    // The lists share facts, and 1 + 2 and 2 + 1 give the same difference.
    for (std::size_t i = 0; i < cycle.size(); ++i) {
        // As many draws as pairs, in the order of the first round, look at each pair once wherever
        // the cycle stands. A pair that doesn't fit is used up and waits for its next turn.
        const ImageSets::Pair& pair = cycle.nextInSameOrder(rng_);
        Calculation calculation{pair.a, sign, pair.b};
        if (!plus && pair.b > pair.a) std::swap(calculation.first, calculation.second);
        if (!fits(calculation, blanks) || !suits(record_.cards.regroup, calculation) ||
            calculation == memory_.fact)
            continue;
        memory_.fact = calculation;
        return Solved{calculation, true};
    }
    return std::nullopt;
}

// Whether both parts of the total lie in the record's range, too. Where the result is to be found,
// the second number is one to count on or back by.
bool Dealer::partsInRange(const Calculation& calculation, const std::vector<int>& blanks) const {
    // With 5 as the lower end, 12 - 4 = 8 is out while the 4 or the 12 is blank, since 4 is below
    // 5. With only the 8 blank it passes, as 4 is at most 10 and 8 at least 5.
    const int result = calculation.result();
    if (blanks == std::vector{2})
        return calculation.second <= (calculation.sign == Sign::Plus ? 9 : 10) &&
               result >= range_.low;
    const int other = calculation.sign == Sign::Plus ? calculation.first : result;
    return calculation.second >= range_.low && other >= range_.low;
}

// Draws the total from the record's range, then its parts. What was asked last comes again, and
// then what the pack would rather leave out, only if nothing else is left.
std::optional<Dealer::Solved> Dealer::drawSolved(Sign sign, const std::vector<int>& blanks) {
    const bool plus = sign == Sign::Plus;
    // False only where the result is blank along with another place, so that the numbers shown
    // don't fix it. `twoTerms` stores the result under the same condition; the two must agree.
    const bool resultKnown = !contains(blanks, 2) || blanks.size() == 1;
    const std::optional<int>& last = plus ? memory_.sum : memory_.difference;

    auto repeats = [&](const Calculation& way) {
        return totalOf(way) == last ||
               (traits_.newResults && resultKnown && way.result() == memory_.result);
    };
    auto unwanted = [&](const Calculation& way) {
        const bool doubles = plus && way.first == way.second && blanks == std::vector{2};
        return doubles || (traits_.partsFromStart && !partsInRange(way, blanks));
    };
    struct Rules {
        bool fresh, wanted;
    };
    // The third pass asks for fresh ones again: once unwanted ways are let in, there may be some
    // that don't repeat.
    for (const Rules& rules :
         {Rules{true, true}, Rules{false, true}, Rules{true, false}, Rules{false, false}}) {
        // Totals begin at 3 unless the range ends before that: 1 to 10 gives 3 to 10, 1 to 2 gives
        // only 2, and 7 to 10 stays.
        std::vector<int> totals =
            numbersIn({std::min(std::max(3, range_.low), range_.high), range_.high});
        rng_.shuffle(totals);
        // The first total with a way left is taken, so a large total, which has more ways, is no
        // likelier than a small one.
        for (int total : totals) {
            std::vector<Calculation> ways, waysWithOne;
            for (int part = 1; part < total; ++part) {
                const Calculation way{plus ? part : total, sign, plus ? total - part : part};
                if (!fits(way, blanks) || !suits(record_.cards.regroup, way) ||
                    (rules.fresh && repeats(way)) || (rules.wanted && unwanted(way)))
                    continue;
                (part == 1 || part == total - 1 ? waysWithOne : ways).push_back(way);
            }
            // To add or take away 1 is too easy, and comes only once in a hundred games.
            if (ways.empty() || total <= 4 || rng_.oneIn(100))
                ways.insert(ways.end(), waysWithOne.begin(), waysWithOne.end());
            if (!ways.empty()) return Solved{rng_.pick(ways)};
        }
    }
    return std::nullopt;
}

// Leaves out of `pool` what makes another equation with two of `solution`, as long as `wanted`
// stay: beside 2, 5 and 7 a 3 gives 2 + 3 = 5, and the 5 of 2 + 5 would have to wait for it.
void leaveOneEquation(std::vector<int>& pool, const std::vector<int>& solution, int wanted) {
    // A value goes if it makes one of the solution together with another, or is the sum of two
    // different ones. Beside 2, 5 and 7, 9 goes as 2 + 7, but 4 stays, since 2 + 2 would need the
    // 2 twice.
    std::vector<int> harmless = pool;
    std::erase_if(harmless, [&](int value) {
        return std::ranges::any_of(solution, [&](int one) {
            return contains(solution, one - value) ||
                   (value != 2 * one && contains(solution, value - one));
        });
    });
    // All or nothing: with too few harmless values the pool stays whole.
    if (std::ssize(harmless) >= wanted) pool = std::move(harmless);
}

Dealt<EquationDeal> Dealer::twoTerms() {
    const EquationsOptions& options = *record_.equations;
    const Sign sign = drawSign(options.sign, rng_);
    std::vector<int> blanks;
    for (auto [blank, place] : {std::pair{options.choiceOneBlank, 0},
                                {options.choiceTwoBlank, 1},
                                {options.answerBlank, 2}})
        if (blank) blanks.push_back(place);
    if (blanks.empty()) return unplayable("an equation without a blank");

    std::optional<Solved> solved = drawFact(sign, blanks);
    if (!solved) solved = drawSolved(sign, blanks);
    if (!solved) return unplayable("no equation" + inRange(range_));
    const Calculation& calculation = solved->calculation;

    EquationDeal deal;
    deal.equation = {sign, {calculation.first, calculation.second}, calculation.result()};
    std::vector<int> values;
    for (int place : blanks) {
        values.push_back(valueAt(calculation, place));
        deal.equation.at(place).reset();
    }

    const int others = options.numChoices - static_cast<int>(values.size());
    if (blanks.size() == 1) {
        const int step = options.placeMatch.value_or(0);
        const int reach = step > 0 ? others : record_.cards.answerRange.value_or(others);
        // The lists of facts hold 5 - 5, so 0 is an answer among others.
        const int lowest = solved->fact && traits_.facts == CardTraits::Facts::ByLevel ? 0 : 1;
        // In 3 + _ = 7 with 4 choices the cards go up to 7. In 1 + _ = 3 with 5 choices they go up
        // to 5, or there would be too few numbers for the cards. Where the total itself is asked,
        // this first bound stays.
        int highest = highestNear(values[0]);
        // No part is larger than its whole.
        if (const int total = totalOf(calculation); values[0] < total)
            highest = std::max(total, options.numChoices);
        for (int value : near(values[0], others, step, reach, {lowest, highest}))
            values.push_back(value);
    } else {
        const int lowest = traits_.partsFromStart ? range_.low
                           : sign == Sign::Minus  ? traits_.differenceCardsFrom
                                                  : 1;
        std::vector<int> pool = cardsIn({lowest, range_.high}, options.numChoices);
        std::erase_if(pool, [&](int value) { return contains(values, value); });
        if (blanks.size() == 3) leaveOneEquation(pool, values, others);
        for (int value : drawSome(pool, std::size_t(std::max(0, others)), rng_))
            values.push_back(value);
    }
    if (values.size() < 2 && options.numChoices > 1)
        return unplayable("no card beside the right one");

    // Past the last refusal, so a total that was never dealt isn't remembered.
    const int total = totalOf(calculation);
    // Facts have a memory of their own and leave the totals alone. With one memory for both signs,
    // 3 + 5 = 8 also counts against 8 - 3 next time.
    if (!solved->fact) {
        if (traits_.oneTotalMemory)
            memory_.sum = memory_.difference = total;
        else
            (sign == Sign::Plus ? memory_.sum : memory_.difference) = total;
    }
    if (!contains(blanks, 2) || blanks.size() == 1) memory_.result = calculation.result();
    deal.cards = cards(std::move(values));
    return deal;
}

Dealt<EquationDeal> Dealer::threeTerms() {
    const EquationsOptions& options = *record_.equations;
    const Sign sign = drawSign(options.sign, rng_);
    const bool plus = sign == Sign::Plus;
    const int end = range_.high;

    const int lowest = traits_.threeTermsFromTwiceStart ? 2 * range_.low : range_.low;
    // A sum of at least 4, or a difference at least 4 below the end, leaves three marks or more,
    // so the two drawn below are always there.
    const std::vector<int> results =
        cardsIn({std::max(lowest, plus ? 4 : 1), plus ? end : end - 4});
    if (results.empty()) return unplayable("no equation of three terms" + inRange(range_));
    // Remembers the result at once, even if the game is refused further down.
    const int result = *drawFresh(results, memory_.threeTerms, rng_);

    // Beside a result, the second and third number are the steps from 0 to two different marks.
    const int marks = plus ? result - 1 : end - 1 - result;
    std::vector<int> steps = drawSome(numbersIn({1, marks}), 2, rng_);
    std::ranges::sort(steps);
    // For 2 + 3 + 4 = 9 the marks are 3 and 7: 3 is the second number, 4 the way on to 7, and 2
    // what is left of 9. With a difference of 6 the same marks give 13 - 3 - 4.
    const int second = steps[0], third = steps[1] - steps[0];
    const int first = plus ? result - steps[1] : result + steps[1];

    EquationDeal deal;
    deal.equation = {sign, {first, second, third}, std::nullopt};
    // The other cards show what else could come out.
    const bool enough = std::ssize(results) >= options.numChoices;
    Range open = enough ? Range{results.front(), results.back()} : range_;
    if (!plus) {
        // Few differences are small ones. Without a 0 beside them, the smallest would mostly be
        // right. None is larger than what is taken from.
        if (!enough) open.low = faces_.has(0) ? 0 : 1;
        // There must be room for the cards, even past the first number: 3 - 1 - 1 = 1 with 4
        // choices and a lower end of 1 goes up to 4, not 3.
        open.high = std::max(std::min(open.high, first), open.low + options.numChoices - 1);
    }
    std::vector<int> values = near(result, options.numChoices - 1, 1, 5, open);
    if (values.empty() && options.numChoices > 1) return unplayable("no card beside the right one");
    values.push_back(result);
    deal.cards = cards(std::move(values), options.choicesRandom || !traits_.sortsThreeTermCards);
    return deal;
}

// Whether a child adds the ones without a carry, or at least up to a whole ten.
bool easySum(const std::vector<int>& numbers, int total) {
    // 12 + 3 + 5 = 20 is easy, with ones that make 10; 12 + 7 + 5 = 24 isn't, as they make 14. Up
    // to 16 every sum counts as easy.
    int ones = 0;
    for (int number : numbers) ones += number % 10;
    return total <= 16 || ones < 10 || (total % 10 == 0 && ones == 10);
}

// Two or three different numbers of `pool` that add up to `total`; none when there aren't any.
std::vector<int> drawSum(const std::vector<int>& pool, int total, int numbers, Rng& rng) {
    // `pool` must be ascending and not empty, since its first and last values serve as bounds.
    // Shuffling a copy gives each number the same chance to be tried first.
    std::vector<int> firsts = pool;
    rng.shuffle(firsts);
    auto inPool = [&](int n) { return n >= pool.front() && n <= pool.back(); };
    // With three numbers, hard sums wait until no first number has an easy one. With two, both
    // passes are alike.
    for (bool onlyEasy : {numbers == 3, false})
        for (int first : firsts) {
            const int rest = total - first;
            std::vector<std::vector<int>> sums;
            if (numbers == 2) {
                if (inPool(rest) && rest != first) return {first, rest};
                continue;
            }
            for (int second : pool) {
                const int third = rest - second;
                // Keeps each pair in one order. For 10 from a pool of 1 to 9 with 2 first, this
                // leaves 1 + 7 and 3 + 5; 2 + 6 and 4 + 4 drop out.
                if (third <= second || !inPool(third) || second == first || third == first)
                    continue;
                std::vector<int> sum{first, second, third};
                if (!onlyEasy || easySum(sum, total)) sums.push_back(std::move(sum));
            }
            if (!sums.empty()) return rng.pick(sums);
        }
    return {};
}

Dealt<EquationDeal> Dealer::sum(int total, int numbers) {
    const int choices = record_.questions->numChoices;

    // Very small numbers would tell their partners: the larger the total, the more are left out.
    Range pool{traits_.partsFromStart ? range_.low : 1, range_.high};
    if (numbers == 3) {
        // 20 gives 4 to 19; the record's range plays no part with three numbers. The totals named
        // below begin lower than a fifth: 24 at 3, not 4.
        pool = {total >= 7 ? total / 5 : 1, total - 1};
        if (contains(std::array{21, 22, 31}, total)) pool.low = 1;
        if (total == 23 || total == 32) pool.low = 2;
        if (total == 24 || total == 25) pool.low = 3;
    } else if (traits_.sumCardsBelowTotal) {
        pool = {total >= 8 ? static_cast<int>(total / 2.8) : 1, std::min(range_.high, total - 1)};
    }
    std::vector<int> values = cardsIn(pool, choices);
    std::vector<int> dealt;
    if (!values.empty()) dealt = drawSum(values, total, numbers, rng_);
    if (dealt.empty())
        return unplayable("no " + std::to_string(numbers) + " numbers that add up to " +
                          std::to_string(total) + inRange(pool));
    std::erase_if(values, [&](int value) { return contains(dealt, value); });
    for (int value : drawSome(values, std::size_t(std::max(0, choices - numbers)), rng_))
        dealt.push_back(value);

    EquationDeal deal;
    deal.equation = {Sign::Plus, std::vector<std::optional<int>>(std::size_t(numbers)), total};
    deal.cards = cards(std::move(dealt));
    deal.picksStayInRow = true;
    // Read by `drawSolved`, which passes over this result in packs that want new ones, as long as
    // there are others.
    memory_.result = total;
    return deal;
}

}  // namespace

void EquationMemory::startLevel(const CardTraits& traits) {
    // `result` stays, and so do the totals and the result of three terms unless the pack says
    // otherwise. Clearing `facts` makes the lists be shuffled anew.
    fact.reset();
    if (traits.facts == CardTraits::Facts::ByLevel) facts.clear();
    if (traits.oneTotalMemory) sum = difference = std::nullopt;
    if (traits.forgetsThreeTerms) threeTerms = std::nullopt;
}

Dealt<EquationDeal> dealEquation(const GameEntry& record, const PackTraits& traits,
                                 const ImageSets& sets, EquationMemory& memory, Rng& rng) {
    // Checked here because the dealer takes the options without looking.
    if (!record.equations) return unplayable("an equation game without \"equations\"");
    if (const auto& sign = record.equations->sign; sign && !addsOrTakesAway(*sign))
        return unplayable("no equation with the sign \"" + std::string(wordOf(*sign)) + "\"");
    if (auto problem = problemWithCards(record.equations->numChoices, 1))
        return std::unexpected(std::move(*problem));
    Dealer dealer(record, traits, sets, memory, rng);
    return record.gameType == GameType::complexEquation ? dealer.threeTerms() : dealer.twoTerms();
}

// `numbers` is to be 2 or 3: `drawSum` treats whatever isn't 2 as three.
Dealt<EquationDeal> dealSum(int total, int numbers, const GameEntry& record,
                            const PackTraits& traits, const ImageSets& sets, EquationMemory& memory,
                            Rng& rng) {
    if (!record.questions) return unplayable("a question without \"questions\"");
    if (auto problem = problemWithCards(record.questions->numChoices, numbers))
        return std::unexpected(std::move(*problem));
    return Dealer(record, traits, sets, memory, rng).sum(total, numbers);
}

}  // namespace ravoz
