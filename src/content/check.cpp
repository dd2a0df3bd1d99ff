#include "content/check.h"

#include <algorithm>
#include <array>
#include <set>

namespace ravoz {

namespace {

// The largest number that a pack's pictures, voices and lessons know.
int largestNumber(PackId pack) {
    switch (pack) {
        case PackId::PreK: return 10;
        case PackId::Starter:
        case PackId::Kindergarten:
        case PackId::First: return 100;
        case PackId::Second: return 999;
    }
    return 0;
}

// Looks at one game. Each test says what a child would otherwise run into.
class GameCheck {
public:
    GameCheck(const GameEntry& game, PackId pack)
        : game_(game),
          cards_(game.cards),
          pack_(pack),
          span_(cards_.endRange - cards_.startRange) {}

    std::vector<std::string> run() {
        if (!packHas(pack_, game_.gameType))
            wrong("this pack has no " + std::string(wordOf(game_.gameType)) + " games");
        // What the range of these counts isn't numbers to 999: rows of a plan, "10-100" by tens.
        if (cards_.endRange > std::max(largestNumber(pack_), 100) && cards_.endRange != 1000)
            wrong("this pack ends at " + std::to_string(largestNumber(pack_)));
        if (game_.matching) matching();
        if (game_.gameType == GameType::equation || game_.gameType == GameType::complexEquation)
            equation();
        if (game_.gameType == GameType::counting)
            run(game_.counting->rowNum * game_.counting->columnNum, game_.counting->skip,
                game_.counting->placeMatch);
        if (game_.sequence) sequence();
        if (game_.gameType == GameType::question) question();
        if (game_.gameType == GameType::basket || game_.gameType == GameType::touchCounting)
            things();
        if (game_.gameType == GameType::basketEvenOdd ||
            game_.gameType == GameType::basketGreaterLessThan)
            ruleBasket();
        if (game_.gameType == GameType::puzzleSlots) puzzleSlots();
        if (game_.gameType == GameType::cardSlots) cardSlots();
        return std::move(reasons_);
    }

private:
    void wrong(std::string reason) { reasons_.push_back(std::move(reason)); }
    std::string range() const {
        return std::to_string(cards_.startRange) + ".." + std::to_string(cards_.endRange);
    }
    void atMost(int count, int most, std::string_view what) {
        if (count > most)
            wrong(std::to_string(count) + " " + std::string(what) + ", but at most " +
                  std::to_string(most));
    }
    void enough(int wanted, int there, std::string_view what) {
        if (wanted > there)
            wrong(std::to_string(wanted) + " " + std::string(what) + ", but only " +
                  std::to_string(std::max(there, 0)) + " numbers in " + range());
    }

    // Numbers `skip` apart, all of them inside the range and the first one a multiple of `on`.
    void run(int count, int skip, int on) {
        const int first = on > 1 ? (cards_.startRange + on - 1) / on * on : cards_.startRange;
        if (first + (count - 1) * skip > cards_.endRange)
            wrong(std::to_string(count) + " numbers in steps of " + std::to_string(skip) +
                  " don't fit in " + range());
    }

    void matching() {
        static constexpr std::array cardsOfLayout{2, 4, 4, 4, 4,  6,  6,  6,  6,
                                                  8, 8, 8, 8, 10, 10, 10, 10, 10};
        const int layout = game_.matching->layout;
        if (layout < (pack_ == PackId::PreK ? 0 : 1) || layout > 17)
            return wrong("the layouts are 1 to 17");
        const int pairs = cardsOfLayout[layout] / 2;
        if (cards_.category == "numbersToEquations") {
            if (cards_.startRange < 2) wrong("equations need numbers from 2 on");
        } else {
            enough(pairs, span_ + 1, "pairs");
        }
    }

