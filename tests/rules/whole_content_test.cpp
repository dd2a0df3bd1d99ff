/*
 * Loads the packs and the calendar, deals their games many times over and gathers the mistakes as
 * text. A Player sends each game by its type to fill, match, solve or answer, and each of these
 * gives back "" when nothing is wrong, so a mistake travels up as a plain string until a test case
 * compares it with "". The dealing functions share the Player's memories and random numbers. A
 * game of a type that has no such method passes without being dealt.
 */
#include <doctest/doctest.h>

#include <chrono>
#include <future>
#include <map>
#include <set>
#include <string>

#include "content/calendar_content.h"
#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "reader.h"
#include "rules/minigames/basket.h"
#include "rules/questions/questions.h"
#include "support/paths.h"
#include "support/play_out.h"

// Every game of the content is dealt again and again, as the levels do, and looked at like a child
// who is asked to play it.

namespace ravoz {

namespace {

// Passes over one level or pool unless a mistake ends them sooner. The running time of the tests
// grows in step with it.
constexpr int kDeals = 300;

// Games that have a round of cards. The others are mini-games with rules of their own.
bool isMatching(const GameEntry& game) { return game.gameType == GameType::matching; }
bool isEquation(const GameEntry& game) {
    return game.gameType == GameType::equation || game.gameType == GameType::complexEquation;
}
bool isSumQuestion(const GameEntry& game) {
    return game.questions && game.questions->kind == QuestionKind::Sum;
}
// A sum question of one of these types counts as a round too; answer() sorts it out and hands it
// to solve().
bool isRound(const GameEntry& game) {
    return game.gameType == GameType::question || game.gameType == GameType::sequence ||
           game.gameType == GameType::counting;
}
bool isBasket(const GameEntry& game) {
    return game.gameType == GameType::basket || game.gameType == GameType::basketEvenOdd ||
           game.gameType == GameType::basketGreaterLessThan;
}

// Holds the image sets and the pack's traits only by reference, so the LevelDetails must outlive
// the Player.
class Player {
public:
    Player(const LevelDetails& details, PackId pack)
        : sets_(details.imageSets), pack_(packTraits(pack)), rng_(7) {}

    // Plays a level's games, or a pool's, in their order. The first mistake, or "".
    std::string play(const std::vector<GameEntry>& games) {
        // Three memories start afresh before each pass and are then carried from game to game.
        // With the loops swapped, a game would no longer be dealt after the others of its level.
        for (int deal = 0; deal < kDeals; ++deal) {
            matching_.startLevel(pack_.cards);
            equations_.startLevel(pack_.cards);
            questions_.startLevel(pack_.questions);
            for (std::size_t i = 0; i < games.size(); ++i)
                if (const std::string wrong = playOne(games[i]); !wrong.empty())
                    return "game" + std::to_string(i + 1) + ": " + wrong;
        }
        return "";
    }

private:
    std::string playOne(const GameEntry& game) {
        if (isMatching(game)) return match(game);
        if (isEquation(game))
            return solve(dealEquation(game, pack_, sets_, equations_, rng_), game);
        if (isRound(game)) return answer(game);
        if (isBasket(game)) return fill(game);
        return "";
    }

    // Offers the things in their order until one of them wins the round; what the puts before it
    // gave back is ignored.
    std::string fill(const GameEntry& game) {
        const auto deal = dealBasket(game, baskets_, questions_.thresholds, rng_);
        if (!deal) return deal.error().why;
        BasketRound round(*deal);
        for (std::size_t thing = 0; thing < deal->numbers.size(); ++thing)
            if (round.put(thing) == BasketRound::Put::won) return "";
        return "nothing belongs into the basket";
    }

    std::string match(const GameEntry& game) {
        auto deal = dealMatching(game, pack_, sets_, matching_, rng_);
        if (!deal) return deal.error().why;
        // Partners carry the same number, so there must be half as many numbers as cards: 0 0 1 1
        // 2 2 gives 3 * 2 = 6, but 0 0 1 1 2 gives 6 for five cards.
        std::set<int> pairs;
        for (const MatchCard& card : deal->cards) pairs.insert(card.pair);
        if (pairs.size() * 2 != deal->cards.size()) return "a card has no partner";
        // The deal is moved away here, so its cards have to be looked at before.
        MatchRound round(std::move(*deal), matching_);
        return test::WildPlayer(round, rng_).wins() ? "" : "no pair can be found any more";
    }

