/*
 * Builds rounds that ask for a card by its name: a shape, a colour, a number word or the animal
 * behind a sound. Each builder lets drawAsked choose the asked value, passes its error on if there
 * is none, then adds wrong values from wrongNumbers, the written lines and the speech. Values
 * count from 1, so a list of names or pictures is read at value - 1. named hands number cards on
 * to namedNumber and finds the pictures for other categories through namedCards. What was asked
 * rests in the memory that the QuestionDraw carries.
 */
#include <algorithm>

#include "rules/questions/dealing.h"

// "Which one is a triangle?", "Touch all the red cards." and "What animal makes this sound?"
namespace ravoz {

using namespace std::chrono_literals;

namespace {

// The pictures that show a named thing on the cards of one category.
struct NamedCards {
    // The sets run parallel to `names`: the same position in each shows the same thing. These are
    // pointers into the ImageSets given to namedCards, so those must outlive this.
    std::vector<const std::vector<std::string>*> pictures;
    const std::vector<std::string>* names = nullptr;
    bool items = false;  // things of the colour or shape, not the colour or shape itself
    // Decides which memory rests the value and whether the question needs an article: "a
    // triangle", but "red".
    bool shapes = false;
};

std::optional<NamedCards> namedCards(const ImageSets& s, CardKind category) {
    if (category == CardKind::Shapes)
        return NamedCards{{&s.firstShapeSet}, &s.firstShapeSet, false, true};
    if (category == CardKind::ShapeItems)
        return NamedCards{{&s.secondShapeSet, &s.thirdShapeSet}, &s.firstShapeSet, true, true};
    // Plain shapes and things are mixed here, so `items` stays false and the question speaks of
    // "cards".
    if (category == CardKind::ShapesAndItems)
        return NamedCards{
            {&s.secondShapeSet, &s.thirdShapeSet, &s.firstShapeSet}, &s.firstShapeSet, false, true};
    if (category == CardKind::Colors) return NamedCards{{&s.firstColorSet}, &s.firstColorSet};
    if (category == CardKind::ColorItems)
        return NamedCards{{&s.secondColorSet, &s.thirdColorSet}, &s.firstColorSet, true};
    if (category == CardKind::ColorsAndItems)
        return NamedCards{{&s.secondColorSet, &s.thirdColorSet, &s.firstColorSet},
                          &s.firstColorSet};
    // The other categories have no names to ask for; named turns this into an unplayable round.
    return std::nullopt;
}

// A count that is unset, zero or negative comes out as 1, so a round has at least one right card.
std::size_t rightCards(const QuestionsOptions& options) {
    return std::size_t(std::max(1, options.numAnswers.maybe().value_or(1)));
}

// The asked value: the one that the record names, or one that rests until all others had their
// turn.
Dealt<int> drawAsked(QuestionDraw& d, Range range, const std::vector<std::string>* names,
                     Resting<int>& memory) {
    const std::optional<std::string>& wanted = d.record.questions->thing;
    if (range.empty()) return unplayable("no cards in " + rangeText(recordRange(d)));
    if (!wanted) return memory.drawInTurn(numbersIn(range), d.rng);
    // Number questions come without `names`, so a thing named in the record leads them to the
    // error below.
    if (names) {
        const auto named = std::ranges::find(*names, *wanted);
        // From position to value: the third name is at position 2 and gives 3. A thing that the
        // record names is taken without a look at the range or the memory.
        if (named != names->end()) return int(named - names->begin()) + 1;
    }
    return unplayable("nothing is called \"" + *wanted + "\"");
}

// The values that would be right answers, too: a square is a rectangle and a rhombus.
std::vector<int> alsoCalled(const std::string& name, const std::vector<std::string>& names) {
    // The result is passed to wrongNumbers as values to leave out. If "square" stands fourth in
    // the list, asking for a rectangle gives {4}; a list without it gives nothing to leave out.
    const auto square = std::ranges::find(names, "square");
    if ((name != "rectangle" && name != "rhombus") || square == names.end()) return {};
    return {int(square - names.begin()) + 1};
}

// Goes by the first letter alone: "oval" takes "an", "triangle" takes "a". An empty name yields
// '\0', which is not one of the five letters.
bool takesAn(const std::string& name) { return std::string_view("aeiou").contains(name[0]); }

Lines namedLines(const QuestionDraw& d, const std::string& name, const NamedCards& cards,
                 std::size_t right) {
    if (right > 1)
        return {std::string(d.remote ? "Pick" : "Touch") + " all the " + name +
                    (cards.items ? " items." : " cards."),
                ""};
    if (!cards.shapes) return {"Which one is " + name + "?", ""};
    return {std::string(takesAn(name) ? "Which one is an " : "Which one is a ") + name + "?", ""};
}

// Takes the same branches as namedLines, so that the child hears what is written. A change to one
// needs the same change in the other.
Speech namedSpeech(const QuestionDraw& d, const std::string& name, const NamedCards& cards,
                   std::size_t right) {
    if (right > 1) {
        return speakPhrase(d.remote ? "pickAllThe" : "touchAllThe2") + speakWord(name) +
               speakPhrase(cards.items ? "items" : "cards");
    }
    const Speech opening = speakPhrase(!cards.shapes   ? "whichOneIs2"
                                       : takesAn(name) ? "whichOneIsAn"
                                                       : "whichOneIsA");
    return opening + speakWord(name);
}

// "Touch the twos.": numbers, by twos where the cards allow it, so that the right ones are not
// the only ones that stand there more than once.
Dealt<QuestionRound> namedNumber(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const NumberCards cards(d);
    const std::size_t right = rightCards(options);
    const auto& words = right > 1 ? d.sets.pluralNumbersSet : d.sets.singularNumbersSet;
    const Range range = overlap(recordRange(d), cards.range());
    // The asked number needs a word: with 20 words nothing above 20 is asked, even if the cards go
    // higher. `range` itself stays wider, for the wrong numbers need no word.
    const Dealt<int> asked =
        drawAsked(d, overlap(range, {1, int(words.size())}), nullptr, d.memory.values);
    if (!asked) return std::unexpected(asked.error());

    QuestionRound round;
    for (std::size_t i = 0; i < right; ++i)
        round.choices.push_back(cards.card(*asked, true, d.rng));
    const int others = options.numChoices - int(right);
    // With 2 right cards of 6 there are 4 others, so 2 wrong numbers are drawn and stand there
    // twice each. With 2 of 5 the 3 others can't be paired, and each wrong number stands there
    // once.
    const int each = right > 1 && others % 2 == 0 ? 2 : 1;
    const Near near{1, recordReach(d, options.numChoices), range, cards.range()};
    for (int wrong : wrongNumbers(*asked, others / each, near, {}, d.rng))
        for (int i = 0; i < each; ++i) round.choices.push_back(cards.card(wrong, false, d.rng));

    const std::string& word = words[std::size_t(*asked) - 1];
    const std::string pick = d.remote ? "pick" : "touch";
    if (right > 1) {
        round.lines = linesOf(d, {(d.remote ? "Pick the " : "Touch the ") + word + ".", ""});
        round.instruction = speakPhrase(pick + "The") + speakWord(word);
    } else {
        round.lines = linesOf(d, {"Can you " + pick + " the " + word + ".", ""});
        round.instruction =
            speakPhrase(d.remote ? "canYouPickThe" : "canYouTouchThe") + speakWord(word);
    }
    return round;
}

}  // namespace

Dealt<QuestionRound> named(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    if (d.record.cards.category == CardKind::Numbers) return namedNumber(d);
    const auto cards = namedCards(d.sets, d.record.cards.category);
    if (!cards)
        return unplayable("\"Which one is a\" has no cards \"" +
                          std::string(wordOf(d.record.cards.category)) + "\"");

    const Range known{1, int(cards->names->size())};
    // The categories of shapes share one memory and those of colours another, so a triangle asked
    // among plain shapes also rests when shape items are next.
    const Dealt<int> asked = drawAsked(d, overlap(recordRange(d), known), cards->names,
                                       cards->shapes ? d.memory.shapes : d.memory.colours);
    if (!asked) return std::unexpected(asked.error());

    QuestionRound round;
    const std::size_t right = rightCards(options);
    // One entry for each right card, all with the same value; the wrong values are added behind
    // them.
    std::vector<int> values(right, *asked);
    const Near near{1, recordReach(d, options.numChoices), overlap(recordRange(d), known), known};
    const std::string name = d.pack.shapeName(cards->names->at(std::size_t(*asked) - 1));
    const std::vector<int> banned = alsoCalled(name, *cards->names);
    for (int wrong : wrongNumbers(*asked, options.numChoices - int(right), near, banned, d.rng))
        values.push_back(wrong);
    // Cards of one value show different pictures as long as there are any.
    std::vector<std::string> shown;
    for (int value : values) {
        std::vector<std::string> pictures;
        for (const auto* set : cards->pictures) pictures.push_back(set->at(std::size_t(value) - 1));
        pictures = preferred(std::move(pictures),
                             [&](const std::string& one) { return !contains(shown, one); });
        // The pick is copied into `shown` before `pictures` goes out of scope. The reference holds
        // only until the next emplace_back, which is why it is not used beyond this pass.
        const std::string& picture = shown.emplace_back(d.rng.pick(pictures));
        round.choices.push_back(
            {value, value == *asked, PictureFace{picture}, speakWord(d.pack.shapeName(picture))});
    }
    round.lines = linesOf(d, namedLines(d, name, *cards, right));
    round.instruction = namedSpeech(d, name, *cards, right);
    return round;
}

Dealt<QuestionRound> animal(QuestionDraw& d) {
    const QuestionsOptions& options = *d.record.questions;
    const auto& animals = d.sets.whatAnimalSoundList;
    const Range known{1, int(animals.size())};
    const Range range = overlap(recordRange(d), known);
    // The animals serve as the names here, so the record can ask for one of them by its key.
    const Dealt<int> asked = drawAsked(d, range, &animals, d.memory[QuestionKind::Animal]);
    if (!asked) return std::unexpected(asked.error());
    const auto index = std::size_t(*asked) - 1;

    QuestionRound round;
    std::vector<int> values{*asked};
    const Near near{1, recordReach(d, options.numChoices), range, known};
    for (int wrong : wrongNumbers(*asked, options.numChoices - 1, near, {}, d.rng))
        values.push_back(wrong);
    for (int value : values) {
        const std::string& name = animals[std::size_t(value) - 1];
        round.choices.push_back({value, value == *asked, PictureFace{name}, speakWord(name)});
    }
    // Written, too: a tablet may be muted.
    round.lines = linesOf(d, {"What animal makes this sound?", d.sets.whatAnimalSoundWords[index]});
    round.instruction =
        speakPhrase("whatAnimalMakesThisSound") + afterPause(300ms, speakWord(animals[index]));
    return round;
}

}  // namespace ravoz