    void equation() {
        const EquationsOptions& equations = *game_.equations;
        if (cards_.endRange < 3) wrong("equations need numbers up to 3 at least");
        if (span_ < 1) wrong("two equations need two different results");
        atMost(equations.numChoices, 10, "answer cards");
        if (game_.gameType == GameType::complexEquation &&
            (equations.numBlanks != 1 || !equations.answerBlank))
            wrong("with three terms only the result can be blank");
    }

    void sequence() {
        const SequenceOptions& sequence = *game_.sequence;
        atMost(sequence.numChoices.maybe().value_or(0), 5, "answer cards");
        if (cards_.category == "items") return;
        const int count = sequence.numItems.maybe().value_or(4),
                  skip = sequence.skip.maybe().value_or(1);
        if (sequence.skipPattern == "+") {
            if (cards_.startRange + (count - 1) * skip + (count - 1) * (count - 2) / 2 >
                cards_.endRange)
                wrong("the growing row doesn't fit in " + range());
        } else {
            run(count, skip, sequence.placeMatch.maybe().value_or(0));
        }
    }

    void question() {
        const QuestionsOptions& questions = *game_.questions;
        const QuestionType kind = questions.questionType1;
        if (kind == QuestionType::pickEvenOdd || kind == QuestionType::allGreaterLessThan) {
            return enough(game_.counting->rowNum * game_.counting->columnNum, span_ + 1, "cards");
        }
        if (kind == QuestionType::whichAddUpTo) {
            atMost(questions.numChoices, 10, "answer cards");
            const int numbers = questions.numAnswers.maybe().value_or(2);
            if (cards_.endRange < numbers + 1)
                wrong("no " + std::to_string(numbers) + " different numbers add up to so little");
            return;
        }
        atMost(questions.numChoices, 5, "answer cards");
        const int step = questions.skip.maybe().value_or(1);
        if (kind == QuestionType::howMany) {
            atMost(cards_.endRange / step, step == 1 ? 20 : 10, "pictures");
            if (step > 2)
                enough(questions.numChoices,
                       cards_.endRange / step - (cards_.startRange - 1) / step, "answer cards");
            else
                enough(questions.numChoices, span_ + 1, "answer cards");
        } else if (kind == QuestionType::whichOneIsA) {
            enough(questions.numChoices, span_ + 1, "answer cards");
        } else if (kind == QuestionType::whichOneIs) {
            enough(questions.numChoices, (span_ + 1) / 2 + 1, "answer cards");
            if (cards_.category != "numbers") atMost(cards_.endRange, 10, "things on a card");
        } else if (kind == QuestionType::whichNumberIs || kind == QuestionType::whichOneHas) {
            enough(questions.numChoices, span_ + 1, "answer cards");
            if (kind == QuestionType::whichOneHas || cards_.category != "numbers")
                atMost(cards_.endRange, 10, "things on a card");
        } else if (kind == QuestionType::howManyApples) {
            atMost(cards_.endRange, 10, "apples");
        } else if (kind == QuestionType::howManyAre) {
            atMost(cards_.endRange, 10, "pictures");
        } else if (kind == QuestionType::whichSentence) {
            atMost(cards_.endRange, 20, "pictures");
        } else if (kind == QuestionType::whichNumberIsMissing) {
            const int cells = questions.imageCount.maybe().value_or(0);
            if (cards_.startRange + (cells / 2 - 1) * questions.rowSkip + questions.columnSkip >
                cards_.endRange)
                wrong("the chart doesn't fit in " + range());
        } else if (kind == QuestionType::wordProblem) {
            if (span_ < 1) wrong("a story needs different numbers");
            if (questions.questionType2 != "subtraction" &&
                cards_.startRange * 2 > largestNumber(pack_) + 1)
                wrong("the sums grow too large");
        }
    }

    void things() {
        if (cards_.startRange < 1) wrong("there is nothing to count");
        atMost(cards_.endRange, 10, "things");
    }

    void ruleBasket() {
        things();
        const int numbers = cards_.numEndRange - cards_.numStartRange + 1;
        const int things = cards_.endRange;
        // Greater or less: the number asked for leaves room for all things on either side.
        const int needed = game_.gameType == GameType::basketEvenOdd ? things : 2 * things + 3;
        if (numbers < needed)
            wrong(std::to_string(things) + " things need " + std::to_string(needed) +
                  " numbers to choose from, not " + std::to_string(numbers));
    }

