/*
 * Deals a game in which pieces go into slots: counted rows, runs, shapes, the digits of a number
 * or an equation. dealPuzzleSlots() finds the set, and Dealer turns its task into slot values,
 * opens the slots and adds a piece for each slot and then the wrong ones. After that the pieces
 * are shuffled, and pairUp() ties them to their slots, in this order. What can't be dealt comes
 * back as a reason, which withAnyOf() also takes as the sign to try another choice. Numbers used
 * before are kept in the caller's draw.
 */
#include "rules/minigames/puzzle_slots.h"

#include <algorithm>
#include <bit>
#include <numeric>
#include <string>
#include <utility>

#include "rules/draw.h"

namespace ravoz {

namespace {

using Task = SlotSet::Task;
using Wrong = SlotSet::Wrong;
using Numbers = std::vector<int>;

// Counts a piece for every slot, closed ones too, and the extra ones.
constexpr int kMostPieces = 10;
constexpr int kHighestOutline = 10, kHighestPicture = 20, kHighestSpoken = 999;
constexpr int kLongestStep = 20;            // of a run whose steps are all drawn
constexpr std::size_t kRestingNumbers = 6;  // then all of them may come again

// What `make` gives for one of the choices with which it succeeds; each of those is as likely.
template <class Make>
Dealt<SlotDeal> withAnyOf(Numbers choices, Rng& rng, std::string ifNone, Make make) {
    // `ifNone` is given only if there are no choices; otherwise a failure has the reason of the
    // last one tried. As `make` may run many times, it should not mark numbers as used before it
    // has succeeded.
    Dealt<SlotDeal> made = unplayable(std::move(ifNone));
    rng.shuffle(choices);
    for (auto choice = choices.begin(); choice != choices.end() && !made; ++choice)
        made = make(*choice);
    return made;
}

std::size_t drawWeighted(const std::vector<double>& weights, Rng& rng) {
    double left = rng.real() * std::accumulate(weights.begin(), weights.end(), 0.0);
    std::size_t drawn = 0;
    // Weights 2, 0, 3 and a draw of 0.5 leave 2.5 to use up: the first takes 2, the second is
    // passed over, the third is drawn. `drawn` moves only to weights above zero, so rounding at
    // the end can't pick an impossible one.
    for (std::size_t i = 0; i < weights.size() && left >= 0; ++i) {
        if (weights[i] > 0) drawn = i;
        left -= weights[i];
    }
    return drawn;
}

// `count` rising numbers from one of `starts` on, 1 to 20 apart and none above `highest`. Every
// such row is as likely. There must be one.
Numbers drawUnevenRun(Range starts, int count, int highest, Rng& rng) {
    // By the number of steps and the room that they have: in how many ways they can be made.
    const int ample = kLongestStep * (count - 1);
    // ways[steps][room] says in how many ways that many steps of 1 to 20 add up to at most `room`.
    // No steps can be made in one way. More room than `ample` adds nothing, so waysOn() cuts it
    // off there. Ten numbers have up to 20^9 ways, too many for 32 bits but exact in a double.
    std::vector<std::vector<double>> ways{std::vector<double>(std::size_t(ample) + 1, 1)};
    const auto waysOn = [&](int steps, int room) {
        return room < 0 ? 0 : ways[std::size_t(steps)][std::size_t(std::min(room, ample))];
    };
    for (int steps = 1; steps < count; ++steps) {
        std::vector<double> more{0};
        // One more unit of room lets each last step be one longer: the ways with a last step of 1
        // are new, and those that would need 21 drop out. Two steps in a room of 3 give 3 ways:
        // 1+1, 1+2 and 2+1.
        for (int room = 1; room <= ample; ++room)
            more.push_back(more.back() + waysOn(steps - 1, room - 1) -
                           waysOn(steps - 1, room - 1 - kLongestStep));
        ways.push_back(std::move(more));
    }
    Numbers run;
    for (Range next = starts; std::ssize(run) < count;
         next = {run.back() + 1, run.back() + kLongestStep}) {
        std::vector<double> weights;
        // A number weighs as much as the rows that can still follow it. For two numbers up to 4
        // that start from 1 to 3, the starts weigh 3, 2 and 1, so each of the six rows is as
        // likely. A number with no room left weighs nothing.
        for (const int number : numbersIn(next))
            weights.push_back(waysOn(count - 1 - int(run.size()), highest - number));
        run.push_back(next.low + int(drawWeighted(weights, rng)));
    }
    return run;
}

// How many different digits a number has, without 0: one bit for each digit seen, and the shift
// drops that of 0. 505 gives 1, and 0 gives 0.
int digitsAboveZero(int number) {
    unsigned seen = 0;
    for (; number > 0; number /= 10) seen |= 1u << number % 10;
    return std::popcount(seen >> 1);
}

// Deals the slots of one game, and pieces for all of them, open or not, with the wrong ones last.
class Dealer {
public:
    // Keeps references to `draw` and `set`, which must outlive it. `puzzle` and `questions` must
    // be there; dealPuzzleSlots() checks that first.
    Dealer(const PuzzleSlotsDraw& draw, const SlotSet& set)
        : draw_(draw),
          set_(set),
          puzzle_(*draw.record.puzzle),
          questions_(*draw.record.questions),
          rng_(draw.rng),
          range_{puzzle_.minRand, puzzle_.maxRand},
          starts_(draw.record.cards.range()),
          blanks_{puzzle_.minSlotNum, puzzle_.maxSlotNum},
          extra_(puzzle_.incorrectChoices) {}

