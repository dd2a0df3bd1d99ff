#include <algorithm>

#include "rules/questions/dealing.h"

// "How many are red?" among coloured shapes. Two questions in a row are about the same shapes.
namespace ravoz {

namespace {

constexpr int kShapes = 3;
constexpr int kMostWrong = 10;  // on a wrong card, unless the right one shows more

int boardColours(const QuestionDraw& d) {
    const QuestionTraits& traits = d.pack.questions;
    const QuestionsOptions& options = *d.record.questions;
    const bool withoutYellow = traits.coloursWithoutYellow && !options.showYellow.value_or(true);
    if (!withoutYellow) return traits.boardColours;
    return options.showGreen.value_or(false) ? 3 : *traits.coloursWithoutYellow;
}

const std::vector<std::string>& categoriesOf(const ImageSets& sets, int colours) {
    return colours == 2   ? sets.howManyAreCategoriesAlt2
           : colours == 3 ? sets.howManyAreCategories
                          : sets.howManyAreCategoriesAlt;
}

Dealt<ShapeBoard> drawBoard(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const int colours = boardColours(d);
    const auto& layouts = d.sets.howManyPositions;
    const Range range = overlap(recordRange(d), {1, int(layouts.size())});
    const std::vector<int> counts =
        options.imageCount.isNumber() ? std::vector{options.imageCount.number()} : numbersIn(range);
    if (counts.empty() || counts.front() < 1 || counts.front() > std::ssize(layouts))
        return unplayable("so many shapes cannot be shown");
    const int count = d.memory[QuestionKind::HowManyAre].draw(counts, d.rng);

    ShapeBoard board;
    board.colours = colours;
    board.counts.assign(std::size_t(colours) + kShapes, 0);
    const auto& pictures = colours == 3 ? d.sets.howManyAreList : d.sets.howManyAreListAlt;
    std::vector<std::string> images;
    for (int i = 0; i < count; ++i) {
        const int colour = d.rng.between(0, colours - 1), shape = d.rng.between(0, kShapes - 1);
        images.push_back(pictures.at(std::size_t(colour) * kShapes + std::size_t(shape)));
        ++board.counts[std::size_t(colour)];
        ++board.counts[std::size_t(colours) + std::size_t(shape)];
    }
    board.things = {68, placed(d, images)};
    return board;
}

}  // namespace

Dealt<QuestionRound> howManyAre(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const bool again = d.memory.board.has_value();
    Dealt<ShapeBoard> board = again ? Dealt<ShapeBoard>(*d.memory.board) : drawBoard(d);
    d.memory.board.reset();
    if (!board) return std::unexpected(board.error());
    if (!again) d.memory.board = *board;
    const auto& words = categoriesOf(d.sets, board->colours);

    const NumberCards cards(d);
    const int fewest = d.pack.questions.asksForAbsent ? 0 : 1;
    std::vector<int> open;
    for (int i = 0; i < std::ssize(board->counts); ++i)
        if (const int count = board->counts[std::size_t(i)]; cards.has(count) && count >= fewest)
            open.push_back(i);
    if (open.empty())
        return unplayable("no cards for \"" + std::string(wordOf(d.record.cards.category)) + "\"");
    const auto wanted = std::ranges::find(words, options.thing) - words.begin();
    if (options.thing && wanted == std::ssize(words))
        return unplayable("nothing is \"" + *options.thing + "\"");
    const std::size_t resting = std::size_t(d.pack.questions.restingCategories);
    const bool asksWanted = options.thing && contains(open, int(wanted));
    const auto asked =
        std::size_t(asksWanted ? int(wanted) : d.memory.categories.draw(open, d.rng, resting));

    QuestionRound round;
    const int count = board->counts[asked];
    const Range wrong = count > kMostWrong ? d.pack.questions.numbers : Range{1, kMostWrong};
    auto choices = numberChoices(d, cards, count, {1, recordReach(d, options.numChoices), wrong});
    if (!choices) return std::unexpected(choices.error());
    round.choices = std::move(*choices);
    round.board = std::move(board->things);
    const Lines own{"How many are " + words[asked] + "?", ""};
    round.lines = !options.thing || asksWanted ? linesOf(d, own) : own;
    round.instruction = speakPhrase("howManyAre") + speakWord(words[asked]);
    return round;
}

}  // namespace ravoz
