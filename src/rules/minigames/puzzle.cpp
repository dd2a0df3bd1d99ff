/*
 * Deals one jigsaw and gives the words that go with it. dealPuzzle() picks a picture from a list
 * or a number from a range, draws one of its ways to be cut and has cutPuzzle() make the pieces;
 * what can't be dealt comes back as a reason. PuzzleMemory carries the place in the list and the
 * used numbers from one deal to the next. The finished PuzzleDeal makes its speech and instruction
 * out of `picture` and `number` alone.
 */
#include "rules/minigames/puzzle.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <string>
#include <string_view>
#include <utility>

#include "rules/draw.h"

namespace ravoz {

namespace {

constexpr std::size_t kMostRemembered = 9;

// By their numbers, as in all games of colors. What a colored jigsaw says begins with its color.
constexpr std::array<std::string_view, 8> kColors{"red",    "blue",   "yellow", "green",
                                                  "orange", "purple", "pink",   "brown"};
constexpr std::chrono::milliseconds kUhOh{1400};  // the picture breaks

// With no kind of picture asked for, this gives the object list; dealPuzzle() then deals a number
// and only moves the place in this list on.
const std::vector<PuzzleSet>& listOf(const PuzzleOptions& options, const PuzzleSets& sets) {
    if (options.pictures == JigsawOf::Colors) return sets.colorSets;
    return options.pictures == JigsawOf::Shapes ? sets.shapeSets : sets.objectSets;
}

Dealt<PuzzleDeal> choosePicture(const PuzzleOptions& options, const std::vector<PuzzleSet>& list,
                                PuzzleMemory& memory) {
    if (list.empty()) return unplayable("this pack has no such jigsaws");
    if (const auto place = options.number.maybe()) {
        if (*place < 1 || *place > std::ssize(list))
            return unplayable("picture " + std::to_string(*place) + ", but the list has 1.." +
                              std::to_string(list.size()));
        // Places count from 1, so picture 3 is index 2. It is kept in the memory, so the next deal
        // without a place goes on from there.
        memory.currentObjectSet = std::size_t(*place - 1);
    }
    // One index serves three lists of different lengths, so it may lie past the end of this one.
    if (memory.currentObjectSet >= list.size()) memory.currentObjectSet = 0;
    if (options.pictures == JigsawOf::Colors && options.maxRand > 0) {
        const auto wanted = [&](const PuzzleSet& set) {
            const auto color = std::ranges::find_if(kColors, [&](std::string_view name) {
                return set.voices.front().starts_with(name);
            });
            // "yellow" is at index 2 and so has the number 3. A name that is not in the table ends
            // up as 9, one past the last color.
            return Range{options.minRand, options.maxRand}.has(int(color - kColors.begin()) + 1);
        };
        // The walk below ends only because at least one set is known to match.
        if (std::ranges::none_of(list, wanted))
            return unplayable("no jigsaw has a color of " +
                              rangeText({options.minRand, options.maxRand}));
        while (!wanted(list[memory.currentObjectSet]))
            memory.currentObjectSet = (memory.currentObjectSet + 1) % list.size();
    }
    return PuzzleDeal{list[memory.currentObjectSet], std::nullopt, {}};
}

Dealt<PuzzleDeal> chooseNumber(const PuzzleOptions& options, const std::vector<PuzzleSet>& pictures,
                               std::vector<int>& used, Rng& rng) {
    const auto fixed = options.number.maybe();
    const Range range = fixed ? Range{*fixed, *fixed} : Range{options.minRand, options.maxRand};
    if (range.empty()) return unplayable("no number to put together");
    // The whole range is checked before the draw, so a bad level fails at once and not just when
    // the bad number comes up.
    for (int n = range.low; n <= range.high; ++n)
        if (n < 0 || n >= std::ssize(pictures) || pictures[std::size_t(n)].maskSet.empty())
            return unplayable("there is no jigsaw of " + std::to_string(n));

    // The tenth remembered number still fits; the next draw starts afresh. A range of 1 to 3 on
    // its own doesn't get that far: after three deals `fresh` is empty, and any of the three may
    // come.
    if (!fixed && used.size() > kMostRemembered) used.clear();
    const std::vector<int> fresh = numbersBut(used, range);
    const int number = fresh.empty() ? rng.between(range.low, range.high) : rng.pick(fresh);
    if (!contains(used, number)) used.push_back(number);
    return PuzzleDeal{pictures[std::size_t(number)], number, {}};
}

}  // namespace

Dealt<PuzzleDeal> dealPuzzle(const PuzzleOptions& options, const PuzzleSets& sets,
                             PuzzleMemory& memory, Rng& rng) {
    if (!options.number.isNumber() && !options.number.is(Drawn::Random))
        return unplayable("puzzle.number is a number or random");
    const auto& list = listOf(options, sets);
    auto deal = options.pictures
                    ? choosePicture(options, list, memory)
                    : chooseNumber(options, sets.puzzleNumberPictures, memory.usedPuzzleNums, rng);
    if (!deal) return deal;
    // Numbers move the list on, too.
    if (++memory.currentObjectSet >= list.size()) memory.currentObjectSet = 0;

    const PuzzleSet& picture = deal->picture;
    // The same index picks the layout from `maskSet` and the row of hand offsets in cutPuzzle().
    const auto choice = std::size_t(rng.between(1, int(picture.maskSet.size())) - 1);
    // The memory has already moved on, so a picture that fails here is still used up.
    auto pieces = cutPuzzle(picture, deal->number.has_value(), choice, rng);
    if (!pieces) return unplayable(picture.image + " cannot be cut like this");
    deal->pieces = std::move(*pieces);
    return deal;
}

Speech praisePiece(PuzzlePraise& memory, Rng& rng) {
    const std::vector<std::string> words{"goodJob", "terrific", "excellent", "wow", "great"};
    return speakPhrase(*drawFresh(words, memory.prevPuzzleGoodJobVO, rng));
}

Lines PuzzleDeal::lines() const {
    return {number ? "Put the number together." : "Put the puzzle together.", ""};
}

// nameAgain() has said the first voice, so the loop starts with the second: "orange", then
// "ballVO".
Speech PuzzleDeal::opening() const {
    Speech speech = nameAgain();
    for (std::size_t i = 1; i < picture.voices.size(); ++i)
        speech = speech + speakWord(picture.voices[i]);
    return speech + startingAt(kUhOh, speakPhrase("uhOh"));
}

Speech PuzzleDeal::nameAgain() const {
    return number ? speakNumber(*number) : speakWord(picture.voices.front());
}

// Each flag counts for one kind only: `firstGame` for pictures, `isPutNumTogetherFirstPlay` for
// numbers. Later games choose between two phrases.
Instruction PuzzleDeal::instruction(bool firstGame, bool isPutNumTogetherFirstPlay) const {
    const Speech putBack =
        speakPhrase(number ? "putTheNumberBackTogether" : "putThePuzzleBackTogether");
    if (number && isPutNumTogetherFirstPlay) return putBack;
    if (!number && firstGame) return speakPhrase("canYouPutThePuzzleBackTogether");
    return {{putBack, speakPhrase("completeThePuzzle")}, Instruction::Turns::Random};
}

}  // namespace ravoz
