/*
 * Deals rounds from one table of sample records and holds them to rules that no kind may break:
 * the right cards are as many as asked for, random picking ends in a win, and the right card has
 * no favourite place. The cases go through deal, which calls makeRound with a memory and an Rng
 * that the case owns, so rounds dealt from the same pair follow on from each other. Seeds are
 * fixed, so a failure can be repeated. A row added to kRecords is taken up by all three cases.
 */
#include "rules/questions/questions.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <map>

#include "rules/reader.h"
#include "support/sample_records.h"
#include "support/sample_sets.h"
#include "support/spoken.h"

namespace ravoz {

using namespace test;

namespace {

// Const and shared, so one case cannot change the pictures for the next.
const ImageSets kSets = sampleSets();

// The name goes into the failure message through CAPTURE, as a record alone would not tell which
// row failed.
struct Row {
    std::string name;
    GameEntry record;
};

// Every kind, with records at the edges of what content may ask.
const std::vector<Row> kRecords{
    {"things", question(QuestionKind::HowMany, {}, CardKind::Numbers, {1, 20}, 5)},
    {"things as dots", question(QuestionKind::HowMany, {}, CardKind::Dots, {1, 10}, 3)},
    {"things as groups", question(QuestionKind::HowMany, {}, CardKind::Both, {1, 5}, 3)},
    {"twos", counted({2, 20}, 2)},
    {"fives", counted({5, 50}, 5)},
    {"tens", counted({20, 100}, 10)},
    {"shapes", question(QuestionKind::HowManyAre, {}, CardKind::Numbers, {5, 10})},
    {"many shapes", question(QuestionKind::HowManyAre, {}, CardKind::Dots, {15, 20})},
    {"more apples", question(QuestionKind::Apples, {.sign = Sign::Plus}, CardKind::Fruit, {1, 10})},
    {"fewer apples",
     question(QuestionKind::Apples, {.sign = Sign::Minus}, CardKind::Numbers, {1, 10})},
    {"few apples", question(QuestionKind::Apples, {}, CardKind::NumbersDots, {1, 5}, 3)},
    {"very few apples", question(QuestionKind::Apples, {}, CardKind::Numbers, {1, 3}, 2)},
    {"first, last", question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::FirstLast},
                             CardKind::Numbers, {1, 10}, 3)},
    {"most, least", question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::MostLeast},
                             CardKind::Groups, {1, 10}, 5)},
    {"greatest", question(QuestionKind::NumberIs, {}, CardKind::Numbers, {100, 999})},
    {"greater", question(QuestionKind::NumberIs, {}, CardKind::Numbers, {1, 99}, 2)},
    {"least",
     question(QuestionKind::NumberIs, {.rule = Rule::Less}, CardKind::Numbers, {1, 99}, 2)},
    {"bigger", question(QuestionKind::NumberIs, {.pair = QuestionsOptions::Pair::BiggerSmaller},
                        CardKind::Numbers, {1, 20})},
    {"fruit", question(QuestionKind::OneHas, {}, CardKind::Fruit, {1, 10}, 2)},
    {"most fruit",
     question(QuestionKind::OneHas, {.rule = Rule::Greater}, CardKind::Fruit, {1, 10}, 3)},
    {"sizes", question(QuestionKind::ItemIs, {}, {}, {1, 2}, 3)},
    {"even", question(QuestionKind::Parity, {}, CardKind::NumbersOrFruit, {1, 10}, 3)},
    {"even to 100",
     question(QuestionKind::Parity, {.rule = Rule::Even}, CardKind::Numbers, {10, 99})},
    {"shape", question(QuestionKind::Named, {}, CardKind::Shapes, {1, 10}, 5)},
    {"shape items", with(question(QuestionKind::Named, {}, CardKind::ShapeItems, {1, 10}, 6),
                         [](GameEntry& r) { r.questions->numAnswers = 2; })},
    {"colour", question(QuestionKind::Named, {}, CardKind::ColorItems, {1, 8}, 2)},
    {"mixed colours", with(question(QuestionKind::Named, {}, CardKind::ColorsAndItems, {1, 8}, 5),
                           [](GameEntry& r) { r.questions->numAnswers = 3; })},
    {"named numbers", with(question(QuestionKind::Named, {}, CardKind::Numbers, {1, 10}, 6),
                           [](GameEntry& r) { r.questions->numAnswers = 2; })},
    {"same", question(QuestionKind::Same, {}, {}, {1, 10}, 3)},
    {"odd look", question(QuestionKind::DifferentHidden, {}, {}, {1, 10})},
    {"odd kind", question(QuestionKind::DifferentCategory, {}, {}, {1, 10})},
    {"animal", question(QuestionKind::Animal, {}, {}, {1, 10}, 3)},
    {"a step", question(QuestionKind::WhichIs, {}, CardKind::Numbers, {20, 90})},
    {"10 less than 20",
     with(question(QuestionKind::WhichIs, {.sign = Sign::Minus}, CardKind::Numbers, {20, 20}, 3),
          [](GameEntry& r) {
              // The range holds only 20, so the question is fixed: 10 less than 20, with 10 on the
              // right card. That is a low edge, where few smaller numbers are left for wrong
              // cards.
              r.questions->skip = 10;
              r.questions->placeMatch = 10;
          })},
    {"1 less than 2",
     question(QuestionKind::WhichIs, {.sign = Sign::Minus}, CardKind::Numbers, {2, 2}, 3)},
    {"a drawn step", with(question(QuestionKind::WhichIs, {}, CardKind::Numbers, {1, 90}),
                          [](GameEntry& r) { r.questions->skip = Drawn::Random; })},
    {"relation", question(QuestionKind::Relation, {}, CardKind::Numbers, {1, 99}, 3)},
    {"no equal",
     question(QuestionKind::Relation, {.neverEqual = true}, CardKind::Numbers, {1, 2}, 3)},
    {"sign", question(QuestionKind::SignMissing, {}, CardKind::Numbers, {3, 99}, 2)},
    {"sum, true?",
     question(QuestionKind::TrueFalse, {.sign = Sign::Plus}, CardKind::Numbers, {3, 999}, 2)},
    {"product, true?",
     with(question(QuestionKind::TrueFalse, {.sign = Sign::Plus}, CardKind::Numbers, {4, 20}, 2),
          [](GameEntry& r) { r.questions->sign = Sign::Times; })},
    {"quotient, true?", with(question(QuestionKind::TrueFalse, {}, CardKind::Numbers, {1, 20}, 2),
                             [](GameEntry& r) { r.questions->sign = Sign::Divide; })},
    {"quotients, balanced",
     question(QuestionKind::TrueFalse, {.sign = Sign::Divide, .twoSided = true}, CardKind::Numbers,
              {1, 20}, 2)},
    {"balance",
     question(QuestionKind::TrueFalse, {.twoSided = true}, CardKind::Numbers, {1, 40}, 2)},
    {"products, balanced",
     with(question(QuestionKind::TrueFalse, {.twoSided = true}, CardKind::Numbers, {1, 12}, 2),
          [](GameEntry& r) { r.questions->sign = Sign::Times; })},
    {"sentence", question(QuestionKind::Sentence, {}, {}, {1, 10})},
    {"smallest sentence", question(QuestionKind::Sentence, {}, {}, {1, 3}, 3)},
    {"picture with sentence", question(QuestionKind::SentenceCard, {}, {}, {1, 5}, 3)},
    {"chart", with(question(QuestionKind::GridNumber, {}, CardKind::Numbers, {1, 90}, 5),
                   [](GameEntry& r) { r.questions->imageCount = 8; })},
    {"full chart", with(question(QuestionKind::GridNumber, {}, CardKind::Numbers, {1, 13}, 5),
                        [](GameEntry& r) { r.questions->imageCount = 6; })},
    {"story", question(QuestionKind::Story, {}, CardKind::Numbers, {1, 50})},
    {"operation", question(QuestionKind::Story, {}, CardKind::Operations, {1, 50}, 2)},
    {"parity grid", grid(QuestionKind::PickParity, {1, 20}, 4, 2)},
    {"full parity grid", grid(QuestionKind::PickParity, {1, 10}, 5, 2, CardKind::Both)},
    {"side grid", grid(QuestionKind::PickSide, {1, 100}, 6, 2)},
    {"smallest side grid", grid(QuestionKind::PickSide, {1, 3}, 3, 1, CardKind::Dots)},
    {"counting", counting({30, 60}, 10, 1)},
    {"counting by 10", counting({10, 100}, 10, 10)},
    {"row", row(CardKind::Numbers, {1, 20}, {})},
    {"row down by 5", row(CardKind::Numbers, {1, 60}, {.skip = 5, .falling = true})},
    {"growing row", row(CardKind::Numbers, {1, 60}, {.numItems = 6, .skip = 1, .growing = true})},
    {"growing down",
     row(CardKind::Numbers, {1, 30}, {.skip = 2, .growing = true, .falling = true})},
    {"irregular row",
     row(CardKind::Numbers, {1, 80}, {.skip = Drawn::EachAnew, .skipMin = 2, .skipMax = 9})},
    {"irregular down", row(CardKind::Numbers, {1, 80},
                           {.skip = Drawn::EachAnew, .skipMin = 2, .skipMax = 9, .falling = true})},
    {"row by place", row(CardKind::Numbers, {10, 100}, {.skip = 10, .placeMatch = 10})},
    {"drawn row",
     row(CardKind::Numbers, {1, 100},
         {.numItems = NumberOrWord(), .numChoices = NumberOrWord(), .placeMatch = NumberOrWord()})},
    {"pattern", row(CardKind::Pictures, {1, 8}, {.numItems = 5, .patternLength = 2})},
    {"short pattern", row(CardKind::Pictures, {1, 8}, {.numItems = 5, .patternLength = 3})},
    {"long pattern",
     row(CardKind::Pictures, {1, 8}, {.numItems = 8, .numChoices = 5, .patternLength = 4})},
    {"doubled pattern", row(CardKind::Pictures, {1, 8},
                            {.numItems = 7, .numChoices = 3, .patternLength = 3, .doubled = true})},
};

