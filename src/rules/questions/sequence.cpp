#include <algorithm>
#include <array>
#include <numeric>

#include "rules/questions/dealing.h"

// A row of numbers or a pattern of pictures with one item under a blank card.
namespace ravoz {

namespace {

constexpr Range kDrawnItems{4, 10}, kDrawnChoices{3, 5};

// How long the row may be: the record's length, or any that reaches its blank.
Dealt<std::vector<int>> rowLengths(const SequenceOptions& options) {
    if (options.numItems.maybe() > kDrawnItems.high)
        return unplayable("a row has " + std::to_string(kDrawnItems.high) + " places at most");
    const int blank = options.blankLocation.maybe().value_or(1);
    const std::vector<int> lengths =
        options.numItems.isNumber() ? std::vector{options.numItems.number()}
                                    : numbersIn(overlap(kDrawnItems, {blank, kDrawnItems.high}));
    if (blank < 1 || lengths.empty() || lengths.front() < std::max(2, blank))
        return unplayable("place " + std::to_string(blank) + " is not in the row");
    return lengths;
}

int drawnChoices(const QuestionDraw& d) {
    const NumberOrWord& count = d.record.sequence->numChoices;
    return count.isNumber() ? count.number() : d.rng.between(kDrawnChoices.low, kDrawnChoices.high);
}

// The blank's place, from 1: the record's, or one of the pack's choice among the sound ones.
Dealt<int> drawBlank(QuestionDraw& d, const std::vector<int>& sound, int length, int firstInside) {
    const NumberOrWord& wanted = d.record.sequence->blankLocation;
    if (wanted.isNumber()) {
        if (contains(sound, wanted.number())) return wanted.number();
        return unplayable("nothing tells what belongs on place " + std::to_string(wanted.number()));
    }
    if (sound.empty()) return unplayable("the pattern does not repeat in the row");
    using Blank = QuestionTraits::Blank;
    const std::vector<int> places = preferred(sound, [&](int place) {
        switch (d.pack.questions.blank) {
            case Blank::Anywhere: return true;
            case Blank::FromThird: return place >= 3;
            case Blank::Inside: return place >= firstInside && place < length;
        }
        return true;
    });
    return d.rng.pick(places);
}

struct Steps {
    std::vector<int> all;    // from item to item, as long as the longest row needs; never negative
    int place = 1;           // drawn first numbers are multiples of it
    int cards = 0;           // wrong cards lie whole steps of it away; 0: the record's reach
    bool irregular = false;  // each step is drawn for itself

