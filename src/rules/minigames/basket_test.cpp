/*
 * Deals baskets from small hand-made records and checks the numbers dealt, the course of a round,
 * what is refused and the wording. A Dealer carries the memory, the thresholds and the random
 * numbers from one deal to the next, so a test about repetition keeps one Dealer for all its
 * deals, while the others take a fresh one for each record. Seeds are fixed, so a failure shows up
 * again on the next run. The wording is checked on deals written out by hand, without any draw.
 */
#include "rules/minigames/basket.h"

#include <doctest/doctest.h>

#include <set>

using namespace ravoz;
using namespace std::chrono_literals;
using Kind = BasketRule::Kind;

namespace {

constexpr GameType kCount = GameType::basket, kParity = GameType::basketEvenOdd,
                   kSides = GameType::basketGreaterLessThan;

// `right` is how many things belong into the basket, {0, 0} when left out. Without a `rule` the
// tests expect both kinds of a game to turn up; with Rule::Odd only odd ones.
GameEntry record(GameType type, Range things, Range numbers = {}, Range right = {0, 0},
                 std::optional<Rule> rule = {}) {
    return {.gameType = type,
            .cards = {.startRange = things.low,
                      .endRange = things.high,
                      .numStartRange = numbers.low,
                      .numEndRange = numbers.high,
                      .numCorrectMin = right.low,
                      .numCorrectMax = right.high},
            .questions = QuestionsOptions{.rule = rule}};
}

// Stands for one level in one run: whatever must not repeat is remembered here between calls. A
// new Dealer has forgotten everything and starts again from the same seed.
struct Dealer {
    Dealt<BasketDeal> operator()(const GameEntry& game) {
        return dealBasket(game, memory, thresholds, rng);
    }
    BasketMemory memory;
    Resting<int> thresholds;
    Rng rng{3};
};

// Flattens speech for comparison. A step without a word counts as a number, and a space follows
// every step, the last one too, which is why the expected texts end in a space.
std::string heard(const Speech& speech) {
    std::string text;
    for (const SpeechStep& step : speech)
        text += (step.word.empty() ? std::to_string(step.number) : step.word) + " ";
    return text;
}

}  // namespace

TEST_CASE("a basket has different numbers of its range, and is won with the last right one") {
    struct Case {
        const char* what;
        GameEntry game;
        Range right;
        std::set<Kind> kinds;
    };
    const std::set parity{Kind::even, Kind::odd}, sides{Kind::greater, Kind::less};
    // `right` is what the round may end with, not what the record asks for. "two or all" allows up
    // to 7 right things but has only 3, so 2 or 3 are expected. "all on one side" gives no number
    // of right things, and all 4 have to fit.
    for (const Case& c :
         {Case{"counted", record(kCount, {1, 10}), {1, 10}, {Kind::all}},
          Case{"one thing is right", record(kParity, {1, 1}, {3, 4}), {1, 1}, parity},
          Case{
              "odd ones", record(kParity, {2, 5}, {1, 20}, {0, 0}, Rule::Odd), {1, 4}, {Kind::odd}},
          Case{"some on each side", record(kSides, {5, 6}, {100, 999}, {1, 4}), {1, 4}, sides},
          Case{"two or all", record(kSides, {3, 3}, {1, 9}, {2, 7}), {2, 3}, sides},
          Case{"all on one side", record(kSides, {4, 4}, {1, 7}), {4, 4}, sides}}) {
        CAPTURE(c.what);
        Dealer deal;
        std::set<Kind> kinds;
        // Enough deals that each expected kind should come up; the set is compared after the loop.
        for (int i = 0; i < 300; ++i) {
            BasketRound round(deal(c.game).value());
            const std::vector<int> numbers = round.deal().numbers;
            kinds.insert(round.deal().rule.kind);
            REQUIRE(Range{c.game.cards.startRange, c.game.cards.endRange}.has(int(numbers.size())));
            // A set drops duplicates, so equal sizes mean that no number was dealt twice.
            REQUIRE(std::set(numbers.begin(), numbers.end()).size() == numbers.size());
            int wins = 0;
            for (std::size_t thing = 0; thing < numbers.size(); ++thing) {
                REQUIRE(Range{c.game.cards.numStartRange, c.game.cards.numEndRange}.has(
                    numbers[thing]));
                // Once the basket is won, no later thing may fit. Together with the single win
                // below, this shows that the win comes with the last right thing and not before.
                REQUIRE(!(wins > 0 && round.fits(thing)));
                wins += round.put(thing) == BasketRound::Put::won;
                // The second put is wrong for every thing: one that doesn't fit stays wrong, and
                // one that fits is already in the basket.
                REQUIRE(round.put(thing) == BasketRound::Put::wrong);  // not twice
            }
            REQUIRE(wins == 1);
            REQUIRE(c.right.has(round.taken()));
        }
        // Fails both when a kind never came up and when one came up that the record doesn't allow.
        CHECK(kinds == c.kinds);
    }
}