// Gives nothing back when makeRound refuses. FAIL_CHECK notes the reason but lets the case run on,
// so callers must test the result and leave their loop themselves.
std::optional<QuestionRound> deal(const GameEntry& record, PackId pack, QuestionMemory& memory,
                                  Rng& rng) {
    // `remote` is left out and stays false, so these rounds are the ones for touch.
    Dealt<QuestionRound> round = makeRound({record, packTraits(pack), kSets, memory, rng});
    if (!round) FAIL_CHECK(round.error().why);
    return round ? std::optional(std::move(*round)) : std::nullopt;
}

// Two packs have numbers to 100 only.
bool fits(const GameEntry& record, PackId pack) {
    // Looks only at the end of the range: a record up to 100 still fits a pack whose numbers stop
    // at 100, one up to 999 is passed over.
    return record.cards.endRange <= packTraits(pack).questions.numbers.high;
}

// Only steps that play a phrase need a voice; other clips pass unchecked. An empty speech passes
// too, since all_of over nothing is true.
bool isRecorded(const Speech& speech) {
    return std::ranges::all_of(speech, [](const SpeechStep& step) {
        return step.clip != SpeechStep::Clip::Phrase || hasVoice(step.word);
    });
}

// The right cards expected in a round without a grid. A record without `questions`, such as a row,
// wants 1, and so does one whose numAnswers holds no number.
int wantedCards(const GameEntry& record) {
    return record.questions ? record.questions->numAnswers.maybe().value_or(1) : 1;
}

}  // namespace