    int way(int length) const {  // from the first of so many items to the last
        return std::accumulate(all.begin(), all.begin() + length - 1, 0);
    }
};

Dealt<Steps> drawSteps(QuestionDraw& d) {
    const SequenceOptions& options = *d.record.sequence;
    Steps steps;
    auto drawn = [&] { return d.rng.between(options.skipMin, options.skipMax); };
    steps.irregular = options.skip.is(Drawn::EachAnew);
    if (!options.skip.isNumber() && (options.skipMin < 1 || options.skipMin > options.skipMax))
        return unplayable("steps of " + rangeText({options.skipMin, options.skipMax}));
    int step = options.skip.isNumber() ? options.skip.number() : drawn();
    steps.cards = options.placeMatch.maybe().value_or(0);
    if (options.placeMatch.is(Drawn::Random)) {
        constexpr std::array kSteps{2, 5, 10};
        step = steps.cards = d.rng.pick(kSteps);
    }
    if (step < 1) return unplayable("a row needs a step of at least 1");

    const bool grows = options.growing;
    steps.place = std::max(1, steps.cards);
    if (steps.cards == 0 && d.pack.questions.rowCardsOnStep && !steps.irregular && !grows &&
        step > 1)
        steps.cards = step;
    for (int i = 1; i < std::max(kDrawnItems.high, options.numItems.maybe().value_or(0)); ++i) {
        steps.all.push_back(step);
        if (steps.irregular) step = drawn();
        if (grows) ++step;
    }
    return steps;
}

// The first numbers with which a row of `length` stays inside `range`.
std::vector<int> startsOf(const Steps& steps, int length, bool up, Range range) {
    const int way = steps.way(length);
    return numbersIn(up ? Range{range.low, range.high - way} : Range{range.low + way, range.high});
}

// Where the pack's youngest children start to count.
bool startsLow(int start, Range range) {
    if (range.low >= 11) return true;
    return range.high < 7 ? start <= 5 : range.high == 10 ? start <= 6 : start >= 3 && start <= 5;
}

// How the wrong cards lie around the right one. As a row may reach the first or the last number
// that there are cards for, their sides are drawn before it: else the right card would mostly be
// the smallest or the largest.
struct Sides {
    int smaller = 0, larger = 0;
};

std::optional<Sides> drawSides(const Steps& steps, int choices, Rng& rng) {
    if (steps.irregular) return std::nullopt;
    const int larger = rng.between(0, choices - 1);
    return Sides{choices - 1 - larger, larger};
}

// `wrong`: what may stand on the wrong cards.
Dealt<std::vector<int>> drawRow(QuestionDraw& d, const Steps& steps, Range shown, Range wrong,
                                const std::optional<Sides>& sides) {
    const SequenceOptions& options = *d.record.sequence;
    const bool up = !options.falling;
    Dealt<std::vector<int>> lengths = rowLengths(options);
    if (!lengths) return lengths;
    const Range range = overlap(recordRange(d), shown);
    auto starts = [&](int length) {
        if (!options.startNum.isNumber()) {
            std::vector<int> drawn = startsOf(steps, length, up, range);
            std::erase_if(drawn, [&](int n) { return n % steps.place != 0; });
            return drawn;
        }
        std::vector<int> possible = startsOf(steps, length, up, shown);
        const int start = options.startNum.number();
        return contains(possible, start) ? std::vector{start} : std::vector<int>{};
    };
    std::erase_if(*lengths, [&](int length) { return starts(length).empty(); });
    if (lengths->empty()) return unplayable("the row does not fit into " + rangeText(range));

    const int length = d.memory.rowLengths.draw(*lengths, d.rng);
    std::vector<int> possible = starts(length);
    if (d.pack.questions.smallRows)
        possible = preferred(std::move(possible), [&](int n) { return startsLow(n, range); });
    if (sides) {  // numbers that the row leaves free at both ends
        const int way = steps.way(length), step = std::max(1, steps.cards);
        possible = preferred(std::move(possible), [&](int n) {
            return (up ? n + way : n) + step * sides->larger <= wrong.high;
        });
        possible = preferred(std::move(possible), [&](int n) {
            return (up ? n : n - way) - step * sides->smaller >= wrong.low;
        });
    }
    std::vector<int> row{d.rng.pick(possible)};
    for (int i = 1; i < length; ++i)
        row.push_back(row.back() + (up ? 1 : -1) * steps.all[std::size_t(i) - 1]);
    return row;
}

// As many on each side as wanted, as far as there are numbers; the rest lies wherever there are
// some.
std::vector<int> wrongOnSides(int right, Sides sides, const Near& near, Rng& rng) {
    std::vector<int> wrong;
    auto draw = [&](int want, Range bounds) {
        for (int n : pickNear(right, want, near.step, near.reach, bounds, wrong, rng, near.shown))
            wrong.push_back(n);
    };
    draw(sides.larger, {right + 1, near.bounds.high});
    draw(sides.smaller, {near.bounds.low, right - 1});
    const int missing = sides.smaller + sides.larger - int(wrong.size());
    for (int n : wrongNumbers(right, missing, near, wrong, rng)) wrong.push_back(n);
    return wrong;
}

// Behind its neighbours and the row's far end a number tempts nobody. In its place comes one that
// lies before the neighbour: who counts on by ones, by tens or by half a step finds it.
void slipBetween(std::vector<int>& wrong, int right, const std::vector<int>& row, Rng& rng) {
    for (int& one : wrong) {
        const int way = one < right ? 1 : -1;  // to the right number
        std::optional<int> gap;                // from its neighbour
        for (const int shown : row)
            if (const int far = (right - shown) * way; far > 0 && far < gap.value_or(far + 1))
                gap = far;
        if (!gap) continue;
        std::vector<int> slips;
        for (const int step : {1, 10, *gap / 2})
            if (const int slip = right - (*gap - step) * way;
                step > 0 && step < *gap && !contains(wrong, slip) && !contains(slips, slip))
                slips.push_back(slip);
        one = drawOne(slips, rng).value_or(one);
    }
}

void ask(const QuestionDraw& d, QuestionRound& round, bool next) {
    round.lines = linesOf(d, {next ? "What comes next?" : "What's missing?", ""});
    const std::string file = next ? "whatComesNext" : "whatsMissing";
    if (d.pack.questions.rowVoicesInTurn)
        round.instruction = {{speakPhrase(file), speakPhrase(file + "2")}, Instruction::Turns::Row};
    else
        round.instruction = speakPhrase(file);
}

Dealt<QuestionRound> numberRow(QuestionDraw& d) {
    const NumberCards cards(d, CardKind::Numbers);
    const Dealt<Steps> steps = drawSteps(d);
    if (!steps) return std::unexpected(steps.error());
    const int choices = drawnChoices(d);
    const std::optional<Sides> sides = drawSides(*steps, choices, d.rng);
    const Range wrongs = d.pack.questions.smallRows
                             ? overlap(cards.range(), {1, recordRange(d).high})
                             : cards.range();
    const Dealt<std::vector<int>> row = drawRow(d, *steps, cards.range(), wrongs, sides);
    if (!row) return std::unexpected(row.error());
    const int length = int(row->size());
    const Dealt<int> place =
        drawBlank(d, numbersIn({1, length}), length, std::min(3, steps->all.front() + 1));
    if (!place) return std::unexpected(place.error());
    const std::size_t blank = std::size_t(*place) - 1;
    const int right = (*row)[blank];

    // Between the neighbours of an irregular row any number fits.
    std::vector<int> fitting;
    if (steps->irregular) {
        const bool up = row->front() < row->back();
        const int before = blank > 0 ? (*row)[blank - 1] : (up ? 0 : cards.range().high + 1);
        const int after =
            blank + 1 < row->size() ? (*row)[blank + 1] : (up ? cards.range().high + 1 : 0);
        fitting = numbersIn({std::min(before, after) + 1, std::max(before, after) - 1});
    }
    const int reach = recordReach(d, choices);
    Near near{1, reach, wrongs, cards.range(), *row};
    if (steps->cards > 0) {
        near.step = steps->cards;
        near.reach = d.pack.questions.rowCardsOnStep ? reach : choices - 1;
    }
    QuestionRound round;
    round.choices.push_back(cards.card(right, true, d.rng));
    std::vector<int> wrong = sides ? wrongOnSides(right, *sides, near, d.rng)
                                   : wrongNumbers(right, choices - 1, near, fitting, d.rng);
    if (d.pack.questions.rowSlips && !steps->irregular) slipBetween(wrong, right, *row, d.rng);
    for (const int one : wrong) round.choices.push_back(cards.card(one, false, d.rng));

    ItemRow items{{}, blank};
    for (int number : *row) items.items.push_back({number, speakNumber(number)});
    round.board = std::move(items);
    ask(d, round, blank + 1 == row->size());
    return round;
}

// The lengths of the runs of one picture in a unit: all 1, or for "repeat" some of them 2.
std::vector<int> drawRuns(int length, bool doubled, Rng& rng) {
    std::vector<int> runs(std::size_t(length), 1);
    if (!doubled) return runs;
    const int doubles = rng.between(1, length / 2);
    runs.assign(std::size_t(length - doubles), 1);
    std::fill_n(runs.begin(), doubles, 2);
    rng.shuffle(runs);
    return runs;
}

// Different pictures, and if possible others than those of the patterns before.
std::vector<int> drawUnit(QuestionDraw& d, const std::vector<int>& pictures, std::size_t count) {
    constexpr std::size_t kResting = 4;
    Resting<int>& before = d.memory.patternPictures;
    std::vector<int> open = before.rested(pictures, std::min(kResting, pictures.size() - count));
    std::vector<int> unit;
    while (unit.size() < count) {
        unit.push_back(before.draw(open, d.rng, 0));
        std::erase(open, unit.back());
    }
    return unit;
}

Dealt<QuestionRound> pictureRow(QuestionDraw& d) {
    const SequenceOptions& options = *d.record.sequence;
    const auto& pictures = d.sets.sequenceImageList;
    const bool doubled = options.doubled;
    if (options.patternLength < (doubled ? 2 : 1)) return unplayable("the pattern is too short");
    Dealt<std::vector<int>> lengths = rowLengths(options);
    if (!lengths) return std::unexpected(lengths.error());
    const int length = d.memory.rowLengths.draw(*lengths, d.rng);

    const Range all{0, int(pictures.size()) - 1};
    const std::vector<int> runs = drawRuns(options.patternLength, doubled, d.rng);
    const Range range = recordRange(d);
    Range open = all;
    if (d.pack.questions.patternsInRange) open = overlap(all, {range.low - 1, range.high - 1});
    if (open.size() < std::ssize(runs)) open = all;
    if (open.size() < std::ssize(runs)) return unplayable("too few pictures for the pattern");
    const std::vector<int> inUnit = drawUnit(d, numbersIn(open), runs.size());
    std::vector<int> unit;
    for (std::size_t i = 0; i < runs.size(); ++i)
        unit.insert(unit.end(), std::size_t(runs[i]), inUnit[i]);

    // Only where the pattern comes once more does it tell what is under the blank.
    std::vector<int> sound;
    for (int place : numbersIn({1, length}))
        if (place > options.patternLength || place + options.patternLength <= length)
            sound.push_back(place);
    const Dealt<int> place = drawBlank(d, sound, length, options.patternLength + 1);
    if (!place) return std::unexpected(place.error());

    ItemRow row{{}, std::size_t(*place) - 1};
    for (int i = 0; i < length; ++i) {
        const auto& picture = pictures[std::size_t(unit[std::size_t(i) % unit.size()])];
        row.items.push_back({ItemRow::Picture{picture.image, 0.6 * picture.w, 0.6 * picture.h},
                             speakWord(picture.vo)});
    }
    // The other pictures of the pattern tempt most.
    const int right = unit[row.blank % unit.size()];
    std::vector<int> others, strangers;
    for (int one : numbersIn(all))
        if (one != right) (contains(inUnit, one) ? others : strangers).push_back(one);
    d.rng.shuffle(others);
    d.rng.shuffle(strangers);
    others.insert(others.end(), strangers.begin(), strangers.end());
    others.resize(std::min(others.size(), std::size_t(drawnChoices(d) - 1)));

    QuestionRound round;
    auto lay = [&](int which, bool isRight) {
        const auto& picture = pictures[std::size_t(which)];
        round.choices.push_back({which, isRight, PictureFace{picture.card}, speakWord(picture.vo)});
    };
    lay(right, true);
    for (int one : others) lay(one, false);
    const bool next = row.blank + 1 == row.items.size();
    round.board = std::move(row);
    ask(d, round, next);
    return round;
}

}  // namespace

Dealt<QuestionRound> sequence(QuestionDraw& d) {
    const CardKind category = d.record.cards.category;
    if (category != CardKind::Numbers && category != CardKind::Pictures)
        return unplayable("a row of \"" + std::string(wordOf(category)) + "\"");
    Dealt<QuestionRound> round = category == CardKind::Numbers ? numberRow(d) : pictureRow(d);
    if (!round) return round;
    auto& [items, blank] = std::get<ItemRow>(round->board);
    for (std::size_t i = 0; i < items.size(); ++i)
        if (!d.pack.questions.itemsSpeak || i == blank) items[i].speech.clear();
    return round;
}

}  // namespace ravoz
