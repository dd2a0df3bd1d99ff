/*
 * Checks how equations and questions for numbers are dealt, and how picked cards are judged
 * afterwards. Hand-written deals go through ChoiceRound with a fixed list of picks; random ones
 * come from dealEquation or dealSum and are held against bounds, counts and their own equation. An
 * EquationMemory handed from deal to deal carries what was asked last, so its lifetime matters in
 * each test: it may serve a whole test or one row, or be told by startLevel that a new level
 * begins. The Rng seeds are fixed, so a failing deal comes back in the next run.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <set>
#include <string_view>

#include "rules/equations/choice_round.h"
#include "support/play_out.h"
#include "support/sample_sets.h"

namespace ravoz {

namespace {

const ImageSets kSets = test::sampleSets();

// A record as the curriculum writes it: "a+?=c", 8 to 15, 4 cards.
GameEntry equation(std::string_view form, Range range, int cards) {
    // "a+b=?" has five characters and "a+b+c=?" has seven, so the length tells two terms from
    // three.
    GameEntry record{.gameType = form.size() > 5 ? GameType::complexEquation : GameType::equation};
    record.cards.startRange = range.low;
    record.cards.endRange = range.high;
    // The sign is the second character, and blanks are looked for at the first, third and last, so
    // a third term cannot be marked as blank. With "~" either sign may be dealt, which is why
    // those tests read it from the equation.
    record.equations = EquationsOptions{.sign = fromWord<Sign>(form.substr(1, 1)),
                                        .choiceOneBlank = form.front() == '?',
                                        .choiceTwoBlank = form[2] == '?',
                                        .answerBlank = form.back() == '?',
                                        .numChoices = cards};
    return record;
}

// Builds a deal by hand, without the dealing code, its cards in the given order and with nothing
// to say. The sign must be a word that fromWord knows, since the result is dereferenced at once.
EquationDeal dealt(std::string_view sign, std::vector<std::optional<int>> terms,
                   std::optional<int> result, const std::vector<int>& cards) {
    EquationDeal deal;
    deal.equation = {*fromWord<Sign>(sign), std::move(terms), result};
    for (int value : cards) deal.cards.push_back({value, NumberFace{value}, {}});
    return deal;
}

// Marks a blank in the tables; nullopt converts to an empty term as well as to an empty result.
constexpr std::nullopt_t _ = std::nullopt;

}  // namespace

// Right fills the first open blank and Wrong uses the card up. Later means that the card belongs
// in a blank further on, so it stays in play and may be picked again.
TEST_CASE("a card is judged against the first open blank and the cards still in their rows") {
    using J = ChoiceRound::Judgement;
    struct Row {
        const char* what;
        EquationDeal deal;
        std::vector<int> picks;  // values
        // Runs parallel to picks: one expected judgement for each pick.
        std::vector<J::Kind> kinds;
    };
    // With 7, 5 and 3 and a difference of 2, the 5 fits twice: 7 - 5 or 5 - 3. The partner that
    // lies further left decides: with 7 before 3 the 5 is Later, with 3 before 7 it is Right at
    // once. In the same way 6 is Later for 4 + _ when 2 lies before 10. In "5 twice", 10 - 5 = 5
    // would need the single 5 for both blanks.
    const Row rows[] = {
        {"one blank",
         dealt("+", {_, 4}, 9, {4, 5, 13}),
         {13, 4, 5},
         {J::Wrong, J::Wrong, J::Right}},
        {"both parts",
         dealt("+", {_, _}, 10, {3, 7, 4, 5}),
         {3, 4, 7},
         {J::Right, J::Wrong, J::Right}},
        {"7 5 3", dealt("-", {_, _}, 2, {7, 5, 3}), {5, 3, 7}, {J::Later, J::Later, J::Right}},
        {"7 3 5", dealt("-", {_, _}, 2, {7, 3, 5}), {5, 3}, {J::Later, J::Later}},
        {"5 7 3", dealt("-", {_, _}, 2, {5, 7, 3}), {5}, {J::Later}},
        {"3 7 5", dealt("-", {_, _}, 2, {3, 7, 5}), {5, 3}, {J::Right, J::Right}},
        {"3 5 7", dealt("-", {_, _}, 2, {3, 5, 7}), {5, 7, 3}, {J::Right, J::Wrong, J::Right}},
        {"5 3 7", dealt("-", {_, _}, 2, {5, 3, 7}), {7, 5}, {J::Right, J::Right}},
        {"6 may be the sum",
         dealt("+", {4, _}, _, {2, 6, 10}),
         {6, 2, 6},
         {J::Later, J::Right, J::Right}},
        {"6 is a part", dealt("+", {4, _}, _, {10, 2, 6}), {6, 10}, {J::Right, J::Right}},
        {"5 twice", dealt("-", {10, _}, _, {5, 4, 6}), {5, 4, 6}, {J::Wrong, J::Right, J::Right}},
        {"after 1 is placed, 2 and 3 go on",
         dealt("+", {_, _}, _, {1, 2, 3, 4}),
         {1, 2, 3},
         {J::Right, J::Right, J::Right}},
        {"three terms", dealt("-", {12, 4, 5}, _, {4, 3, 2}), {4, 3}, {J::Wrong, J::Right}},
        {"numbers for a sum",
         dealt("+", {_, _}, 7, {1, 6, 3, 4}),
         {1, 3, 6},
         {J::Right, J::Wrong, J::Right}},
        {"three of them",
         dealt("+", {_, _, _}, 12, {5, 1, 9, 4, 3}),
         {9, 5, 4, 3},
         {J::Wrong, J::Right, J::Right, J::Right}},
    };
    for (const Row& row : rows) {
        CAPTURE(std::string(row.what));
        ChoiceRound round(row.deal, cardTraits(PackId::Second));
        for (std::size_t i = 0; i < row.picks.size(); ++i) {
            // Looks the card up by value, so each value in picks has to be in the row. A 6 picked
            // twice finds the same card both times.
            int card = 0;
            while (round.cards()[std::size_t(card)].value != row.picks[i]) ++card;
            const auto judgement = round.pick(card);
            CHECK(judgement.kind == row.kinds[i]);
            CHECK(round.pickable(card) == (judgement.kind == J::Later));
            // A Later card is left out here, because picking it again would be judged anew instead
            // of ignored.
            if (judgement.kind != J::Later) CHECK(round.pick(card).kind == J::Ignored);
            // In "both parts" the picks 3 and 4 leave a blank open and only the 7 completes the
            // equation.
            CHECK(judgement.completes == round.equation().blanks().empty());
        }
    }
}

TEST_CASE("cards of a sum stay in their row, others leave it") {
    EquationDeal deal = dealt("+", {_, _}, 10, {3, 5, 7});
    // Three cards are centred on 0 and one pitch apart, so the first lies one pitch to the left.
    CHECK(ChoiceRound(deal, {}).places().at(0)->x == doctest::Approx(-kAnswerPitch));
    for (bool stay : {false, true}) {
        deal.picksStayInRow = stay;
        ChoiceRound round(deal, {});
        round.pick(0);
        CHECK(round.places().at(0).has_value() == stay);
        // 3 + 5 is not 10, so this card is wrong, and a wrong card leaves the row whatever
        // picksStayInRow says.
        round.pick(1);
        CHECK_FALSE(round.places().at(1));
        // If the 3 stayed, two cards are left at half a pitch either side of 0; if it went, the 7
        // is alone in the middle.
        CHECK(round.places().at(2)->x == doctest::Approx(stay ? kAnswerPitch / 2 : 0));
    }
}

// Tries the sets exhaustively instead of drawing them: 56 sets of three and 70 of four out of 1 to
// 8, each in all its orders, under both signs and for four patterns of blanks.
TEST_CASE("every set of cards that holds a solution can be played to the end in every order") {
    int games = 0;
    for (PackId pack : {PackId::Second, PackId::Kindergarten})
        for (int set = 0; set < 1 << 8; ++set) {
            // Each bit of set stands for one value, the lowest for 1: set 11 is binary 1011 and
            // gives 1, 2, 4. The values come out ascending, which next_permutation needs to reach
            // all the orders.
            std::vector<int> values;
            for (int value = 1; value <= 8; ++value)
                if (set >> (value - 1) & 1) values.push_back(value);
            if (values.size() < 3 || values.size() > 4) continue;
            do {
                for (const char* sign : {"+", "-"})
                    for (const EquationDeal& deal :
                         {dealt(sign, {_, _}, _, values), dealt(sign, {_, _}, 3, values),
                          dealt(sign, {5, _}, _, values), dealt(sign, {_, 2}, _, values)}) {
                        const Equation& e = deal.equation;
                        // A card can fill only one blank, so equal values are refused. With two
                        // blanks c is not used, but it costs no solution: there are at least three
                        // cards, so some third value is always free for it.
                        auto solves = [&](int a, int b, int c) {
                            if (a == b || a == c || b == c) return false;
                            return e.holdsWith(e.blanks().size() == 3 ? std::vector{a, b, c}
                                                                      : std::vector{a, b});
                        };
                        bool solvable = false;
                        for (int a : values)
                            for (int b : values)
                                for (int c : values) solvable |= solves(a, b, c);
                        // Sets without a solution could not be finished by anyone, so they say
                        // nothing about the judging.
                        if (!solvable) continue;
                        REQUIRE(test::stuckState(deal, cardTraits(pack)) == "");
                        ++games;
                    }
            } while (std::ranges::next_permutation(values).found);
        }
    MESSAGE(games, " games");
    // Keeps the test from passing on nothing, should the filter above ever throw out nearly all
    // the deals.
    CHECK(games > 1000);
}

TEST_CASE("equations of every form keep to their range and can be solved") {
    struct Form {
        const char* form;
        // How many question marks the form has, which the dealt equation must match.
        int blanks;
    };
    const Form forms[] = {{"a~b=?", 1}, {"a~?=c", 1}, {"?~b=c", 1}, {"?~?=c", 2},
                          {"a~?=?", 2}, {"?~b=?", 2}, {"?~?=?", 3}};
    const Range ranges[] = {{1, 3},  {1, 5},   {3, 5},    {3, 6},    {4, 8},
                            {8, 15}, {11, 20}, {60, 100}, {300, 900}};
    Rng rng(11);
    for (PackId pack : kAllPacks)
        for (const Range& range : ranges)
            for (const Form& form : forms) {
                if (range.high <= 3 && form.blanks > 1) continue;
                if (range.high > 100 && pack == PackId::First) continue;  // has no such cards
                CAPTURE(wordOf(pack));
                CAPTURE(std::string(form.form));
                CAPTURE(range.high);
                const CardTraits& traits = cardTraits(pack);
                // Packs with lists of facts take their small equations from there, and those are
                // not held to the range further down.
                const bool facts = traits.facts != CardTraits::Facts::None && range.high <= 5;
                const int numChoices = range.high <= 5 ? 3 : 5;
                // Shared by the ten deals of one combination, so that avoiding the last question
                // must also work in narrow ranges such as 1 to 3.
                EquationMemory memory;
                std::optional<int> lastTotal;
                for (int time = 0; time < 10; ++time) {
                    GameEntry record = equation(form.form, range, numChoices);
                    record.cards.answerRange = 4;
                    const auto deal = dealEquation(record, packTraits(pack), kSets, memory, rng);
                    // Ends the test case when nothing could be dealt, so the dereferences below
                    // always have a deal.
                    REQUIRE(deal);
                    const Equation& e = deal->equation;
                    CAPTURE(e.text());
                    REQUIRE(std::ssize(e.blanks()) == form.blanks);
                    REQUIRE(std::ssize(deal->cards) == numChoices);
                    // A set drops duplicates, so a size equal to numChoices proves that no two
                    // cards show the same value.
                    std::set<int> values;
                    for (const AnswerCard& card : deal->cards) values.insert(card.value);
                    CHECK(std::ssize(values) == numChoices);
                    REQUIRE(test::stuckState(*deal, traits) == "");

                    // With several blanks more than one card can be right, and the checks below
                    // need a single answer to measure from.
                    if (form.blanks > 1) continue;
                    int right = -1;
                    for (int value : values)
                        if (e.holdsWith({value})) {
                            // Fails when a second card solves the equation too.
                            CHECK(right == -1);
                            right = value;
                        }
                    REQUIRE(right >= 0);
                    const auto isFar = [&](int value) { return std::abs(value - right) > 4; };
                    // A right card of 37 must have 27 or 47 beside it, the answer with a slip in
                    // the tens.
                    if (right > 10 && right <= 90)
                        CHECK((contains(values, right - 10) || contains(values, right + 10)));
                    // The comparison counts as 0 or 1: up to 10 all cards lie within 4 of the
                    // right one, above that a single card may lie further off, which leaves room
                    // for the one ten away.
                    CHECK(std::ranges::count_if(values, isFar) <= (right > 10));
                    Equation full = e;
                    full.at(e.blanks()[0]) = right;
                    // The total is the largest number of the equation: the result of a sum, but
                    // the first term of a difference.
                    const int total = e.sign == Sign::Plus ? *full.result : *full.terms[0];
                    // A part is less than its total, so a card above the total would give itself
                    // away. Small totals need the exception: three different cards for a total of
                    // 2 may have to go up to 3.
                    if (right < total) CHECK(*values.rbegin() <= std::max(total, numChoices));
                    if (facts) continue;
                    CHECK(total >= std::min(range.low, range.high));
                    CHECK(total <= range.high);
                }
            }
}

TEST_CASE("where all is blank, every true equation that the cards make is taken") {
    const GameEntry record = equation("?+?=?", {4, 8}, 4);
    const PackTraits& traits = packTraits(PackId::Kindergarten);
    EquationMemory memory;
    Rng rng(3);
    for (int time = 0; time < 200; ++time) {
        const EquationDeal deal = *dealEquation(record, traits, kSets, memory, rng);
        std::vector<int> order{0, 1, 2, 3};
        // The 24 orders of four cards are also the 24 ways to pick three of them one after the
        // other, so each possible equation comes up once per deal.
        do {
            std::vector<int> values;
            for (const int card : order) values.push_back(deal.cards[std::size_t(card)].value);
            if (!deal.equation.holdsWith(values)) continue;
            CAPTURE(values[0]);
            CAPTURE(values[1]);
            ChoiceRound round(deal, traits.cards);
            // Only the first three cards of the order are picked; the fourth has no blank left to
            // fill.
            for (int pick = 0; pick < 3; ++pick)
                CHECK(round.pick(order[std::size_t(pick)]).kind == ChoiceRound::Judgement::Right);
        } while (std::ranges::next_permutation(order).found);
    }
}

TEST_CASE("a plain equation is worked out place by place, others make and open tens") {
    // Whether a column needs another one, ones first.
    const auto crossings = [](const Equation& solved) {
        std::vector<bool> columns;
        const bool plus = solved.sign == Sign::Plus;
        // Goes on until both numbers have run out of digits and looks at each column by its own
        // digits, without what is carried into it. 27 + 15 gives true for 7 + 5 and false for 2 +
        // 1; 42 - 15 gives true for 2 < 5 and false for 4 < 1.
        for (int a = *solved.terms[0], b = *solved.terms[1]; a + b > 0; a /= 10, b /= 10)
            columns.push_back(plus ? a % 10 + b % 10 > 9 : a % 10 < b % 10);
        return columns;
    };
    Rng rng(13);
    for (const char* form : {"a+b=?", "a-b=?"})
        for (const Range& range : {Range{20, 50}, {40, 99}, {200, 600}})
            for (const Regroup regroup : {Regroup::Always, Regroup::Never}) {
                EquationMemory memory;
                GameEntry record = equation(form, range, 4);
                record.cards.regroup = regroup;
                for (int time = 0; time < 100; ++time) {
                    const auto deal =
                        dealEquation(record, packTraits(PackId::Second), kSets, memory, rng);
                    REQUIRE(deal);
                    CAPTURE(deal->equation.text());
                    const std::vector<bool> columns = crossings(deal->equation);
                    // Always binds only the ones column and leaves the others free, while Never
                    // forbids a crossing in all of them.
                    CHECK((regroup == Regroup::Always ? columns[0]
                                                      : std::ranges::count(columns, true) == 0));
                }
            }
}

TEST_CASE("a total is not asked for twice running, a result not even by another game") {
    Rng rng(12);
    EquationMemory memory;
    // Follows what the memory should hold. Sums and differences each have a last total of their
    // own, but the result is common to both, so a sum of 8 may be followed by 8 - ? but not by
    // another result of 8.
    std::optional<int> sum, difference, result;
    for (int time = 0; time < 500; ++time) {
        const auto deal = dealEquation(equation("a~?=c", {6, 9}, 3), packTraits(PackId::Second),
                                       kSets, memory, rng);
        REQUIRE(deal);
        const Equation& e = deal->equation;
        const bool plus = e.sign == Sign::Plus;
        const int total = plus ? *e.result : *e.terms[0];
        std::optional<int>& last = plus ? sum : difference;
        // An empty optional is unequal to any number, so the first round passes.
        CHECK(last != total);
        CHECK(result != e.result);
        last = total;
        result = e.result;
        if (time % 5 == 0) {
            GameEntry record;
            record.cards.endRange = 9;
            record.questions = QuestionsOptions{};
            REQUIRE(dealSum(6, 2, record, packTraits(PackId::Second), kSets, memory, rng));
            // dealSum writes its total to the shared result, so the next equation may not come to
            // 6. The last sum and difference are not touched here, and the checks go on comparing
            // with those of the equations.
            result = 6;
        }
    }
}

TEST_CASE("some packs forget at a level's end what was asked last") {
    Rng rng(20);
    const CardTraits& traits = cardTraits(PackId::PreK);
    // The range holds just two totals, 6 and 7, so as long as the last one is remembered the next
    // has to be the other.
    auto total = [&](EquationMemory& memory) {
        const auto deal = dealEquation(equation("a~?=c", {6, 7}, 3), packTraits(PackId::PreK),
                                       kSets, memory, rng);
        REQUIRE(deal);
        const Equation& e = deal->equation;
        return e.sign == Sign::Plus ? *e.result : *e.terms[0];
    };
    int again = 0;
    for (int time = 0; time < 100; ++time) {
        EquationMemory memory;
        const int first = total(memory);
        CHECK(total(memory) != first);  // whether added up or taken from
        memory.startLevel(traits);
        // A third total that differs from the first repeats the second. If the level's start
        // forgot nothing, this could never happen and again would stay 0.
        again += total(memory) != first;
    }
    // A free draw between two totals gives about 50, and the wide bounds allow for chance. The
    // inner parentheses are needed because doctest cannot take apart an expression with &&.
    CHECK((again > 20 && again < 80));
}

TEST_CASE("other cards lie whole steps from the right one") {
    Rng rng(14);
    EquationMemory memory;
    for (int time = 0; time < 200; ++time) {
        // The range is a single number, so 47 is the right card each time, even though it was also
        // the last one.
        GameEntry record = equation("a+b=?", {47, 47}, 4);
        record.equations->placeMatch = 10;
        const auto deal = dealEquation(record, packTraits(PackId::Second), kSets, memory, rng);
        // Three other cards at steps of 10 reach at most three steps to one side, 17 or 77.
        for (const AnswerCard& card : deal->cards)
            CHECK(contains(std::array{17, 27, 37, 47, 57, 67, 77}, card.value));
    }
}

TEST_CASE("small equations come from the lists of facts, one after the other") {
    Rng rng(15);
    auto texts = [&](PackId pack, const char* form, Range range, int count,
                     EquationMemory& memory) {
        std::vector<std::string> all;
        for (int i = 0; i < count; ++i) {
            GameEntry record = equation(form, range, 2);
            // This kind has a card for 0, so facts such as 5 - 5 can be asked.
            record.cards.category = CardKind::NumbersDots;
            record.cards.answerRange = 1;
            const auto deal = dealEquation(record, packTraits(pack), kSets, memory, rng);
            REQUIRE(deal);
            all.push_back(deal->equation.text());
        }
        return all;
    };
    for (PackId pack : {PackId::PreK, PackId::Kindergarten, PackId::Starter}) {
        EquationMemory memory;
        const auto six = texts(pack, "a+b=?", {1, 3}, 6, memory);
        // Compared as a set, because the order in which the facts come is not laid down.
        CHECK(std::set(six.begin(), six.begin() + 3) ==
              std::set<std::string>{"1+1=_", "1+2=_", "2+1=_"});
        // The second round must bring the same facts in the same order, so none returns before all
        // have been asked.
        CHECK(std::equal(six.begin(), six.begin() + 3, six.begin() + 3));
        // A level of its own turn in most packs; the starter pack goes on where it was.
        texts(pack, "a+b=?", {1, 3}, 1, memory);
        memory.startLevel(cardTraits(pack));
        // The deal just before was the seventh and brought six[0] again, so a cycle that goes on
        // has six[1] next.
        if (pack == PackId::Starter) CHECK(texts(pack, "a+b=?", {1, 3}, 1, memory)[0] == six[1]);
    }
    EquationMemory memory;
    const auto taken = texts(PackId::PreK, "a-b=?", {1, 5}, 11, memory);
    CHECK(contains(taken, std::string("5-5=_")));
    // The facts have one-digit terms, so characters 0 and 2 are the two numbers, and comparing
    // them rules out results below zero.
    for (const std::string& text : texts(PackId::Starter, "a-b=?", {1, 5}, 10, memory))
        CHECK(text[0] >= text[2]);

    // A child was asked 2 - 1 from the short list, and then 2 - 1 from the long one.
    for (int level = 0; level < 60; ++level) {
        memory.startLevel(cardTraits(PackId::Starter));
        const auto first = texts(PackId::Starter, "a-b=?", {1, 3}, 1, memory);
        CHECK(first != texts(PackId::Starter, "a-b=?", {1, 5}, 1, memory));
    }

    // There is no picture of nothing.
    for (int time = 0; time < 30; ++time) {
        GameEntry record = equation("a-b=?", {1, 5}, 3);
        record.cards.category = CardKind::Groups;
        const auto deal = dealEquation(record, packTraits(PackId::PreK), kSets, memory, rng);
        REQUIRE(deal);
        for (const AnswerCard& card : deal->cards) CHECK(card.value >= 1);
    }
}

TEST_CASE("three terms reach every result, and never the last one again") {
    struct Row {
        PackId pack;
        const char* form;
        // The terms and cards keep to range; results holds the lowest and highest answer that the
        // deals should reach.
        Range range, results;
    };
    const Row rows[] = {
        {PackId::Second, "a+b+c=?", {3, 12}, {6, 12}},
        {PackId::First, "a-b-c=?", {1, 15}, {2, 11}},
        {PackId::Kindergarten, "a+b+c=?", {5, 9}, {5, 9}},
        {PackId::Kindergarten, "a-b-c=?", {1, 9}, {1, 5}},
        {PackId::Second, "a+b+c=?", {10, 60}, {20, 60}},
    };
    Rng rng(16);
    for (const Row& row : rows) {
        EquationMemory memory;
        std::set<int> results;
        std::optional<int> last;
        for (int time = 0; time < 3000; ++time) {
            const auto deal = dealEquation(equation(row.form, row.range, 4), packTraits(row.pack),
                                           kSets, memory, rng);
            REQUIRE(deal);
            const Equation& e = deal->equation;
            int right = 0, count = 0;
            for (const AnswerCard& card : deal->cards)
                if (e.holdsWith({card.value})) right = card.value, ++count;
            CHECK(count == 1);
            CHECK(deal->cards.size() == 4);
            for (const auto& term : e.terms) CHECK((*term >= 1 && *term < row.range.high));
            // A card is either in the range and at most 5 from the right one, or exactly 10 from
            // it and then free of the range: for 8 in 3 to 12, an 18 is allowed.
            for (const AnswerCard& card : deal->cards)
                CHECK(((row.range.has(card.value) && std::abs(card.value - right) <= 5) ||
                       std::abs(card.value - right) == 10));
            CHECK(last != right);
            last = right;
            results.insert(right);
        }
        // In the wide range the very lowest result may not turn up, so anything from 20 to 25 will
        // do there. The highest must be met exactly in each row.
        CHECK(*results.begin() <= row.results.low + (row.range.high > 20 ? 5 : 0));
        CHECK(*results.begin() >= row.results.low);
        CHECK(*results.rbegin() == row.results.high);
    }
}

TEST_CASE("numbers that add up are always among the cards") {
    struct Row {
        PackId pack;
        int total, numbers, cards;
        Range range, values;
    };
    // The low end of the range gives way where the total cannot be made from it: 3 out of 3 to 10
    // takes 1 + 2, so the values go down to 1.
    const Row rows[] = {
        {PackId::Second, 20, 2, 5, {10, 20}, {7, 19}},
        {PackId::Second, 10, 2, 4, {3, 10}, {3, 9}},
        {PackId::Second, 3, 2, 3, {3, 10}, {1, 3}},
        {PackId::Second, 4, 2, 4, {3, 10}, {1, 4}},
        {PackId::Starter, 5, 2, 4, {5, 5}, {1, 4}},
        {PackId::First, 10, 2, 5, {5, 12}, {1, 12}},
        {PackId::PreK, 5, 2, 3, {1, 5}, {1, 5}},
        {PackId::Second, 30, 3, 6, {6, 30}, {6, 29}},
        {PackId::Second, 6, 3, 5, {6, 10}, {1, 5}},
        {PackId::Kindergarten, 21, 3, 5, {6, 30}, {1, 20}},
    };
    Rng rng(17);
    for (const Row& row : rows) {
        CAPTURE(row.total);
        CAPTURE(wordOf(row.pack));
        EquationMemory memory;
        GameEntry record;
        record.cards.startRange = row.range.low;
        record.cards.endRange = row.range.high;
        record.questions = QuestionsOptions{.numChoices = row.cards};
        for (int time = 0; time < 100; ++time) {
            const auto deal =
                dealSum(row.total, row.numbers, record, packTraits(row.pack), kSets, memory, rng);
            REQUIRE(deal);
            CHECK(std::ssize(deal->cards) == row.cards);
            for (const AnswerCard& card : deal->cards) CHECK(row.values.has(card.value));
            // A question for numbers shows no equation for the cards to move into.
            CHECK(deal->picksStayInRow);
            REQUIRE(test::stuckState(*deal, cardTraits(row.pack)) == "");
        }
    }
}

TEST_CASE("the right card lies at every place equally often") {
    Rng rng(18);
    EquationMemory memory;
    for (PackId pack : kAllPacks)
        for (const char* form : {"a+b=?", "a+b+c=?"}) {
            std::array<int, 4> places{};
            // Each place expects 1000 of the 4000 deals. Chance moves a count by about 27, so a
            // tolerance of 150 catches a real bias without tripping over luck.
            const int times = 4000;
            for (int time = 0; time < times; ++time) {
                const auto deal =
                    dealEquation(equation(form, {4, 12}, 4), packTraits(pack), kSets, memory, rng);
                // Adds 1 at the place of the right card and 0 elsewhere.
                for (std::size_t i = 0; i < 4; ++i)
                    places[i] += deal->equation.holdsWith({deal->cards[i].value});
            }
            for (int count : places) CHECK(std::abs(count - times / 4) < 150);
        }
    // Only the first grade may lay them out in order.
    GameEntry record = equation("a+b+c=?", {2, 12}, 5);
    record.equations->choicesRandom = false;
    const auto deal = dealEquation(record, packTraits(PackId::First), kSets, memory, rng);
    CHECK(std::ranges::is_sorted(deal->cards, {}, &AnswerCard::value));
}

}  // namespace ravoz