// The memory lasts for the 60 rounds of one record in one pack, so what depends on earlier rounds
// is tested as well, while other rows have no influence.
TEST_CASE("every question has as many right cards as it asks for, and no other card answers it") {
    for (PackId pack : kAllPacks)
        for (const auto& [name, record] : kRecords) {
            if (!fits(record, pack)) continue;
            CAPTURE(name);
            CAPTURE(wordOf(pack));
            QuestionMemory memory;
            // Seeded anew for each pack and record, so a row deals the same rounds whichever rows
            // stand before it.
            Rng rng(7);
            for (int i = 0; i < 60; ++i) {
                const auto round = deal(record, pack, memory, rng);
                // deal has already reported the reason. The break leaves only the 60 rounds of
                // this record, and the next record is still tried.
                if (!round) break;
                // A grid has several right cards, which numAnswers does not count, so these two
                // checks are for the other rounds.
                if (round->across == 0) {
                    const auto right = std::ranges::count(round->choices, true, &Choice::right);
                    REQUIRE(right == wantedCards(record));
                    REQUIRE(round->choices.size() >= 2);
                }
                // Only a story may come without a first line. The inner parentheses are needed,
                // because doctest cannot take an || apart inside an assertion.
                REQUIRE((!round->lines.first.empty() || round->kind == QuestionKind::Story));
                // Wrong cards are judged too: one that happens to answer the question fails here
                // just like a right one that does not.
                for (const Choice& card : round->choices)
                    REQUIRE(card.right == test::answers(*round, card, kSets));
                // All ways of saying the instruction are checked, so a missing voice shows
                // whichever way a game uses.
                for (const Speech& speech : round->instruction.ways) REQUIRE(isRecorded(speech));
            }
        }
}