    Dealt<SlotDeal> deal() {
        if (set_.task == Task::Digits) return digits();
        if (set_.task == Task::Equation) return equation();
        // Without a fixed count, 2, 3 and 4 are tried in random order. If a run's single blank may
        // be slot 4, run() refuses the shorter rows and four slots remain.
        const auto count = questions_.numAnswers.maybe();
        return withAnyOf(count ? Numbers{*count} : Numbers{2, 3, 4}, rng_, "",
                         [this](int slotCount) { return row(slotCount); });
    }

    // Stays 0 unless the task is Digits.
    int puzzleNumber() const { return puzzleNumber_; }

private:
    Dealt<SlotDeal> row(int count) {
        if (count < 1) return unplayable("there is no slot");
        if (count + extra_ > kMostPieces) return tooMany(count);
        if (set_.task == Task::Shapes) return shapes(count);
        // Stops at the top of the range, even with fewer slots than asked: 1 to 3 with a count of
        // 5 gives three.
        if (set_.task == Task::CountFromLowest)
            return board(numbersIn({range_.low, std::min(range_.high, range_.low + count - 1)}));
        // Only the first number must lie in the range: from 1 to 10, a count of 3 may give 10, 11,
        // 12. If board() has no pieces for that, another first number is tried.
        if (set_.task == Task::CountOn)
            return withAnyOf(numbersIn(range_), rng_, "there are no numbers", [&](int first) {
                return board(numbersIn({first, first + count - 1}));
            });
        return run(count);
    }

    std::unexpected<Unplayable> tooMany(int count) const {
        return unplayable(std::to_string(count + extra_) + " pieces, but at most 10");
    }

    // The numbers for which there are pieces and slots.
    Range shown() const {
        if (set_.task == Task::Shapes) return {1, draw_.numShapes};
        // Outlines limit the numbers whatever the pieces look like, so they are asked about first.
        if (set_.slots.picture == SlotSet::Slots::Picture::Outline) return {0, kHighestOutline};
        const bool pictures = set_.pieces.picture == SlotSet::Pieces::Picture::Colourful;
        return {0, pictures ? kHighestPicture : kHighestSpoken};
    }

