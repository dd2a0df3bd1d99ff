/*
 * Checks the written line and the spoken clips that rounds, matching games and equations begin
 * with, across packs, play by touch or remote, and repeated play. `written` flattens speech into
 * comma-separated text, so that an expected value is a readable string. `ask` runs one record
 * through makeRound and composeInstruction with fresh memories, while the test of turns keeps one
 * InstructionMemory from check to check, so the order of its checks matters. One test compares no
 * text but looks up a recording for each phrase.
 */
#include "rules/instruction.h"

#include <doctest/doctest.h>

#include "rules/matching/match_deal.h"
#include "rules/questions/questions.h"
#include "support/sample_records.h"
#include "support/sample_sets.h"
#include "support/spoken.h"

namespace ravoz {

using namespace test;
using std::chrono::milliseconds;

namespace {

const ImageSets kSets = sampleSets();

// "howMany, thing3, 12": every clip, and how long a pause is before it.
std::string written(const Speech& speech) {
    std::string text;
    for (const SpeechStep& step : speech) {
        using Clip = SpeechStep::Clip;
        // A comma separates steps and a space separates a step from its pause: "3 200" is the clip
        // 3 with a pause of 200 ms, while "200, 50" are two clips.
        text += text.empty() ? "" : ", ";
        // A Hundred clip holds the count of hundreds, so 2 is written 200, just as a Number clip
        // with 200 would be; the other clips are written by their word.
        text += step.clip == Clip::Number    ? std::to_string(step.number)
                : step.clip == Clip::Hundred ? std::to_string(step.number) + "00"
                                             : step.word;
        if (step.pause > milliseconds(0)) text += " " + std::to_string(step.pause.count());
    }
    return text;
}

// What a round shows and says, as text: the two lines are joined by a slash, or the first stands
// alone when the second is empty.
struct Asked {
    std::string lines, speech;
    bool operator==(const Asked&) const = default;
};

// Each call starts with empty memories, so instructions that take turns give their first way, and
// with a fixed seed, so draws are the same from run to run. A record's result therefore doesn't
// depend on the rows before it.
Asked ask(const GameEntry& record, PackId pack, bool remote = false) {
    QuestionMemory memory;
    InstructionMemory spoken;
    Rng rng(2);
    const auto round = makeRound({record, packTraits(pack), kSets, memory, rng, remote});
    // Has to stop the test case, because the round is read right after; the reason that makeRound
    // gives goes into the message.
    REQUIRE_MESSAGE(round.has_value(), round.error().why);
    const auto& [first, second] = round->lines;
    return {second.empty() ? first : first + "/" + second,
            written(composeInstruction(round->instruction, false, spoken, rng))};
}

// Takes a copy, so the caller's record stays as it was. With two right answers the expected
// sentences turn from one card to several, as in "Touch all the shape4 items."
GameEntry twoRight(GameEntry record) {
    record.questions->numAnswers = 2;
    return record;
}

// A range with both ends at `from` pins the number that is asked about, and the skip is the
// distance: step(Sign::Plus, 250, 10) asks "Which one is 10 more than 250?"
GameEntry step(Sign sign, int from, int by) {
    return with(question(QuestionKind::WhichIs, {.sign = sign}, CardKind::Numbers, {from, from}),
                [&](GameEntry& r) { r.questions->skip = by; });
}

}  // namespace

// Each row is one record in one pack with the exact text it must give. Packs can differ in the
// same question: TrueFalse says just "trueOrFalse" in First, but reads the equation aloud after it
// in Starter.
TEST_CASE("questions are written and spoken in the words of their pack") {
    struct Row {
        PackId pack;
        GameEntry record;
        std::string lines, speech;
        bool remote = false;
    };
    const PackId G2 = PackId::Second, G1 = PackId::First, K = PackId::Kindergarten,
                 P = PackId::PreK, S = PackId::Starter;
    const std::vector<Row> rows{
        {G2, question(QuestionKind::HowMany, {.thing = "frogs"}, CardKind::Numbers, {3, 9}),
         "How many frogs?", "howMany, frogs"},
        {G2,
         with(question(QuestionKind::HowMany, {.thing = "setOf4"}, CardKind::Numbers, {5, 50}),
              [](GameEntry& r) {
                  r.questions->skip = 5;
                  // Not the line that is expected: this bare question is completed with the name
                  // of what is counted, so here the record's own line doesn't win as it does in
                  // the next test.
                  r.question.line1 = "How many?";
              }),
         "How many backpacks?", "howMany, setOf4"},
        {G2, question(QuestionKind::Apples, {.sign = Sign::Plus}, CardKind::Numbers, {2, 2}, 3),
         "How many more bananas do /you need to make 2 bananas?", "howManyMoreBananas, 2, bananas"},
        {G2, question(QuestionKind::Apples, {.sign = Sign::Minus}, CardKind::Numbers, {1, 2}, 3),
         "How many bananas do you need /to take away to leave 1 banana?",
         "howManyBananasTakeAway, 1, banana"},
        {G2, question(QuestionKind::NumberIs, {.rule = Rule::Greater}, CardKind::Numbers, {1, 9}),
         "Which number is greatest?", "whichNumberIsGreatest"},
        {G2,
         question(QuestionKind::NumberIs,
                  {.rule = Rule::Less, .pair = QuestionsOptions::Pair::MostLeast}, CardKind::Groups,
                  {1, 9}),
         "Which card has the least items?", "whichCardLeast"},
        {K,
         question(QuestionKind::NumberIs,
                  {.rule = Rule::Greater, .pair = QuestionsOptions::Pair::BiggerSmaller},
                  CardKind::Numbers, {1, 9}, 2),
         "Which one is bigger?", "whichOneIsBigger"},
        {K, question(QuestionKind::ItemIs, {.rule = Rule::Less}, {}, {1, 9}, 3),
         "Which one is smallest?", "whichOneIsSmallest"},
        {G2, question(QuestionKind::OneHas, {.rule = Rule::Greater}, {}, {1, 9}, 2),
         "Which one has more?", "whichOneHasMore"},
        {G2, question(QuestionKind::OneHas, {.rule = Rule::Less}, {}, {1, 9}, 3),
         "Which one has the fewest?", "whichOneHasTheFewest"},
        {G2, question(QuestionKind::Parity, {.rule = Rule::Odd}, CardKind::Numbers, {1, 9}),
         "Which one is odd?", "whichOneIsOdd"},
        {G2, question(QuestionKind::Named, {.thing = "shape4"}, CardKind::Shapes, {1, 9}),
         "Which one is a shape4?", "whichOneIsA, shape4"},
        {K, question(QuestionKind::Named, {.thing = "colour4"}, CardKind::ColorItems, {1, 8}),
         "Which one is colour4?", "whichOneIs2, colour4"},
        {K,
         twoRight(question(QuestionKind::Named, {.thing = "shape4"}, CardKind::ShapeItems, {1, 9})),
         "Touch all the shape4 items.", "touchAllThe2, shape4, items"},
        {K, twoRight(question(QuestionKind::Named, {.thing = "shape4"}, CardKind::Shapes, {1, 9})),
         "Pick all the shape4 cards.", "pickAllThe, shape4, cards", true},
        {P, question(QuestionKind::Named, {}, CardKind::Numbers, {3, 3}),
         "Can you touch the singular3.", "canYouTouchThe, singular3"},
        {P, twoRight(question(QuestionKind::Named, {}, CardKind::Numbers, {3, 3})),
         "Pick the plural3.", "pickThe, plural3", true},
        {G2, question(QuestionKind::DifferentHidden, {}, {}, {1, 9}), "Which one is different?",
         "whichOneIsDifferent"},
        {K, question(QuestionKind::DifferentHidden, {}, {}, {1, 9}), "Which one is different?",
         "whichOneIsDifferent"},
        {P, question(QuestionKind::DifferentCategory, {}, {}, {1, 9}), "Which one doesn't belong?",
         "whichOneDoesntBelong"},
        {G2, question(QuestionKind::Animal, {.thing = "animal2"}, {}, {1, 9}),
         "What animal makes this sound?/call2", "whatAnimalMakesThisSound, animal2 300"},
        {G2, step(Sign::Plus, 250, 10), "Which one is 10 more than 250?",
         "whichOneIs2, 10, moreThan, 200, 50"},
        {S, step(Sign::Minus, 700, 100), "Which one is 100 less than 700?",
         "whichOneIs2, 100, lessThan, 700"},
        {G1, step(Sign::Minus, 20, 5), "Which one is 5 less than 20?",
         "whichOneIs2, 5, lessThan, 20"},
        {G2, question(QuestionKind::Relation, {.neverEqual = true}, {}, {1, 9}, 3),
         "Greater than or less than?", "greaterThanOrLessThan"},
        {G1, question(QuestionKind::TrueFalse, {.sign = Sign::Plus}, CardKind::Numbers, {3, 3}, 2),
         "True or false?", "trueOrFalse"},
        {S, question(QuestionKind::TrueFalse, {.sign = Sign::Plus}, CardKind::Numbers, {3, 3}, 2),
         "True or false?", "trueOrFalse, 3 200, is, 1, plus, 2"},
        {G2, question(QuestionKind::Sentence, {.sign = Sign::Minus}, {}, {1, 9}),
         "Which subtraction sentence/does this picture show?", "whichSubtractionSentence"},
        {G2, question(QuestionKind::Story, {.sign = Sign::Plus}, CardKind::Numbers, {2, 9}), "",
         "solveTheWordProblem"},
        {G1, question(QuestionKind::Story, {.sign = Sign::Plus}, CardKind::Numbers, {2, 9}),
         "Solve the word problem.", "solveTheWordProblem"},
        {G2, question(QuestionKind::Story, {.sign = Sign::Plus}, CardKind::Operations, {2, 9}, 2),
         "Which operation would you use/to solve this problem?", "whatOperationWouldYouUse"},
        {G2, counting({1, 10}, 6, 1), "Pick the numbers in order.", "pickTheNumbersInOrder", true},
        {G2,
         with(grid(QuestionKind::PickParity, {1, 20}, 4, 2),
              [](GameEntry& r) { r.questions->rule = Rule::Even; }),
         "Pick the even numbers.", "pickTheEvenNumbers"},
        {G2,
         with(grid(QuestionKind::PickSide, {299, 301}, 1, 1),
              [](GameEntry& r) { r.questions->rule = Rule::Less; }),
         "Pick the numbers that are less than 300.", "pickTheNumbersThatAreLessThan, 300"},
        {G2, row(CardKind::Numbers, {1, 20}, {.blankLocation = 5}), "What comes next?",
         "whatComesNext"},
        {P, row(CardKind::Pictures, {1, 8}, {.blankLocation = 3}), "What's missing?",
         "whatsMissing"},
    };
    for (const Row& row : rows) {
        CAPTURE(wordOf(row.pack));
        const Asked asked = ask(row.record, row.pack, row.remote);
        CHECK(asked.lines == row.lines);
        CHECK(asked.speech == row.speech);
    }
}

TEST_CASE("a record's own line is shown; without one the deal knows what to write") {
    GameEntry record =
        question(QuestionKind::Parity, {.rule = Rule::Even}, CardKind::Numbers, {1, 9});
    record.question = {.line1 = "Find the even one!", .line2 = "Hurry!"};
    CHECK(ask(record, PackId::Second).lines == "Find the even one!/Hurry!");
    // The blank at 2 has items after it, so the question is what is missing; the table above has
    // the blank at 5, the last of the default five, and asks what comes next.
    GameEntry next = row(CardKind::Numbers, {1, 20}, {.blankLocation = 2});
    CHECK(ask(next, PackId::Second).lines == "What's missing?");
}

TEST_CASE("recordings of one sentence take turns") {
    Rng rng(1);
    const auto& second = packTraits(PackId::Second).questions;
    QuestionMemory memory;
    auto rowAt = [&](int blank) {
        GameEntry record = row(CardKind::Numbers, {1, 20}, {.blankLocation = blank});
        return makeRound({record, packTraits(PackId::Second), kSets, memory, rng})->instruction;
    };
    // One memory for all the checks that follow, and most of them move or reset its counters;
    // inserting or reordering checks changes what is heard.
    InstructionMemory spoken;
    auto say = [&](const Instruction& what, bool replay = false) {
        return written(composeInstruction(what, replay, spoken, rng));
    };
    CHECK(say(rowAt(5)) == "whatComesNext");
    // A replay gives the first way and leaves the counter at 1, so the next row still gets the
    // second recording.
    CHECK(say(rowAt(5), true) == "whatComesNext");
    CHECK(say(rowAt(5)) == "whatComesNext2");
    CHECK(say(rowAt(2)) == "whatsMissing");
    // Asking for a missing number in between has reset the row counter, so this starts over
    // instead of going on after "whatComesNext2".
    CHECK(say(rowAt(5)) == "whatComesNext");
    spoken.levelWon();
    // The last row left the counter at 1, so without levelWon this would be "whatComesNext2".
    CHECK(say(rowAt(5)) == "whatComesNext");

    // `sum` has its result open, 3 + 4 = ?, and `part` a term, 9 - ? = 7; that decides which of
    // the two lists of sentences is used.
    const Equation sum{Sign::Plus, {3, 4}, {}}, part{Sign::Minus, {9, std::nullopt}, 7};
    const Instruction solve = equationInstruction(sum, second);
    CHECK(say(solve) == "keepItUp");
    CHECK(say(solve) == "solveTheEquation");
    CHECK(say(solve, true) == "keepItUp");
    // Third of the four ways: the counter went from 0 to 2 with the first two checks, and the
    // replay between didn't move it.
    CHECK(say(solve) == "hereComesAnotherEquation");
    CHECK(say(equationInstruction(part, second)) == "solveTheEquation2");
    CHECK(say(equationInstruction(part, second)) == "whatsMissing");
    CHECK(say(solve) == "keepItUp");
    spoken.startLevel();  // the child had gone back
    // The counter is 0 again with the last equation still remembered; without startLevel the
    // sentence would be "solveTheEquation".
    CHECK(say(solve) == "keepItUp");
    CHECK(equationLines({}, sum).first == "Solve the equation.");
    CHECK(equationLines({}, part).first == "What's missing?");
}

TEST_CASE("equations are read to children who cannot read them") {
    InstructionMemory spoken;
    Rng rng(1);
    const auto read = [&](const Equation& equation) {
        return written(composeInstruction(
            equationInstruction(equation, packTraits(PackId::PreK).questions), false, spoken, rng));
    };
    // An open result ends in "is2" with nothing after it; an open term is spoken as "what" and the
    // known result follows "is".
    CHECK(read({Sign::Plus, {1, 2}, {}}) == "1, plus, 2, is2");
    CHECK(read({Sign::Minus, {5, std::nullopt}, 3}) == "5, minus, what, is, 3");
    CHECK(written(speakEquation({Sign::Plus, {1, 2, 3}, 6})) == "1, plus, 2, plus, 3, is, 6");

    const GameEntry sign = question(QuestionKind::SignMissing, {}, CardKind::Numbers, {3, 3}, 2);
    QuestionMemory memory;
    const auto round = makeRound({sign, packTraits(PackId::Starter), kSets, memory, rng});
    const Choice& found = *std::ranges::find(round->choices, true, &Choice::right);
    CHECK(written(found.speech) == "1, plus, 2, is, 3");
}

TEST_CASE("everything that matching games and equations say is recorded") {
    const auto check = [](const Instruction& instruction) {
        for (const Speech& speech : instruction.ways)
            for (const SpeechStep& step : speech)
                if (step.clip == SpeechStep::Clip::Phrase) {
                    CAPTURE(step.word);
                    CHECK(hasVoice(step.word));
                }
    };
    for (PackId pack : kAllPacks) {
        // An absent result and a given one choose the two lists of equation sentences, so the
        // recordings of both are looked up in packs that don't read equations aloud.
        for (const std::optional<int> result : {std::optional<int>(), std::optional(7)})
            check(equationInstruction({Sign::Plus, {3, std::nullopt}, result},
                                      packTraits(pack).questions));
        // The kinds are listed by hand, all fifteen of them, so a new PairKind has to be added
        // here. Each pack runs 15 times 2 times 2, or 60, settings with three instructions apiece:
        // one from the table of pairs and two prompts.
        for (const PairKind category :
             {PairKind::NumbersToNumbers, PairKind::NumbersToGroups, PairKind::GroupsToGroups,
              PairKind::ShapeToShape, PairKind::ShapeToShapeItem, PairKind::ShapeItemToShapeItem,
              PairKind::ColorToColor, PairKind::ColorToColorItem, PairKind::ColorItemToColorItem,
              PairKind::NumbersToDots, PairKind::DotsToDots, PairKind::ColorToWord,
              PairKind::ColorItemToWord, PairKind::Pictures, PairKind::NumbersToEquations})
            for (const bool faceUp : {true, false})
                for (bool remote : {false, true}) {
                    GameEntry record{.gameType = GameType::matching};
                    record.matching = MatchingOptions{.pairs = category, .faceUp = faceUp};
                    check(matchingInstruction(record, packTraits(pack), nullptr, remote));
                    // `first` selects the opening phrase, with or without "now"; the word is left
                    // empty since it isn't a phrase.
                    for (const MatchPrompt& asked : {MatchPrompt{"", "", true}, {"", "", false}})
                        check(matchingInstruction(record, packTraits(pack), &asked, remote));
                }
    }
}

TEST_CASE("matching games say what to match, and name what is asked for") {
    struct Row {
        PackId pack;
        PairKind category;
        bool faceUp;
        bool remote;
        std::optional<MatchPrompt> asked;
        std::string speech;
    };
    const MatchPrompt first{"", "stars", true}, later{"", "red", false};
    // Kindergarten says "pick" for open cards even without a remote, where PreK says "touch"; with
    // a remote PreK says "pick" as well. Face down, the verb is "find" in both.
    const std::vector<Row> rows{
        {PackId::Second, PairKind::NumbersToGroups, true, false, {}, "touchANumberThenItems"},
        {PackId::Second, PairKind::NumbersToGroups, true, true, {}, "pickANumberThenACard"},
        {PackId::Second, PairKind::NumbersToGroups, false, false, {}, "findTheNumberAndItsItems"},
        {PackId::Second, PairKind::ShapeItemToShapeItem, true, false, {}, "findTheMatchingShapes"},
        {PackId::Second, PairKind::NumbersToEquations, true, true, {}, "pickAnEquation"},
        {PackId::Second,
         PairKind::NumbersToEquations,
         false,
         true,
         {},
         "matchEquationsToTheirAnswer"},
        {PackId::Second, PairKind::ColorItemToWord, true, true, {}, "pickAnItemThenItsColor"},
        {PackId::Second,
         PairKind::GroupsToGroups,
         false,
         false,
         {},
         "matchPictureCardsThatHaveTheSameNumberOfItems"},
        {PackId::Kindergarten,
         PairKind::ShapeToShapeItem,
         true,
         false,
         {},
         "touchAShapeThenAnotherCard"},
        {PackId::Kindergarten, PairKind::ShapeToShape, false, false, {}, "findTheMatchingShapes"},
        {PackId::Kindergarten, PairKind::ShapeToShape, false, false, first, "findThe, stars"},
        {PackId::Kindergarten, PairKind::ColorToColor, true, false, later,
         "nowPickThe, red, cards"},
        {PackId::PreK, PairKind::ColorItemToColorItem, true, false, later,
         "nowTouchThe, red, items"},
        {PackId::PreK, PairKind::ColorItemToColorItem, true, true, later, "nowPickThe, red, items"},
        {PackId::PreK, PairKind::ColorItemToColorItem, false, false, later,
         "nowFindThe, red, items"},
    };
    for (const Row& row : rows) {
        GameEntry record{.gameType = GameType::matching};
        record.matching = MatchingOptions{.pairs = row.category, .faceUp = row.faceUp};
        const Instruction instruction = matchingInstruction(
            record, packTraits(row.pack), row.asked ? &*row.asked : nullptr, row.remote);
        CAPTURE(std::string(wordOf(row.category)));
        // An instruction without ways is compared as empty text, as front() needs at least one.
        // Matching games have a single way, so composeInstruction isn't needed to choose.
        CHECK((instruction.ways.empty() ? "" : written(instruction.ways.front())) == row.speech);
    }
}

}  // namespace ravoz
