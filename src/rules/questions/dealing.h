#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "rules/questions/questions.h"

// What the questions of this folder share, and the function that deals each of them.
namespace ravoz {

inline Range recordRange(const QuestionDraw& d) { return d.record.cards.range(); }

// How far wrong answers lie from the right one.
int recordReach(const QuestionDraw& d, int cards);

// The record's lines, or the question's own where there are none.
inline Lines linesOf(const QuestionDraw& d, Lines own) {
    return d.record.question.lines(std::move(own));
}

// Cards that show numbers the way that the record's category wants it.
class NumberCards {
public:
    NumberCards(const QuestionDraw& d, CardKind category);
    explicit NumberCards(const QuestionDraw& d) : NumberCards(d, d.record.cards.category) {}
    // For a kind whose numbers a pack may draw although it has pictures of them.
    NumberCards(const QuestionDraw& d, QuestionKind kind);

    // The numbers for which there are cards, from 1 on; none if the cards show no numbers.
    Range range() const { return range_; }
    bool has(int value) const { return faces_.has(value); }
    Choice card(int value, bool right, Rng& rng) const;

private:
    NumberCards(const QuestionDraw& d, CardKind category, bool pictures);

    AnswerFaces faces_;
    Range range_;
};

std::unexpected<Unplayable> noCardFor(int value, const QuestionDraw& d);

// "apples3", a card with so many of a fruit.
Choice fruitCard(const std::string& fruit, int count, bool right);
inline constexpr Range kFruitCards{1, 10};
const std::string& drawFruit(QuestionDraw& d);

// Up to `want` wrong numbers beside `right`: at first inside `bounds` and `reach` steps, then
// further away, and if `bounds` hold too few, anywhere in `widest`.
struct Near {
    int step = 1, reach = 1;
    Range bounds, widest;
    std::span<const int> shown{};  // above the cards: they tempt nobody who has a look
    bool oneByTen = false;         // see missOneByTen
};
std::vector<int> wrongNumbers(int right, int want, const Near& near, std::span<const int> banned,
                              Rng& rng);

// The right card and `numChoices` - 1 others near it, as the record wants them.
Dealt<std::vector<Choice>> numberChoices(QuestionDraw& d, const NumberCards& cards, int right,
                                         Near near, std::span<const int> banned = {});

// Pictures around the middle of the band: in two rows, 50 apart, or scattered where the record
// wants it and there are places. The pictures may show groups of things.
std::vector<Things::Thing> inRows(const std::vector<std::string>& images, const ImageSets& sets);
std::vector<Things::Thing> placed(const QuestionDraw& d, const std::vector<std::string>& images,
                                  bool groups = false);
void centre(std::vector<Things::Thing>& things);

// The questions.
Dealt<QuestionRound> howMany(QuestionDraw& d);
Dealt<QuestionRound> howManyAre(QuestionDraw& d);
Dealt<QuestionRound> apples(QuestionDraw& d);
Dealt<QuestionRound> numberIs(QuestionDraw& d);
Dealt<QuestionRound> oneHas(QuestionDraw& d);
Dealt<QuestionRound> itemIs(QuestionDraw& d);
Dealt<QuestionRound> parity(QuestionDraw& d);
Dealt<QuestionRound> named(QuestionDraw& d);
Dealt<QuestionRound> same(QuestionDraw& d);
Dealt<QuestionRound> differentHidden(QuestionDraw& d);
Dealt<QuestionRound> differentCategory(QuestionDraw& d);
Dealt<QuestionRound> animal(QuestionDraw& d);
Dealt<QuestionRound> whichIs(QuestionDraw& d);
Dealt<QuestionRound> relation(QuestionDraw& d);
Dealt<QuestionRound> signMissing(QuestionDraw& d);
Dealt<QuestionRound> trueFalse(QuestionDraw& d);
Dealt<QuestionRound> sentence(QuestionDraw& d);
Dealt<QuestionRound> sentenceCard(QuestionDraw& d);
Dealt<QuestionRound> gridNumber(QuestionDraw& d);
Dealt<QuestionRound> story(QuestionDraw& d);
Dealt<QuestionRound> sequence(QuestionDraw& d);
Dealt<QuestionRound> countInOrder(QuestionDraw& d);
Dealt<QuestionRound> pickParity(QuestionDraw& d);
Dealt<QuestionRound> pickSide(QuestionDraw& d);

}  // namespace ravoz