    Dealt<SlotDeal> digits() {
        if (range_.empty() || range_.low < 0 || range_.high > kHighestSpoken)
            return unplayable("numbers from 0 to 999 can be built");
        Numbers numbers = numbersIn(range_);
        // The most different digits that a number of the range takes from 1 to 9, where the extra
        // ones come from. With 100 to 999 it is 3, which leaves six. Checking the worst number
        // keeps the outcome free of the draw.
        const int taken = digitsAboveZero(std::ranges::max(numbers, {}, digitsAboveZero));
        if (extra_ > 9 - taken)
            return unplayable(std::to_string(extra_) + " extra digits, but at most " +
                              std::to_string(9 - taken));
        const int longest = int(std::to_string(range_.high).size());
        // Not covered by the check above: 100 alone leaves eight extra digits, but with its three
        // slots that makes eleven pieces.
        if (longest + extra_ > kMostPieces) return tooMany(longest);

        Numbers& used = draw_.level.usedSlotPuzzleNums;
        if (used.size() >= kRestingNumbers) used.clear();
        // With fewer used numbers than the range has, at least one is left to pick. In a range of
        // 1 to 3 all are used after three games; from then on only the previous number is held
        // back.
        if (std::ssize(used) < range_.size()) {
            for (const int number : used) std::erase(numbers, number);
            draw_.run.prevSlotNum = puzzleNumber_ = rng_.pick(numbers);
        } else {
            puzzleNumber_ = *drawFresh(numbers, draw_.run.prevSlotNum, rng_);
        }
        if (!contains(used, puzzleNumber_)) used.push_back(puzzleNumber_);

        Numbers digits;
        for (const char digit : std::to_string(puzzleNumber_)) digits.push_back(digit - '0');
        return board(digits);
    }

    Dealt<SlotDeal> shapes(int count) {
        const int there = draw_.numShapes;
        if (count > there)
            return unplayable(std::to_string(count) + " shapes, but the pack has " +
                              std::to_string(there));
        // Named shapes are taken in the order given, and the range is not looked at.
        if (const Numbers& named = puzzle_.numbers; !named.empty()) {
            const auto once = [&](int shape) { return std::ranges::count(named, shape) == 1; };
            if (std::ssize(named) != count || !std::ranges::all_of(named, once))
                return unplayable("name " + std::to_string(count) + " different shapes");
            return board(named);
        }
        if (range_.low < 1) return unplayable("shapes count from 1");
        // A range that is too small or reaches past the last shape is stretched to it, and failing
        // that starts from 1. With 8 shapes and a count of 4, 3 to 5 becomes 3 to 8, but 6 to 7
        // becomes 1 to 8.
        const Range from = count <= range_.size() && range_.high <= there ? range_
                           : count <= there - range_.low                  ? Range{range_.low, there}
                                                                          : Range{1, there};
        if (!leavesWrong(from, count)) return tooFewWrong();
        return board(drawSome(numbersIn(from), std::size_t(count), rng_));
    }

    Dealt<SlotDeal> run(int count) {
        const bool rising = !questions_.falling;
        // A step that is neither a number nor random means that every step is drawn on its own.
        const bool uneven = !questions_.skip.isNumber() && !questions_.skip.is(Drawn::Random);
        if (set_.task == Task::Order && !rising)
            return unplayable(
                "these slots ask for rising numbers; \"cards order down\" counts down");
        // Of 2, 4, 6 and a 3, any three are in order. Only a row that was seen can be put back.
        if (set_.task == Task::Order && extra_ > 0 && !set_.show.finished)
            return unplayable("an extra piece would fit the order as well");
        // Both ends are checked, not the drawn blank, so that finished() can draw any of them.
        if (set_.oneOpen && (blanks_.empty() || blanks_.low < 1 || blanks_.high > count))
            return unplayable("the blank is one of the slots 1 to " + std::to_string(count));
        if (uneven) return unevenRun(count, rising);
        // The step is handed on as `placeMatch` too, so runs of 5 start at a multiple of 5. Steps
        // for which no first number fits give way to the others.
        if (questions_.skip.is(Drawn::Random))
            return withAnyOf({2, 5, 10}, rng_, "",
                             [&](int skip) { return evenRun(count, skip, skip, rising, range_); });
        const int skip = questions_.skip.number();
        if (skip < 1) return unplayable("a run needs a step of 1 or more");
        return evenRun(count, skip, questions_.placeMatch.value_or(0), rising, std::nullopt);
    }

    Range firstNumbers() const {
        const auto given = questions_.startNum.maybe();
        return given ? Range{*given, *given} : starts_;
    }

    std::unexpected<Unplayable> noRoom(int count) const {
        return unplayable(std::to_string(count) + " such numbers don't fit in " +
                          rangeText(range_));
    }

