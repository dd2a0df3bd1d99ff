#include "rules/questions/questions.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <variant>

#include "rules/answer_row.h"
#include "rules/questions/dealing.h"

namespace ravoz {

namespace {

// Rows and grids are games of their own type; all others are told by `questionType1`.
using Name = std::variant<QuestionType, GameType>;

// One line for every kind: what records call it, how it is dealt, and how it ends. A kind with a
// variant is only meant by records whose `questionType2` is that word.
struct KindRow {
    QuestionKind kind;
    Name name;
    std::string_view variant;
    Dealt<QuestionRound> (*deal)(QuestionDraw&);
    Ending ending = Ending::Burst;
};

constexpr std::array kKinds{
    KindRow{QuestionKind::HowMany, QuestionType::howMany, "", howMany},
    KindRow{QuestionKind::HowManyAre, QuestionType::howManyAre, "", howManyAre},
    KindRow{QuestionKind::HowManyMore, QuestionType::howManyApples, "add", howManyMore},
    KindRow{QuestionKind::HowManyLess, QuestionType::howManyApples, "subtract", howManyLess},
    KindRow{QuestionKind::NumberIs, QuestionType::whichNumberIs, "", numberIs},
    KindRow{QuestionKind::OneHas, QuestionType::whichOneHas, "", oneHas},
    KindRow{QuestionKind::ItemIs, QuestionType::whichItemIs, "", itemIs},
    KindRow{QuestionKind::Parity, QuestionType::whichOneIs, "", parity},
    KindRow{QuestionKind::Named, QuestionType::whichOneIsA, "", named},
    KindRow{QuestionKind::Same, QuestionType::whichIsTheSame, "", same},
    KindRow{QuestionKind::DifferentHidden, QuestionType::whichIsDifferent, "hidden object",
            differentHidden},
    KindRow{QuestionKind::DifferentCategory, QuestionType::whichIsDifferent, "category",
            differentCategory},
    KindRow{QuestionKind::Animal, QuestionType::whatAnimal, "", animal},
    KindRow{QuestionKind::WhichIs, QuestionType::whichIs, "", whichIs},
    KindRow{QuestionKind::Relation, QuestionType::greaterLessEqual, "", relation,
            Ending::FlyToBlank},
    KindRow{QuestionKind::SignMissing, QuestionType::whichSignIsMissing, "", signMissing,
            Ending::FlyToBlank},
    KindRow{QuestionKind::TrueFalse, QuestionType::trueOrFalse, "", trueFalse},
    KindRow{QuestionKind::Sentence, QuestionType::whichSentence, "", sentence},
    KindRow{QuestionKind::SentenceCard, QuestionType::whichAdditionSentence, "", sentenceCard},
    KindRow{QuestionKind::GridNumber, QuestionType::whichNumberIsMissing, "", gridNumber,
            Ending::ShowHidden},
    KindRow{QuestionKind::Story, QuestionType::wordProblem, "", story},
    KindRow{QuestionKind::PickParity, QuestionType::pickEvenOdd, "", pickParity, Ending::WholeGrid},
    KindRow{QuestionKind::PickSide, QuestionType::allGreaterLessThan, "", pickSide,
            Ending::WholeGrid},
    KindRow{QuestionKind::Sequence, GameType::sequence, "", sequence, Ending::FlyToBlank},
    KindRow{QuestionKind::CountInOrder, GameType::counting, "", countInOrder, Ending::WholeGrid},
};

Dealt<KindRow> rowOf(QuestionDraw& d) {
    const GameEntry& record = d.record;
    const bool question = record.gameType == GameType::question;
    if (question ? !record.questions : record.gameType == GameType::sequence && !record.sequence)
        return unplayable("the record has no options for a \"" +
                          std::string(wordOf(record.gameType)) + "\"");
    if (asksForSum(record)) return unplayable("a sum is dealt like an equation");

    const Name name = question ? Name(record.questions->questionType1) : record.gameType;
    const std::string variant = question ? record.questions->questionType2 : "";
    std::vector<KindRow> rows;
    for (const KindRow& row : kKinds)
        if (row.name == name &&
            (row.variant.empty() || row.variant == variant || variant == "random"))
            rows.push_back(row);
    if (rows.empty()) {
        const std::string word(std::visit([](auto type) { return wordOf(type); }, name));
        return unplayable("no question \"" + word + "\", \"" + variant + "\"");
    }
    if (rows.size() == 1) return rows.front();
    // What the record leaves open comes by turns.
    const int drawn = d.memory.variants.draw(numbersIn({0, int(rows.size()) - 1}), d.rng);
    return rows[std::size_t(drawn)];
}

// What must be true of every record before its question is dealt.
std::optional<Unplayable> problemOf(const QuestionDraw& d, QuestionKind kind) {
    const GameEntry& record = d.record;
    if (record.cards.startRange > record.cards.endRange)
        return Unplayable{"the range " + rangeText(recordRange(d)) + " is empty"};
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
    return problemWithCards(cards, different ? 3 : 2);
}

std::optional<Unplayable> problemOf(const QuestionRound& round, const GameEntry& record) {
    const auto right = std::size_t(std::ranges::count(round.choices, true, &Choice::right));
    const auto wanted =
        round.kind == QuestionKind::Named
            ? std::size_t(std::max(1, record.questions->numAnswers.maybe().value_or(1)))
            : 1;
    const bool grid = round.across > 0;
    if (!grid && (right != wanted || round.choices.size() <= right))
        return Unplayable{"too few wrong cards in " +
                          rangeText({record.cards.startRange, record.cards.endRange})};
    return std::nullopt;
}

bool comparesCards(QuestionKind kind) {
    return kind == QuestionKind::NumberIs || kind == QuestionKind::OneHas ||
           kind == QuestionKind::ItemIs;
}

void praise(QuestionDraw& d, QuestionRound& round) {
    const QuestionTraits& traits = d.pack.questions;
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

void dress(const QuestionDraw& d, const KindRow& row, QuestionRound& round) {
    const QuestionTraits& traits = d.pack.questions;
    const bool grid = row.ending == Ending::WholeGrid;
    round.ending = row.ending;
    enlarge(traits, round);
    round.pop = grid ? Pop{1.5, 1.15} : traits.popOf(row.kind);
    round.wrongStays = grid || traits.staying.has(row.kind);
    round.shadow = grid ? traits.gridShadow : traits.shadow;
    if (row.ending == Ending::FlyToBlank || row.ending == Ending::ShowHidden)
        round.winDelay = std::chrono::seconds(1);
    else if (comparesCards(row.kind) &&
             (traits.compareHoldWithGroups || d.record.cards.category != "groups"))
        round.winDelay = traits.compareHold;
}

}  // namespace

Dealt<QuestionRound> makeRound(QuestionDraw d) {
    const Dealt<KindRow> row = rowOf(d);
    if (!row) return std::unexpected(row.error());
    if (auto problem = problemOf(d, row->kind)) return std::unexpected(std::move(*problem));
    if (row->kind != QuestionKind::HowManyAre) d.memory.board.reset();
    Dealt<QuestionRound> round = row->deal(d);
    if (!round) return round;
    round->kind = row->kind;
    if (auto problem = problemOf(*round, d.record)) return std::unexpected(std::move(*problem));
    praise(d, *round);
    dress(d, *row, *round);
    d.rng.shuffle(round->choices);
    return round;
}

bool keepsBoard(const GameEntry& next, QuestionMemory& memory) {
    const bool asks = next.gameType == GameType::question && next.questions &&
                      next.questions->questionType1 == QuestionType::howManyAre;
    if (!asks) memory.board.reset();
    return memory.board.has_value();
}

}  // namespace ravoz
