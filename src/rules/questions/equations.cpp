/*
 * Deals one question that compares two numbers and two about equations. relation draws its answer
 * first and then finds a pair that fits it. The other two start from a true calculation out of
 * drawCalculation: signMissing blanks its sign, while trueFalse shows it as it is or has it
 * falsified, by madeFalse against a plain result and by spoil against a second calculation from
 * drawEqual. An EquationRule carries the limits into these draws. side and equation build the row
 * for the board, and speakRow reads that same row aloud. A range that yields nothing ends in
 * unplayable, not in a round.
 */
#include <algorithm>
#include <array>
#include <tuple>

#include "rules/questions/dealing.h"

// "Greater than or less than?", "Which sign is missing?" and "True or false?"
namespace ravoz {

using namespace std::chrono_literals;

using Mark = SignRow::Mark;

namespace {

// Picture and spoken word are named apart because they can differ: the card "true" speaks
// "trueSound".
Choice wordCard(int value, bool right, std::string image, std::string word) {
    return {value, right, PictureFace{std::move(image)}, speakWord(std::move(word))};
}

// What equations may be made of.
struct EquationRule {
    Sign sign;
    Range range;  // of sums, products and the numbers that are taken from or divided
    Regroup regroup{};
    // Limits the second number alone: with 5, 12 + 5 passes and 5 + 12 does not.
    int largestSecond = 1000;  // sides of two-sided sums stay easy to work out
};

bool fits(const EquationRule& rule, const Calculation& one) {
    return one.second <= rule.largestSecond && suits(rule.regroup, one);
}

// A true calculation; a total for which there is none gives way to another.
std::optional<Calculation> drawCalculation(const EquationRule& rule, Rng& rng) {
    // A total is the result of a sum or product, but the first number of a difference or quotient.
    // Results of the latter two may therefore lie below the range: 10 to 20 allows 12 - 9 = 3.
    std::vector<int> totals = numbersIn({std::max(3, rule.range.low), rule.range.high});
    rng.shuffle(totals);
    // Most totals are products of 1 and themselves only. That is too easy to come often.
    const bool timesOne = rule.sign != Sign::Times || rng.oneIn(10);
    // For products, the first pass mostly starts at 2, so 7 yields nothing and 12 yields 2 x 6 or
    // 3 x 4. The second pass lets 1 in again, for a range like 5 to 5 that has nothing else.
    for (const int smallestPart : {timesOne ? 1 : 2, 1})
        for (int total : totals) {
            std::vector<Calculation> open;
            // Stopping short of the total keeps the second number of a sum at 1 or more and rules
            // out 12 - 12, 12 / 12 and 12 x 1.
            for (int part = smallestPart; part < total; ++part) {
                Calculation one{total, rule.sign, part};
                if (rule.sign == Sign::Plus) one = {part, rule.sign, total - part};
                if (rule.sign == Sign::Times) one = {part, rule.sign, total / part};
                // Division above drops the remainder, so a part that does not divide the total
                // must go: for 7 and 2 it would give 2 x 3.
                const bool whole = addsOrTakesAway(rule.sign) || total % part == 0;
                if (whole && fits(rule, one)) open.push_back(one);
            }
            if (const auto drawn = drawOne(open, rng)) return drawn;
        }
    return std::nullopt;
}

// Another calculation with the result of `first`, or the same one where there is no other.
Calculation drawEqual(const Calculation& first, const EquationRule& rule, Rng& rng) {
    // A quotient from drawCalculation is at least 2, since the divisor is smaller than the total
    // and divides it. The remainder by `value` below is therefore defined.
    const int value = first.result();
    std::vector<Calculation> open;
    for (int a = 1; a <= rule.range.high; ++a) {
        int b = 0;
        // Solves for the second number. For a value of 4 this finds 1 + 3, 7 - 3, 2 x 2 and 12 /
        // 3. Zero marks an `a` without a whole partner, and the test below drops it.
        switch (rule.sign) {
            case Sign::Plus: b = value - a; break;
            case Sign::Minus: b = a - value; break;
            case Sign::Times: b = value % a == 0 ? value / a : 0; break;
            case Sign::Divide: b = a % value == 0 ? a / value : 0; break;
        }
        const Calculation one{a, rule.sign, b};
        if (b >= 1 && b <= rule.range.high && one != first && fits(rule, one)) open.push_back(one);
    }
    return drawOne(open, rng).value_or(first);
}

using Row = std::vector<SignRow::Piece>;

Row side(const Calculation& calculation, bool blankSign = false) {
    Row row{calculation.first, calculation.sign, calculation.second};
    if (blankSign) row[1] = Mark::Blank;
    return row;
}

// Either side may stand first.
SignRow equation(Row left, Row right, Rng& rng) {
    // Whole sides change places, the numbers within them do not: 3 + 4 = 7 may become 7 = 3 + 4.
    if (rng.coin()) std::swap(left, right);
    left.emplace_back(Mark::Equals);
    left.insert(left.end(), right.begin(), right.end());
    return {std::move(left)};
}

// "Three plus four is seven", for children who cannot read it.
Speech speakRow(const SignRow& shown, const Speech& blank = {}) {
    // `blank` is what is said at the gap; signMissing passes the word for the missing sign.
    Speech speech;
    for (const SignRow::Piece& piece : shown.row) {
        if (const int* number = std::get_if<int>(&piece))
            speech = speech + speakNumber(*number);
        else if (const Sign* sign = std::get_if<Sign>(&piece))
            speech = speech + speakSign(*sign);
        else
            speech = speech + (std::get<Mark>(piece) == Mark::Equals ? speakPhrase("is") : blank);
    }
    return speech;
}

// A wrong equation. Half of the sums and differences read as if their sign were the other one:
// 3 + 4 = 7 becomes 7 + 4 = 3. Nobody takes 4 from 2, though. All others miss their result.
std::pair<Calculation, int> madeFalse(const Calculation& c, Range range, Rng& rng) {
    const int result = c.result();
    // 9 - 4 = 5 may turn into 5 - 4 = 9. A turned equation is never true by accident, as that
    // would take a second number of 0.
    const bool turns = c.sign == Sign::Plus || (c.sign == Sign::Minus && result >= c.second);
    if (turns && rng.coin()) return {{result, c.sign, c.second}, c.first};
    // This cannot stay empty while `range` is the one the calculation was drawn from: a sum or
    // product is at least 3, so one less fits, and a difference or quotient lies below its total,
    // so one more fits.
    std::vector<int> wrong;
    for (int by : {-10, -2, -1, 1, 2, 10})
        if (result + by >= 1 && result + by <= range.high) wrong.push_back(result + by);
    // A sum below one of its parts would be too plain.
    if (c.sign == Sign::Plus)
        wrong = preferred(std::move(wrong), [&](int n) { return n > std::max(c.first, c.second); });
    return {c, rng.pick(wrong)};
}

// Both sides must have the same sign. Quotients are compared crosswise because spoiling may leave
// a remainder: 13 / 4 and 12 / 4 both give 3 in whole numbers, but 13 x 4 is not 12 x 4.
bool equal(const Calculation& a, const Calculation& b) {
    if (a.sign == Sign::Divide) return a.first * b.second == b.first * a.second;
    return a.result() == b.result();
}

// Changes one of the four numbers by 1.
void spoil(Calculation& left, Calculation& right, Range range, Rng& rng) {
    // Gathers the changes that leave the equation false, then picks one: 3 + 4 = 5 + 2 may become
    // 3 + 4 = 5 + 3.
    std::vector<std::pair<Calculation, Calculation>> wrong;
    for (int which = 0; which < 4; ++which)
        for (int by : {-1, 1}) {
            // A fresh copy for each try, so that changes do not add up. The pointers below lead
            // into this copy.
            auto sides = std::pair(left, right);
            const std::array numbers{&sides.first.first, &sides.first.second, &sides.second.first,
                                     &sides.second.second};
            *numbers[std::size_t(which)] += by;
            // Differences must also stay at 0 or above on both sides.
            if (range.has(*numbers[std::size_t(which)]) && !equal(sides.first, sides.second) &&
                (left.sign != Sign::Minus ||
                 (sides.first.result() >= 0 && sides.second.result() >= 0)))
                wrong.push_back(sides);
        }
    std::tie(left, right) = rng.pick(wrong);
}

}  // namespace

Dealt<QuestionRound> relation(QuestionDraw& d) {
    enum { Greater, Less, Equal };
    const Range range = overlap(recordRange(d), {0, d.pack.questions.numbers.high});
    if (range.empty()) return unplayable("no numbers in " + rangeText(recordRange(d)));
    // Half of the pairs lie close together for their range: 4 and 5, or 512 and 530.
    const int reach = d.rng.coin() ? range.size() : std::max(1, range.size() / 10);
    const bool noEqual = d.record.questions->neverEqual;
    std::vector<int> answers;
    // A range of one number has no unequal pair, so Equal is then the answer even under
    // `neverEqual`. The draw of `lower` below relies on this.
    if (range.size() > 1) answers = {Greater, Less};
    if (!noEqual || answers.empty()) answers.push_back(Equal);
    const int answer = d.memory[QuestionKind::Relation].draw(answers, d.rng);

    int a = d.rng.between(range.low, range.high), b = a;
    if (answer != Equal) {
        // Stopping one short of the top leaves room for a higher number. In 0 to 99 with a reach
        // of 10, a lower number of 95 leaves 96 to 99.
        const int lower = d.rng.between(range.low, range.high - 1);
        const int higher = d.rng.between(lower + 1, std::min(range.high, lower + reach));
        a = answer == Greater ? higher : lower;
        b = answer == Greater ? lower : higher;
    }

    QuestionRound round;
    round.board = SignRow{{a, Mark::Blank, b}};
    for (const auto& [value, word] :
         {std::pair{Greater, "greater"}, {Less, "less"}, {Equal, "equal"}})
        round.choices.push_back(wordCard(value, value == answer, word, word));
    round.lines = linesOf(d, noEqual ? Lines{"Greater than or less than?", ""}
                                     : Lines{"Greater than, less than,", "or equal to?"});
    round.instruction =
        speakPhrase(noEqual ? "greaterThanOrLessThan" : "greaterThanLessThanOrEqualTo");
    return round;
}

Dealt<QuestionRound> signMissing(QuestionDraw& d) {
    const int answer = d.memory[QuestionKind::SignMissing].draw({0, 1}, d.rng);
    // The gap has one solution: the second number is at least 1, so adding and taking it away
    // never give the same result.
    const Sign sign = answer == 0 ? Sign::Plus : Sign::Minus;
    const auto calculation = drawCalculation({sign, recordRange(d)}, d.rng);
    if (!calculation) return unplayable("no equation in " + rangeText(recordRange(d)));

    QuestionRound round;
    const SignRow shown = equation(side(*calculation, true), {calculation->result()}, d.rng);
    round.board = shown;
    // The order matters: `answer` is also the index of the right card when its speech is replaced
    // below.
    round.choices = {wordCard(0, answer == 0, "plusCard", "plus"),
                     wordCard(1, answer == 1, "minusCard", "minus")};
    if (d.pack.questions.readsEquations)
        round.choices[std::size_t(answer)].speech = speakRow(shown, speakSign(sign));
    round.lines = linesOf(d, {"Which sign is missing?", ""});
    round.instruction = speakPhrase("whichSignIsMissing");
    return round;
}

Dealt<QuestionRound> trueFalse(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const bool twoSided = options.twoSided;
    const Sign sign = drawSign(options.sign, d.rng);
    EquationRule rule{sign, recordRange(d), d.record.cards.regroup};
    // The pack's range for two-sided equations, if it has one, goes before the record's.
    if (twoSided) rule.range = d.pack.questions.balanceRange.value_or(rule.range);
    if (twoSided && addsOrTakesAway(sign)) rule.largestSecond = 5;
    const auto calculation = drawCalculation(rule, d.rng);
    if (!calculation) return unplayable("no equation in " + rangeText(rule.range));

    SignRow board;
    const bool isTrue = d.rng.coin();
    if (twoSided) {
        Calculation left = *calculation, right = drawEqual(left, rule, d.rng);
        // Starts at 1 and not at the low end of the rule's range, since the parts of a total may
        // lie below that.
        if (!isTrue) spoil(left, right, {1, rule.range.high}, d.rng);
        board = equation(side(left), side(right), d.rng);
    } else {
        auto [shown, result] = isTrue ? std::pair(*calculation, calculation->result())
                                      : madeFalse(*calculation, rule.range, d.rng);
        board = equation(side(shown), {result}, d.rng);
    }
    QuestionRound round;
    round.board = board;
    round.choices = {wordCard(1, isTrue, "true", "trueSound"),
                     wordCard(0, !isTrue, "false", "falseSound")};
    round.lines = linesOf(d, {"True or false?", ""});
    Speech speech = speakPhrase("trueOrFalse");
    // Reads the board as it stands, true or false, so the voice does not give the answer away.
    if (d.pack.questions.readsEquations) speech = speech + afterPause(200ms, speakRow(board));
    round.instruction = speech;
    return round;
}

}  // namespace ravoz