// Plays like someone who taps blindly and checks the state after each pick. Here the memory is
// shared by the packs, so a round may start from what another pack's round left behind.
TEST_CASE("wild picking always ends with a win") {
    Rng rng(3);
    for (const auto& [name, record] : kRecords) {
        CAPTURE(name);
        QuestionMemory memory;
        for (PackId pack : kAllPacks) {
            if (!fits(record, pack)) continue;
            auto round = deal(record, pack, memory, rng);
            if (!round) break;
            // Any value but Won would do, so that the loop is entered.
            Pick last = Pick::Ignored;
            // The limit only ends a round that cannot be won. Blind picking stays far below it: a
            // grid of 10 that must be taken in order gives the next card about one chance in 11,
            // so about 110 picks on average.
            for (int i = 0; i < 2000 && last != Pick::Won; ++i) {
                // The bound is the size itself, not the last index, and `gone` expects an index
                // past the cards to be ignored like a taken card.
                const auto card = std::size_t(rng.between(0, int(round->choices.size())));
                const bool gone = card >= round->choices.size() || round->choices[card].taken;
                // Must be asked before pick, which changes the round: after the pick another card
                // may be the right one. Testing `gone` first also keeps isRight away from an index
                // past the end.
                const bool right = !gone && round->isRight(card);
                last = round->pick(card);
                // Holds in both directions: a card that is gone is ignored, and a card that is
                // still there never is.
                REQUIRE((last == Pick::Ignored) == gone);
                const bool taken = last == Pick::Right || last == Pick::Won;
                REQUIRE(taken == right);
                // Exactly one of the two is true: the wrong card is taken off, or the round lets
                // wrong cards stay.
                if (last == Pick::Wrong) REQUIRE(round->choices[card].taken != round->wrongStays);
            }
            REQUIRE(last == Pick::Won);
            // After the win even cards that were never touched must no longer react.
            for (std::size_t card = 0; card < round->choices.size(); ++card)
                REQUIRE(round->pick(card) == Pick::Ignored);
        }
    }
}

// Counts at which place the right cards lie, kept apart by the number of cards: a share of one in
// three cannot be added to a share of one in five.
TEST_CASE("the right card lies at every place equally often") {
    for (const auto& [name, record] : kRecords) {
        CAPTURE(name);
        QuestionMemory memory;
        Rng rng(11);
        // A new entry starts with ten zeros. The array also sets a limit: a round without a grid
        // may have 10 cards at most here.
        std::map<std::size_t, std::array<int, 10>> places;  // by the number of cards
        for (int i = 0; i < 1200; ++i) {
            const auto round = deal(record, PackId::Second, memory, rng);
            // A grid has no single right card whose place could be counted.
            if (!round || round->across > 0) break;
            for (std::size_t at = 0; at < round->choices.size(); ++at)
                places[round->choices.size()][at] += round->choices[at].right;
        }
        for (const auto& [cards, right] : places) {
            int all = 0;
            // The sum counts right cards, not rounds: a record that wants 2 of them reaches 2400
            // in 1200 rounds.
            for (int count : right) all += count;
            // With fewer right cards chance alone could break the bounds below.
            if (all < 600) continue;
            for (std::size_t at = 0; at < cards; ++at) {
                CAPTURE(at);
                // The tolerance is taken from the larger of both values. With 600 right cards at 5
                // places 120 are expected, and counts from 90 to 160 pass.
                CHECK(right[at] == doctest::Approx(all / double(cards)).epsilon(0.25));
            }
        }
    }
}

}  // namespace ravoz