    // Where the step is drawn, the bounds of the first number cannot keep the last one `within`.
    Dealt<SlotDeal> evenRun(int count, int skip, int placeMatch, bool rising,
                            std::optional<Range> within) {
        Numbers firsts = numbersIn(firstNumbers());
        // A start number given by the level stands even if it is no multiple.
        if (skip > 1 && placeMatch > 0 && !questions_.startNum.isNumber())
            std::erase_if(firsts, [&](int first) { return first % placeMatch != 0; });
        return withAnyOf(
            std::move(firsts), rng_, noRoom(count).error().why, [&](int first) -> Dealt<SlotDeal> {
                Numbers numbers{first};
                // The step grows after each use: from 1, with a step of 1 that grows by 1, come 1,
                // 2, 4, 7.
                for (int step = skip; std::ssize(numbers) < count; step += questions_.growing)
                    numbers.push_back(numbers.back() + (rising ? step : -step));
                // The run goes one way only, so its last number is the one that can leave the
                // range. With 0 to 100, four numbers by tens can't start at 80, and withAnyOf()
                // goes on to another start.
                if (within && !within->has(numbers.back())) return noRoom(count);
                return board(numbers, placeMatch);
            });
    }

    Dealt<SlotDeal> unevenRun(int count, bool rising) {
        const Range room{std::max(range_.low, shown().low), std::min(range_.high, shown().high)};
        // A falling run is a rising one of negative numbers.
        const Range firsts = firstNumbers();
        // Falling from 8 to 10 in a room of 1 to 10 becomes rising from -10 to -8 with -1 as the
        // highest. A run of -9, -5, -2 is then turned back into 9, 5, 2.
        const Range from = rising ? Range{std::max(firsts.low, room.low), firsts.high}
                                  : Range{-std::min(firsts.high, room.high), -firsts.low};
        const int highest = rising ? room.high : -room.low;
        // The tightest row, from the lowest start in steps of 1, must fit. drawUnevenRun() needs
        // this, as it can't report that there is no row.
        if (from.empty() || from.low + count - 1 > highest) return noRoom(count);
        if (set_.wrong == Wrong::Range && !leavesWrong(room, count)) return tooFewWrong();
        Numbers numbers = drawUnevenRun(from, count, highest, rng_);
        if (!rising)
            for (int& number : numbers) number = -number;
        return board(numbers);
    }

    Dealt<SlotDeal> equation() {
        constexpr int kSlots = 5, kOtherSigns = 2, kAnySplit = 20;
        // Smaller totals are cut off without a word; only a range wholly below 3 is refused.
        const Range totals{std::max(starts_.low, 3), starts_.high};
        if (totals.empty() || totals.high > kHighestSpoken)
            return unplayable("equations have totals from 3 to 999");
        if (kSlots + extra_ > kMostPieces) return tooMany(kSlots);
        if (!set_.oneOpen && extra_ > 0)
            return unplayable("a whole equation takes no extra pieces");
        if (set_.oneOpen && (blanks_.empty() || blanks_.low < 1 || blanks_.high > kSlots))
            return unplayable("the blank is one of the slots 1 to 5");
        // Slots 2 and 4 hold the signs. wrongSigns() would run out of signs if it were asked for a
        // third.
        if ((blanks_.has(2) || blanks_.has(4)) && extra_ > kOtherSigns)
            return unplayable("there are only two other signs");
        const auto& options = draw_.record.equations;
        const auto sign = drawSign(options ? options->sign : Sign::Plus, rng_);
        if (!addsOrTakesAway(sign)) return unplayable("slots add or take away");

        const int total = *drawFresh(numbersIn(totals), draw_.run.prevSlotsEquationAnswer, rng_);
        // From 20 on the split avoids tiny parts: 28 is divided between 10 + 18 and 23 + 5.
        const int first = total < kAnySplit ? rng_.between(1, total - 1)
                                            : rng_.between(total * 5 / 14, total * 5 / 6);
        // Taking away uses the same split: 28 with a `first` of 10 is 28 - 18, which leaves 10.
        return finished(equationSlots({sign == Sign::Plus ? first : total, sign, total - first}),
                        questions_.placeMatch.value_or(0));
    }

