/*
 * Deals games of slots from short notation lines and from the content of the packs, and checks
 * which rows come up, which pieces are wrong, what is refused and what is said. A Table reads a
 * line into a game entry, deals it and keeps the memories and the generator from one deal to the
 * next. The helpers then play a deal to its end, try its pieces in different orders or measure its
 * layout, and give back the first mistake as text, where "" means none. Expected rows and wrong
 * pieces are compared as whole sets, so one that is missing fails like one too many.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <numeric>
#include <set>
#include <string>
#include <utility>

#include "content/notation/game_notation.h"
#include "content/pack_loading.h"
#include "content/trial.h"
#include "rules/minigames/card_slots.h"
#include "rules/minigames/slot_layout.h"
#include "rules/minigames/slot_words.h"
#include "support/paths.h"

namespace ravoz {

namespace {

using enum PackId;
using Numbers = std::vector<int>;
// The sets of rows and wrong pieces must be met in full within this many deals. With far fewer a
// rare row might not turn up, and the test would fail by chance.
constexpr int kDeals = 300;

MiniGameTables tablesOf(PackId pack) {
    Mistakes mistakes;
    return readMiniGameTables(test::source() / "content", packFolder(pack), mistakes);
}

// Signs are dropped, so 3 + 5 = 8 gives 3, 5, 8. A result shorter than its row is how the helpers
// below recognize an equation.
Numbers numbersOf(const std::vector<SlotValue>& values) {
    Numbers numbers;
    for (const SlotValue& value : values)
        if (const int* number = std::get_if<int>(&value)) numbers.push_back(*number);
    return numbers;
}
// Nothing has been placed in this new round, yet its row has the values of the open slots too: it
// is the solution as dealt.
Numbers rowOf(const SlotDeal& deal) { return numbersOf(SlotRound(deal).row()); }

// Takes out each piece whose number stands anywhere in the row, also in a slot that is shown. With
// 8 + 1 = ? and the pieces 9 and 8, nothing would be left.
Numbers wrongOf(const SlotDeal& deal) {
    Numbers wrong = numbersOf(deal.pieces);
    for (const int number : rowOf(deal)) std::erase(wrong, number);
    std::ranges::sort(wrong);
    return wrong;
}

// Deals the games of one pack, one after the other.
struct Table {
    explicit Table(PackId id) : pack(id), tables(tablesOf(id)) {}

    // Refusals land in `reasons`, and the caller has to look there before it uses the games.
    std::vector<GameEntry> read(const std::string& line, std::vector<std::string>& reasons) const {
        Mistakes mistakes;
        return GameNotation(test::source() / "content", pack, mistakes).read(line, reasons);
    }
    GameEntry read(const std::string& line) const {
        std::vector<std::string> reasons;
        const auto games = read(line, reasons);
        REQUIRE_MESSAGE(reasons.empty(), reasons.front());
        return games.front();
    }
    // A line can fail twice: when it is read, or when its first game is dealt on trial. The
    // reading comes first, as there may be no game to try after a refusal. "" means that the line
    // is accepted.
    std::string refusal(const std::string& line) const {
        std::vector<std::string> reasons;
        const auto games = read(line, reasons);
        if (!reasons.empty()) return reasons.front();
        const Dealt<void> tried = tryOut(games.front(), pack, {}, tables);
        return tried ? "" : tried.error().why;
    }

    // The table's own memories go into the deal, so what one call leaves there bears on the next.
    // A failed deal ends the test case before it could be dereferenced.
    PuzzleSlotsDeal puzzle(const GameEntry& record, bool remote = false) {
        auto deal = dealPuzzleSlots(
            {record, slotTraits(pack), int(tables.shapeSets.size()), run, level, rng, remote});
        if (!deal) FAIL(deal.error().why);
        return std::move(*deal);
    }
    // The way to the bare slots and pieces for both kinds of game. What a puzzle knows beyond its
    // board is lost here; callers who need it take `puzzle` instead.
    SlotDeal board(const GameEntry& record) {
        if (record.gameType == GameType::puzzleSlots) return puzzle(record).board;
        auto deal = dealCardSlots(record, rng);
        if (!deal) FAIL(deal.error().why);
        return std::move(*deal);
    }
    std::set<Numbers> rows(const std::string& line) {
        const GameEntry record = read(line);
        std::set<Numbers> all;
        for (int i = 0; i < kDeals; ++i) all.insert(rowOf(board(record)));
        return all;
    }

    PackId pack;
    MiniGameTables tables;
    SlotRunMemory run;
    SlotLevelMemory level;
    // A fixed start: a new table deals the same games in each run.
    Rng rng{7};
};

// 3 + 5 = 8 or 8 = 3 + 5.
bool isTrue(const SlotRow& row) {
    Numbers n = numbersOf(row);
    const bool resultFirst = row[1] == SlotValue(SlotSign::Equals);
    if (n.size() != 3 || (!resultFirst && row[3] != SlotValue(SlotSign::Equals))) return false;
    // Brings both forms into one order: 8 = 3 + 5 gives 8, 3, 5, which turns into 3, 5, 8. The
    // sign between the parts then stands at 3 instead of 1.
    if (resultFirst) std::ranges::rotate(n, n.begin() + 1);
    const SlotValue sign = row[resultFirst ? 3 : 1];
    return (sign == SlotValue(SlotSign::Plus) && n[0] + n[1] == n[2]) ||
           (sign == SlotValue(SlotSign::Minus) && n[0] - n[1] == n[2]);
}

// A child puts any piece wherever it is taken. The first mistake, or "".
std::string playOut(const SlotDeal& deal, Rng& rng) {
    SlotRound round(deal);
    // Moves are gathered anew after each piece, since a placed piece and a filled slot change what
    // fits. A slot still open when no move is left is a dead end that a child could run into by
    // taking allowed steps.
    while (!round.complete()) {
        std::vector<std::pair<std::size_t, std::size_t>> moves;
        for (std::size_t piece = 0; piece < deal.pieces.size(); ++piece)
            for (std::size_t slot = 0; slot < deal.slots.size(); ++slot)
                if (round.fits(piece, slot)) moves.emplace_back(piece, slot);
        if (moves.empty()) return "no piece fits any more";
        const auto [piece, slot] = rng.pick(moves);
        round.place(piece, slot);
    }
    // Just equations are checked for truth at the end. In a plain row it is enough that it was
    // filled.
    const bool equation = rowOf(deal).size() < deal.slots.size();
    return equation && !isTrue(round.row()) ? "a false equation is taken" : "";
}

// Whatever the pieces make is taken if it is true, and only then.
bool takesTrueEquations(const SlotDeal& deal) {
    // Starts sorted, so next_permutation passes through all orders before it reports the end.
    // Three pieces make 6 orders. Extra pieces take part as well: an order fills the open slots
    // from its front and leaves the rest lying.
    std::vector<std::size_t> order(deal.pieces.size());
    std::iota(order.begin(), order.end(), 0);
    do {
        SlotRow row;
        SlotRound round(deal);
        // Stays false after the first refusal, and nothing more is placed. The row is still filled
        // to its end, because its truth can't be told from half of it.
        bool taken = true;
        for (std::size_t slot = 0, next = 0; slot < deal.slots.size(); ++slot) {
            if (!deal.slots[slot].open) {
                row.push_back(deal.slots[slot].value);
                continue;
            }
            const std::size_t piece = order[next++];
            row.push_back(deal.pieces[piece]);
            taken = taken && round.fits(piece, slot);
            if (taken) round.place(piece, slot);
        }
        // Fails in both directions: a true equation with a refused piece, and a false one whose
        // pieces were all taken.
        if (isTrue(row) != taken) return false;
    } while (std::ranges::next_permutation(order).found);
    return true;
}

std::string misplaced(const SlotLayout& layout, bool onBand) {
    // `right` is the edge that the next piece may not cross. It starts at the left border, with
    // 0.01 to spare for rounding, and moves on with each piece, so the pieces must come from left
    // to right. `top` becomes the highest upper edge among them; y grows downwards.
    double right = -SlotLayout::kRoom / 2 - 0.01, top = 192;
    for (const SlotLayout::Piece& piece : layout.pieces) {
        // Measured at the size a piece has at home: a width of 100 with a `home` of 0.8 reaches 40
        // to each side.
        const double half = piece.size.w * piece.home / 2;
        if (piece.at.x - half < right) return "pieces overlap, or leave the screen";
        right = piece.at.x + half;
        top = std::min(top, piece.at.y - piece.size.h * piece.home / 2);
    }
    if (right > SlotLayout::kRoom / 2 + 0.01) return "a piece leaves the screen";
    // On the band only the pieces are measured; the checks of the slot row below are for puzzles.
    if (onBand) return "";
    if (layout.slotRow.w > SlotLayout::kRoom + 0.01) return "the slots leave the screen";
    if (layout.slotRowY - layout.slotRow.h / 2 < -126) return "a slot reaches into the question";
    return layout.slotRowY + layout.slotRow.h / 2 > top ? "the rows overlap" : "";
}

std::string mistakeOf(Table& table, const GameEntry& record) {
    const SlotTraits& traits = slotTraits(table.pack);
    const bool cards = record.gameType == GameType::cardSlots;
    const int extra = cards ? record.questions->numExtraChoices : record.puzzle->incorrectChoices;
    for (int i = 0; i < kDeals; ++i) {
        // The puzzle is kept whole because its layout needs more than the board. For cards this
        // stays empty, and the branches below must not touch it.
        const auto puzzle = cards ? std::nullopt : std::optional(table.puzzle(record));
        const SlotDeal deal = cards ? table.board(record) : puzzle->board;
        // One piece for each open slot, and the extra ones of the record on top.
        if (std::ssize(deal.pieces) !=
            std::ranges::count(deal.slots, true, &SlotDeal::Slot::open) + extra)
            return "there are not as many pieces as it asks for";
        if (std::ranges::max(rowOf(deal)) > packTraits(table.pack).largestNumber)
            return "a number is too large for the pack";
        // The playthrough below follows one random path for each deal; this tries the orders of
        // the pieces one by one, and so finds a refusal that luck would miss.
        if (rowOf(deal).size() < deal.slots.size() && !takesTrueEquations(deal))
            return "a true equation is refused, or a false one taken";
        const SlotLayout layout = cards ? layOutCardSlots(deal, record, traits)
                                        : layOutPuzzleSlots(*puzzle, record, traits, table.tables);
        for (const std::string& mistake : {playOut(deal, table.rng), misplaced(layout, cards)})
            if (!mistake.empty()) return mistake;
    }
    return "";
}

// Writes speech as text to compare: a time above zero goes before its step with a colon, a word
// wins over a number, and a Hundred clip adds two zeros. The number 3 with that clip, at 100,
// reads "100:300".
std::string said(const Speech& speech) {
    std::string text;
    for (const SpeechStep& step : speech)
        text += (text.empty() ? "" : " ") +
                (step.at.count() > 0 ? std::to_string(step.at.count()) + ":" : "") +
                (step.word.empty() ? std::to_string(step.number) : step.word) +
                (step.clip == SpeechStep::Clip::Hundred ? "00" : "");
    return text;
}

}  // namespace

TEST_CASE("every slot game of the content can be won, and fits the narrowest screen") {
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(test::source() / "content", id);
        // One table serves the whole pack, so its games are dealt with the memories of those
        // before them, from level to level and on into the pools.
        Table table(id);
        const auto play = [&](const std::string& place, const std::vector<GameEntry>& games) {
            for (std::size_t i = 0; i < games.size(); ++i) {
                if (games[i].gameType != GameType::cardSlots &&
                    games[i].gameType != GameType::puzzleSlots)
                    continue;
                INFO(packFolder(id), "/", place, "/game", i + 1);
                CHECK(mistakeOf(table, games[i]) == "");
            }
        };
        for (int level = 1; level <= pack.numFixedLevels(); ++level)
            play("level" + std::to_string(level), pack.gamesOf(level));
        for (const auto& [name, pool] : pack.randomGameDetails) play(name, pool);
    }
}

TEST_CASE("a run of slots is any that its line allows, and never leaves the line's range") {
    struct Case {
        PackId pack;
        const char* line;
        std::set<Numbers> rows;
    };
    // The range bounds the last number too: "cards run by10 5-50 /4" can start at 10 or 20, as 30
    // would end at 60. With "grow" the step itself grows: 2, 4, 7, 11 goes up by 2, 3 and 4. The
    // random skip gives twos and fives, and 20, 25, 30 is the one row of fives within 20-30.
    const Case cases[]{
        {PreK, "slots run 1-3 /3", {{1, 2, 3}}},
        {PreK, "slots run 1-5 /3", {{1, 2, 3}, {2, 3, 4}, {3, 4, 5}}},
        {First, "slots run 7-20 /3", {{7, 8, 9}, {8, 9, 10}}},  // outlines end at 10
        {Kindergarten, "slots run 4-9 /3", {{4, 5, 6}}},
        {Kindergarten, "slots run 4-9 /3 puzzle.maxRand=5", {{4, 5}}},
        {First, "slots gap by2 11-20 /4 +2", {{12, 14, 16, 18}, {14, 16, 18, 20}}},
        {First, "slots next down 1-4 /3", {{4, 3, 2}, {3, 2, 1}}},
        {First, "slots next by2 grow 2-12 /4", {{2, 4, 7, 11}}},
        {First, "slots next 1-9 /3 questions.startNum=5", {{5, 6, 7}}},
        {Kindergarten, "slots gap 16-20 /4 +2", {{16, 17, 18, 19}, {17, 18, 19, 20}}},
        {Kindergarten, "slots order 1-4 /3", {{1, 2, 3}, {1, 2, 4}, {1, 3, 4}, {2, 3, 4}}},
        {Kindergarten, "slots order 18-30 /3", {{18, 19, 20}}},
        {Kindergarten,
         "slots gap 20-30 /3 puzzle.imageSet=CardsClassic questions.skip=random",
         {{20, 22, 24}, {22, 24, 26}, {24, 26, 28}, {26, 28, 30}, {20, 25, 30}}},
        {Kindergarten, "slots shapes 1-2 /2", {{1, 2}, {2, 1}}},
        {Kindergarten, "slots shapes 1-9 /3 puzzle.number=2,5,7", {{2, 5, 7}}},
        {PreK, "slots shapes 6-9 /1", {{6}, {7}}},
        {Second, "cards run by10 5-50 /4", {{10, 20, 30, 40}, {20, 30, 40, 50}}},
        {Second, "cards run down 1-4 /3", {{4, 3, 2}, {3, 2, 1}}},
        {Second, "cards order down 1-3 /2", {{2, 1}, {3, 1}, {3, 2}}},
        {Second, "cards a+b=c 5-5", {{1, 4, 5}, {2, 3, 5}, {3, 2, 5}, {4, 1, 5}}},
        {Second, "slots a-?=c 3-4", {{3, 1, 2}, {3, 2, 1}, {4, 1, 3}, {4, 2, 2}, {4, 3, 1}}},
        {Second, "slots digits 305-305", {{3, 0, 5}}},
    };
    for (const Case& c : cases) {
        // A table of its own for each case, so that no memory of another line narrows the rows.
        INFO(std::string(c.line));
        CHECK(Table(c.pack).rows(c.line) == c.rows);
    }

    std::set<int> steps;
    for (const Numbers& row : Table(Second).rows("slots order 300-600 /5")) {
        CHECK((row.front() >= 300 && row.back() <= 600));
        for (std::size_t i = 1; i < row.size(); ++i) steps.insert(row[i] - row[i - 1]);
    }
    // Gaps between neighbours have to take each value from 1 to 20 and no other. As none is below
    // 1, the rows rise, and looking at their two ends above is enough for the range.
    CHECK(Numbers(steps.begin(), steps.end()) == numbersIn({1, 20}));
}

TEST_CASE("pieces that fit nowhere come from where their set takes them") {
    struct Case {
        PackId pack;
        const char* line;
        std::set<int> wrong;
    };
    // Extra digits for 305 are the seven it doesn't contain. In steps of ten, the row 40, 50, 60
    // with an answerRange of 2 draws from two steps beyond either end: 20, 30, 70 and 80.
    const Case cases[]{
        {Second, "slots digits 305-305 +2", {1, 2, 4, 6, 7, 8, 9}},
        {First, "slots next 2-8 /3 +2 questions.startNum=3", {2, 6, 7, 8}},
        {Kindergarten, "slots next 2-8 /3 +2 questions.startNum=3", {1, 2, 6, 7, 8}},
        {Kindergarten, "slots run 1-3 /3 +1", {4}},
        {Kindergarten, "slots shapes 7-10 /2 +1 puzzle.number=7,8", {9}},
        {Kindergarten,
         "slots next by10 40-60 /3 +2 puzzle.imageSet=CardsClassic cards.answerRange=2",
         {20, 30, 70, 80}},
        {Second, "slots a+b=? 9-9 +1 cards.answerRange=1", {7, 8, 10}},
        {Second, "slots a+?=c 12-12 +2", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}},
        {Kindergarten,
         "slots order by2 4-8 /3 +1 puzzle.imageSet=CardsPutInOrderClassic cards.answerRange=2",
         {2, 3, 5, 7}},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.line));
        Table table(c.pack);
        const GameEntry record = table.read(c.line);
        std::set<int> wrong;
        for (int i = 0; i < kDeals; ++i)
            for (const int number : wrongOf(table.board(record))) wrong.insert(number);
        CHECK(wrong == c.wrong);
    }
}

TEST_CASE("a slot game that cannot be dealt is refused with its reason") {
    struct Case {
        PackId pack;
        const char *line, *reason;
    };
    // The reasons are compared word for word, so a new wording has to be changed here too. In
    // "cards run by10 11-49 /4" four numbers span 30, so the start lies in 11..19, where no
    // multiple of ten is found.
    const Case cases[]{
        {First, "slots run 11-20 /4", "these pieces are there for 0..10 only"},
        {First, "slots gap 30-40 /4", "these pieces are there for 0..20 only"},
        {First, "slots run 1-3 /4", "4 numbers in steps of 1 don't fit in 1..3"},
        {First, "slots run down 1-9 /4", "\"run\" takes no by, down or grow here"},
        {First, "slots order down 1-20 /4",
         "these slots ask for rising numbers; \"cards order down\" counts down"},
        {First, "slots order 1-20 /4 +1", "an extra piece would fit the order as well"},
        {First, "slots order by2 2-20 /3 +1", "an extra piece would fit the order as well"},
        {First, "slots gap 1-9 /3 puzzle.imageSet=CardsClassic",
         "this pack has no set \"CardsClassic\" for slots"},
        {First, "slots gap 1-9 /3 puzzle.maxSlotNum=4", "the blank is one of the slots 1 to 3"},
        {First, "slots ?+?=? 5-9 +1", "a whole equation takes no extra pieces"},
        {First, "slots a+?=c 5-9 +3 puzzle.minSlotNum=2", "there are only two other signs"},
        {First, "slots digits 10-99 +8", "8 extra digits, but at most 7"},
        {PreK, "slots shapes 1-10 /8", "8 shapes, but the pack has 7"},
        {PreK, "slots shapes 1-7 /7 +1", "there are no 1 extra pieces that fit nowhere"},
        {First, "cards a+b=c 3-10", "equations of cards start at 5"},
        {First, "cards a+b=c 5-6 +2", "a total of 5 leaves no 2 extra cards that fit nowhere"},
        {Second, "cards a+b=c 5-9 regroup", "no such equation in 5..9"},
        {First, "cards order 1-4 /5", "5 slots, but only 4 numbers in 1..4"},
        {First, "cards run by10 11-49 /4", "no run of 4 in steps of 10 can start in 11..19"},
        {First, "cards run 98-103 /6", "this pack ends at 100"},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.line));
        CHECK(Table(c.pack).refusal(c.line) == c.reason);
    }
}

TEST_CASE("the slots that show their value take nothing, and the parts of a sum change places") {
    Table table(First);
    const GameEntry doubles = table.read("slots a+?=c 4-4");
    for (int i = 0; i < 20; ++i) {
        const SlotRound round(table.board(doubles));
        // The signs count as slots: in a + ? = c the blank is 2. When 2 + 2 = 4 is dealt, the
        // piece equals the first number too, and still may not go there.
        for (std::size_t slot = 0; slot < 5; ++slot) CHECK(round.fits(0, slot) == (slot == 2));
    }

    // The line counts slots from 1, `fits` from 0: slot 2 of the line is slot 1 below, the plus.
    // Slot 3 is the equals sign, which is shown and takes nothing.
    const SlotRound sign(
        table.board(table.read("slots a+?=c 5-9 +2 puzzle.minSlotNum=2 puzzle.maxSlotNum=2")));
    REQUIRE(sign.deal().pieces.size() == 3);
    for (std::size_t piece = 0; piece < 3; ++piece) {
        CHECK(sign.fits(piece, 1) == (sign.deal().pieces[piece] == SlotValue(SlotSign::Plus)));
        CHECK(!sign.fits(piece, 3));
    }

    SlotDeal sum = equationSlots({3, Sign::Plus, 5});
    // With the signs closed, the three numbers are the pieces. The 5 may go first although the
    // deal has a 3 there; after that it is used up, its slot is full, and the 3 fits the second
    // place.
    sum.slots[1].open = sum.slots[3].open = false;
    sum.pieces = {5, 3, 8};
    SlotRound whole(sum);
    CHECK(!whole.fits(2, 0));
    whole.place(0, 0);
    CHECK(!whole.fits(0, 2));
    CHECK(!whole.fits(1, 0));
    CHECK(whole.fits(1, 2));
}

TEST_CASE("cards make a new ten, open one or never do, as their line wants it") {
    Table table(Second);
    for (const Regroup wanted : {Regroup::Always, Regroup::Never})
        for (const Sign sign : {Sign::Plus, Sign::Minus}) {
            const std::string line = std::string("cards a") + std::string(wordOf(sign)) +
                                     "b=c 20-60 +1 " +
                                     (wanted == Regroup::Always ? "regroup" : "plain");
            INFO(line);
            for (const Numbers& row : table.rows(line)) {
                // Relies on the result standing last in these lines, so that the first two numbers
                // are the parts. 27 + 5 makes a new ten, 23 + 5 doesn't; 32 - 5 opens one.
                const Calculation dealt{row[0], sign, row[1]};
                CHECK_MESSAGE(suits(wanted, dealt), dealt.text());
            }
        }
}

TEST_CASE("a level builds six different numbers, and no total comes twice running") {
    Table table(Second);
    const GameEntry six = table.read("slots digits 11-16"), two = table.read("slots digits 1-2");
    std::set<int> built;
    for (int i = 0; i < 6; ++i) built.insert(table.puzzle(six).puzzleNumber);
    CHECK(built.size() == 6);
    // The six numbers of 11-16 are used up by now. The seventh deal has to begin anew, which
    // leaves its own number as the single one remembered.
    table.puzzle(six);
    CHECK(table.level.usedSlotPuzzleNums.size() == 1);

    const GameEntry sums = table.read("slots a+b=? 8-9");
    table.level = {};
    // Both start at 0, which neither line can deal, so the first round passes. With two numbers
    // and two totals to choose from, a repeat would soon show if the last one were not kept; the
    // two games take turns to show that one doesn't wipe out the memory of the other.
    for (int i = 0, number = 0, total = 0; i < 20; ++i) {
        const int lastNumber = std::exchange(number, table.puzzle(two).puzzleNumber);
        const int lastTotal = std::exchange(total, rowOf(table.board(sums)).back());
        CHECK(number != lastNumber);
        CHECK(total != lastTotal);
    }
}

TEST_CASE("no row lies there solved: the first piece never fits the first slot") {
    Table table(Second);
    // Short rows are the hard case: of two pieces in order, just one arrangement is left. Where
    // the parts of a sum may change places, neither of them may lie first.
    for (const char* line : {"cards order 1-9 /2", "slots order 1-9 /2", "slots digits 12-19",
                             "slots ?+?=? 4-6", "cards a+b=c 6-8 +1"}) {
        CAPTURE(std::string(line));
        const GameEntry record = table.read(line);
        for (int i = 0; i < 100; ++i) CHECK(!SlotRound(table.board(record)).fits(0, 0));
    }
}

TEST_CASE("what the slot games say, and when") {
    CHECK(said(readFullEquation({105, SlotSign::Minus, 12, SlotSign::Equals, 93})) ==
          "100 5 minus 12 equals 93");

    Table table(Second);
    const PuzzleSlotsDeal number = table.puzzle(table.read("slots digits 301-301"));
    // 301 is spoken as 300 and 1, with nothing for the zero. A zero that is placed does get a
    // word, as "zero tensPlace" below expects.
    CHECK(said(showOf(number, table.tables).speech) == "100:300 1");
    CHECK(said(puzzleSlotsInstruction(number, true).ways[1]) == "buildTheNumber2 300 1");
    CHECK(said(speakPlaced(number, 3, 0, table.tables)) == "3 hundredsPlace");
    // The digit comes first, then its slot from the left: slot 1 of 301 is the tens.
    CHECK(said(speakPlaced(number, 0, 1, table.tables)) == "zero tensPlace");
    CHECK(said(speakPlaced(number, 1, 2, table.tables)) == "1 onePlace");

    const PuzzleSlotsDeal next = table.puzzle(table.read("slots next 4-6 /3"));
    // The blank is called "uhOh" at the moment its number would have had.
    CHECK(said(showOf(next, table.tables).speech) == "100:4 800:5 1500:uhOh");
    CHECK(puzzleSlotsQuestion(next).first == "What comes next?");
    const PuzzleSlotsDeal gap = table.puzzle(table.read("slots gap 4-6 /3"));
    CHECK(puzzleSlotsQuestion(gap).first == "What's missing?");
    CHECK(said(puzzleSlotsInstruction(gap, true).ways[0]) == "whatsMissing");

    Table young(Kindergarten);
    const PuzzleSlotsDeal slow = young.puzzle(
        young.read("slots next by5 5-20 /4 puzzle.imageSet=CardsClassic questions.startNum=95"));
    // startNum wins over the range 5-20: the row is 95, 100, 105 and a blank. In this set a number
    // below 100 gets 1000 until the next one, and those from 100 on get 2000.
    CHECK(said(showOf(slow, young.tables).speech) == "100:95 1100:100 3100:100 5 5100:uhOh");
}

}  // namespace ravoz
