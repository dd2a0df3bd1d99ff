/*
 * Checks how matching games are dealt, laid out and prompted, mostly by drawing many deals and
 * comparing what came with what may come. matching() builds a record, dealMatching() turns it into
 * a deal, and pairsOf() writes the deal as text, so that tables can list the expected pairs. Some
 * cases hand the deal to a MatchRound and play it, which ties the pair numbers and prompts of the
 * dealer to the rules of play. Each case seeds its own generator where it draws, so adding a draw
 * to one doesn't shift the results of another.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "rules/matching/match_layout.h"
#include "rules/matching/match_round.h"
#include "support/play_out.h"
#include "support/sample_sets.h"

namespace ravoz {

namespace {

// Shared by the cases and constant; a case that needs other names changes a copy.
const ImageSets kSets = test::sampleSets();

// Gives a record with the fields most cases need; the sign, the order of values and the classic
// flag are set on the result where a case depends on them.
GameEntry matching(PairKind pairs, int layout, Range range, bool faceUp = false) {
    GameEntry record{.gameType = GameType::matching};
    record.cards.startRange = range.low;
    record.cards.endRange = range.high;
    record.matching = MatchingOptions{.pairs = pairs, .faceUp = faceUp, .layout = layout};
    return record;
}

std::string name(const Face& face) {
    if (const auto* number = std::get_if<NumberFace>(&face))
        return std::to_string(number->number) + (number->onSand ? " on sand" : "");
    // A face that is neither a number nor a calculation must be a picture, or std::get throws and
    // the case fails.
    if (const auto* sum = std::get_if<CalculationFace>(&face)) return sum->calculation.text();
    return std::get<PictureFace>(face).image;
}

// The faces of each pair, first and second card, as "3 + group3".
std::multiset<std::string> pairsOf(const MatchDeal& deal) {
    // Cards lie in any order, so pair and side choose the slot for each name; where a card lies
    // has no effect on the text.
    std::vector<std::array<std::string, 2>> pairs(std::size_t(deal.pairs()));
    for (const MatchCard& card : deal.cards)
        pairs.at(std::size_t(card.pair))[std::size_t(card.side)] = name(card.face);
    // A multiset keeps pairs that look alike apart, where a set would merge them and hide one.
    std::multiset<std::string> names;
    for (const auto& [first, second] : pairs) names.insert(first + " & " + second);
    return names;
}

}  // namespace

// The range holds a single value and layout 0 has two cards, so a deal is one pair and the first
// text is the whole deal. The sets must be equal, so the case fails both when a pair comes that
// isn't listed and when a listed one never comes.
TEST_CASE("every category shows what it promises") {
    struct Row {
        PackId pack;
        PairKind category;
        int value;
        std::vector<std::string> pairs;  // that may come
    };
    // The order within a pair counts. Three group pictures give 3 x 2 = 6 texts, while the
    // kindergarten row has two pictures and so 2 texts. In the row of colour items and words the
    // word is the first card.
    const Row rows[] = {
        {PackId::Second, PairKind::NumbersToNumbers, 3, {"3 & 3"}},
        {PackId::First, PairKind::NumbersToNumbers, 3, {"number3 & number3"}},
        {PackId::Second,
         PairKind::NumbersToGroups,
         3,
         {"3 & group3", "3 & otherGroup3", "3 & thirdGroup3"}},
        {PackId::Kindergarten,
         PairKind::NumbersToGroups,
         3,
         {"3 on sand & group3", "3 on sand & otherGroup3", "3 on sand & thirdGroup3"}},
        {PackId::Second,
         PairKind::GroupsToGroups,
         2,
         {"group2 & otherGroup2", "group2 & thirdGroup2", "otherGroup2 & group2",
          "otherGroup2 & thirdGroup2", "thirdGroup2 & group2", "thirdGroup2 & otherGroup2"}},
        {PackId::Kindergarten,
         PairKind::GroupsToGroups,
         2,
         {"group2 & otherGroup2", "otherGroup2 & group2"}},
        {PackId::Second, PairKind::DotsToDots, 4, {"dots4 & dots4"}},
        {PackId::Second, PairKind::NumbersToDots, 4, {"4 & dots4"}},
        {PackId::Second, PairKind::ShapeToShape, 5, {"shape5 & shape5"}},
        {PackId::Second,
         PairKind::ShapeToShapeItem,
         5,
         {"shape5 & shapeItem5", "shape5 & otherShapeItem5"}},
        {PackId::Second, PairKind::ShapeToShapeItem, 7, {"shape7 & otherShapeItem7"}},
        {PackId::Second, PairKind::ShapeItemToShapeItem, 5, {"shapeItem5 & otherShapeItem5"}},
        {PackId::Second, PairKind::ColorToColor, 6, {"colour6 & colour6"}},
        {PackId::Second,
         PairKind::ColorToColorItem,
         6,
         {"colour6 & colourItem6", "colour6 & otherColourItem6"}},
        {PackId::Second, PairKind::ColorItemToColorItem, 6, {"colourItem6 & otherColourItem6"}},
        {PackId::Second, PairKind::ColorToWord, 6, {"colour6 & colourWord6"}},
        {PackId::Second,
         PairKind::ColorItemToWord,
         6,
         {"colourWord6 & colourItem6", "colourWord6 & otherColourItem6"}},
        {PackId::Second, PairKind::Pictures, 12, {"picture12 & picture12"}},
    };
    Rng rng(1);
    MatchMemory memory;
    for (const Row& row : rows) {
        CAPTURE(std::string(wordOf(row.category)));
        std::set<std::string> seen;
        // A row lists six pairs at most. If they are equally likely, the chance that a given one
        // is missing after 100 deals is (5/6)^100, about 1 in 80 million.
        for (int time = 0; time < 100; ++time) {
            const auto deal = dealMatching(matching(row.category, 0, {row.value, row.value}),
                                           packTraits(row.pack), kSets, memory, rng);
            REQUIRE(deal);
            seen.insert(*pairsOf(*deal).begin());
        }
        CHECK(seen == std::set(row.pairs.begin(), row.pairs.end()));
    }
}

TEST_CASE("equation cards stand beside their answers") {
    struct Row {
        PackId pack;
        const char* sign;
        int value;
        std::set<std::string> pairs;
    };
    // The range bounds the sum, the product, or the number that is taken from or divided, but not
    // always the answer. So 4 with "-" has the answers 3, 2 and 1, and 12 with "/" has 12, 6, 4, 3
    // and 2. The larger part of a sum or product comes first: 9+6 is listed, 6+9 would fail.
    const Row rows[] = {
        {PackId::Second, "+", 2, {"2 & 1+1"}},
        {PackId::First,
         "+",
         15,
         {"number15 & 14+1", "number15 & 13+2", "number15 & 12+3", "number15 & 11+4",
          "number15 & 10+5", "number15 & 9+6", "number15 & 8+7"}},
        {PackId::Second, "-", 4, {"3 & 4-1", "2 & 4-2", "1 & 4-3"}},
        {PackId::Second, "x", 12, {"12 & 12x1", "12 & 6x2", "12 & 4x3"}},
        {PackId::Second, "/", 12, {"12 & 12/1", "6 & 12/2", "4 & 12/3", "3 & 12/4", "2 & 12/6"}},
    };
    Rng rng(2);
    MatchMemory memory;
    for (const Row& row : rows) {
        CAPTURE(std::string(row.sign));
        CAPTURE(row.value);
        std::set<std::string> seen;
        // More deals than in the case above, as a row here has up to seven pairs that must all
        // turn up.
        for (int time = 0; time < 200; ++time) {
            GameEntry record = matching(PairKind::NumbersToEquations, 0, {row.value, row.value});
            record.matching->symbol = fromWord<Sign>(row.sign);
            const auto deal = dealMatching(record, packTraits(row.pack), kSets, memory, rng);
            REQUIRE(deal);
            seen.insert(*pairsOf(*deal).begin());
        }
        CHECK(seen == row.pairs);
    }
}

TEST_CASE("no equation comes twice, no answer three times") {
    Rng rng(3);
    MatchMemory memory;
    for (int time = 0; time < 300; ++time) {
        // Layout 17 has ten cards, so each deal brings five equations.
        const auto deal = dealMatching(matching(PairKind::NumbersToEquations, 17, {4, 20}),
                                       packTraits(PackId::Second), kSets, memory, rng);
        REQUIRE(deal);
        std::set<std::string> texts;
        std::map<int, int> totals;
        for (const MatchCard& card : deal->cards) {
            const auto* sum = std::get_if<CalculationFace>(&card.face);
            // The partner of an equation shows a plain number and has nothing to count.
            if (!sum) continue;
            const Calculation& c = sum->calculation;
            // insert() reports false for a text that is there already, so an equation dealt twice
            // fails here.
            CHECK(texts.insert(c.text()).second);
            // Sums count under their result and other equations under their first number: 4+2 and
            // 6-2 both count under 6.
            const int total = c.sign == Sign::Plus ? c.result() : c.first;
            // The count is raised before it is compared, so a second equation with the same total
            // passes and a third fails.
            CHECK(++totals[total] <= 2);
            // These totals lie within the range of 4 to 20, so the dealer has to leave them out by
            // itself.
            CHECK_FALSE((total == 11 || total == 12 || total == 13));
        }
    }
}

TEST_CASE("a game of times has one card of times 1 at most, where the range has others") {
    Rng rng(3);
    MatchMemory memory;
    // Layout 5 has six cards, so three products are dealt from 4 to 30.
    GameEntry record = matching(PairKind::NumbersToEquations, 5, {4, 30});
    record.matching->symbol = Sign::Times;
    std::set<std::ptrdiff_t> counts;
    for (int time = 0; time < 100; ++time) {
        const auto deal = dealMatching(record, packTraits(PackId::Second), kSets, memory, rng);
        REQUIRE(deal);
        // The equation is the second card, so it ends the text. Products such as 3x10 or 2x11
        // don't end with "x1" and aren't counted.
        counts.insert(std::ranges::count_if(
            pairsOf(*deal), [](const std::string& pair) { return pair.ends_with("x1"); }));
    }
    // Both counts have to turn up in the 100 games: times 1 stays possible, but never comes twice
    // in one game.
    CHECK(counts == std::set<std::ptrdiff_t>{0, 1});
}

TEST_CASE("values in order begin at the start of the range") {
    Rng rng(4);
    MatchMemory memory;
    GameEntry record = matching(PairKind::NumbersToNumbers, 5, {3, 10});
    // Without random values the three pairs of layout 5 take 3, 4 and 5 out of the range of 3 to
    // 10.
    record.matching->numRandom = false;
    for (PackId pack : kAllPacks) {
        const auto deal = dealMatching(record, packTraits(pack), kSets, memory, rng);
        REQUIRE(deal);
        std::set<int> values;
        for (const MatchCard& card : deal->cards) values.insert(card.value);
        CHECK(values == std::set{3, 4, 5});
        // Not every pack asks for values. Where one does, the prompts follow the order of the
        // values as well, so 3 is asked for first.
        if (!deal->asked.empty()) CHECK(deal->asked[0].word == "plural3");
    }
}

TEST_CASE("layouts keep their shape, and some packs their own steps") {
    struct Row {
        PackId pack;
        int layout;
        std::vector<Vec2> fromFirst;
    };
    // Places are given as distances from the first card, so a row tells the shape and the steps
    // but not where the whole layout stands. Layout 1 has steps of 84 by 106 in one pack and 85 by
    // 100 in another.
    const Row rows[] = {
        {PackId::Second, 1, {{0, 0}, {84, 0}, {0, 106}, {84, 106}}},
        {PackId::First, 1, {{0, 0}, {85, 0}, {0, 100}, {85, 100}}},
        {PackId::Kindergarten, 6, {{0, 0}, {-40, 95}, {40, 95}, {-80, 190}, {0, 190}, {80, 190}}},
        {PackId::PreK, 3, {{0, 0}, {80, 0}, {160, 0}, {240, 0}}},
        {PackId::Second, 4, {{0, 0}, {180, 0}, {69, 86}, {249, 86}}},
    };
    for (const Row& row : rows) {
        const auto places = matchLayout(row.layout, {}, cardTraits(row.pack));
        REQUIRE(places.size() == row.fromFirst.size());
        for (std::size_t i = 0; i < places.size(); ++i) {
            CHECK(places[i].x - places[0].x == doctest::Approx(row.fromFirst[i].x));
            CHECK(places[i].y - places[0].y == doctest::Approx(row.fromFirst[i].y));
        }
    }
    // The index is the number of the layout. The last entry stands for 18, one past the last
    // layout, which has no cards.
    const std::array counts{2, 4, 4, 4, 4, 6, 6, 6, 6, 8, 8, 8, 8, 10, 10, 10, 10, 10, 0};
    for (int layout = 0; layout < std::ssize(counts); ++layout) {
        CAPTURE(layout);
        CHECK(matchCardCount(layout) == counts[std::size_t(layout)]);
        // No card covers another: they are 69 by 86.
        const auto places = matchLayout(layout, {}, cardTraits(PackId::Second));
        // Distance in one direction is enough. In layout 4 the cards at (180, 0) and (69, 86) pass
        // because one lies 86 below the other.
        for (std::size_t i = 0; i < places.size(); ++i)
            for (std::size_t j = 0; j < i; ++j)
                CHECK((std::abs(places[i].x - places[j].x) >= 68 ||
                       std::abs(places[i].y - places[j].y) >= 86));
    }
}

TEST_CASE("games that ask for a value take only its cards") {
    struct Row {
        PackId pack;
        PairKind category;
        bool faceUp;
        bool classic;
        const char *first, *later;  // "*" stands for the word; "" asks for nothing
    };
    // Whether a value is asked for depends on the pack, the category and the classic flag
    // together: the same kindergarten shapes are asked for only when the game isn't classic. In
    // the rows that lie face down the prompt says "Find" instead of "Touch".
    const Row rows[] = {
        {PackId::PreK, PairKind::NumbersToNumbers, false, true, "Find the plural*.",
         "Now find the plural*."},
        {PackId::PreK, PairKind::NumbersToNumbers, true, true, "Touch the plural*.",
         "Now touch the plural*."},
        {PackId::Kindergarten, PairKind::ShapeToShapeItem, true, false, "Pick the shapes*.",
         "Now pick the shapes*."},
        {PackId::Kindergarten, PairKind::ShapeToShapeItem, true, true, "", ""},
        {PackId::Kindergarten, PairKind::ColorToColor, true, false, "Pick the colour* cards.",
         "Now pick the colour* cards."},
        {PackId::PreK, PairKind::ColorItemToColorItem, true, true, "Touch the colour* items.",
         "Now touch the colour* items."},
        {PackId::PreK, PairKind::ColorItemToColorItem, false, true, "Find the colour* items.",
         "Now find the colour* items."},
        {PackId::PreK, PairKind::NumbersToGroups, true, true, "", ""},
        {PackId::PreK, PairKind::DotsToDots, true, true, "", ""},
        {PackId::Second, PairKind::NumbersToNumbers, true, false, "", ""},
    };
    Rng rng(5);
    for (const Row& row : rows) {
        CAPTURE(std::string(wordOf(row.category)));
        CAPTURE(row.faceUp);
        MatchMemory memory;
        // Layout 5 gives three pairs, which the counts of prompts and the loops below rely on.
        GameEntry record = matching(row.category, 5, {1, 8}, row.faceUp);
        record.matching->classic = row.classic;
        const auto deal = dealMatching(record, packTraits(row.pack), kSets, memory, rng);
        REQUIRE(deal);
        if (!*row.first) {
            CHECK(deal->asked.empty());
            continue;
        }
        // Puts the value of the pair in place of the star: if pair 0 has the value 4, "Find the
        // plural*." becomes "Find the plural4.". If no card belongs to the pair, the star stays
        // and the comparison fails.
        auto line = [&](std::string text, int pair) {
            for (const MatchCard& card : deal->cards)
                if (card.pair == pair)
                    return text.replace(text.find('*'), 1, std::to_string(card.value));
            return text;
        };
        // One prompt for each pair; the index of a prompt is the number of its pair.
        REQUIRE(deal->asked.size() == 3);
        CHECK(deal->asked[0].line == line(row.first, 0));
        CHECK(deal->asked[1].line == line(row.later, 1));

        // The round gets a copy, as the deal is still compared with the prompts below.
        MatchRound round(*deal, memory);
        for (int pair = 0; pair < 3; ++pair) {
            std::vector<int> cards;
            for (int card = 0; card < 6; ++card) {
                // Cards of earlier pairs match neither branch: they are found and can't be picked
                // any more.
                if (round.card(card).pair == pair)
                    cards.push_back(card);
                else if (round.card(card).pair > pair) {
                    CHECK(round.pick(card) == MatchRound::Pick::Refused);
                    CHECK(round.pickable(card) == deal->faceUp);  // else it is being shown
                    // Turns a card that was shown back down, so that it can be picked when its own
                    // pair is asked for. It does nothing to a card that lies face up.
                    round.turnedDown(card);
                }
            }
            for (int card : cards) CHECK(round.pick(card) != MatchRound::Pick::Refused);
            // Gives no verdict, since the second card doesn't rest yet; the next call judges the
            // pair.
            round.settled(cards[0]);
            CHECK(round.settled(cards[1]).at(0).found);
            const auto after = round.pairGone();
            CHECK(after.won == (pair == 2));
            CHECK(after.prompt.has_value() == (pair < 2));
            // After pair 0 the round must hand out prompt 1, and so on; after pair 2 there is none
            // left.
            if (after.prompt) CHECK(*after.prompt == deal->asked[std::size_t(pair) + 1]);
        }
    }
}

TEST_CASE(
    "squares are rectangles and rhombuses, too, so they are gone before those are asked for") {
    ImageSets sets = kSets;
    // The range of 1 to 4 covers just these four names, and layout 9 has four pairs, so every game
    // contains all of them.
    sets.firstShapeSetPlural = {"circles", "rectangles", "diamonds", "squares"};
    GameEntry record = matching(PairKind::ShapeToShapeItem, 9, {1, 4}, true);
    record.matching->classic = false;
    Rng rng(5);
    MatchMemory memory;
    for (int game = 0; game < 30; ++game) {
        const auto deal = dealMatching(record, packTraits(PackId::Kindergarten), sets, memory, rng);
        REQUIRE(deal);
        // find() gives places in the list of prompts, so a smaller one is asked for earlier. If
        // squares were missing, their place would be the end and the check would fail.
        for (const char* wider : {"rectangles", "rhombuses"})
            CHECK(std::ranges::find(deal->asked, "squares", &MatchPrompt::word) <
                  std::ranges::find(deal->asked, wider, &MatchPrompt::word));
        // Values start at 1 and the names at 0, so value 4 is "squares". The prompt has the pack's
        // own word for that name.
        for (const MatchCard& card : deal->cards)
            CHECK(deal->asked.at(std::size_t(card.pair)).word ==
                  packTraits(PackId::Kindergarten)
                      .shapeName(sets.firstShapeSetPlural.at(std::size_t(card.value) - 1)));
    }
}

TEST_CASE("players with a remote pick where others touch") {
    Rng rng(5);
    MatchMemory memory;
    auto lines = [&](PackId pack, PairKind category) {
        GameEntry record = matching(category, 5, {1, 8}, true);
        record.question.line1 = "Touch a number, then touch";
        record.question.line2 = "a card to touch.";
        // The last argument stands for the remote; the other cases leave it out.
        const auto deal = dealMatching(record, packTraits(pack), kSets, memory, rng, true);
        REQUIRE(deal);
        // Twelve letters are just enough for "Now pick the", which leaves out the value that was
        // drawn.
        return std::pair{deal->lines, deal->asked.empty() ? "" : deal->asked[1].line.substr(0, 12)};
    };
    // Both verbs in the first line change, with and without a capital, while "to touch" in the
    // second line stays.
    CHECK(lines(PackId::Second, PairKind::Pictures).first ==
          Lines{"Pick a number, then pick", "a card to touch."});
    const auto [first, later] = lines(PackId::PreK, PairKind::NumbersToNumbers);
    // This pack asks for a value, so its prompt takes the place of the line in the record.
    CHECK(first.first.starts_with("Pick the plural"));
    CHECK(later == "Now pick the");
}

TEST_CASE("every matching game can be won from wherever wild taps have led") {
    Rng rng(7);
    int games = 0;
    for (PackId pack : kAllPacks) {
        // One memory serves all games of a pack, so the delay and the card backs of one game carry
        // over into the next.
        MatchMemory memory;
        for (const PairKind category :
             {PairKind::NumbersToNumbers, PairKind::NumbersToGroups, PairKind::GroupsToGroups,
              PairKind::DotsToDots, PairKind::NumbersToDots, PairKind::ShapeToShape,
              PairKind::ShapeToShapeItem, PairKind::ShapeItemToShapeItem, PairKind::ColorToColor,
              PairKind::ColorToColorItem, PairKind::ColorItemToColorItem, PairKind::ColorToWord,
              PairKind::ColorItemToWord, PairKind::Pictures, PairKind::NumbersToEquations})
            for (int layout = 0; layout <= 17; ++layout)
                for (const bool faceUp : {true, false}) {
                    // 15 categories, 18 layouts, two ways up and five games each make 2700 games
                    // for every pack.
                    GameEntry record = matching(category, layout, {1, 8}, faceUp);
                    if (category == PairKind::NumbersToEquations) record.cards.endRange = 20;
                    record.matching->classic = rng.coin();
                    for (int time = 0; time < 5; ++time, ++games) {
                        auto deal = dealMatching(record, packTraits(pack), kSets, memory, rng);
                        REQUIRE(deal);
                        // The deal is moved into the round and must not be read after this.
                        MatchRound round(std::move(*deal), memory);
                        // Stops at the first game that can't be won instead of going on through
                        // the rest.
                        REQUIRE(test::WildPlayer(round, rng).wins());
                    }
                }
    }
    MESSAGE(games, " games");
}

TEST_CASE("every card lies at every place equally often") {
    Rng rng(8);
    MatchMemory memory;
    // Counts how often one particular card, the first of pair 0, lies at each of the six places.
    std::array<int, 6> places{};
    const int times = 6000;
    for (int time = 0; time < times; ++time) {
        const auto deal = dealMatching(matching(PairKind::NumbersToGroups, 5, {1, 10}),
                                       packTraits(PackId::Second), kSets, memory, rng);
        for (std::size_t i = 0; i < 6; ++i)
            if (deal->cards[i].pair == 0 && deal->cards[i].side == MatchCard::Side::First)
                ++places[i];
    }
    // 6000 deals make 1000 expected at each place. Chance alone gives a standard deviation of
    // about 29, so 150 is more than five of them.
    for (int count : places) CHECK(std::abs(count - times / 6) < 150);
}

TEST_CASE("a record that can't be dealt says why") {
    Rng rng(9);
    MatchMemory memory;
    // A record that can be dealt gives the word "dealt", so a failing check shows either the
    // reason or that there was none.
    auto why = [&](const GameEntry& record) {
        const auto deal = dealMatching(record, packTraits(PackId::Second), kSets, memory, rng);
        return deal ? std::string("dealt") : deal.error().why;
    };
    // Layout 5 needs three pairs of different values, and 3 to 4 has only two.
    CHECK(why(matching(PairKind::NumbersToNumbers, 5, {3, 4})) ==
          "3 pairs, but only 2 values in 3..4");
    CHECK(why(matching(PairKind::ShapeToShape, 1, {10, 12})) ==
          "2 pairs, but only 1 values in 10..12");
    CHECK(why(matching(PairKind::NumbersToEquations, 5, {1, 2})) ==
          "3 pairs, but only 1 equations in 1..2");
    // 18 is the first number past the last layout.
    CHECK(why(matching(PairKind::Pictures, 18, {1, 9})) == "no layout 18");
    // A range the wrong way round is meant the right way round.
    CHECK(why(matching(PairKind::NumbersToNumbers, 5, {8, 6})) == "dealt");
}

}  // namespace ravoz
