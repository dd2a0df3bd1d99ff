/*
 * Asks for the number of things on the board, shown singly or in pictures of equal groups. howMany
 * settles the group size first, because it decides which pictures, layouts and counts are
 * possible. drawCounted then picks what is counted, and the count is drawn from multiples that
 * have both a card and enough places. The board gets one picture per group, from inFrames for
 * fives and tens and from placed otherwise.
 */
#include <array>

#include "rules/questions/dealing.h"

// "How many frogs?": single things, or pictures that show a group of 2, 5 or 10 each.
namespace ravoz {

namespace {

// The words for the entries of `howManyGroupList`: two of groups of 2, two of 5, two of 10.
constexpr std::array kGroupNouns{"toothbrushes", "boots", "tomatoes",
                                 "backpacks",    "stars", "balloons"};

// The entries index both `howManyGroupList` and `kGroupNouns`, so the two must keep the same
// order. An empty result marks a size without group pictures.
std::vector<int> groupEntries(int groupSize) {
    switch (groupSize) {
        case 2: return {0, 1};
        case 5: return {2, 3};
        case 10: return {4, 5};
    }
    return {};
}

struct Counted {
    std::string image, noun;
};

Dealt<Counted> drawCounted(QuestionDraw& d, int groupSize) {
    const std::optional<std::string>& wanted = d.record.questions->thing;
    if (groupSize == 1) {
        // For single things one name serves as both picture and noun.
        if (wanted) return Counted{*wanted, *wanted};
        const auto& things = d.sets.howManyImageList;
        const int last = int(things.size()) - 1;
        const int drawn = d.memory.things.drawInTurn(numbersIn({0, last}), d.rng);
        return Counted{things[std::size_t(drawn)], things[std::size_t(drawn)]};
    }
    const auto& groups = d.sets.howManyGroupList;
    // A wanted thing must match a picture of this very group size; otherwise the question is
    // refused and nothing else takes its place. Entries beyond the end of a shorter list are
    // skipped.
    std::vector<int> entries;
    for (int entry : groupEntries(groupSize))
        if (entry < std::ssize(groups) && (!wanted || groups[std::size_t(entry)] == wanted))
            entries.push_back(entry);
    if (entries.empty())
        return unplayable("no picture \"" + wanted.value_or("") + "\" with groups of " +
                          std::to_string(groupSize));
    const auto entry = std::size_t(d.memory.groups.draw(entries, d.rng));
    return Counted{groups[entry], kGroupNouns[entry]};
}

// Frames of five or ten are wide and low: up to four stand in a row, more in two.
Things inFrames(const std::vector<std::string>& images) {
    constexpr double kWidth = 108, kHeight = 48, kGap = 18, kRowGap = 6;
    // Five frames make an upper row of three and a lower one of two.
    const std::size_t count = images.size(), upper = count <= 4 ? count : (count + 1) / 2;
    Things frames{kWidth, {}, kHeight};
    for (std::size_t i = 0; i < count; ++i) {
        // Columns are counted from the middle of the upper row: four frames stand at -1.5 to 1.5.
        // A shorter lower row starts at the same left edge.
        const double column = double(i % upper) - double(upper - 1) / 2;
        const double row = count == upper ? 0 : double(i / upper) - 0.5;
        frames.things.push_back({images[i], {column * (kWidth + kGap), row * (kHeight + kRowGap)}});
    }
    return frames;
}

}  // namespace

Dealt<QuestionRound> howMany(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    // Anything but a number or Random becomes 0, which the check below refuses. The remainder by
    // `groupSize` further down depends on that.
    const int groupSize = options.skip.isNumber()          ? options.skip.number()
                          : options.skip.is(Drawn::Random) ? (d.rng.coin() ? 2 : 5)
                                                           : 0;
    if (groupSize != 1 && groupEntries(groupSize).empty())
        return unplayable("\"How many\" counts in groups of 1, 2, 5 or 10");
    const Dealt<Counted> counted = drawCounted(d, groupSize);
    if (!counted) return std::unexpected(counted.error());

    const auto& layouts = groupSize == 1 ? d.sets.howManyPositions : d.sets.howManyGroupPositions;
    const NumberCards cards(d);
    const Range range = recordRange(d);
    // Each layout place holds one group, so 10 places with groups of 2 allow counts from 2 to 20.
    const Range countable = overlap(cards.range(), {groupSize, int(layouts.size()) * groupSize});
    auto fits = [&](int n) { return n % groupSize == 0 && countable.has(n); };
    // A fixed `imageCount` is held against cards and places, but not against the record's range.
    std::vector<int> counts;
    for (int n : options.imageCount.isNumber() ? std::vector{options.imageCount.number()}
                                               : numbersIn(range))
        if (fits(n)) counts.push_back(n);
    if (counts.empty())
        return unplayable("nothing to count: no multiple of " + std::to_string(groupSize) +
                          " that can be shown in " + rangeText(range));
    const int count = d.memory[QuestionKind::HowMany].draw(counts, d.rng);

    QuestionRound round;
    Near near{1, recordReach(d, options.numChoices), range};
    // With fives, wrong cards also move in steps of five. Steps of 1 could put 14 beside 15, which
    // no groups of five can show. For 1 to 50 the reach is 50 / 5 + 1 = 11 steps.
    if (groupSize > 2)
        near = {groupSize, range.size() / groupSize + 1, range};
    else if (options.placeMatch.value_or(0) > 0)
        near.step = *options.placeMatch;
    auto choices = numberChoices(d, cards, count, near);
    if (!choices) return std::unexpected(choices.error());
    round.choices = std::move(*choices);

    // One picture per group: a count of 15 in fives takes 3. The division is exact because `fits`
    // let only multiples through.
    const std::vector<std::string> images(std::size_t(count / groupSize), counted->image);
    round.board = groupSize >= 5 ? inFrames(images) : Things{58, placed(d, images, groupSize > 1)};

    const Lines own{"How many " + counted->noun + "?", ""};
    // The record cannot know which group is drawn.
    round.lines = groupSize > 1 ? own : linesOf(d, own);
    // Speaks the picture's name, while the written line uses the noun, which may differ for
    // groups.
    round.instruction = speakPhrase("howMany") + speakWord(counted->image);
    return round;
}

}  // namespace ravoz
