/*
 * Deals jigsaws from the shipped content and checks which picture or number comes, how it is cut,
 * what is said and what is refused. Level keeps the picture lists, the memory of earlier deals and
 * the random numbers together, and hands them to dealPuzzle, so deals from one Level depend on
 * those before them. Tests that need chance call sets.shuffle() first; the others rely on the
 * written order. The last test goes through the jigsaw records of the packs.
 */
#include "rules/minigames/puzzle.h"

#include <doctest/doctest.h>

#include <ranges>
#include <set>
#include <string>
#include <vector>

#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "content/tables/mini_game_tables.h"
#include "rules/pack_id.h"
#include "support/paths.h"

using namespace ravoz;
using Words = std::vector<std::string>;

namespace {

// The jigsaws of one level, with the lists in their written order.
struct Level {
    explicit Level(PackId pack = PackId::Second) {
        Mistakes mistakes;
        sets = readMiniGameTables(test::source() / "content", packFolder(pack), mistakes);
    }
    Dealt<PuzzleDeal> deal(const PuzzleOptions& options) {
        return dealPuzzle(options, sets, memory, rng);
    }

    PuzzleSets sets;
    PuzzleMemory memory;
    Rng rng{1};
};

// Both ends belong to the range: numbers(4, 4) can only give 4.
PuzzleOptions numbers(int low, int high) { return {.minRand = low, .maxRand = high}; }
// Without a number the next picture of the list comes; with one, the picture at that place counted
// from 1, as 8 gives the Octagon among the shapes.
PuzzleOptions pictures(JigsawOf what, NumberOrWord number = {}) {
    return {.pictures = what, .number = number};
}

// Joins a word and its time, so "uhOh 1400" checks both at once.
Words wordsOf(const Speech& speech) {
    Words words;
    for (const SpeechStep& step : speech)
        words.push_back(step.word + " " + std::to_string(step.at.count()));
    return words;
}

}  // namespace

TEST_CASE("the jigsaws of a level walk their lists by one index, which numbers move too") {
    Level level;
    Words shown;
    // The order of these deals is part of the test, since the shared index is carried from one
    // list to the next. The 4 in the third place takes no picture from a list, yet it counts for
    // what follows.
    for (const PuzzleOptions& options :
         {pictures(JigsawOf::Objects), pictures(JigsawOf::Shapes), numbers(4, 4),
          pictures(JigsawOf::Colors), pictures(JigsawOf::Shapes, 8), pictures(JigsawOf::Objects),
          pictures(JigsawOf::Colors), pictures(JigsawOf::Colors, 7), pictures(JigsawOf::Objects)})
        shown.push_back(level.deal(options)->picture.image);
    CHECK(shown ==
          Words{"Egg", "Star", "4", "Banana", "Octagon", "Watermelon", "Ball", "Leaf", "Egg"});
}

TEST_CASE("only the youngest keep their shapes in order") {
    for (const PackId pack : {PackId::PreK, PackId::Kindergarten, PackId::First}) {
        Level level(pack);
        std::set<std::string> third;
        for (int start = 0; start < 10; ++start) {
            level.sets.shuffle(level.rng);
            third.insert(level.deal(pictures(JigsawOf::Shapes, 3))->picture.image);
        }
        // For the first two packs the third shape must be the Triangle after each of the ten
        // shuffles. For PackId::First the comparison must fail, so another shape has to turn up at
        // least once.
        CHECK((third == std::set<std::string>{"Triangle"}) == (pack != PackId::First));
    }
}

TEST_CASE("a level of some colors has only their jigsaws, numbered as its cards are") {
    // The names stand in the order of the color cards, so card 1 is at index 0.
    const Words colors = loadLevelDetails(test::source() / "content").imageSets.firstColorSet;
    for (const PackId pack : {PackId::PreK, PackId::Second}) {
        Level level(pack);
        std::set<std::string> shown;
        for (int start = 0; start < 30; ++start) {
            level.sets.shuffle(level.rng);
            // The range 1 to 3 limits the colors that may come, even after a shuffle. Thirty
            // starts give each of the three its chance, and a fourth picture would show in the
            // set.
            shown.insert(level.deal({.pictures = JigsawOf::Colors, .minRand = 1, .maxRand = 3})
                             ->picture.image);
        }
        CHECK(shown == std::set<std::string>{"RedBird", "Owl", "Banana"});
        for (int color = 1; color <= 8; ++color) {
            const auto deal =
                level.deal({.pictures = JigsawOf::Colors, .minRand = color, .maxRand = color});
            const std::string& name = colors[std::size_t(color - 1)];
            // Pink is the one color without a jigsaw, so a deal that asks for it alone must be
            // refused.
            CHECK(deal.has_value() == (name != "pink"));
            // Holds for both packs, whether the color is a word of its own, as "blue", or begins a
            // joined one, as "blueOwlColor".
            if (deal) CHECK(deal->picture.voices.front().starts_with(name));
        }
    }
}

