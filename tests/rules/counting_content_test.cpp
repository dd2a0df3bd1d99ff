// Every shipped game of counting and of touch the number, and every row of every plan.
#include <doctest/doctest.h>

#include <algorithm>
#include <set>
#include <utility>

#include "content/pack_loading.h"
#include "rules/minigames/counting.h"
#include "rules/minigames/touch_number.h"
#include "support/paths.h"

using namespace ravoz;

namespace {

// How often a row or record is dealt, so that its random choices get their turn.
constexpr int kSeeds = 300;

using Mode = TouchNumberStep::Mode;
using Verdict = NumberRound::Verdict;

// Comparing with an empty list, instead of asking for emptiness, lets a failure print the mistakes
// found.
MiniGameTables tablesOf(PackId pack) {
    Mistakes mistakes;
    MiniGameTables tables =
        readMiniGameTables(test::source() / "content", packFolder(pack), mistakes);
    REQUIRE(mistakes.found() == std::vector<std::string>{});
    return tables;
}

// One level's way through a pack's plan.
struct Lesson {
    explicit Lesson(PackId pack = PackId::First) : tables(tablesOf(pack)) {}

    // The two rows become the card range of a made-up record, and movesHost its nextWaypoint. The
    // result may be a refusal, which the tests read through error().
    Dealt<NumberTurn> deal(int first, int last, bool movesHost = false) {
        const GameEntry record{.nextWaypoint = movesHost,
                               .cards = {.startRange = first, .endRange = last}};
        return dealNumberTurn(record, tables.numberPlan(), progress, memory, rng);
    }
    // Takes the deal without asking whether it was refused, so the row must be one the plan has.
    // The round works on this lesson's progress and memory: what is touched in it changes later
    // deals.
    NumberRound play(int row, bool wrongTeaches = true) {
        return {*deal(row, row), {tables.numberPlan(), progress, memory, wrongTeaches}};
    }
    // True when the win is praised.
    bool win(int row) {
        // Touches the right number until the verdict is no longer "another", so a turn that asks
        // for two numbers gets two touches. The win stays in progress, so the order of wins in a
        // test matters.
        NumberRound round = play(row);
        while (round.touch(round.asked()) == Verdict::another) {
        }
        return round.praised();
    }

    const MiniGameTables tables;
    PlanProgress progress;
    AskedNumbers memory;
    // A fixed seed, so a failure comes again in the next run.
    Rng rng{1};
};

// What is wrong with a dealt turn; empty when nothing is.
std::string faultOf(const NumberTurn& turn, const TouchNumberStep& step, int highest) {
    // A row without a range of its own may show 1 up to the plan's highest number.
    const Range range = step.choicesRange.value_or(Range{1, highest});
    // The set drops repeats, which shows as a smaller size, and is sorted, so its first and last
    // are the smallest and largest number shown.
    const std::set shown(turn.shown.begin(), turn.shown.end());
    if (shown.size() != turn.shown.size()) return "a number is shown twice";
    if (!step.numChoices.has(int(shown.size()))) return "too few or too many are shown";
    if (!range.has(*shown.begin()) || !range.has(*shown.rbegin())) return "out of range";
    // A second number is allowed only where the row is not single, and it must differ from the
    // first.
    if (turn.asked.size() == 2 && (step.single || turn.asked[0] == turn.asked[1]))
        return "a wrong second number";
    for (std::size_t i = 0; i < turn.asked.size(); ++i)
        if (!shown.contains(turn.asked[i])) return "the asked number is not shown";
    // Numbers fixed by the row must be asked in the row's order; an empty entry leaves the number
    // to the draw.
    for (std::size_t i = 0; i < step.numbers.size(); ++i)
        if (step.numbers[i] && step.numbers[i] != turn.asked.at(i)) return "another is asked";
    // The ten may stand in the first two places only: {3, 10, 5} passes and {3, 5, 10} does not.
    // It is taken out here, so the order below is judged on {3, 5}.
    std::vector<int> others = turn.shown;
    if (std::erase(others, 10) > 0 && turn.shown[0] != 10 && turn.shown[1] != 10)
        return "the ten stands at the right";
    if (!step.randomOrder && !std::ranges::is_sorted(others)) return "out of order";
    // With one number asked and no range given, the shown numbers span at most 4: {3, 5, 7}
    // passes, {3, 5, 8} does not.
    if (!step.choicesRange && *shown.rbegin() - *shown.begin() > 4 && turn.asked.size() == 1)
        return "the others are far away";
    return "";
}

}  // namespace

TEST_CASE("every row of every plan shows what it asks for") {
    for (const PackId pack : kAllPacks) {
        Lesson lesson(pack);
        const NumberPlan plan = lesson.tables.numberPlan();
        for (int row = 1; plan.has(row); ++row) {
            CAPTURE(packFolder(pack));
            CAPTURE(row);
            std::set<std::string> faults;
            std::set<std::size_t> lengths;
            for (int seed = 0; seed < kSeeds; ++seed) {
                const NumberTurn turn = *lesson.deal(row, row);
                faults.insert(faultOf(turn, plan[row], plan.highest));
                lengths.insert(turn.asked.size());
            }
            CHECK(faults == std::set<std::string>{""});
            // A row whose one number is left open, and which is not single, asks sometimes for one
            // number and sometimes for two, so both lengths must turn up. Other rows keep to one
            // length.
            const bool loneAny = plan[row].numbers.size() == 1 && !plan[row].numbers[0];
            CHECK(lengths.size() == (loneAny && !plan[row].single ? 2 : 1));
        }
    }
    CHECK(tablesOf(PackId::PreK).numberPlan()[33].single);
    CHECK_FALSE(tablesOf(PackId::Kindergarten).numberPlan()[33].single);
}

