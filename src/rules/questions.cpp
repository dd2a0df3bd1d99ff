/*
 * Turns one record into a round that is ready to play. The record's words pick a row of a table,
 * the row's function deals the cards, and the same row decides how the round ends. Checks stand on
 * both sides of the deal: the first keep the dealers from reading options that the record lacks,
 * the second refuses a deal without enough wrong cards. Praise and looks are added afterwards from
 * the pack's traits, and shuffling comes last. The question memory runs through all of it, for
 * open variants, the praise words and the board that may be asked about again.
 */
#include "rules/questions.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "rules/questions/dealing.h"

namespace ravoz {

namespace {

// One line for every kind: what records call it, how it is dealt, and how it ends. A kind with a
// variant is only meant by records whose `questionType2` is that word.
struct KindRow {
    Kind kind;
    std::string_view record, variant;
    Dealt<Round> (*deal)(Draw&);
    // WholeGrid does more than end the round: dress takes it as the sign of a grid and then sets
    // pop, shadow and staying cards differently.
    Ending ending = Ending::Burst;

    // The others are games of their own type.
    bool isQuestion() const { return kind != Kind::Sequence && kind != Kind::CountInOrder; }
};

// Two rows may share a record name if their variants differ, as with "How many apples". Their
// order is the number that rowOf draws, so there 0 means adding and 1 taking away. A row without a
// variant matches whatever `questionType2` says.
constexpr std::array kKinds{
    KindRow{Kind::HowMany, "How many", "", howMany},
    KindRow{Kind::HowManyAre, "How many are", "", howManyAre},
    KindRow{Kind::HowManyMore, "How many apples", "add", howManyMore},
    KindRow{Kind::HowManyLess, "How many apples", "subtract", howManyLess},
    KindRow{Kind::NumberIs, "Which number is", "", numberIs},
    KindRow{Kind::OneHas, "Which one has", "", oneHas},
    KindRow{Kind::ItemIs, "Which item is", "", itemIs},
    KindRow{Kind::Parity, "Which one is", "", parity},
    KindRow{Kind::Named, "Which one is a", "", named},
    KindRow{Kind::Same, "Which one is the same", "", same},
    KindRow{Kind::DifferentHidden, "Which one is different", "hidden object", differentHidden},
    KindRow{Kind::DifferentCategory, "Which one is different", "category", differentCategory},
    KindRow{Kind::Animal, "What animal makes this sound", "", animal},
    KindRow{Kind::WhichIs, "Which is", "", whichIs},
    KindRow{Kind::Relation, "Greater Less Equal", "", relation, Ending::FlyToBlank},
    KindRow{Kind::SignMissing, "Which sign is missing", "", signMissing, Ending::FlyToBlank},
    KindRow{Kind::TrueFalse, "TrueOrFalse", "", trueFalse},
    KindRow{Kind::Sentence, "Which sentence", "", sentence},
    KindRow{Kind::SentenceCard, "Which addition sentence", "", sentenceCard},
    KindRow{Kind::GridNumber, "Which number is missing", "", gridNumber, Ending::ShowHidden},
    KindRow{Kind::Story, "Word problem", "", story},
    KindRow{Kind::PickParity, "PickEvenOdd", "", pickParity, Ending::WholeGrid},
    KindRow{Kind::PickSide, "AllGreaterLessThan", "", pickSide, Ending::WholeGrid},
    KindRow{Kind::Sequence, "sequence", "", sequence, Ending::FlyToBlank},
    KindRow{Kind::CountInOrder, "counting", "", countInOrder, Ending::WholeGrid},
};

// Finds the rows that the record's words allow and settles on one. "Which one is different" with
// "category" leaves one row, with "random" two, and with an empty variant none, which makes the
// record unplayable.
Dealt<KindRow> rowOf(Draw& d) {
    const GameEntry& record = d.record;
    const bool question = record.gameType == "question";
    // Later code reads `questions` and `sequence` without asking again, so a record that lacks the
    // one it needs must stop here. `counting` is looked at in problemOf.
    if (question ? !record.questions : record.gameType == "sequence" && !record.sequence)
        return unplayable("the record has no options for a \"" + record.gameType + "\"");
    if (asksForSum(record)) return unplayable("a sum is dealt like an equation");

    const std::string& name = question ? record.questions->questionType1 : record.gameType;
    const std::string variant = question ? record.questions->questionType2 : "";
    std::vector<KindRow> rows;
    for (const KindRow& row : kKinds)
        if (row.record == name && row.isQuestion() == question &&
            (row.variant.empty() || row.variant == variant || variant == "random"))
            rows.push_back(row);
    if (rows.empty()) return unplayable("no question \"" + name + "\", \"" + variant + "\"");
    // A single match returns before the draw, so it uses up neither a random number nor a turn in
    // `variants`.
    if (rows.size() == 1) return rows.front();
    // What the record leaves open comes by turns.
    const int drawn = d.memory.variants.draw(numbersIn({0, int(rows.size()) - 1}), d.rng);
    return rows[std::size_t(drawn)];
}

// What must be true of every record before its question is dealt.
std::optional<Unplayable> problemOf(const Draw& d, Kind kind) {
    const GameEntry& record = d.record;
    if (record.cards.startRange > record.cards.endRange)
        return Unplayable{"the range " + rangeText(recordRange(d)) + " is empty"};
    // These are the three kinds whose row ends with WholeGrid. A new grid kind has to be entered
    // here as well as in the table.
    const bool grid =
        kind == Kind::CountInOrder || kind == Kind::PickParity || kind == Kind::PickSide;
    if (grid && !record.counting) return Unplayable{"the record has no `counting`"};
    if (grid && (record.counting->rowNum < 1 || record.counting->columnNum < 1))
        return Unplayable{"the grid has no cells"};
    // Grids leave before the count of answer cards: a "counting" record need not have the
    // `questions` that the next lines read.
    if (grid) return std::nullopt;

    const int cards = kind == Kind::Sequence ? record.sequence->numChoices.maybe().value_or(3)
                                             : record.questions->numChoices;
    // With two cards, each would be as different as the other, so these kinds need a third.
    const bool different = kind == Kind::DifferentHidden || kind == Kind::DifferentCategory;
    if (cards < (different ? 3 : 2) || cards > 10)
        return Unplayable{std::to_string(cards) + " answer cards"};
    return std::nullopt;
}

// Judges the dealt round, so `round.kind` must be set before. Named needs exactly as many right
// cards as the record wants, the others one, and there must be at least one wrong card. Fewer
// wrong cards than the record asked for are accepted: a record for four cards still plays with
// two.
std::optional<Unplayable> problemOf(const Round& round, const GameEntry& record) {
    const auto right = std::size_t(std::ranges::count(round.choices, true, &Choice::right));
    const auto wanted =
        round.kind == Kind::Named
            ? std::size_t(std::max(1, record.questions->numAnswers.maybe().value_or(1)))
            : 1;
    const bool grid = round.across > 0;
    if (!grid && (right != wanted || round.choices.size() <= right))
        return Unplayable{"too few wrong cards in " +
                          rangeText({record.cards.startRange, record.cards.endRange})};
    return std::nullopt;
}

bool comparesCards(Kind kind) {
    return kind == Kind::NumberIs || kind == Kind::OneHas || kind == Kind::ItemIs;
}

// Replaces the speech that the dealer gave the cards, so it has to run after the deal. One phrase
// is drawn for the round and put on all its cards.
void praise(Draw& d, Round& round) {
    const QuestionTraits& traits = d.pack.questions;
    // One high card is enough, right or wrong: from 100 on, a round of 98, 99 and 101 is praised
    // even if 98 is the answer.
    const bool highNumbers = round.kind == Kind::WhichIs && traits.praisedFrom &&
                             std::ranges::any_of(round.choices, [&](const Choice& choice) {
                                 return choice.value >= *traits.praisedFrom;
                             });
    if (!highNumbers && !traits.praised.has(round.kind)) return;
    const std::vector<const char*> words = highNumbers
                                               ? std::vector{"awesome", "excellent", "terrific"}
                                               : std::vector{"correct", "right", "youGotIt", "yep"};
    // Both word lists share this memory of positions. After position 3 of the longer list, all
    // three words of the shorter one are open.
    const int word = d.memory.praise.draw(numbersIn({0, int(words.size()) - 1}), d.rng);
    for (Choice& choice : round.choices) choice.speech = speakPhrase(words[std::size_t(word)]);
}

void dress(const Draw& d, const KindRow& row, Round& round) {
    const QuestionTraits& traits = d.pack.questions;
    const bool grid = row.ending == Ending::WholeGrid;
    round.ending = row.ending;
    round.pop = grid ? Pop{1.5, 1.15} : traits.popOf(row.kind);
    round.wrongStays = grid || traits.staying.has(row.kind);
    round.shadow = grid ? traits.gridShadow : traits.shadow;
    // The order of the branches counts: an ending at a blank gets its second whatever the kind. A
    // comparison of groups in a pack without `compareHoldWithGroups` keeps the delay that the
    // round already has.
    if (row.ending == Ending::FlyToBlank || row.ending == Ending::ShowHidden)
        round.winDelay = std::chrono::seconds(1);
    else if (comparesCards(row.kind) &&
             (traits.compareHoldWithGroups || d.record.cards.category != "groups"))
        round.winDelay = traits.compareHold;
}

}  // namespace

Dealt<Round> makeRound(Draw d) {
    const Dealt<KindRow> row = rowOf(d);
    if (!row) return std::unexpected(row.error());
    if (auto problem = problemOf(d, row->kind)) return std::unexpected(std::move(*problem));
    // Another kind in between ends the chance to ask about the same board again. For HowManyAre
    // the board must survive until its dealer runs.
    if (row->kind != Kind::HowManyAre) d.memory.board.reset();
    Dealt<Round> round = row->deal(d);
    if (!round) return round;
    // The check and the praise below both go by this kind.
    round->kind = row->kind;
    if (auto problem = problemOf(*round, d.record)) return std::unexpected(std::move(*problem));
    praise(d, *round);
    dress(d, *row, *round);
    // Dealers may leave the cards in a telling order: numberChoices puts the right one first and
    // itemIs sorts by size. Positions in `choices` taken before this line no longer hold after it.
    d.rng.shuffle(round->choices);
    return round;
}

// Not a mere query: if the next record asks something else, the board is dropped. The result is
// true if a board is left for that record to use.
bool keepsBoard(const GameEntry& next, QuestionMemory& memory) {
    const bool asks = next.gameType == "question" && next.questions &&
                      next.questions->questionType1 == "How many are";
    if (!asks) memory.board.reset();
    return memory.board.has_value();
}

}  // namespace ravoz
