/*
 * Deals and plays the rows of a plan that teaches numbers. faultOf vets a row beforehand, and the
 * dealing leans on it: numbers are dereferenced and picture counts subtracted without another
 * check. dealNumberTurn picks a row, then the numbers to ask, then the pictures to show, and
 * NumberRound judges the touches. The two meet in PlanProgress: a miss leaves the row that teaches
 * the number in teachAgain, the next deal takes that row before any other, and finishing a turn
 * clears it.
 */
#include "rules/minigames/touch_number.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

using Mode = TouchNumberStep::Mode;

constexpr int kMostPictures = 4;
constexpr int kGame2LoopFourStart = 5;  // so often the last row but one comes up
constexpr int kWidest = 10;             // of the pictures: it stands at the left
constexpr int kNarrowRange = 3;         // in which a number may be asked twice running

// Settles the one or two numbers to ask for. A number fixed by the row is taken as it is, and an
// empty one is drawn from the range.
std::vector<int> drawAsked(const TouchNumberStep& step, int highest, int pictures,
                           AskedNumbers& memory, Rng& rng) {
    const Range range = step.choicesRange.value_or(Range{1, highest});
    const auto draw = [&](std::optional<int>& last, std::optional<int> other) {
        std::vector<int> open = numbersIn(range);
        // Keeps the two asked numbers apart. An empty `other` equals no number, so nothing is
        // removed then.
        std::erase(open, other);
        // A range of three or fewer is drawn from without regard to the last number, since leaving
        // out both that and the other asked one could leave a single choice.
        return *(range.size() > kNarrowRange ? drawFresh(open, last, rng) : drawOne(open, rng));
    };
    const bool two = step.numbers.size() > 1;
    const std::optional<int> first = step.numbers[0], second = two ? step.numbers[1] : std::nullopt;

    std::vector asked{first ? *first : draw(memory.prevnumberCount, second)};
    // A row with one open number may get a second by the toss of a coin, but only with two
    // pictures or more, as both numbers must be shown. The coin comes last, so rows that rule a
    // second number out use up no random draw.
    if (two || (!first && !step.single && pictures > 1 && rng.coin()))
        asked.push_back(second ? *second : draw(memory.prevSecondGameCount, asked[0]));
    return asked;
}

// Five numbers or more around the asked ones.
Range around(const std::vector<int>& asked, int highest) {
    const auto [low, high] = std::ranges::minmax(asked);
    Range near{low - 2, high + 2};
    // At either end the window slides instead of being cut: 1 and 2 both give 1 to 5, and 9 gives
    // 6 to 10 rather than 7 to 11, which would lose a number where 10 is the highest. In between,
    // 5 gives 3 to 7.
    if (asked.size() == 1) {
        if (low <= 2) near = {1, 5};
        if (low >= 9) near = {std::max(low, 10) - 4, std::max(low, 10)};
    } else if (low == 1) {
        // Two numbers widen on the free side only: 1 and 4 give 1 to 7, and below, 5 and 10 give 2
        // to 10.
        near = {1, high + 3};
    } else if (high >= 10) {
        near = {low - 3, high};
    }
    return {std::max(near.low, 1), std::min(near.high, highest)};
}

std::vector<int> drawShown(const TouchNumberStep& step, const std::vector<int>& asked, int highest,
                           int pictures, Rng& rng) {
    std::vector<int> others = numbersBut(asked, step.choicesRange.value_or(around(asked, highest)));
    // The subtraction is unsigned, so there must be at least as many pictures as asked numbers.
    // faultOf sees to that for the numbers of the row, and drawAsked for one that it adds.
    std::vector<int> shown = drawSome(std::move(others), std::size_t(pictures) - asked.size(), rng);
    shown.insert(shown.end(), asked.begin(), asked.end());
    if (step.randomOrder)
        rng.shuffle(shown);
    else
        std::ranges::sort(shown);
    // A 10 ends up first or second even in a sorted row: 8, 9, 10 becomes 10, 8, 9 or 8, 10, 9. A
    // lone 10 is left alone, because once it is taken out there is no second place to insert it
    // at.
    for (std::size_t i = 0; i < shown.size() && shown.size() > 1; ++i) {
        if (shown[i] != kWidest) continue;
        std::erase(shown, kWidest);
        shown.insert(shown.begin() + rng.between(0, 1), kWidest);
    }
    return shown;
}

Speech withNumber(std::string phrase, int number) {
    return speakPhrase(std::move(phrase)) + inInstruction(speakNumber(number));
}

}  // namespace

std::optional<Unplayable> faultOf(const TouchNumberStep& step, int highest) {
    const bool chooses = step.mode == Mode::Choose;
    const auto& asked = step.numbers;
    // The modes that teach need exactly one fixed number, which dealNumberTurn reads without
    // asking whether it is there.
    if (!chooses && (asked.size() != 1 || !asked[0])) return Unplayable{"teach one number"};
    if (asked.empty() || asked.size() > 2) return Unplayable{"ask for one number or two"};
    // Two open numbers pass, as drawAsked makes them differ.
    if (asked.size() == 2 && asked[0] && asked[0] == asked[1])
        return Unplayable{"ask for two different numbers"};

    const Range range = step.choicesRange.value_or(Range{1, highest});
    if (range.low < 1 || range.high > highest)
        return Unplayable{"there are only pictures of " + rangeText({1, highest})};
    for (const std::optional<int>& number : asked)
        if (number && !range.has(*number))
            return Unplayable{std::to_string(*number) + " is not in " + rangeText(range)};
    if (step.numChoices.low < std::ssize(asked) || step.numChoices.high > kMostPictures)
        return Unplayable{"show the asked numbers, and at most four"};
    // The pictures show different numbers, so the range must hold as many as the largest choice.
    if (range.size() < step.numChoices.high)
        return Unplayable{std::to_string(step.numChoices.high) + " pictures, but only " +
                          std::to_string(range.size()) + " numbers in " + rangeText(range)};
    return std::nullopt;
}