    // Some cards must fill the blanks and make the equation true.
    std::string solve(const Dealt<EquationDeal>& deal, const GameEntry& game) {
        if (!deal) return deal.error().why;
        if (static_cast<int>(deal->cards.size()) != wanted(game))
            return std::to_string(deal->cards.size()) + " cards in place of " +
                   std::to_string(wanted(game));
        const std::string text = deal->equation.text();
        std::vector<int> values;
        for (const AnswerCard& card : deal->cards) values.push_back(card.value);
        // waysToFill tells cards apart by their values alone, so equal cards must be ruled out
        // before it runs.
        if (std::set(values.begin(), values.end()).size() != values.size())
            return text + ": two cards are the same";
        const auto ways = waysToFill(deal->equation, values);
        if (ways.empty()) return text + " has no answer among its cards";
        // With two blanks several ways are fine, as 2 + 3 and 3 + 2 both make 5. With a single
        // blank, a second way means a second right card.
        if (deal->equation.blanks().size() == 1 && ways.size() > 1)
            return text + " has two answers";
        if (std::string stuck = test::stuckState(*deal, pack_.cards); !stuck.empty())
            return stuck + ": no card is right";
        // The total, and what is taken from, stay within what the level asks for.
        if (game.gameType == GameType::equation) {
            // The last place of a sum, otherwise the first: the 5 in 2 + 3 = 5 as well as in 5 - 3
            // = 2. One way that keeps it in the range is enough.
            const int place = deal->equation.sign == Sign::Plus ? deal->equation.places() - 1 : 0;
            if (std::ranges::none_of(ways, [&](const Equation& solved) {
                    return solved.at(place) >= game.cards.startRange &&
                           solved.at(place) <= game.cards.endRange;
                }))
                return text + " leaves " + std::to_string(game.cards.startRange) + ".." +
                       std::to_string(game.cards.endRange);
        }
        return "";
    }

    // A game without equation settings must have question settings, as they are read without a
    // further test.
    static int wanted(const GameEntry& game) {
        return game.equations ? game.equations->numChoices : game.questions->numChoices;
    }

    // The true equations that the cards make, each card used once.
    static std::vector<Equation> waysToFill(const Equation& equation,
                                            const std::vector<int>& values,
                                            const std::vector<int>& filled = {}) {
        // Each call fills one more blank. Two blanks and the cards 2, 3 and 5 make six fillings,
        // from 2 3 to 5 3, and those that make the equation true are kept.
        const std::vector<int> blanks = equation.blanks();
        if (filled.size() == blanks.size()) {
            if (!equation.holdsWith(filled)) return {};
            Equation solved = equation;
            for (std::size_t i = 0; i < blanks.size(); ++i) solved.at(blanks[i]) = filled[i];
            return {solved};
        }
        std::vector<Equation> ways;
        for (const int value : values) {
            if (contains(filled, value)) continue;
            auto next = filled;
            next.push_back(value);
            std::ranges::copy(waysToFill(equation, values, next), std::back_inserter(ways));
        }
        return ways;
    }

    std::string answer(const GameEntry& game) {
        // The question supplies the total and the numbers, dealSum makes an equation with cards
        // from them, and solve() tests it like an equation game, except for the range.
        if (isSumQuestion(game)) {
            const auto asked = makeSumQuestion({game, pack_, sets_, questions_, rng_});
            if (!asked) return asked.error().why;
            return solve(
                dealSum(asked->total, asked->numbers, game, pack_, sets_, equations_, rng_), game);
        }
        auto round = makeRound({game, pack_, sets_, questions_, rng_});
        if (!round) return round.error().why;
        const std::string line = round->lines.first + " " + round->lines.second;
        std::size_t right = 0;
        for (std::size_t card = 0; card < round->choices.size(); ++card) {
            // Judged apart from the round's own flag, and the two must agree: a right card that is
            // not marked fails just like a wrong one that is. Several right cards are allowed.
            const bool answers = test::answers(*round, round->choices[card], sets_);
            if (answers != round->choices[card].right)
                return line + " card " + std::to_string(card + 1) + " is misjudged";
            right += answers;
        }
        if (right == 0) return line + " has no right answer among its cards";
        return staysInside(game, *round);
    }

