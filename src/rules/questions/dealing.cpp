/*
 * Gives the question dealers their common parts: cards with face and speech, wrong numbers near a
 * right one, and pictures laid out on a board. NumberCards finds out which numbers can be shown,
 * and numberChoices keeps the wrong numbers within that. Wrong numbers are sought in the wanted
 * bounds first and in wider ones if those are too narrow. Boards are either scattered by a stored
 * layout or set in two rows, and both end up centred on the origin.
 */
#include "rules/questions/dealing.h"

#include <algorithm>

namespace ravoz {

// Without an `answerRange`, four cards give a reach of 4. A record that says 0 still gets 1, so
// that there is room for a wrong number.
int recordReach(const QuestionDraw& d, int cards) {
    return std::max(1, d.record.cards.answerRange.value_or(cards));
}

NumberCards::NumberCards(const QuestionDraw& d, CardKind category)
    : NumberCards(d, category, d.pack.questions.numberPictures) {}

// Unlike the constructor by category, this one heeds `drawnNumbers`: in a pack with number
// pictures, the kinds listed there still get drawn numbers.
NumberCards::NumberCards(const QuestionDraw& d, QuestionKind kind)
    : NumberCards(d, d.record.cards.category,
                  d.pack.questions.numberPictures && !d.pack.questions.drawnNumbers.has(kind)) {}

NumberCards::NumberCards(const QuestionDraw& d, CardKind category, bool pictures)
    : faces_(category, pictures ? CardTraits::Numbers::Pictures : CardTraits::Numbers::Drawn, true,
             d.sets),
      range_{1, 0} {
    const int last = d.pack.questions.numbers.high;
    while (range_.high < last && faces_.has(range_.high + 1)) ++range_.high;
}

Choice NumberCards::card(int value, bool right, Rng& rng) const {
    Face face = faces_.draw(value, rng);
    // The speech depends on the face that was drawn, so it must be made before the face is moved
    // into the choice.
    Speech speech = faces_.speech(value, face);
    return {value, right, std::move(face), std::move(speech)};
}

std::unexpected<Unplayable> noCardFor(int value, const QuestionDraw& d) {
    return unplayable("there is no card for " + std::to_string(value) + " in \"" +
                      std::string(wordOf(d.record.cards.category)) + "\"");
}

Choice fruitCard(const std::string& fruit, int count, bool right) {
    // The picture's name is the fruit and the number, such as "apples7".
    return {count, right, PictureFace{fruit + std::to_string(count)}, speakNumber(count)};
}

// The reference points into the image sets, not into the memory, so later draws leave it valid.
const std::string& drawFruit(QuestionDraw& d) {
    const auto& fruit = d.sets.howManyApplesList;
    const int drawn = d.memory.fruit.draw(numbersIn({0, int(fruit.size()) - 1}), d.rng);
    return fruit[std::size_t(drawn)];
}

// For a right 1, a reach of 3 and bounds of 1 to 3, three wrong numbers are too many: 2 and 3 come
// from the bounds and the third from `widest`. The result can still be shorter than `want`, so
// callers must not count on its size.
std::vector<int> wrongNumbers(int right, int want, const Near& near, std::span<const int> banned,
                              Rng& rng) {
    std::vector<int> wrong =
        pickNear(right, want, near.step, near.reach, near.bounds, banned, rng, near.shown);
    if (const int missing = want - int(wrong.size()); missing > 0) {
        // What the first pass found is banned from the second, or a number could come twice.
        std::vector<int> taken(banned.begin(), banned.end());
        taken.insert(taken.end(), wrong.begin(), wrong.end());
        const std::vector<int> more =
            pickNear(right, missing, near.step, near.reach, near.widest, taken, rng, near.shown);
        wrong.insert(wrong.end(), more.begin(), more.end());
    }
    if (near.oneByTen) missOneByTen(wrong, right, near.widest, banned);
    return wrong;
}

Dealt<std::vector<Choice>> numberChoices(QuestionDraw& d, const NumberCards& cards, int right,
                                         Near near, std::span<const int> banned) {
    const int count = d.record.questions ? d.record.questions->numChoices : 0;
    if (!cards.has(right)) return noCardFor(right, d);
    // `near` is a copy, so narrowing it here does not touch the caller's. A `widest` set by the
    // caller is replaced by what the cards can show.
    near.bounds = overlap(near.bounds, cards.range());
    near.widest = cards.range();
    // The right card comes first; the order is left for the caller to mix.
    std::vector<Choice> choices{cards.card(right, true, d.rng)};
    for (int wrong : wrongNumbers(right, count - 1, near, banned, d.rng))
        choices.push_back(cards.card(wrong, false, d.rng));
    return choices;
}

// Moves the middle between the outermost positions to the origin, so x at 0, 40 and 80 becomes
// -40, 0 and 40. It goes by positions and not by picture sizes. An empty list returns early
// because minmax needs an element.
void centre(std::vector<Things::Thing>& things) {
    if (things.empty()) return;
    const auto [left, right] =
        std::ranges::minmax(things, {}, [](const Things::Thing& thing) { return thing.at.x; });
    const auto [top, bottom] =
        std::ranges::minmax(things, {}, [](const Things::Thing& thing) { return thing.at.y; });
    const Vec2 middle{(left.at.x + right.at.x) / 2, (top.at.y + bottom.at.y) / 2};
    for (Things::Thing& thing : things) {
        thing.at.x -= middle.x;
        thing.at.y -= middle.y;
    }
}

std::vector<Things::Thing> inRows(const std::vector<std::string>& images, const ImageSets& sets) {
    // More than ten are ten and the rest.
    constexpr std::size_t ten = 10;
    // Seven pictures stand as four over three, thirteen as ten over three.
    const std::size_t count = images.size(), upper = count > ten ? ten : (count + 1) / 2;
    const auto& [step, scale, places] = sets.sentencePositions.at(count - 1);
    std::vector<Things::Thing> things;
    for (std::size_t i = 0; i < count; ++i) {
        // With an odd count the lower row stands half a step in, under the gaps of the upper one.
        const double column = i < upper     ? double(i)
                              : count > ten ? double(i - ten)
                                            : double(i) - double(count) / 2;
        things.push_back({images[i], {column * step, i < upper ? 0.0 : 50.0}, scale});
    }
    centre(things);
    return things;
}

std::vector<Things::Thing> placed(const QuestionDraw& d, const std::vector<std::string>& images,
                                  bool groups) {
    // The layout is looked up before it is known whether it will be used, so even a board in rows
    // needs a count from 1 to the number of layouts; `at` throws for others, 0 included.
    const auto& layout =
        (groups ? d.sets.howManyGroupPositions : d.sets.howManyPositions).at(images.size() - 1);
    // Too few places for the pictures also lead to rows, which keeps the loop below within
    // `places`.
    if (!d.record.questions->scattered || layout.places.size() < images.size())
        return inRows(images, d.sets);
    std::vector<Things::Thing> things;
    for (std::size_t i = 0; i < images.size(); ++i)
        things.push_back({images[i], layout.places[i], layout.scale});
    centre(things);
    return things;
}

}  // namespace ravoz