    // The one check that every number has its piece and slot; the tasks that count or name numbers
    // rely on it.
    Dealt<SlotDeal> board(const Numbers& numbers, int placeMatch = 0) {
        SlotDeal deal;
        for (const int number : numbers) {
            if (!shown().has(number))
                return unplayable("these pieces are there for " + rangeText(shown()) + " only");
            deal.slots.push_back({number});
        }
        if (deal.slots.empty()) return unplayable("there are no numbers");
        return finished(std::move(deal), placeMatch);
    }

    // Opens the blank, and adds the pieces.
    Dealt<SlotDeal> finished(SlotDeal deal, int placeMatch) {
        // If all slots are open there is no single blank, and the first slot stands in for it when
        // wrong pieces are chosen.
        const auto blank =
            std::size_t(set_.oneOpen ? rng_.between(blanks_.low, blanks_.high) - 1 : 0);
        Numbers taken;
        for (std::size_t i = 0; i < deal.slots.size(); ++i) {
            SlotDeal::Slot& slot = deal.slots[i];
            slot.open = !set_.oneOpen || i == blank;
            deal.pieces.push_back(slot.value);
            // Signs are left out, so `taken` may be shorter than the slots.
            if (const int* number = std::get_if<int>(&slot.value)) taken.push_back(*number);
        }
        const SlotValue asked = deal.slots[blank].value;
        if (const auto* sign = std::get_if<SlotSign>(&asked)) {
            // A blank sign gets only signs as wrong pieces, since a number would give itself away.
            for (const SlotSign other : wrongSigns(*sign)) deal.pieces.push_back(other);
            return deal;
        }
        const Numbers wrong = wrongNumbers(taken, std::get<int>(asked), placeMatch);
        // The last check for enough wrong pieces; the earlier ones save a draw that is bound to
        // end here.
        if (std::ssize(wrong) < extra_) return tooFewWrong();
        deal.pieces.insert(deal.pieces.end(), wrong.begin(), wrong.end());
        return deal;
    }

    std::unexpected<Unplayable> tooFewWrong() const {
        return unplayable("there are no " + std::to_string(extra_) +
                          " extra pieces that fit nowhere");
    }

    std::vector<SlotSign> wrongSigns(SlotSign right) {
        // Minus is in twice, so it is drawn first two times in three when the equals or plus sign
        // is asked for. erase() takes out both, so no wrong sign comes twice.
        std::vector signs{SlotSign::Equals, SlotSign::Plus, SlotSign::Minus, SlotSign::Minus};
        std::erase(signs, right);
        std::vector<SlotSign> wrong;
        while (std::ssize(wrong) < extra_) {
            wrong.push_back(rng_.pick(signs));
            std::erase(signs, wrong.back());
        }
        return wrong;
    }

    Range rangeForWrong(int count) const {
        // If the slots can use up the whole range, it is widened by one on each side: 1 to 5 with
        // five slots becomes 1 to 6, as nothing goes below 1 and the upper limits allow it.
        const int beyond = range_.size() <= count ? 1 : 0;
        return {std::max(range_.low - beyond, 1),
                std::min({range_.high + beyond, draw_.traits.highestWrong, shown().high})};
    }

    // Whichever `count` numbers of `from` the slots take.
    bool leavesWrong(Range from, int count) const {
        const Range wrong = rangeForWrong(count);
        const Range shared{std::max(wrong.low, from.low), std::min(wrong.high, from.high)};
        // Counts as if the slots took as many of the possible wrong numbers as they can. With 1 to
        // 5, four slots and two extra pieces, only one number is sure to be left, so this fails.
        return wrong.size() - std::min(count, shared.size()) >= extra_;
    }

