/*
 * Deals the two counting games, counting by touch and finding the container with a given number of
 * things, and words their instructions. Both check their range with countsOf and draw with
 * drawUnused from a memory that the caller keeps between games. That memory has to be cut down
 * before each draw, so that a number is left. Tally follows a game by touch while it is played.
 */
#include "rules/minigames/counting.h"

#include <array>
#include <string>

#include "rules/draw.h"

namespace ravoz {

namespace {

constexpr std::size_t kLongestMemory = 10;  // of the bubbles' answers

// Accepts only ranges within 1..10 that aren't empty; the draws of both games rely on this.
Dealt<Range> countsOf(const CardOptions& cards) {
    const Range range = cards.range();
    if (range.low < 1 || range.empty()) return unplayable("there is nothing to count");
    if (range.high > kMostCounted)
        return unplayable(std::to_string(range.high) + " things, but at most " +
                          std::to_string(kMostCounted));
    return range;
}

// `used` holds fewer numbers than the range, and then the drawn one too.
int drawUnused(Range range, std::vector<int>& used, Rng& rng) {
    // The draw is used without a check, so a full `used` would leave nothing to take. That is why
    // the callers clear or shorten it first.
    return used.emplace_back(*drawOne(numbersBut(used, range), rng));
}

}  // namespace

Dealt<int> dealTouchCount(const CardOptions& cards, TouchCounts& memory, Rng& rng) {
    const Dealt<Range> range = countsOf(cards);
    if (!range) return std::unexpected(range.error());
    // For 3..5 the fourth game finds three counts remembered and starts afresh. Counts left from
    // another range may be among them; the comparison still guarantees a free number.
    if (std::ssize(memory.prevNumImagesOne) >= range->size()) memory.prevNumImagesOne.clear();
    return drawUnused(*range, memory.prevNumImagesOne, rng);
}

Prompt askHowMany(const Noun& things) {
    return {{"How many " + things.plural + "?", ""},
            speakPhrase("howMany") + inInstruction(speakWord(things.pluralVO))};
}

std::optional<int> Tally::count(std::size_t thing) {
    // `thing` must be below total(), as the access isn't checked. Numbers go by the order of
    // touching, not by place.
    if (counted_[thing]) return std::nullopt;
    counted_[thing] = true;
    return ++sofar_;
}

std::size_t Tally::openFrom(std::size_t thing) const {
    // Begins with `thing` itself: of three things, from 2 on, it looks at 2, 0 and 1. When all are
    // counted, `thing` comes back unchanged.
    for (std::size_t step = 0; step < counted_.size(); ++step)
        if (const std::size_t next = (thing + step) % counted_.size(); !counted_[next]) return next;
    return thing;
}

Dealt<BubbleDeal> dealBubbles(const CardOptions& cards, BubbleAnswers& memory, Rng& rng) {
    const Dealt<Range> range = countsOf(cards);
    if (!range) return std::unexpected(range.error());
    const Range containers{cards.groupStartRange, cards.groupEndRange};
    if (containers.low < 1 || containers.empty()) return unplayable("there is no bubble");
    // No two containers hold the same count, so there can't be more of them than numbers in the
    // range.
    if (containers.high > range->size())
        return unplayable(std::to_string(containers.high) + " bubbles, but only " +
                          std::to_string(range->size()) + " numbers in " + rangeText(*range));

    std::vector<int>& answers = memory.prevBubbleAnswer;
    // Ten answers are forgotten at once. Otherwise only the oldest go, until fewer are left than
    // the range has numbers: for 1..3, the answers 5, 1, 2, 3 shrink to 2, 3, and 1 comes next.
    if (answers.size() >= kLongestMemory) answers.clear();
    while (std::ssize(answers) >= range->size()) answers.erase(answers.begin());

    BubbleDeal deal;
    deal.answer = drawUnused(*range, answers, rng);
    // The answer goes in first so that the other counts differ from it. They are kept out of the
    // memory, which holds answers only.
    deal.counts = {deal.answer};
    for (int left = rng.between(containers.low, containers.high) - 1; left > 0; --left)
        drawUnused(*range, deal.counts, rng);
    // Without this the answer would always be in the first container.
    rng.shuffle(deal.counts);
    deal.which = deal.counts.size() > 1 && rng.coin();
    return deal;
}

Prompt askForContainer(const BubbleDeal& deal, Container kind, const Noun& things) {
    struct Words {
        std::string word, which, pop;
    };
    // Picked by the value of `kind`, so the rows must keep the order of Container.
    const Words words = std::array{
        Words{"bubble", "whichBubbleHas", "popTheBubbleWith"},
        Words{"balloon", "whichBalloonHas", "popTheBalloonWith"},
        Words{"cloud", "whichCloudHas", "popTheCloudWith"},
    }[std::size_t(kind)];
    const std::string what = std::to_string(deal.answer) + " " + things.written(deal.answer);

    return {{deal.which ? "Which " + words.word + " has " + what + "?"
                        : "Pop the " + words.word + " with " + what + ".",
             ""},
            speakPhrase(deal.which ? words.which : words.pop) +
                inInstruction(speakNumber(deal.answer) + things.spoken(deal.answer))};
}

}  // namespace ravoz