    void puzzleSlots() {
        const PuzzleOptions& puzzle = *game_.puzzle;
        const int slots = game_.questions->numAnswers.maybe().value_or(4);
        if (puzzle.imageSet == "Num") {
            const int digits = static_cast<int>(std::to_string(puzzle.maxRand).size());
            atMost(puzzle.incorrectChoices, 9 - digits, "extra digits");
        } else if (puzzle.imageSet == "CardsEquation") {
            if (span_ < 1 || cards_.endRange < 4)
                wrong("two equations need two different results above 2");
            if (puzzle.minSlotNum == 0 && puzzle.incorrectChoices > 0)
                wrong("a whole equation takes no extra pieces");
        } else if (puzzle.imageSet == "Cards") {
            atMost(cards_.endRange, 20, "as the highest number of these pieces");
            run(slots, game_.questions->skip.maybe().value_or(1), 0);
        } else if (puzzle.imageSet == "Shapes") {
            enough(slots + puzzle.incorrectChoices, span_ + 1, "shapes");
        } else {
            enough(slots, span_ + 1, "slots");
        }
    }

    void cardSlots() {
        const QuestionsOptions& questions = *game_.questions;
        if (questions.isEquation) {
            // Smaller results could fall apart into 0 and themselves.
            if (cards_.startRange < 5) wrong("equations of cards start at 5");
            atMost(3 + questions.numExtraChoices, 10, "cards");
        } else {
            atMost(questions.maxSlotsNum, 10, "slots");
            if (questions.randomOrder)
                enough(questions.maxSlotsNum, span_ + 1, "slots");
            else
                run(questions.maxSlotsNum, questions.skip.maybe().value_or(1),
                    questions.placeMatch.value_or(0));
        }
    }