    Numbers wrongNumbers(const Numbers& taken, int asked, int placeMatch) {
        const int reach = draw_.record.cards.answerRange.value_or(extra_);
        const Range pieces{1, shown().high};
        Range from;
        switch (set_.wrong) {
            case Wrong::NearFirst:
                return pickNear(taken.front(), extra_, 1, reach, pieces, taken, rng_);
            case Wrong::NearBlank: {
                if (set_.task != Task::Equation)
                    return pickNear(asked, extra_, placeMatch, reach, pieces, taken, rng_);
                // No part is larger than its whole.
                const Range parts{1, std::ranges::max(taken)};
                // In 3 + 4 = 7 with the 4 missing, 1, 2, 5 and 6 are free below the total, enough
                // for up to four extra pieces. If the total itself is asked for, or too few are
                // free, all numbers with pieces may serve.
                const bool asksForPart =
                    asked < parts.high && std::ssize(numbersBut(taken, parts)) >= extra_;
                const Range fitting = asksForPart ? parts : pieces;
                Numbers wrong = pickNear(asked, extra_, placeMatch, reach, fitting, taken, rng_);
                // Left out where the wrong numbers are to keep to multiples.
                if (placeMatch <= 1) missOneByTen(wrong, asked, fitting, taken);
                return wrong;
            }
            // A number of one digit has others of its range beside it.
            case Wrong::Digits:
                // Starts from 1 otherwise, to match digits(), which leaves 0 out when it counts
                // the digits that remain.
                from = range_.high <= 9 && range_.size() > extra_ ? range_ : Range{1, 9};
                break;
            case Wrong::Range: from = rangeForWrong(int(taken.size())); break;
        }
        return drawSome(numbersBut(taken, from), std::size_t(extra_), rng_);
    }

    const PuzzleSlotsDraw& draw_;
    const SlotSet& set_;
    const PuzzleOptions& puzzle_;
    const QuestionsOptions& questions_;
    Rng& rng_;
    const Range range_;   // of all that is shown
    const Range starts_;  // of a run's first number, or an equation's total
    const Range blanks_;
    const int extra_;
    int puzzleNumber_ = 0;
};

// Every slot takes the first piece of its value that is left; those of closed slots stay there.
void pairUp(PuzzleSlotsDeal& deal) {
    const std::vector<SlotDeal::Slot>& slots = deal.board.slots;
    std::vector<bool> paired(slots.size());
    // Equal pieces get different slots through `paired`. In 4 + 4 = 8 with only the second 4 open,
    // the first 4 found goes to the closed slot and the other remains for the open one.
    for (const SlotValue& piece : std::exchange(deal.board.pieces, {})) {
        std::size_t slot = 0;
        while (slot < slots.size() && (paired[slot] || slots[slot].value != piece)) ++slot;
        const bool found = slot < slots.size();
        if (found) paired[slot] = true;
        if (found && !slots[slot].open) continue;
        deal.board.pieces.push_back(piece);
        deal.hasSlot.push_back(found ? std::optional(slot) : std::nullopt);
    }
}

}  // namespace

Dealt<PuzzleSlotsDeal> dealPuzzleSlots(const PuzzleSlotsDraw& draw) {
    const GameEntry& record = draw.record;
    if (!record.puzzle || !record.questions)
        return unplayable("it doesn't say what the slots are for");
    // Kept in a local because the dealer refers to it; it is moved into the deal only after deal()
    // has run.
    std::optional<SlotSet> set = slotSet(*record.puzzle, draw.traits, draw.remote);
    if (!set)
        return unplayable("this pack has no set \"" + record.puzzle->imageSet + "\" for slots");

    Dealer dealer(draw, *set);
    Dealt<SlotDeal> board = dealer.deal();
    if (!board) return std::unexpected(board.error());
    PuzzleSlotsDeal deal{std::move(*set), std::move(*board), dealer.puzzleNumber()};
    draw.rng.shuffle(deal.board.pieces);
    // The piece of a lone open slot may lie anywhere: a place where it never lies would tell.
    const auto open = std::ranges::count(deal.board.slots, true, &SlotDeal::Slot::open);
    // Must come after the shuffle, which would undo it, and before pairUp(), which notes the slots
    // by the order of the pieces.
    if (!deal.set.mayBeginRight && open > 1) keepFromFront(deal.board, draw.rng);
    pairUp(deal);
    // A closed last slot has nothing left to ask for at the end of the row.
    deal.asksForNext = deal.board.slots.back().open && !record.questions->mayMissAny;
    return deal;
}

}  // namespace ravoz