    // Rows, grids and charts show only numbers of the game's range.
    std::string staysInside(const GameEntry& game, const QuestionRound& round) const {
        // The cards' values count only in a counting game with neither row nor chart. If nothing
        // is collected, the round passes. Both ends belong to the range: 10 is inside 1..10, 11 is
        // not.
        std::vector<int> shown;
        if (const auto* row = std::get_if<ItemRow>(&round.board)) {
            for (const ItemRow::Item& item : row->items)
                if (const int* number = std::get_if<int>(&item.shown)) shown.push_back(*number);
        } else if (const auto* chart = std::get_if<NumberChart>(&round.board)) {
            shown = chart->numbers;
        } else if (game.gameType == GameType::counting) {
            for (const Choice& card : round.choices) shown.push_back(card.value);
        }
        for (const int number : shown)
            if (number < game.cards.startRange || number > game.cards.endRange)
                return "shows " + std::to_string(number) + ", outside " +
                       std::to_string(game.cards.startRange) + ".." +
                       std::to_string(game.cards.endRange);
        return "";
    }

    const ImageSets& sets_;
    const PackTraits& pack_;
    MatchMemory matching_;
    EquationMemory equations_;
    QuestionMemory questions_;
    // play() does not start this one afresh, so it lasts as long as the Player.
    BasketMemory baskets_;
    // Starts from the same seed in every Player. All games draw from it in turn, so one more draw
    // in a game changes the deals after it.
    Rng rng_;
};

}  // namespace

TEST_CASE("every game can be dealt, and its right answer is among its cards") {
    const auto content = test::source() / "content";
    const LevelDetails details = loadLevelDetails(content);
    // Runs in a thread of its own for each pack, so it returns its mistakes as text and leaves the
    // CHECK to the main thread.
    const auto mistakes = [&](PackId id) {
        const PackContent pack = loadPack(content, id);
        Player player(details, id);
        std::string found;
        // A mistake ends only its own level or pool, so the text has at most one line for each.
        const auto play = [&](const std::string& name, const std::vector<GameEntry>& games) {
            const std::string wrong = player.play(games);
            if (!wrong.empty()) found += name + "/" + wrong + "\n";
        };
        for (int level = 1; level <= pack.numFixedLevels(); ++level)
            play("level" + std::to_string(level), pack.gamesOf(level));
        for (const auto& [name, pool] : pack.randomGameDetails) play(name, pool);
        return found;
    };
    // The packs are played side by side: this takes longer than all other tests of the rules.
    std::map<PackId, std::future<std::string>> packs;
    // Without std::launch::async the work may be put off until get() and run pack after pack. The
    // futures are declared after content and details, and wait for their threads when destroyed,
    // so the threads never outlive what they refer to.
    for (const PackId id : kAllPacks) packs[id] = std::async(std::launch::async, mistakes, id);
    for (auto& [id, found] : packs) {
        INFO(packFolder(id));
        // Waits for the pack, and throws here whatever its thread has thrown.
        CHECK(found.get() == "");
    }
}

TEST_CASE("every game of the calendar can be dealt") {
    const auto content = test::source() / "content";
    const LevelDetails details = loadLevelDetails(content);
    const CalendarContent calendar = loadCalendar(content);
    // The calendar's games are dealt with the traits of this pack, and by one Player for all
    // pools.
    Player player(details, PackId::First);
    for (const auto& [name, pool] : calendar.calendarGameDetails) {
        INFO(name);
        CHECK(pool.size() >= 6);
        CHECK(player.play(pool) == "");
    }
}

}  // namespace ravoz
