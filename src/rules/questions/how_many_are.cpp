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
    // One colour and one shape come more often than others, so that there are different counts.
    const int often = d.rng.between(0, colours - 1), oftenShape = d.rng.between(0, kShapes - 1);
    for (int i = 0; i < count; ++i) {
        int colour = d.rng.coin() ? often : d.rng.between(0, colours - 1);
        const int shape = d.rng.coin() ? oftenShape : d.rng.between(0, kShapes - 1);
        // The last one never completes a picture of nothing but red circles.
        const int alike = std::min(board.counts[std::size_t(colour)],
                                   board.counts[std::size_t(colours) + std::size_t(shape)]);
        if (i > 0 && i + 1 == count && alike == i)
            colour = (colour + d.rng.between(1, colours - 1)) % colours;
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
    auto countOf = [&](const std::string& word) {
        return board->counts.at(std::size_t(std::ranges::find(words, word) - words.begin()));
    };
    std::vector<std::string> open;
    for (const std::string& word : words)
        if (cards.has(countOf(word)) && countOf(word) >= fewest) open.push_back(word);
    if (open.empty())
        return unplayable("no cards for \"" + std::string(wordOf(d.record.cards.category)) + "\"");
    if (options.thing && !contains(words, *options.thing))
        return unplayable("nothing is \"" + *options.thing + "\"");
    // Who is asked for the blue ones among blue ones only is asked for nothing.
    const int all = int(board->things.things.size());
    const std::vector<std::string> telling =
        preferred(open, [&](const std::string& word) { return countOf(word) < all; });
    const std::size_t resting = std::size_t(d.pack.questions.restingCategories);
    const bool asksWanted = options.thing && contains(telling, *options.thing);
    // Small counts come more often than large ones, but are not asked more often.
    std::vector<std::string> rested = d.memory.categories.rested(telling, resting);
    std::vector<int> counts;
    for (const std::string& word : rested)
        if (!contains(counts, countOf(word))) counts.push_back(countOf(word));
    // Who always takes the smallest card should not find the fewest there can be too often.
    if (counts.size() > 1 && d.rng.oneIn(3)) std::erase(counts, fewest);
    const int drawn = d.rng.pick(counts);
    std::erase_if(rested, [&](const std::string& word) { return countOf(word) != drawn; });
    const std::string asked =
        asksWanted ? *options.thing : d.memory.categories.draw(rested, d.rng, resting);

    // The other cards tell how many there are of other colours and shapes, as far as these differ.
    QuestionRound round;
    const int count = countOf(asked);
    std::vector<int> wrong;
    for (const std::string& word : open)
        if (countOf(word) != count && !contains(wrong, countOf(word)))
            wrong.push_back(countOf(word));
    wrong = drawSome(std::move(wrong), std::size_t(options.numChoices - 1), d.rng);
    const Range more = count > kMostWrong ? d.pack.questions.numbers : Range{1, kMostWrong};
    const std::vector<int> taken = wrong;
    for (int near :
         wrongNumbers(count, options.numChoices - 1 - int(wrong.size()),
                      {1, recordReach(d, options.numChoices), more, cards.range()}, taken, d.rng))
        wrong.push_back(near);
    round.choices.push_back(cards.card(count, true, d.rng));
    for (int other : wrong) round.choices.push_back(cards.card(other, false, d.rng));
    round.board = std::move(board->things);
    const Lines own{"How many are " + asked + "?", ""};
    round.lines = !options.thing || asksWanted ? linesOf(d, own) : own;
    round.instruction = speakPhrase("howManyAre") + speakWord(asked);
    return round;
}

}  // namespace ravoz