    const GameEntry& game_;
    const CardOptions& cards_;
    PackId pack_;
    int span_;
    std::vector<std::string> reasons_;
};

std::string levelPlace(const PackContent& pack, int level) {
    return std::string(packFolder(pack.id)) + "/level" + std::to_string(level);
}

bool isSort(const GameEntry& game) {
    return game.questions && game.questions->questionType1 == QuestionType::howManyAre;
}

// A wrong answer lengthens these games by a turn, so they can neither end a level nor be drawn.
bool isFind(const GameEntry& game) { return game.gameType == GameType::touchTheNumber; }

void checkLevel(const PackContent& pack, int number, Mistakes& mistakes) {
    const std::vector<GameEntry>& games = pack.gamesOf(number);
    const std::string place = levelPlace(pack, number);
    if (pack.numWaypoints(number) < 2)
        return mistakes.add(place, "needs two games that move the host");
    if (!games.back().nextWaypoint)
        mistakes.add(place, "ends before its last game, which doesn't move the host");
    if (isFind(games.back())) mistakes.add(place, "cannot end with a number to find");
    // Two such games share one board; the first has an odd number.
    for (std::size_t i = 0; i < games.size(); i += 2)
        if (isSort(games[i]) != (i + 1 < games.size() && isSort(games[i + 1])))
            mistakes.add(place + "/game" + std::to_string(i + 1),
                         "sorting takes two games, the first with an odd number");
}

void checkRandomLevel(const PackContent& pack, int number, Mistakes& mistakes) {
    const RandomLevelEntry& level = pack.randomLevel(number);
    const std::string place = std::string(packFolder(pack.id)) + "/random" + std::to_string(number);
    if (level.character < 1 || level.character > pack.numFixedLevels())
        mistakes.add(place, "there is no level " + std::to_string(level.character));
    if (level.numWaypoints() < 2 || std::ranges::min(level.waypointSkip) < 1)
        mistakes.add(place, "needs two groups of one or more games");
    for (int game = 1; game <= level.numGames(); ++game) {
        const auto index = static_cast<std::size_t>(game) - 1;
        const RandomLevelEntry::Game own =
            index < level.games.size() ? level.games[index] : RandomLevelEntry::Game{};
        const std::string& category = own.category.empty() ? level.category : own.category;
        const int highest = std::ranges::max(own.chooseRandom.value_or(level.chooseRandom).indexes);
        for (const std::string& name :
             category.empty() ? pack.randomLevelOptions : std::vector{category}) {
            const auto pool = pack.randomGameDetails.find(name);
            if (pool == pack.randomGameDetails.end())
                mistakes.add(place, "there is no pool \"" + name + "\"");
            else if (highest > static_cast<int>(pool->second.size()))
                mistakes.add(place + "/game" + std::to_string(game),
                             "\"" + name + "\" has no game " + std::to_string(highest));
        }
        if (category.empty() && pack.randomLevelOptions.empty())
            mistakes.add(place, "there are no surprises to draw from");
    }
}

}  // namespace

std::vector<std::string> mistakesOf(const GameEntry& game, PackId pack) {
    return GameCheck(game, pack).run();
}

void checkPack(const PackContent& pack, Mistakes& mistakes) {
    if (pack.numFixedLevels() > 99) mistakes.add(packFolder(pack.id), "has more than 99 levels");
    for (int level = 1; level <= pack.numFixedLevels(); ++level) checkLevel(pack, level, mistakes);
    for (int level = 1; level <= static_cast<int>(pack.randomLevelDetails.size()); ++level)
        checkRandomLevel(pack, level, mistakes);
    if (pack.repeatedLevelsNum() > 0 && pack.randomLevelDetails.empty())
        mistakes.add(packFolder(pack.id), "has a ring, but no random levels");
    for (const auto& [name, pool] : pack.randomGameDetails)
        for (const GameEntry& game : pool)
            if (isFind(game) || isSort(game))
                mistakes.add(std::string(packFolder(pack.id)) + "/" + name,
                             "such a game cannot be drawn");
}

void checkPack(const PackContent& pack, const LevelDetails& details, const Characters& hosts,
               Mistakes& mistakes) {
    int longestRandom = 0;
    for (const RandomLevelEntry& level : pack.randomLevelDetails)
        longestRandom = std::max(longestRandom, level.numWaypoints());
    for (int number = 1; number <= static_cast<int>(pack.levelEditor.size()); ++number) {
        const LevelEntry& row = pack.level(number);
        const std::string place = levelPlace(pack, number);
        if (!hosts.contains(row.character))
            mistakes.add(place, "there is no host \"" + row.character + "\"");
        if (!details.backgroundOptions.contains(row.levelSetting))
            mistakes.add(place, "there is no ground \"" + row.levelSetting + "\"");
        const auto walk = details.waypoints.find(row.levelMoveStyle);
        const int steps =
            number <= pack.numFixedLevels() ? pack.numWaypoints(number) : longestRandom;
        if (walk == details.waypoints.end())
            mistakes.add(place, "there is no walk \"" + row.levelMoveStyle + "\"");
        else if (static_cast<int>(walk->second.size()) < steps)
            mistakes.add(place, "the walk \"" + row.levelMoveStyle + "\" has only " +
                                    std::to_string(walk->second.size()) + " stops");
        if (pack.id != PackId::PreK) continue;
        const auto moves = details.moveOptions.find(row.levelMoveStyle);
        if (moves == details.moveOptions.end() ||
            static_cast<int>(moves->second.size()) < steps - 1)
            mistakes.add(place,
                         "the walk \"" + row.levelMoveStyle + "\" doesn't say how the host moves");
        const auto finds = details.collectItemOptions.find(row.collectItems);
        if (finds == details.collectItemOptions.end() ||
            static_cast<int>(finds->second.size()) < steps - 1)
            mistakes.add(place, "\"" + row.collectItems + "\" has too few things to collect");
    }
}

}  // namespace ravoz
