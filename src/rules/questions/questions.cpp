/*
 * Turns a game record into a round of cards ready to play, or into the reason why it cannot be
 * played. makeRound leads the way: kindOf settles the kind, one problemOf checks the record, the
 * row from rowOf deals, the other problemOf counts the right cards, then praise and dress add
 * speech, look and ending before the cards are shuffled. The QuestionMemory in the draw outlives
 * the round and carries the turn of the praise words and the standing board. keepsBoard belongs
 * between two rounds, and it too may drop that board.
 */
#include "rules/questions/questions.h"

#include <algorithm>
#include <string>

#include "rules/answer_row.h"
#include "rules/questions/dealing.h"

namespace ravoz {

namespace {

// How a kind is dealt, and how it ends.
struct KindRow {
    // A plain function pointer, so a lambda in a row must capture nothing.
    Dealt<QuestionRound> (*deal)(QuestionDraw&);
    Ending ending = Ending::Burst;
};

KindRow rowOf(QuestionKind kind) {
    using enum QuestionKind;
    switch (kind) {
        case HowMany: return {howMany};
        case HowManyAre: return {howManyAre};
        case Apples: return {apples};
        case NumberIs: return {numberIs};
        case OneHas: return {oneHas};
        case ItemIs: return {itemIs};
        case Parity: return {parity};
        case Named: return {named};
        case Same: return {same};
        case DifferentHidden: return {differentHidden};
        case DifferentCategory: return {differentCategory};
        case Animal: return {animal};
        case WhichIs: return {whichIs};
        case Relation: return {relation, Ending::FlyToBlank};
        case SignMissing: return {signMissing, Ending::FlyToBlank};
        case TrueFalse: return {trueFalse};
        case QuestionKind::Sentence: return {sentence};
        case SentenceCard: return {sentenceCard};
        case GridNumber: return {gridNumber, Ending::ShowHidden};
        case QuestionKind::Story: return {story};
        case Sum: break;
        case Sequence: return {sequence, Ending::FlyToBlank};
        case CountInOrder: return {countInOrder, Ending::WholeGrid};
        case PickParity: return {pickParity, Ending::WholeGrid};
        case PickSide: return {pickSide, Ending::WholeGrid};
    }
    // Sum breaks out of the switch and lands here, so even its row has a deal that can be called,
    // and the caller gets a reason instead of a null pointer.
    return {[](QuestionDraw&) -> Dealt<QuestionRound> {
        return unplayable("a sum is dealt like an equation");
    }};
}

// Rows and grids are games of their own type.
Dealt<QuestionKind> kindOf(const GameEntry& record) {
    const std::string type(wordOf(record.gameType));
    // Counting passes without a look at its options, as problemOf refuses the record when
    // `counting` is absent. The other two types need their options here, because the kind or later
    // checks read them unasked.
    if (record.gameType == GameType::counting) return QuestionKind::CountInOrder;
    if (record.gameType == GameType::sequence && record.sequence) return QuestionKind::Sequence;
    if (record.gameType == GameType::question && record.questions) return record.questions->kind;
    if (record.gameType == GameType::question || record.gameType == GameType::sequence)
        return unplayable("the record has no options for a \"" + type + "\"");
    return unplayable("no question \"" + type + "\"");
}

// What must be true of every record before its question is dealt.
std::optional<Unplayable> problemOf(const QuestionDraw& d, QuestionKind kind) {
    const GameEntry& record = d.record;
    if (recordRange(d).empty())
        return Unplayable{"the range " + rangeText(recordRange(d)) + " is empty"};
    // Grids are judged by `counting` alone and return before the card count below, which would
    // read `questions`; a counting record need not have any.
    const bool grid = kind == QuestionKind::CountInOrder || kind == QuestionKind::PickParity ||
                      kind == QuestionKind::PickSide;
    if (grid && !record.counting) return Unplayable{"the record has no `counting`"};
    if (grid && (record.counting->rowNum < 1 || record.counting->columnNum < 1))
        return Unplayable{"the grid has no cells"};
    if (grid && record.counting->rowNum * record.counting->columnNum > 20)
        return Unplayable{"a grid has 20 cards at most"};
    if (grid) return std::nullopt;

    const int cards = kind == QuestionKind::Sequence
                          ? record.sequence->numChoices.maybe().value_or(3)
                          : record.questions->numChoices;
    const bool different =
        kind == QuestionKind::DifferentHidden || kind == QuestionKind::DifferentCategory;
    // The odd one out needs two that are alike beside it, hence 3: with 2 cards either could be
    // the odd one.
    return problemWithCards(cards, different ? 3 : 2);
}

// Holds the dealt cards to the question: the right cards must match exactly and at least one wrong
// card must lie beside them. One right card alone fails, as 1 <= 1. Only Named may want more than
// one, and max lifts a numAnswers below 1 to 1.
std::optional<Unplayable> problemOf(const QuestionRound& round, const GameEntry& record) {
    const auto right = std::size_t(std::ranges::count(round.choices, true, &Choice::right));
    const auto wanted =
        round.kind == QuestionKind::Named
            ? std::size_t(std::max(1, record.questions->numAnswers.maybe().value_or(1)))
            : 1;
    const bool grid = round.across > 0;
    if (!grid && (right != wanted || round.choices.size() <= right))
        return Unplayable{"too few wrong cards in " + rangeText(record.cards.range())};
    return std::nullopt;
}

bool comparesCards(QuestionKind kind) {
    return kind == QuestionKind::NumberIs || kind == QuestionKind::OneHas ||
           kind == QuestionKind::ItemIs;
}

void praise(QuestionDraw& d, QuestionRound& round) {
    const QuestionTraits& traits = d.pack.questions;
    // One card at or above praisedFrom is enough, be it right or wrong. With a limit of 100, the
    // cards 80, 90 and 100 all get a word of praise, even if 80 is right.
    const bool highNumbers = round.kind == QuestionKind::WhichIs && traits.praisedFrom &&
                             std::ranges::any_of(round.choices, [&](const Choice& choice) {
                                 return choice.value >= *traits.praisedFrom;
                             });
    if (!highNumbers && !traits.praised.has(round.kind)) return;
    const std::vector<const char*> words = highNumbers
                                               ? std::vector{"awesome", "excellent", "terrific"}
                                               : std::vector{"correct", "right", "youGotIt", "yep"};
    const int word = d.memory.praise.drawInTurn(numbersIn({0, int(words.size()) - 1}), d.rng);
    for (Choice& choice : round.choices) choice.speech = speakPhrase(words[std::size_t(word)]);
}

// The first entry that names the kind and allows this many cards wins, so the order of largeCards
// matters. Without such an entry the round keeps its own scale and pitch.
void enlarge(const QuestionTraits& traits, QuestionRound& round) {
    const auto large = std::ranges::find_if(traits.largeCards, [&](const auto& one) {
        return one.kinds.has(round.kind) && round.choices.size() <= one.upTo;
    });
    if (large == traits.largeCards.end()) return;
    const bool numbers = std::ranges::all_of(round.choices, [](const Choice& choice) {
        return std::holds_alternative<NumberFace>(choice.face);
    });
    round.cardScale = numbers ? large->numbers : large->pictures;
    round.pitch = large->pitch;
}

void dress(const QuestionDraw& d, Ending ending, QuestionRound& round) {
    const QuestionTraits& traits = d.pack.questions;
    const bool grid = ending == Ending::WholeGrid;
    round.ending = ending;
    enlarge(traits, round);
    round.pop = grid ? Pop{1.5, 1.15} : traits.popOf(round.kind);
    round.wrongStays = grid || traits.staying.has(round.kind);
    round.shadow = grid ? traits.gridShadow : traits.shadow;
    // The pause for a flying or uncovered card goes before the hold for comparing; cards with
    // groups get that hold only where the pack says so.
    if (ending == Ending::FlyToBlank || ending == Ending::ShowHidden)
        round.winDelay = std::chrono::seconds(1);
    else if (comparesCards(round.kind) &&
             (traits.compareHoldWithGroups || d.record.cards.category != CardKind::Groups))
        round.winDelay = traits.compareHold;
}

}  // namespace

// The draw is a copy, but its members are references, so the changes to memory and rng reach the
// caller.
Dealt<QuestionRound> makeRound(QuestionDraw d) {
    const Dealt<QuestionKind> kind = kindOf(d.record);
    if (!kind) return std::unexpected(kind.error());
    if (auto problem = problemOf(d, *kind)) return std::unexpected(std::move(*problem));
    // Comes after the checks, so a record refused above leaves the board standing, and before the
    // deal, so only HowManyAre can find one.
    if (kind != QuestionKind::HowManyAre) d.memory.board.reset();
    const KindRow row = rowOf(*kind);
    Dealt<QuestionRound> round = row.deal(d);
    if (!round) return round;
    // Must be set before the lines below, which all choose by round.kind.
    round->kind = *kind;
    if (auto problem = problemOf(*round, d.record)) return std::unexpected(std::move(*problem));
    praise(d, *round);
    dress(d, row.ending, *round);
    // Moves the cards to new places, so an index taken before this line would point to another
    // card.
    d.rng.shuffle(round->choices);
    return round;
}

// Changes the memory as well as answering. The right kind of game is not enough for a yes: a board
// must still be there.
bool keepsBoard(const GameEntry& next, QuestionMemory& memory) {
    const bool asks = next.gameType == GameType::question && next.questions &&
                      next.questions->kind == QuestionKind::HowManyAre;
    if (!asks) memory.board.reset();
    return memory.board.has_value();
}

}  // namespace ravoz
