/*
 * Checks how numbers, calculations and answer cards are laid out and how the first two are spoken,
 * mostly by running tables of inputs and expected values. Digits are measured from the first one,
 * so these checks hold wherever the whole group stands; separate checks cover its middle and its
 * margin. REQUIRE guards the sizes before lists are indexed together, and CAPTURE names the
 * failing row.
 */
#include <doctest/doctest.h>

#include "rules/answer_row.h"
#include "rules/face.h"
#include "rules/number_card.h"

namespace ravoz {

using namespace std::chrono_literals;

TEST_CASE("digits stand around the middle of their card, a slim 1 closer to its neighbours") {
    struct Row {
        int value;
        double scale;
        // One x for each digit, so its length is also the expected number of digits.
        std::vector<double> fromFirst;
    };
    const Row rows[] = {
        {0, 0.8, {0}},
        {7, 0.8, {0}},
        {10, 0.73, {0, 24}},
        {11, 0.73, {0, 21}},
        {27, 0.73, {0, 27}},
        {99, 0.73, {0, 27}},
        {100, 0.5, {0, 17, 37}},
        {101, 0.5, {0, 17, 34}},
        {111, 0.5, {0, 14, 28}},
        {1000, 0.35, {0, 12, 27, 42}},
        {1111, 0.35, {0, 9, 18, 27}},
    };
    for (const Row& row : rows) {
        CAPTURE(row.value);
        const NumberCardGeometry card = numberCardGeometry(row.value);
        // Compared exactly, not with Approx: a scale that is computed with a rounding error would
        // fail.
        CHECK(card.digitScale == row.scale);
        REQUIRE(card.digits.size() == row.fromFirst.size());
        // Puts the number together again from its digits, which proves their order as well: 1, 0,
        // 1 grows to 1, 10 and 101.
        int value = 0;
        for (std::size_t i = 0; i < card.digits.size(); ++i) {
            CHECK(card.digits[i].at.x - card.digits[0].at.x == doctest::Approx(row.fromFirst[i]));
            value = value * 10 + card.digits[i].digit;
        }
        CHECK(value == row.value);
    }
    // A slim 1 leaves room at its end: the number moves that way.
    for (auto [value, way] : {std::pair{7, 0}, {11, 0}, {15, -1}, {21, 1}, {101, 0}, {150, -1}}) {
        CAPTURE(value);
        const auto& digits = numberCardGeometry(value).digits;
        const double middle = (digits.front().at.x + digits.back().at.x) / 2;
        // Reduces the middle to a direction: -1 for left, 1 for right, and 0 within 0.1 of the
        // centre. The slim 1 leads in 15, which moves left, and ends 21, which moves right.
        CHECK((middle > 0.1) - (middle < -0.1) == way);
    }
}

TEST_CASE("a written calculation has its ones under each other") {
    struct Row {
        Calculation calculation;
        std::vector<double> top, bottom;
        double sign;  // all from the first digit
    };
    // In 12 + 3 the upper digits stand at 0 and 20, the 3 at 20 under the 2, and the sign at -10,
    // left of them all.
    const Row rows[] = {
        {{6, Sign::Plus, 3}, {0}, {0}, -30},
        {{12, Sign::Plus, 3}, {0, 20}, {20}, -10},
        {{11, Sign::Minus, 11}, {0, 20}, {0, 20}, -20},
        {{120, Sign::Minus, 5}, {0, 20, 42}, {42}, 12},
        {{120, Sign::Minus, 15}, {0, 20, 42}, {20, 42}, 2},
    };
    for (const Row& row : rows) {
        CAPTURE(row.calculation.text());
        const StackedCalculation stack = stackedCalculation(row.calculation);
        REQUIRE(stack.digits.size() == row.top.size() + row.bottom.size());
        const Vec2 first = stack.digits[0].at;
        for (std::size_t i = 0; i < stack.digits.size(); ++i) {
            // The digits come as one list, the upper number first; past its end the index goes on
            // into `bottom`.
            const bool top = i < row.top.size();
            const double x = top ? row.top[i] : row.bottom[i - row.top.size()];
            CHECK(stack.digits[i].at.x - first.x == doctest::Approx(x));
            CHECK(stack.digits[i].at.y - first.y == doctest::Approx(top ? 0 : 33));
        }
        CHECK(stack.sign.x - first.x == doctest::Approx(row.sign));
    }
}

TEST_CASE("a wide calculation keeps clear of its card's edges") {
    // From the card's left edge to the sign that is seen.
    auto margin = [](const Calculation& calculation) {
        const StackedCalculation stack = stackedCalculation(calculation);
        // The zoom shrinks the sign's distance from the middle, not the half width. A sign at -30
        // with zoom 1 would give 34.5 - 38.7 = -4.2, outside the card.
        return 69 / 2.0 + (stack.sign.x - 8.7) * stack.zoom;
    };
    // A calculation that is narrow enough keeps its full size.
    CHECK(stackedCalculation({24, Sign::Plus, 3}).zoom == 1);
    CHECK(margin({33, Sign::Plus, 16}) > 8);
    CHECK(margin({120, Sign::Minus, 15}) > 8);
}

TEST_CASE("numbers and calculations are read in the words that there are") {
    using Clip = SpeechStep::Clip;
    using Speaker = SpeechStep::Speaker;
    struct Row {
        Speech speech;
        Speech expected;
    };
    // 100 has a clip of its own, while 200 uses the one for hundreds. Other numbers above 100 are
    // split, 347 into 3 hundreds and 47, and 1000 gives no speech at all. Inside a calculation the
    // same split applies to each number.
    const Row rows[] = {
        {speakNumber(0), {{Clip::Word, 0, "zero", Speaker::Number}}},
        {speakNumber(100), {{Clip::Number, 100, "", Speaker::Number}}},
        {speakNumber(105),
         {{Clip::Hundred, 1, "", Speaker::Number}, {Clip::Number, 5, "", Speaker::Rest}}},
        {speakNumber(200), {{Clip::Hundred, 2, "", Speaker::Number}}},
        {speakNumber(347),
         {{Clip::Hundred, 3, "", Speaker::Number}, {Clip::Number, 47, "", Speaker::Rest}}},
        {speakNumber(1000), {}},
        {speakCalculation({110, Sign::Plus, 5}),
         {{Clip::Hundred, 1, "", Speaker::Number},
          {Clip::Number, 10, "", Speaker::Rest},
          {Clip::Word, 0, "plus", Speaker::Sign},
          {Clip::Number, 5, "", Speaker::Number}}},
        {speakCalculation({20, Sign::Times, 1}),  // without its sign it would be "twenty-one"
         {{Clip::Number, 20, "", Speaker::Number},
          {Clip::Word, 0, "times", Speaker::Sign},
          {Clip::Number, 1, "", Speaker::Number}}},
        {speakCalculation({9, Sign::Minus, 4}),
         {{Clip::Number, 9, "", Speaker::Number},
          {Clip::Word, 0, "minus", Speaker::Sign},
          {Clip::Number, 4, "", Speaker::Number}}},
    };
    for (const Row& row : rows) CHECK(row.speech == row.expected);
}

TEST_CASE("answer rows are centred and close up when a card has gone") {
    struct Row {
        std::vector<bool> standing;
        // Only for the cards that still stand, in the order in which they were dealt.
        std::vector<Vec2> places;
    };
    const double p = kAnswerPitch;
    // Covers a gap that closes, four cards to three at -p, 0 and p, and a lower row that has gone
    // entirely: the upper one stays at -50 and does not move to the middle.
    const Row rows[] = {
        {{true}, {{0, 0}}},
        {{true, true, true, true}, {{-1.5 * p, 0}, {-.5 * p, 0}, {.5 * p, 0}, {1.5 * p, 0}}},
        {{true, false, true, true}, {{-p, 0}, {0, 0}, {p, 0}}},
        {std::vector<bool>(7, true),
         {{-1.5 * p, -50},
          {-.5 * p, -50},
          {.5 * p, -50},
          {1.5 * p, -50},
          {-p, 50},
          {0, 50},
          {p, 50}}},
        {{true, true, true, false, false, false}, {{-p, -50}, {0, -50}, {p, -50}}},
    };
    for (const Row& row : rows) {
        const auto places = answerPlaces(row.standing);
        REQUIRE(places.size() == row.standing.size());
        // Moves on only past standing cards, because `row.places` has no entry for the others.
        std::size_t at = 0;
        for (std::size_t i = 0; i < places.size(); ++i) {
            REQUIRE(places[i].has_value() == row.standing[i]);
            if (!places[i]) continue;
            CHECK(places[i]->x == doctest::Approx(row.places.at(at).x));
            CHECK(places[i]->y == doctest::Approx(row.places.at(at).y));
            ++at;
        }
    }
    // Five cards still fit one row; from six on there are two, and the upper takes the extra card
    // of an odd number.
    for (auto [cards, upper] : {std::pair{5, 5}, {6, 3}, {7, 4}, {8, 4}, {9, 5}, {10, 5}})
        CHECK(AnswerRows(cards).upper == upper);
}

}  // namespace ravoz