TEST_CASE("no number is put together twice while the range has others") {
    Level level;
    for (int start = 0; start < 50; ++start) {
        level.memory = {};
        // A number asked for by name is remembered as well: after this 2, four draws from 1 to 5
        // must bring 1, 3, 4 and 5.
        std::set<int> shown{*level.deal({.number = 2})->number};
        for (int game = 0; game < 4; ++game) shown.insert(*level.deal(numbers(1, 5))->number);
        CHECK(shown == std::set{1, 2, 3, 4, 5});
        // The range is used up now, and a sixth game must still get one of its numbers.
        CHECK(shown.contains(*level.deal(numbers(1, 5))->number));
    }
    // With 1 to 9 used, 10 is the only number left. The deal after that finds none, so the memory
    // starts anew and holds just the number it then gave.
    level.memory.usedPuzzleNums = {1, 2, 3, 4, 5, 6, 7, 8, 9};
    CHECK(level.deal(numbers(1, 10))->number == 10);
    level.deal(numbers(1, 10));
    CHECK(level.memory.usedPuzzleNums.size() == 1);
}

TEST_CASE(
    "a picture with two ways to be cut comes in both, each with its own places for the hand") {
    Level level;
    std::set<std::pair<std::size_t, double>> seen;
    for (int game = 0; game < 20; ++game) {
        const auto pieces = level.deal(pictures(JigsawOf::Objects, 1))->pieces;
        // The piece count and the hand's offset are kept as a pair, so a cut into 3 that came with
        // the offset of the cut into 4 would add a third entry.
        seen.insert({pieces.size(), pieces[0].cursorOffset.x});
    }
    CHECK(seen == std::set<std::pair<std::size_t, double>>{{3, 15}, {4, 45}});
}

TEST_CASE("a colour is said before its thing, and alone at the end") {
    // The deal is kept by value, as its Level is a temporary that ends with this line.
    const auto older = *Level().deal(pictures(JigsawOf::Colors, 2));
    CHECK(wordsOf(older.opening()) == Words{"blue 0", "owlVO 0", "uhOh 1400"});
    CHECK(wordsOf(older.nameAgain()) == Words{"blue 0"});
    const auto young = *Level(PackId::PreK).deal(pictures(JigsawOf::Colors, 2));
    CHECK(wordsOf(young.opening()) == Words{"blueOwlColor 0", "uhOh 1400"});
}

TEST_CASE("the first jigsaw of its kind is explained in fixed words, later ones by chance") {
    Level level;
    const auto picture = *level.deal(pictures(JigsawOf::Objects)),
               number = *level.deal(numbers(1, 5));
    // Takes the first word of each way, which is enough to tell the ways apart.
    const auto ways = [](const Instruction& instruction) {
        Words words;
        for (const Speech& way : instruction.ways) words.push_back(way.front().word);
        return words;
    };
    // The first flag counts for pictures and the second for numbers. The picture has one way with
    // (true, false) and two with (false, true); for the number it is the other way round.
    CHECK(ways(picture.instruction(true, false)) == Words{"canYouPutThePuzzleBackTogether"});
    CHECK(ways(picture.instruction(false, true)) ==
          Words{"putThePuzzleBackTogether", "completeThePuzzle"});
    CHECK(ways(number.instruction(false, true)) == Words{"putTheNumberBackTogether"});
    CHECK(ways(number.instruction(true, false)) ==
          Words{"putTheNumberBackTogether", "completeThePuzzle"});
}

TEST_CASE("a jigsaw that has no picture is refused, whatever would be drawn") {
    Level level;
    // The range as a whole is checked before the draw: 1 to 20 is refused for its 12, though a
    // draw might have given 5.
    CHECK(level.deal(numbers(1, 20)).error().why == "there is no jigsaw of 12");
    CHECK(level.deal(numbers(0, 5)).error().why == "there is no jigsaw of 0");
    CHECK(level.deal({.number = 30}).error().why == "there is no jigsaw of 30");
    CHECK(level.deal(pictures(JigsawOf::Shapes, 15)).error().why ==
          "picture 15, but the list has 1..10");
}

TEST_CASE("every jigsaw of the content can be dealt, and no two of its pieces wait in one place") {
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(test::source() / "content", id);
        auto lists = pack.gameDetails;
        for (const auto& [name, pool] : pack.randomGameDetails) lists.push_back(pool);
        Level level(id);
        for (const GameEntry& game : lists | std::views::join) {
            // Records of other games do no round at all, so game.puzzle is read only where the
            // type says that it is there.
            for (int again = 0; again < 300 && game.gameType == GameType::puzzle; ++again) {
                const auto deal = level.deal(*game.puzzle);
                REQUIRE_MESSAGE(deal, deal.error().why);
                // Equal places fall together in the set, which then has fewer entries than there
                // are pieces.
                std::set<std::pair<double, double>> spots;
                for (const PuzzlePiece& piece : deal->pieces)
                    spots.insert({piece.spot.at.x, piece.spot.at.y});
                REQUIRE(spots.size() == deal->pieces.size());
            }
        }
    }
}
