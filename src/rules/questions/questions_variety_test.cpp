/*
 * Checks what a round owes to the rounds before it, what a given record must bring, and which
 * records are refused. Table holds a pack, a memory and a seeded Rng together: rounds dealt from
 * one Table follow on from each other, and a new Table starts afresh. Its deal ends the case when
 * a record is refused, while tryDeal hands the refusal back for the case about reasons. Many cases
 * deal a lot of rounds and compare the set of what was seen with what is expected, so the number
 * of rounds must be large enough for rare results to turn up.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <set>

#include "rules/equations/equation_deal.h"
#include "rules/questions/questions.h"
#include "rules/reader.h"
#include "support/sample_records.h"
#include "support/sample_sets.h"

// What changes from one question to the next, what is kept, and what is refused.
namespace ravoz {

using namespace test;

namespace {

// A case that needs other pictures changes a copy of these.
const ImageSets kSets = sampleSets();

// The order of the members counts: Table{pack} fills the first one, and named members must be
// given in the order they are declared.
struct Table {
    PackId pack = PackId::Second;
    QuestionMemory memory;
    // The same seed in each new Table, so two fresh tables with the same pack deal the same rounds
    // for the same records.
    Rng rng{5};

    Dealt<QuestionRound> tryDeal(const GameEntry& record) {
        return makeRound({record, packTraits(pack), kSets, memory, rng});
    }
    // FAIL throws and ends the case, so the last line is reached only with a round to move out.
    QuestionRound deal(const GameEntry& record) {
        Dealt<QuestionRound> round = tryDeal(record);
        if (!round) FAIL(round.error().why);
        return std::move(*round);
    }
};

// The lines are joined without a space, as the text is only compared or searched and not shown.
std::string asked(const QuestionRound& round) { return round.lines.first + round.lines.second; }

// Needs a round with a right card, because the result of find is used unchecked. Where several are
// right, the first in the shuffled order counts.
int rightValue(const QuestionRound& round) {
    return std::ranges::find(round.choices, true, &Choice::right)->value;
}

// Equal values merge, and the set is sorted, so begin is the smallest card and rbegin the largest.
std::set<int> valuesOf(const QuestionRound& round) {
    std::set<int> values;
    for (const Choice& card : round.choices) values.insert(card.value);
    return values;
}

// For rows of numbers only: std::get throws on an item that shows a picture.
std::vector<int> numbersOf(const ItemRow& row) {
    std::vector<int> numbers;
    for (const ItemRow::Item& item : row.items) numbers.push_back(std::get<int>(item.shown));
    return numbers;
}

}  // namespace

// The 20 games share one Table, because the turn of the words lives in its memory. A new one for
// each game would start the turn again.
TEST_CASE("all four words of praise are heard before one comes again") {
    Table table{.pack = PackId::PreK};
    const GameEntry record =
        question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                 CardKind::Numbers, {1, 9});
    for (int round = 0; round < 5; ++round) {
        std::set<std::string> words;
        // All cards of a praised round carry the same word, so the front card will do, though the
        // cards are shuffled.
        for (int game = 0; game < 4; ++game)
            words.insert(table.deal(record).choices.front().speech.front().word);
        CHECK(words.size() == 4);
    }
}

TEST_CASE("the starter pack praises the right card of a step as soon as any card shows 100") {
    // A step of 10 from 70 to 90 puts the right card between 80 and 100, so the limit is met in
    // some rounds and missed in others.
    GameEntry record =
        question(QuestionKind::WhichIs, {.sign = Sign::Plus}, CardKind::Numbers, {70, 90}, 3);
    record.questions->skip = 10;
    record.questions->placeMatch = 10;
    Table table{PackId::Starter};
    std::set<std::string> praise;
    int named = 0;
    for (int i = 0; i < 60; ++i) {
        const QuestionRound round = table.deal(record);
        const Choice& right = *std::ranges::find(round.choices, true, &Choice::right);
        const bool isNamed = right.speech == speakNumber(right.value);
        // The largest card decides, not the right one. With 70, 80 and 90 the right card says its
        // number; with 80, 90 and 100 it gives praise, even if 80 is right.
        CHECK(isNamed == (*valuesOf(round).rbegin() < 100));
        named += isNamed;
        if (!isNamed) praise.insert(right.speech.front().word);
    }
    // Without a single named card the check in the loop would have tested only one side. The 3
    // below is the number of words kept for high numbers.
    CHECK(named > 0);
    CHECK(praise.size() == 3);
}

// Each row has a record and a key that draws from the round what must not repeat, be it the text,
// the right value or a picture. The ranges are short on purpose: with only two possible answers,
// 40 independent draws would almost surely repeat one.
TEST_CASE("no question comes twice running while there is another") {
    // The keys are plain function pointers, so the lambdas capture nothing and `asked` can stand
    // beside them.
    const std::vector<std::pair<GameEntry, std::string (*)(const QuestionRound&)>> rows{
        {question(QuestionKind::HowMany, {}, CardKind::Numbers, {3, 5}),
         [](const QuestionRound& r) { return asked(r); }},
        {question(QuestionKind::HowMany, {}, CardKind::Numbers, {3, 4}),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {question(QuestionKind::Apples, {.sign = Sign::Plus}, CardKind::Numbers, {2, 7}),
         [](const QuestionRound& r) { return r.lines.second.substr(0, 19); }},
        {question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                  CardKind::Numbers, {1, 9}),
         asked},
        {question(QuestionKind::OneHas, {}, CardKind::Fruit, {1, 9}), asked},
        {question(QuestionKind::Parity, {}, CardKind::Numbers, {1, 9}), asked},
        {question(QuestionKind::Named, {}, CardKind::Colors, {1, 2}, 2), asked},
        {question(QuestionKind::Same, {}, {}, {1, 2}),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {question(QuestionKind::DifferentCategory, {}, {}, {1, 2}, 3),
         [](const QuestionRound& r) {
             const auto right = std::ranges::find(r.choices, true, &Choice::right);
             return std::get<PictureFace>(right->face).image;
         }},
        {question(QuestionKind::WhichIs, {.sign = Sign::Plus}, CardKind::Numbers, {5, 6}),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {question(QuestionKind::Relation, {.neverEqual = true}, CardKind::Numbers, {1, 9}, 3),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {question(QuestionKind::SignMissing, {}, CardKind::Numbers, {3, 9}, 2),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {question(QuestionKind::Story, {.sign = Sign::Plus}, CardKind::Numbers, {2, 3}),
         [](const QuestionRound& r) { return std::to_string(rightValue(r)); }},
        {grid(QuestionKind::PickSide, {1, 4}, 2, 2),
         [](const QuestionRound& r) { return r.lines.first.substr(r.lines.first.size() - 2); }},
    };
    for (PackId pack : kAllPacks)
        for (const auto& [record, key] : rows) {
            CAPTURE(std::string(wordOf(record.questions->kind)));
            // A new Table for each row and pack, so the first key is compared with an empty text
            // and not with another record's question.
            Table table{pack};
            std::string last;
            for (int i = 0; i < 40; ++i) {
                const std::string now = key(table.deal(record));
                REQUIRE(now != last);
                last = now;
            }
        }
}

// Plus and minus take turns on one Table, so this holds only if both ways remember the number in
// the same place.
TEST_CASE("in kindergarten, taking away never asks for the number that adding has just asked for") {
    Table table{PackId::Kindergarten};
    // 0 lies outside the range of 2 to 5, so the first round cannot fail.
    int last = 0;
    for (int i = 0; i < 60; ++i) {
        const Sign way = i % 2 == 0 ? Sign::Plus : Sign::Minus;
        const std::string line = asked(
            table.deal(question(QuestionKind::Apples, {.sign = way}, CardKind::Numbers, {2, 5})));
        // The first number in the text is taken as the target. stoi reads on to the end of its
        // digits, so a 10 would be read whole; a text without a digit from 1 to 9 would make
        // substr throw.
        const int target = std::stoi(line.substr(line.find_first_of("123456789")));
        REQUIRE(target != last);
        last = target;
    }
}

// The ranges of two numbers cannot fill five different cards, so some must come from outside. The
// count is what the record asks for and must not shrink with the range.
TEST_CASE("a short range is no reason for fewer cards") {
    Table table;
    CHECK(table.deal(question(QuestionKind::HowMany, {}, CardKind::Numbers, {3, 4}, 5))
              .choices.size() == 5);
    CHECK(
        table.deal(question(QuestionKind::Named, {}, CardKind::Colors, {3, 4}, 5)).choices.size() ==
        5);
    CHECK(table.deal(row(CardKind::Numbers, {6, 10}, {.numChoices = 5})).choices.size() == 5);
}

// The blank is the last of five places. After 200, 210, 220 and 230, a single card above 230 would
// give the answer away to a child who only sees that the numbers grow.
TEST_CASE("who only knows that a row goes on does not know its next number") {
    Table table;
    for (const bool falling : {false, true}) {
        const GameEntry record = row(CardKind::Numbers, {100, 900},
                                     {.numItems = 5,
                                      .blankLocation = 5,
                                      .numChoices = 4,
                                      .skip = 10,
                                      .falling = falling,
                                      .placeMatch = 10});
        for (int i = 0; i < 200; ++i) {
            const QuestionRound round = table.deal(record);
            // Index 3 is the fourth number, the last one before the blank at place 5.
            const int last = numbersOf(std::get<ItemRow>(round.board))[3];
            // The right card always counts as one, so more than 1 means that at least one wrong
            // card lies on the same side.
            CHECK(std::ranges::count_if(round.choices, [&](const Choice& card) {
                      return falling ? card.value < last : card.value > last;
                  }) > 1);
        }
    }
}

// The number of things in the picture is the result when adding and the first number when taking
// away. If only one card carries that number, counting the things is enough to find it.
TEST_CASE("who only counts all things of a picture does not know its sentence") {
    Table table;
    for (const Sign sign : {Sign::Plus, Sign::Minus}) {
        const GameEntry record = question(QuestionKind::Sentence, {.sign = sign}, {}, {6, 10}, 4);
        int enough = 0;
        for (int i = 0; i < 200; ++i) {
            const QuestionRound round = table.deal(record);
            const auto all = std::ssize(std::get<Things>(round.board).things);
            // Adds 1 for a round in which exactly one card fits the count, else 0. For 4 + 3 with
            // 7 things, another card with 7 as its result keeps the round out of the sum.
            enough += std::ranges::count_if(round.choices, [&](const Choice& card) {
                          const auto& face = std::get<SentenceFace>(card.face);
                          return (sign == Sign::Plus ? face.result : face.calculation.first) == all;
                      }) == 1;
        }
        // Less than a tenth of the 200 rounds may be that easy; the case does not demand none.
        CHECK(enough < 20);
    }
}

// Holds two rows next to each other apart, not more: a picture may come back after one row without
// it. The last check wants every picture of the set to have had its turn within 40 rows.
TEST_CASE("a pattern shows other pictures than the one before") {
    Table table{.pack = PackId::PreK};
    const GameEntry record =
        row(CardKind::Pictures, {1, 8}, {.numItems = 6, .blankLocation = 6, .patternLength = 2});
    std::set<std::string> before, all;
    for (int i = 0; i < 40; ++i) {
        std::set<std::string> pictures;
        const QuestionRound round = table.deal(record);
        for (const ItemRow::Item& item : std::get<ItemRow>(round.board).items)
            pictures.insert(std::get<ItemRow::Picture>(item.shown).image);
        CHECK(pictures.size() == 2);
        // Nothing is in `before` at the first row, so that one passes freely.
        for (const std::string& picture : pictures) CHECK_FALSE(before.contains(picture));
        all.insert(pictures.begin(), pictures.end());
        // Must come last, as the pictures are moved away here and `all` still copies them above.
        before = std::move(pictures);
    }
    CHECK(all.size() == kSets.sequenceImageList.size());
}

// The range from 3 to 8 has six shapes, so six questions must give six different texts, three
// times over from the same memory.
TEST_CASE("each shape is asked once before any comes again") {
    Table table;
    const GameEntry record = question(QuestionKind::Named, {}, CardKind::Shapes, {3, 8});
    for (int round = 0; round < 3; ++round) {
        std::set<std::string> lines;
        for (int i = 0; i < 6; ++i) lines.insert(asked(table.deal(record)));
        CHECK(lines.size() == 6);
    }
}

// keepsBoard is called between the deals, as the screen does when a game is won. It says yes after
// the first question and no after the second, when the board has served twice.
TEST_CASE("two questions in a row are about the same coloured shapes, and only two") {
    const GameEntry record = question(QuestionKind::HowManyAre, {}, CardKind::Numbers, {6, 10});
    // The pictures are kept in their order, so a board with the same shapes in other places counts
    // as another one.
    auto images = [](const QuestionRound& round) {
        std::vector<std::string> all;
        for (const auto& thing : std::get<Things>(round.board).things) all.push_back(thing.image);
        return all;
    };
    for (PackId pack : kAllPacks) {
        Table table{pack};
        const QuestionRound first = table.deal(record);
        CHECK(keepsBoard(record, table.memory));
        const QuestionRound second = table.deal(record);
        CHECK(images(first) == images(second));
        CHECK(asked(first) != asked(second));
        // The record is the same as before, so the no comes from the memory, which holds no board
        // any more.
        CHECK_FALSE(keepsBoard(record, table.memory));
        const QuestionRound third = table.deal(record);
        CHECK(images(third) != images(second));

        // A game between them takes the board away; the next question brings one of its own.
        CHECK_FALSE(keepsBoard(counting({1, 10}, 4, 1), table.memory));
        // The third question left a board that could have served again, but the counting game made
        // keepsBoard drop it.
        CHECK(images(table.deal(record)) != images(third));
    }
}

// The first two questions come from the record without yellow, the third from the one with it. All
// three must differ, so what was asked has to be remembered across the change.
TEST_CASE("no color or shape is asked again at once, also where another color has joined") {
    GameEntry few = question(QuestionKind::HowManyAre, {}, CardKind::Numbers, {6, 10}), more = few;
    few.questions->showYellow = false;
    more.questions->showYellow = true;
    // One seed could avoid a repeat by luck, so 50 are tried, each with a fresh memory.
    for (std::uint64_t seed = 1; seed <= 50; ++seed) {
        Table table{.pack = PackId::First, .rng = Rng(seed)};
        std::set<std::string> lines;
        for (const GameEntry* record : {&few, &few, &more})
            lines.insert(asked(table.deal(*record)));
        CHECK(lines.size() == 3);
    }
}

TEST_CASE("many things stand in two rows, the larger half above, and teens as ten and the rest") {
    // `count` is the number asked for and `groups` how many one picture stands for, so 8 in twos
    // makes 4 pictures, 2 above and 2 below.
    struct Row {
        int count, groups;
        bool scattered;
        int upper, lower;  // 0: scattered
    };
    // 14 and 19 are marked as scattered and still must stand in two rows, ten above. For 5 with
    // the same mark only the number of things is checked.
    const std::vector<Row> rows{{7, 1, false, 4, 3},  {8, 1, false, 4, 4}, {14, 1, true, 10, 4},
                                {19, 1, true, 10, 9}, {8, 2, false, 2, 2}, {5, 1, true, 0, 0}};
    for (const Row& row : rows) {
        CAPTURE(row.count);
        Table table;
        GameEntry record = counted({1, 20}, row.groups);
        record.questions->imageCount = row.count;
        record.questions->scattered = row.scattered;
        // Copied out, because the dealt round is gone at the end of this line.
        const auto things = std::get<Things>(table.deal(record).board).things;
        REQUIRE(int(things.size()) == row.count / row.groups);
        if (row.upper == 0) continue;
        // Above is the smaller y. The places are compared exactly, so both rows must stand at
        // precisely -25 and 25.
        CHECK(std::ranges::count(things, -25.0, [](auto& one) { return one.at.y; }) == row.upper);
        CHECK(std::ranges::count(things, 25.0, [](auto& one) { return one.at.y; }) == row.lower);
        // An odd one leaves the lower row under the gaps of the upper one.
        const double shift = things[std::size_t(row.upper)].at.x - things[0].at.x;
        // things[upper] is the first of the lower row, so the upper row must be listed first. For
        // 7, with 4 above and 3 below, the lower row moves by half a gap, 25; for 8 both rows
        // start alike, and so do the teens, though 10 and 4 differ.
        CHECK(shift == doctest::Approx(row.upper == row.lower || row.upper == 10 ? 0 : 25));
    }
}

// Goes from one frame to ten, as the arrangement depends on their number. Tens with ten frames
// reach 100, the end of the range.
TEST_CASE("frames of five and ten stand clear of each other") {
    for (const int group : {5, 10})
        for (int frames = 1; frames <= 10; ++frames) {
            CAPTURE(frames);
            Table table;
            GameEntry record = counted({1, 100}, group);
            // Seven frames of ten, for example, are asked for as 70 things.
            record.questions->imageCount = group * frames;
            const auto board = std::get<Things>(table.deal(record).board);
            REQUIRE(std::ssize(board.things) == frames);
            for (const auto& one : board.things)
                CHECK(std::ranges::count_if(board.things, [&](const auto& other) {
                          // Two frames collide only if they are too close both sideways and in
                          // height; sideways a gap of 10 is wanted on top of the size. Each frame
                          // is compared with itself too, hence exactly 1.
                          return std::abs(one.at.x - other.at.x) < board.size + 10 &&
                                 std::abs(one.at.y - other.at.y) < board.height;
                      }) == 1);
        }
}

// Steps of 10 or 100 leave the last digit alone, so the digits seen over many rounds show where
// the rounds start: all ten if the start is free, only 0 if placeMatch is 10.
TEST_CASE("rows, grids and charts start on a round number only where the record says so") {
    const Range range{20, 300};
    const auto steppedGrid = [&](int placeMatch) {
        return with(counting(range, 6, 10),
                    [&](GameEntry& r) { r.counting->placeMatch = placeMatch; });
    };
    const GameEntry chart =
        with(question(QuestionKind::GridNumber, {}, CardKind::Numbers, range), [](GameEntry& r) {
            r.questions->imageCount = 8;
            r.questions->rowSkip = 10;
            r.questions->columnSkip = 100;
        });
    // The number beside each record is how many different last digits must be seen.
    const std::vector<std::pair<GameEntry, std::size_t>> cases{
        {row(CardKind::Numbers, range, {.skip = 10}), 10},
        {row(CardKind::Numbers, range, {.skip = 10, .placeMatch = 10}), 1},
        {steppedGrid(0), 10},
        {steppedGrid(10), 1},
        {chart, 10},
    };
    for (const auto& [record, lastDigits] : cases) {
        Table table{PackId::Second};
        std::set<int> seen;
        for (int i = 0; i < 200; ++i) {
            const QuestionRound round = table.deal(record);
            // In a grid several cards may be right, but in steps of 10 they share their last
            // digit, so it does not matter which one is found.
            seen.insert(std::ranges::find(round.choices, true, &Choice::right)->value % 10);
        }
        CHECK(seen.size() == lastDigits);
        // Where just one digit is allowed, this pins it to 0.
        CHECK(seen.contains(0));
    }
}

// Rows, grids and charts are dealt in turn from one Table, with rising and falling rows
// alternating, so both ends of the range are tried.
TEST_CASE("rows, grids and charts keep their numbers inside the range") {
    const Range range{20, 60};
    for (PackId pack : kAllPacks) {
        Table table{pack};
        for (int i = 0; i < 200; ++i) {
            const bool falling = i % 2 != 0;
            const QuestionRound line =
                table.deal(row(CardKind::Numbers, range, {.skip = 5, .falling = falling}));
            for (int n : numbersOf(std::get<ItemRow>(line.board))) CHECK(range.has(n));
            // Eight cards in steps of 4 reach 28 beyond the first, so a grid in 20 to 60 may start
            // at 32 at the latest.
            for (const Choice& card : table.deal(counting(range, 8, 4)).choices)
                CHECK(range.has(card.value));
            auto chart = question(QuestionKind::GridNumber, {}, CardKind::Numbers, range);
            chart.questions->imageCount = 8;
            const QuestionRound piece = table.deal(chart);
            for (int n : std::get<NumberChart>(piece.board).numbers) CHECK(range.has(n));
        }
    }
}

// The range from 7 to 12 has just six numbers for six cards, so the whole order of picks is known
// beforehand.
TEST_CASE("a counting grid is picked from the smallest number up") {
    Table table;
    QuestionRound round = table.deal(counting({7, 12}, 6, 1));
    // The cards are shuffled, so a number has to be looked up before it can be picked.
    auto cardWith = [&](int n) {
        return std::size_t(std::ranges::find(round.choices, n, &Choice::value) -
                           round.choices.begin());
    };
    // 7 is due first, so 8 is wrong for now. It must stay on the board, or the loop below could
    // not pick it in its turn.
    CHECK(round.pick(cardWith(8)) == Pick::Wrong);
    for (int n = 7; n < 12; ++n) CHECK(round.pick(cardWith(n)) == Pick::Right);
    // 9 was taken in the loop, and a taken card is ignored rather than counted as wrong.
    CHECK(round.pick(cardWith(9)) == Pick::Ignored);
    CHECK(round.pick(cardWith(12)) == Pick::Won);
}

// The sets are compared whole: a place that the pack does not allow fails, and so does an allowed
// one that never comes up in 200 rounds.
TEST_CASE("a blank stands where the pack wants it") {
    struct Row {
        PackId pack;
        std::set<std::size_t> numbers, pictures;  // places from 1, in rows of five
    };
    const std::vector<Row> rows{{PackId::Starter, {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5}},
                                {PackId::PreK, {2, 3, 4}, {3, 4}},
                                {PackId::Kindergarten, {2, 3, 4}, {3, 4}},
                                {PackId::First, {3, 4, 5}, {3, 4, 5}},
                                {PackId::Second, {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5}}};
    for (const Row& expected : rows) {
        CAPTURE(wordOf(expected.pack));
        Table table{expected.pack};
        std::set<std::size_t> numbers, pictures;
        for (int i = 0; i < 200; ++i) {
            for (const auto& [category, places] :
                 {std::pair{CardKind::Numbers, &numbers}, {CardKind::Pictures, &pictures}}) {
                const QuestionRound round = table.deal(row(category, {1, 20}, {}));
                // `blank` counts from 0, the table above from 1.
                const std::size_t place = std::get<ItemRow>(round.board).blank + 1;
                places->insert(place);
                // In a row of five the last place is 5, and only there does the question ask what
                // comes next.
                CHECK(round.lines.first == (place == 5 ? "What comes next?" : "What's missing?"));
            }
        }
        CHECK(numbers == expected.numbers);
        CHECK(pictures == expected.pictures);
    }
}

// A sum does not go through makeRound. makeSumQuestion draws the total and how many numbers make
// it, and dealSum must then find cards for exactly that pair.
TEST_CASE("every total that is asked for can be made of the cards") {
    for (PackId pack : kAllPacks)
        for (int cards = 4; cards <= 6; ++cards) {
            GameEntry record = question(QuestionKind::Sum, {}, CardKind::Numbers, {5, 20}, cards);
            // Holds no number, so the record leaves open how many cards are to be added; 3 is
            // accepted below only where the pack has sumsOfThree.
            record.questions->numAnswers = NumberOrWord();
            Table table{pack};
            // Kept for all 100 rounds, since dealSum has a memory of its own beside that of the
            // questions.
            EquationMemory equations;
            for (int i = 0; i < 100; ++i) {
                const auto asked =
                    makeSumQuestion({record, packTraits(pack), kSets, table.memory, table.rng});
                // Ends the case here on a refusal, because the lines below read the total.
                REQUIRE(asked.has_value());
                CHECK(asked->numbers <= (packTraits(pack).questions.sumsOfThree ? 3 : 2));
                const auto deal = dealSum(asked->total, asked->numbers, record, packTraits(pack),
                                          kSets, equations, table.rng);
                CHECK(deal.has_value());
            }
        }
}

// Five shapes are in the range. With a square at 2 and the asked shape at 4, the cards must be 1,
// 3, 4 and 5: the square is left out, though the range offers it.
TEST_CASE("a square is never the wrong card beside a rectangle or a rhombus") {
    ImageSets sets = kSets;
    // Card values count from 1, so index 1 is the card with value 2, and index 3 below is the one
    // with value 4.
    sets.firstShapeSet[1] = "square";
    for (const char* asked : {"rectangle", "diamond"})
        for (const CardKind category : {CardKind::Shapes, CardKind::ShapeItems}) {
            Table table;
            sets.firstShapeSet[3] = asked;
            const GameEntry record =
                question(QuestionKind::Named, {.thing = asked}, category, {1, 5});
            for (int i = 0; i < 30; ++i) {
                // Goes past Table's own deal, which uses the shared sets, while memory and rng
                // still come from the table.
                const auto round =
                    makeRound({record, packTraits(table.pack), sets, table.memory, table.rng});
                CHECK(valuesOf(round.value()) == std::set{1, 3, 4, 5});
            }
        }
}

// Collects all answers and all wrong cards of 2000 rounds per pack and then looks at the ends of
// both sets, so rare values such as 0 need that many rounds to show.
TEST_CASE("never all coloured shapes are asked for, only in two packs none, and cards end at 10") {
    const GameEntry record = question(QuestionKind::HowManyAre, {}, CardKind::Numbers, {3, 10});
    for (const PackId pack : kAllPacks) {
        Table table{pack};
        std::set<int> answers, shown;
        for (int i = 0; i < 2000; ++i) {
            const QuestionRound round = table.deal(record);
            answers.insert(rightValue(round));
            // Strictly less: if all things had the asked colour or shape, counting the whole board
            // would be enough.
            CHECK(rightValue(round) < std::ssize(std::get<Things>(round.board).things));
            // Only wrong cards are collected. With the right ones among them, the comparison of
            // the smallest values would say much less.
            for (const Choice& card : round.choices)
                if (!card.right) shown.insert(card.value);
        }
        // Works both ways: the two packs must ask for none at some time, and the others never.
        CHECK(answers.contains(0) == (pack == PackId::Starter || pack == PackId::Second));
        CHECK(*shown.begin() == *answers.begin());  // else a 0 would always be right
        CHECK(*shown.rbegin() <= 10);
    }
}

// For 1 more than 12 the right card is 13: 10, 11, 14 and 15 are near, 3 and 23 are ten away. 12
// itself stands in the question and does not show. At 99 no card goes beyond 100, so only smaller
// ones remain beside the right one.
TEST_CASE("in the first grade all wrong cards but one lie within a few steps") {
    struct Row {
        int step, from;
        std::set<int> shown;
    };
    for (const Row& row : {Row{1, 12, {3, 10, 11, 13, 14, 15, 23}}, Row{1, 99, {90, 97, 98, 100}},
                           Row{5, 20, {15, 21, 22, 23, 24, 25, 26, 27, 28, 29, 35}}}) {
        GameEntry record = question(QuestionKind::WhichIs, {.sign = Sign::Plus}, CardKind::Numbers,
                                    {row.from, row.from}, 3);
        record.questions->skip = row.step;
        Table table{PackId::First};
        std::set<int> shown;
        // Gathers the cards of 100 rounds; the set must then match the expected one exactly, with
        // nothing missing and nothing extra.
        for (int i = 0; i < 100; ++i) shown.merge(valuesOf(table.deal(record)));
        CHECK(shown == row.shown);
    }
}

// The pictures used here are numbers 16 to 26, eleven in all, and after 26 comes 16 again. Within
// a level each deal moves on by one; a new level draws its start anew.
TEST_CASE("the first grade's hidden differences come in turn, from a start that each level draws") {
    const GameEntry record = question(QuestionKind::DifferentHidden, {}, {}, {1, 2});
    Table table{PackId::First};
    // Finds the number of the dealt pair, counted from 1, by the picture on a wrong card: the
    // wrong cards show the first picture of the pair.
    const auto next = [&] {
        const QuestionRound round = table.deal(record);
        const Face& usual = std::ranges::find(round.choices, false, &Choice::right)->face;
        const auto& sets = kSets.whichDifferentHSets;
        return 1 + int(std::ranges::find(sets, std::get<PictureFace>(usual).image,
                                         &ImageSets::VariantPair::first) -
                       sets.begin());
    };
    bool jumps = false;
    // `last` lives across the levels, so the start of a level can be compared with the end of the
    // one before.
    for (int level = 0, last = 0; level < 10; ++level) {
        table.memory.startLevel(questionTraits(table.pack));
        const int start = next();
        // True once a level starts anywhere but at the next number in turn. The first level has
        // nothing before it and is left out.
        jumps |= level > 0 && start != (last == 26 ? 16 : last + 1);
        // Start 26 with i = 1 gives 16 + 11 % 11, which is 16. Twelve steps are one more than a
        // full turn, so every level passes the end of the list.
        for (int i = 1; i < 13; ++i) CHECK((last = next()) == 16 + (start - 16 + i) % 11);
    }
    // One jump among the levels is enough, since a drawn start may by chance be the next number.
    CHECK(jumps);
}

// Pairs each record with a part of the reason it must give. A falling row from 3 runs out of
// numbers before its five places are filled. In a pattern of three with five places, the third
// picture would show only at place 3, so with the blank there nothing tells what belongs in it.
TEST_CASE("a record that cannot be played says why and is never a free win") {
    const std::vector<std::pair<GameEntry, std::string>> rows{
        {question(QuestionKind::DifferentHidden, {}, {}, {1, 9}, 2), "2 answer cards"},
        {question(QuestionKind::HowMany, {}, CardKind::Shapes, {1, 9}), "nothing to count"},
        {question(QuestionKind::HowMany, {}, CardKind::Dots, {11, 19}), "nothing to count"},
        {question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                  CardKind::Groups, {11, 19}),
         "no cards"},
        {question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                  CardKind::Numbers, {5, 5}),
         "too few wrong cards"},
        {question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                  CardKind::Numbers, {9, 5}),
         "is empty"},
        {question(QuestionKind::Parity, {.rule = Rule::Even}, CardKind::Numbers, {5, 5}),
         "no even and odd"},
        {grid(QuestionKind::PickParity, {1, 5}, 3, 2), "6 cards, but only 5 numbers in 1..5"},
        {grid(QuestionKind::PickSide, {1, 2}, 1, 1), "no number inside"},
        {counting({1, 5}, 6, 1), "do not fit"},
        {row(CardKind::Numbers, {1, 4}, {}), "does not fit"},
        {row(CardKind::Numbers, {1, 9}, {.startNum = 3, .falling = true}), "does not fit"},
        {row(CardKind::Numbers, {1, 9}, {.blankLocation = 6}), "not in the row"},
        {row(CardKind::Pictures, {1, 8}, {.numItems = 5, .blankLocation = 3, .patternLength = 3}),
         "nothing tells"},
        {row(CardKind::Pictures, {1, 8}, {.numItems = 3, .patternLength = 3}), "does not repeat"},
        {GameEntry{.gameType = GameType::matching}, "no question"},
        {GameEntry{.gameType = GameType::question}, "no options"},
        {GameEntry{.gameType = GameType::counting}, "no `counting`"},
    };
    for (const auto& [record, why] : rows) {
        CAPTURE(why);
        Table table;
        // tryDeal, because a refusal is what is wanted here and deal would end the case.
        const auto round = table.tryDeal(record);
        REQUIRE_FALSE(round.has_value());
        // Only a part of the reason is searched for, so the words around it may change.
        CHECK(round.error().why.find(why) != std::string::npos);
        CAPTURE(round.error().why);
    }
}

}  // namespace ravoz
