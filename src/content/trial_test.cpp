/*
 * Sends lines of game notation through the reader and then through `tryOut`, and compares the
 * reason for a refusal word for word. An empty reason stands for a line that can be dealt. The
 * pack belongs to each case, since the same kind of line may be welcome in one pack and refused in
 * another.
 */
#include "content/trial.h"

#include <doctest/doctest.h>

#include "content/notation/game_notation.h"
#include "content/pack_content.h"
#include "content/tables/level_details.h"
#include "support/paths.h"

using namespace ravoz;

TEST_CASE("a line loads when the rules can deal it, and otherwise they say why not") {
    struct Case {
        PackId pack;
        std::string line, why;
    };
    using enum PackId;
    // Some cases differ in a single setting to show where the limit lies: fifteen cards at a scale
    // of 0.7 are accepted, while the same line at a scale of 1 is refused. Rewording a message in
    // the rules means changing it here too.
    const std::vector<Case> cases{
        {PreK, "name2 number 1-3 /4", ""},
        {PreK, "pair 3-5 /4", ""},
        {PreK, "count 1-10 /8", ""},
        {PreK, "animal /3", ""},
        {PreK, "name3 shape 1-6 /6", ""},
        {Kindergarten, "true÷ 4-20", ""},
        {Starter, "memory div=num 4-20 /6", ""},
        {Second, "next5 10-90 /4 sequence.numItems=random sequence.skip=3", ""},
        {Second, "pair 8-20 /5 questions.numAnswers=random", ""},
        {Second, "step-100 1-20 /4", "no answer for a step from 1..20"},
        {Second, "show num=group 11-20 /6", "3 pairs, but only 0 values in 11..20"},
        {Second, "memory sum=num 4-20 /10 matching.layout=15 cards.scale=0.7", ""},
        {Second, "memory sum=num 4-20 /10 matching.layout=15 cards.scale=1",
         "its cards cover the question or the host, or leave the screen"},
        {Second, "a+b=? 5-9 /3 regroup", "no equation in 5..9"},
        {Second, "even 1-4 /4", "4 answer cards, but only 3 can be dealt from 1..4"},
        {Second, "count 1-20 /11", "11 answer cards, but this game has 2 to 10"},
        {Second, "a+b=? 5-20 /11", "11 answer cards, but this game has 1 to 10"},
        {Second, "chart8 1-12 /3", "the chart does not fit into 1..12"},
        {Second, "next5 by5 3-24 /3", "the row does not fit into 3..24"},
        {PreK, "bubbles 1-3 /4", "4 bubbles, but only 3 numbers in 1..3"},
        {Second, "touch 5-12", "12 things, but at most 10"},
        {Second, "find#20-27", "the plan has the rows 1 to 21"},
        {Second, "find#3-5", "row 4 only teaches, so the host stays: write \"stays\""},
        {Second, "bubbles 1-5 /3", "this pack has no bubbleCounting games"},
        {PreK, "grid 1-20 /20", ""},
        {PreK, "next5 by10 10-100 /3", ""},
        {PreK, "a+b=? 50-90 /3", ""},
        {PreK, "next5 90-110 /3", "this pack ends at 100"},
        {First, "a+b=? 500-1000 /4", "this pack ends at 100"},
    };
    // The tables come from this folder, so a change to them can change a verdict below.
    const auto content = test::source() / "content";
    // Loaded once for all cases, while the tables of the mini-games depend on the pack and are
    // read for each.
    const ImageSets sets = loadLevelDetails(content).imageSets;
    for (const auto& [pack, line, why] : cases) {
        Mistakes mistakes;
        std::vector<std::string> reasons;
        const auto games = GameNotation(content, pack, mistakes).read(line, reasons);
        INFO(line);
        // Ends the whole test when it fails, because `front` below needs a game. The CHECK at the
        // end lets the remaining cases run.
        REQUIRE(games.size() == 1);
        const Dealt<void> tried =
            tryOut(games.front(), pack, sets,
                   readMiniGameTables(test::source() / "content", packFolder(pack), mistakes));
        // There is no error to read after a success, so success becomes the empty string that the
        // cases use.
        CHECK((tried ? "" : tried.error().why) == why);
    }
}