Dealt<NumberTurn> dealNumberTurn(const GameEntry& record, NumberPlan plan,
                                 const PlanProgress& progress, AskedNumbers& memory, Rng& rng) {
    const Range rows = record.cards.range();
    if (!plan.has(rows.low) || !plan.has(rows.high) || rows.empty())
        return unplayable("the plan has the rows 1 to " + std::to_string(plan.rows.size()));
    for (const int row : numbersIn(rows))
        if (plan[row].mode == Mode::Teach && record.nextWaypoint)
            return unplayable("row " + std::to_string(row) +
                              " only teaches, so the host stays: write \"stays\"");

    NumberTurn turn;
    turn.repeat = progress.teachAgain.has_value();
    // A row called for by a miss goes before the record's own rows, and may lie outside them.
    turn.row = turn.repeat ? *progress.teachAgain : rng.between(rows.low, rows.high);
    const TouchNumberStep& step = plan[turn.row];
    turn.mode = step.mode;
    if (turn.teaches()) {
        // A teaching turn shows its one number alone, and leaves the memory of drawn numbers as it
        // was.
        turn.asked = turn.shown = {*step.numbers[0]};
        return turn;
    }
    // Drawn before the asked numbers, since a second one depends on how many pictures there are.
    const int pictures = rng.between(step.numChoices.low, step.numChoices.high);
    turn.asked = drawAsked(step, plan.highest, pictures, memory, rng);
    turn.shown = drawShown(step, turn.asked, plan.highest, pictures, rng);
    turn.mixed = step.randomOrder;
    turn.canYou = rng.coin();
    return turn;
}

// The plan's rows, the progress and the memory are only borrowed, and must outlive the round.
NumberRound::NumberRound(NumberTurn turn, Lends lends) : turn_(std::move(turn)), lends_(lends) {}

NumberRound::Verdict NumberRound::touch(int number) {
    PlanProgress& progress = lends_.progress;
    if (number != asked()) {
        const auto rows = lends_.plan.rows;
        // The first row that purely teaches the asked number. Without one, a wrong touch just lets
        // the child try again.
        const auto teaching = std::ranges::find_if(rows, [this](const TouchNumberStep& step) {
            return step.mode == Mode::Teach && step.numbers[0] == asked();
        });
        if (!lends_.wrongTeaches || teaching == rows.end()) return Verdict::tryAgain;
        // Rows count from 1, the span from 0.
        progress.teachAgain = int(teaching - rows.begin()) + 1;
        progress.game2PrevMode = turn_.row;
        // Forgets the last drawn numbers, so the one just missed may be drawn again.
        lends_.memory = {};
        return Verdict::missed;
    }
    if (found_ + 1 < turn_.asked.size()) {
        ++found_;
        return Verdict::another;
    }
    // Kept for praised(). After a repeat it is the row before the missed one: a miss in row 7
    // gives 6, and one in row 1 gives 0, which no plan has. rowAfterChoice also counts, so a
    // finished turn must not be touched again.
    rowLeft_ = turn_.repeat      ? progress.game2PrevMode - 1
               : turn_.teaches() ? turn_.row + 1
                                 : rowAfterChoice();
    progress.teachAgain.reset();
    return Verdict::done;
}

// The rows follow each other, until the last but one comes up five times, and then the last for
// good.
int NumberRound::rowAfterChoice() {
    const int last = int(lends_.plan.rows.size());
    int& lastButOnes = lends_.progress.game2LoopingOne;
    int& lasts = lends_.progress.game2LoopingTwo;
    if (lasts > 0) {
        ++lasts;
        return last;
    }
    // With 12 rows, finishing a choice in row 10 sets the count to 1 and gives 11. The next four
    // choices raise it to 5 and give 11 again, and the one after that moves on from row 11 to 12.
    if (lastButOnes > 0 && lastButOnes < kGame2LoopFourStart) {
        ++lastButOnes;
        return last - 1;
    }
    const int next = turn_.row + 1;
    if (next == last - 1 && lastButOnes == 0) lastButOnes = 1;
    if (next == last && lastButOnes >= kGame2LoopFourStart) lasts = 1;
    return next;
}

bool NumberRound::praised() const {
    // Until touch() has returned `done`, rowLeft_ is 0 and there is no praise.
    return lends_.plan.has(rowLeft_) && lends_.plan[rowLeft_].mode != Mode::Teach;
}

Prompt askForNumber(int number, const std::string& word, Asking how, bool pick) {
    // Starts in lower case for use inside a sentence; the plain form below writes its own capital.
    const std::string what = (pick ? "pick the " : "touch the ") + word;
    switch (how) {
        case Asking::canYou:
            return {{"Can you " + what + "?", ""},
                    withNumber(pick ? "canYouPickThe" : "canYouTouchThe", number)};
        case Asking::now:
            return {{"Now " + what + ".", ""},
                    withNumber(pick ? "nowPickThe" : "nowTouchThe", number)};
        case Asking::plainly: break;
    }
    return {{(pick ? "Pick the " : "Touch the ") + word + ".", ""},
            withNumber(pick ? "pickThe" : "touchThe", number)};
}

Speech nameNumber(int number) {
    // Up to 79, only eight, eleven and eighteen begin with a vowel sound.
    const bool vowel = number == 8 || number == 11 || number == 18;
    return withNumber(vowel ? "thisIsAn" : "thisIsA", number);
}

}  // namespace ravoz