TEST_CASE("a number is neither greater nor less than itself") {
    for (const Kind kind : {Kind::greater, Kind::less}) {
        const BasketRule rule{kind, 12};
        CHECK(!rule.fits(12));
        // Ties the caption to the rule's effect: ">12" has to take 13 and refuse 11, "<12" the
        // other way round.
        CHECK(rule.fits(13) == (rule.caption() == ">12"));
        CHECK(rule.fits(11) == (rule.caption() == "<12"));
    }
}

TEST_CASE("the baskets of a level do not repeat their counts, nor their threshold") {
    for (std::uint64_t seed = 1; seed < 100; ++seed) {
        Dealer deal{.rng = Rng(seed)};
        std::vector<int> counts;
        // The range 3..8 has six counts, so the seventh deal has to bring one of them back.
        for (int i = 0; i < 7; ++i) counts.push_back(deal(record(kCount, {3, 8}))->count());
        REQUIRE(std::set(counts.begin(), counts.begin() + 6).size() == 6);
        // Looks at the fifth to the seventh count: the one that comes back may not be either of
        // the two just before it.
        REQUIRE(std::set(counts.begin() + 4, counts.end()).size() == 3);

        // Draws from the same thresholds as the basket, as a question of the run would. The basket
        // dealt next has to avoid that number.
        const int asked = deal.thresholds.draw({5, 6}, deal.rng);  // by a question
        REQUIRE(deal(record(kSides, {3, 3}, {1, 10}, {1, 2}))->rule.threshold != asked);
    }
}

TEST_CASE("a basket that could fail to be dealt is always refused") {
    // Among these are no things at all, 11 things where 10 are the most, 6 things for the 5
    // different numbers of 1..5, a rule of the other game, and 4 right things where only 3 may be
    // dealt.
    for (const GameEntry& game :
         {record(kCount, {0, 3}), record(kCount, {5, 11}), record(kParity, {1, 1}, {3, 3}),
          record(kParity, {1, 6}, {1, 5}), record(kParity, {3, 3}, {1, 9}, {0, 0}, Rule::Less),
          record(kSides, {5, 6}, {900, 1000}, {1, 4}), record(kSides, {1, 4}, {1, 3}, {1, 1}),
          record(kSides, {4, 4}, {1, 5}), record(kSides, {3, 5}, {1, 50}, {4, 5}),
          record(kSides, {3, 5}, {1, 50}, {0, 2}), record(kSides, {3, 5}, {1, 50}, {3, 2})}) {
        Dealer deal;
        // Repeated with the random numbers moving on, since a record that is refused only now and
        // then would pass a single try.
        for (int i = 0; i < 10; ++i) CHECK(!deal(game));
    }
}

TEST_CASE("a basket says what it writes") {
    const Noun melon{"watermelon", "watermelon slices", "watermelonSlices"};
    struct Case {
        BasketDeal deal;
        bool remote;
        Lines lines;
        std::string speech;
    };
    // Politeness is heard but not written: "canYouDrag" goes with "Drag". With a remote the polite
    // deal is worded like an order, "put1". One thing takes the singular, and 123 is heard as 1
    // and then 23.
    for (const Case& c : {
             Case{{{}, {1}, true},
                  false,
                  {"Drag 1 watermelon to the basket."},
                  "canYouDrag 1 watermelon toTheBasket2 "},
             Case{{{}, {1, 2}},
                  false,
                  {"Drag 2 watermelon slices to the basket."},
                  "drag 2 watermelonSlices toTheBasket "},
             Case{{{}, {1, 2}, true},
                  true,
                  {"Put 2 watermelon slices into the basket."},
                  "put1 2 watermelonSlices intoTheBasket "},
             Case{{{Kind::odd}, {3}},
                  false,
                  {"Put the odd numbers into the basket."},
                  "putTheOddNumbersIntoTheBasket "},
             Case{{{Kind::less, 123}, {3}},
                  false,
                  {"Put numbers less than", "123 into the basket."},
                  "putNumbersLessThan 1 23 intoTheBasket "},
         }) {
        CHECK(heard(basketInstruction(c.deal, melon, c.remote)) == c.speech);
        CHECK(basketLines(c.deal, melon, c.remote) == c.lines);
    }
}