TEST_CASE("a drawn number is not asked first twice running") {
    Lesson lesson;
    for (int last = 0, game = 0; game < kSeeds; ++game) {
        // Rows 20 and 21 are drawn in turn from one lesson, so its memory has to hold across both.
        // exchange() below stores the new number and gives back the former one.
        const int asked = lesson.deal(20, 21)->asked[0];
        REQUIRE(asked != std::exchange(last, asked));
    }
}

TEST_CASE("a missed number is taught, and then the record is played anew") {
    Lesson lesson;
    NumberRound missed = lesson.play(9);  // asks for 5, then for 3
    CHECK(missed.touch(5) == Verdict::another);
    // The 5 was right the first time; now 3 is asked, so the same touch is a miss.
    CHECK(missed.touch(5) == Verdict::missed);

    // The record still names row 9, but the miss puts row 4 in its place, which teaches 3. Once
    // that is done, row 9 is dealt again.
    NumberRound taught = lesson.play(9);
    CHECK(taught.turn().row == 4);
    CHECK(taught.turn().shown == std::vector{3});
    CHECK(taught.turn().takesTouch());
    CHECK(taught.touch(3) == Verdict::done);
    CHECK_FALSE(taught.praised());  // row 8 teaches

    CHECK(lesson.play(9).turn().row == 9);
    // Dealt by the plan itself, the same row 4 takes no touch; it did so above because it followed
    // a miss.
    CHECK_FALSE(lesson.play(4).turn().takesTouch());
}

TEST_CASE("a miss changes nothing where no row teaches the number, or the pack does not teach") {
    Lesson lesson;
    // Built by hand, so that the asked and shown numbers are known without a draw. A tryAgain
    // leaves the round open, and the right touch still ends it.
    NumberRound one({.row = 20, .asked = {1}, .shown = {1, 2, 3}},
                    {lesson.tables.numberPlan(), lesson.progress, lesson.memory});
    CHECK(one.touch(2) == Verdict::tryAgain);
    CHECK(one.touch(1) == Verdict::done);
    CHECK(lesson.play(7, false).touch(2) == Verdict::tryAgain);
    CHECK_FALSE(lesson.progress.teachAgain);

    Lesson youngest(PackId::PreK);
    CHECK(youngest.play(31).touch(2) == Verdict::missed);
    // teachAgain holds the row that will teach the missed number.
    CHECK(youngest.progress.teachAgain == 32);
}

TEST_CASE("no praise is said before a row that teaches, nor at the end of the plan") {
    Lesson lesson;
    CHECK_FALSE(lesson.win(1));
    CHECK_FALSE(lesson.win(3));
    // The first win of row 21 reaches the end and goes without praise. Later wins are judged
    // otherwise: row 3, silent above, is praised below, and so is row 21 at last.
    CHECK_FALSE(lesson.win(21));
    CHECK(lesson.win(19));
    // From here on the plan stays at its end.
    for (int game = 0; game < 4; ++game) CHECK(lesson.win(3));
    CHECK_FALSE(lesson.win(3));
    CHECK(lesson.win(20));
    CHECK(lesson.win(3));
    CHECK(lesson.win(21));
}

TEST_CASE("rows that the plan lacks are refused, and so is a step for being taught") {
    Lesson lesson;
    CHECK(lesson.deal(20, 22).error().why == "the plan has the rows 1 to 21");
    CHECK(lesson.deal(0, 0).error().why == "the plan has the rows 1 to 21");
    // The whole range is checked, not the row drawn: rows 3 and 5 do not save a range that has row
    // 4 in it.
    CHECK(lesson.deal(3, 5, true).error().why ==
          "row 4 only teaches, so the host stays: write \"stays\"");
}

TEST_CASE("eight is an eight") {
    CHECK(nameNumber(7)[0].word == "thisIsA");
    CHECK(nameNumber(8)[0].word == "thisIsAn");
}

TEST_CASE("every shipped game of counting can be won") {
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(test::source() / "content", id);
        // A copy, to which the random pools are added, so that records which a level only draws
        // from are tried too.
        std::vector<std::vector<GameEntry>> lists = pack.gameDetails;
        for (const auto& [name, pool] : pack.randomGameDetails) lists.push_back(pool);
        Rng rng(1);
        TouchCounts touched;
        BubbleAnswers asked;
        const auto winnable = [&](const GameEntry& record) {
            const CardOptions& cards = record.cards;
            const Range range{cards.startRange, cards.endRange};
            // A refused deal becomes 0, which fails unless the record's range includes 0.
            if (record.gameType == GameType::touchCounting)
                return range.has(dealTouchCount(cards, touched, rng).value_or(0));
            if (record.gameType != GameType::bubbleCounting) return true;
            // Exactly one group may have the asked count, or the question would have no answer or
            // two. With the answer 4, counts of {2, 4, 5} pass and {4, 4, 5} do not. A refused
            // deal throws here.
            const BubbleDeal deal = dealBubbles(cards, asked, rng).value();
            return std::ranges::count(deal.counts, deal.answer) == 1 &&
                   std::ssize(deal.counts) == cards.groupEndRange &&
                   std::ranges::all_of(deal.counts, [&](int n) { return range.has(n); });
        };
        for (const auto& list : lists)
            for (const GameEntry& record : list) {
                int won = 0;
                for (int seed = 0; seed < kSeeds; ++seed) won += winnable(record);
                // Wins are summed first, so a record gives one check, and a failure shows how many
                // of the 300 deals were good.
                CHECK_MESSAGE(won == kSeeds, packFolder(id), " ", wordOf(record.gameType));
            }
    }
}
