/*
 * Writes one field of a game, named as "cards.scale", from its text, and answers with an empty
 * string or with a message that says why it could not. A table leads from each name to a setter,
 * which finds the record in the game and hands the text to the `read` overload for the field's
 * type. setGameField turns the outcome into words; faultOfField does the same on a game made for
 * the purpose, so a field and its value can be checked before there is a real one.
 */
#include "content/notation/game_fields.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <optional>
#include <ranges>

#include "content/content_file.h"
#include "content/notation/game_parts.h"

namespace ravoz {

namespace {

// The message in setGameField has this number written out, so the two must change together.
constexpr double kSmallestScale = 0.2;

// Each `read` answers whether the text fits the type. On failure an int keeps its old value, but
// some of the others have already written, so the answer has to be looked at before the value is
// used.
bool read(const std::string& text, int& value) {
    const auto number = smallNumber(text);
    value = number.value_or(value);
    return number.has_value();
}
bool read(const std::string& text, double& value) {
    const auto number = realNumber(text);
    // A number beyond the limit is stored all the same, and only the answer refuses it.
    value = number.value_or(value);
    return number && std::abs(*number) <= kLargestWritten;
}
bool read(const std::string& text, std::string& value) {
    value = text;
    return true;
}
bool read(const std::string& text, bool& value) {
    // Any text but "yes" stores false; the answer then tells a real "no" from a text that is
    // neither.
    value = text == "yes";
    return value || text == "no";
}
bool read(const std::string& text, NumberOrWord& value) {
    int number = 0;
    // The words of Drawn are tried first and a whole number after them; if neither fits, the old
    // value stays.
    const auto drawn = fromWord<Drawn>(text);
    if (drawn)
        value = *drawn;
    else if (read(text, number))
        value = number;
    else
        return false;
    return true;
}
// "1,3,4"
bool read(const std::string& text, std::vector<int>& values) {
    values.clear();
    // Each piece is read straight into a new element, so a bad piece ends the list with those
    // before it already stored. An empty text splits into no pieces, which the last line refuses.
    for (const auto one : std::views::split(text, ','))
        if (!read(std::string(one.begin(), one.end()), values.emplace_back())) return false;
    return !values.empty();
}
// Red, green and blue from 0 to 1, such as 0.2,0.5,1.
bool read(const std::string& text, Tint& value) {
    // The first and the last comma bound the middle number: in "0.2,0.5,1" they are at 3 and 7,
    // and "0.5" lies between. With one comma or none the two positions are equal, and the text is
    // refused.
    const auto one = text.find(','), two = text.rfind(',');
    return one != two && one != std::string::npos && read(text.substr(0, one), value.red) &&
           read(text.substr(one + 1, two - one - 1), value.green) &&
           read(text.substr(two + 1), value.blue);
}
// Takes any enum by its word. An unknown word leaves the value as it was.
template <class T>
requires std::is_enum_v<T>
bool read(const std::string& text, T& value) {
    const auto known = fromWord<T>(text);
    value = known.value_or(value);
    return known.has_value();
}
// An optional enum is emptied by "random" and by an unknown word alike, but only "random" counts
// as read. Any other type is made anew and then read, so a failed text leaves a default value
// there and not an empty optional. The overloads for plain types have to stand above this
// template, or its call would not find them.
template <class T>
bool read(const std::string& text, std::optional<T>& value) {
    if constexpr (std::is_enum_v<T>) {  // left open, it is drawn
        value = fromWord<T>(text);
        return value || text == "random";
    } else {
        return read(text, value.emplace());
    }
}

// NoSuchRecord means that the game lacks the optional record the field belongs to, NoSuchValue
// that the record is there but the text does not fit the field.
enum class Outcome { Set, NoSuchRecord, NoSuchValue };
struct Setter {
    std::function<Outcome(GameEntry&, const std::string&)> set;
    std::string words;  // of a closed set, for the message
};

// The argument only chooses the type. For an enum the list reads: one of "a", "b"; for other types
// it is empty, which setGameField takes as a value without a closed set.
template <class T>
std::string wordsOf(const T&) {
    std::string list;
    if constexpr (std::is_enum_v<T>)
        for (const T one : kAllOf<T>)
            list.append(list.empty() ? "one of \"" : ", \"").append(wordOf(one)).append("\"");
    return list;
}
template <class T>
std::string wordsOf(const std::optional<T>&) {
    const std::string words = wordsOf(T{});
    return words.empty() ? "" : words + ", \"random\"";
}

// A record that every game carries, or one that only some carry.
template <class Record>
Record* recordOf(Record& record) {
    return &record;
}
template <class Record>
Record* recordOf(std::optional<Record>& record) {
    return record ? &*record : nullptr;
}

// Builds a setter from two member pointers, one to the record in the game and one to the field in
// the record. The record is looked up anew for each game, and the list of words is made once, with
// the setter.
template <class Record, class Options, class Value>
Setter field(Record GameEntry::*record, Value Options::*field) {
    return {[record, field](GameEntry& game, const std::string& text) {
                auto* found = recordOf(game.*record);
                if (!found) return Outcome::NoSuchRecord;
                return read(text, found->*field) ? Outcome::Set : Outcome::NoSuchValue;
            },
            wordsOf(Value{})};
}

// A jigsaw shows one picture; slots may be for a list of shapes.
Outcome setPuzzleNumber(GameEntry& game, const std::string& text) {
    // Both branches go through field(), so a game without a puzzle still answers NoSuchRecord. For
    // slots "random" goes to `number`, and any other text is read as a list into `numbers`.
    if (game.gameType == GameType::puzzleSlots && text != "random")
        return field(&GameEntry::puzzle, &PuzzleOptions::numbers).set(game, text);
    return field(&GameEntry::puzzle, &PuzzleOptions::number).set(game, text);
}

// A question is written anew from its first line on.
Outcome setQuestion(GameEntry& game, const std::string& text) {
    // The second line is cleared here, so it has to be set after the first; set before, it is
    // lost.
    game.question.line1 = text;
    game.question.line2.clear();
    return Outcome::Set;
}

const std::map<std::string_view, Setter>& setters() {
// The name in the table is made from the names of the members themselves, so renaming a member
// also renames the field that the texts must use.
#define FIELD(record, Type, name) \
    { #record "." #name, field(&GameEntry::record, &Type::name) }
    // Built at the first call and kept. The keys are views of string literals, which last as long
    // as the program.
    static const std::map<std::string_view, Setter> all{
        {"grayBGY",
         {[](GameEntry& game, const std::string& text) {
              // This one stands in the game itself and not in a record, so FIELD cannot reach it.
              return read(text, game.grayBGY) ? Outcome::Set : Outcome::NoSuchValue;
          },
          ""}},
        {"question.line1", {setQuestion, ""}},
        FIELD(question, QuestionOptions, line2),
        FIELD(question, QuestionOptions, scale),
        FIELD(question, QuestionOptions, offsetY),
        FIELD(equation, EquationGroupOptions, scale),
        FIELD(equation, EquationGroupOptions, offsetY),
        FIELD(cards, CardOptions, scale),
        FIELD(cards, CardOptions, offsetX),
        FIELD(cards, CardOptions, offsetY),
        FIELD(cards, CardOptions, startRange),
        FIELD(cards, CardOptions, endRange),
        FIELD(cards, CardOptions, answerRange),
        FIELD(cards, CardOptions, category),
        FIELD(cards, CardOptions, rotation),
        FIELD(cards, CardOptions, spacing),
        FIELD(cards, CardOptions, vSpacing),
        FIELD(cards, CardOptions, numStartRange),
        FIELD(cards, CardOptions, numEndRange),
        FIELD(cards, CardOptions, numCorrectMin),
        FIELD(cards, CardOptions, numCorrectMax),
        FIELD(cards, CardOptions, groupStartRange),
        FIELD(cards, CardOptions, groupEndRange),
        FIELD(matching, MatchingOptions, layout),
        FIELD(matching, MatchingOptions, symbol),
        FIELD(matching, MatchingOptions, numRandom),
        FIELD(matching, MatchingOptions, classic),
        FIELD(equations, EquationsOptions, numChoices),
        FIELD(equations, EquationsOptions, choicesRandom),
        FIELD(equations, EquationsOptions, placeMatch),
        FIELD(equations, EquationsOptions, sign),
        FIELD(equations, EquationsOptions, scale),
        FIELD(equations, EquationsOptions, dotsOffsetX),
        FIELD(equations, EquationsOptions, dotsOffsetY),
        FIELD(counting, CountingOptions, rowNum),
        FIELD(counting, CountingOptions, columnNum),
        FIELD(counting, CountingOptions, spacing),
        FIELD(counting, CountingOptions, startNum),
        FIELD(counting, CountingOptions, skip),
        FIELD(counting, CountingOptions, placeMatch),
        FIELD(sequence, SequenceOptions, blankLocation),
        FIELD(sequence, SequenceOptions, numChoices),
        FIELD(sequence, SequenceOptions, startNum),
        FIELD(sequence, SequenceOptions, skip),
        FIELD(sequence, SequenceOptions, skipMin),
        FIELD(sequence, SequenceOptions, skipMax),
        FIELD(sequence, SequenceOptions, placeMatch),
        FIELD(sequence, SequenceOptions, numItems),
        FIELD(sequence, SequenceOptions, itemsScale),
        FIELD(sequence, SequenceOptions, itemsSpacing),
        FIELD(sequence, SequenceOptions, growing),
        FIELD(sequence, SequenceOptions, falling),
        FIELD(sequence, SequenceOptions, patternLength),
        FIELD(sequence, SequenceOptions, doubled),
        FIELD(questions, QuestionsOptions, rule),
        FIELD(questions, QuestionsOptions, thing),
        FIELD(questions, QuestionsOptions, total),
        FIELD(questions, QuestionsOptions, numChoices),
        FIELD(questions, QuestionsOptions, scattered),
        FIELD(questions, QuestionsOptions, imageCount),
        FIELD(questions, QuestionsOptions, placeMatch),
        FIELD(questions, QuestionsOptions, showYellow),
        FIELD(questions, QuestionsOptions, showGreen),
        FIELD(questions, QuestionsOptions, startNum),
        FIELD(questions, QuestionsOptions, skip),
        FIELD(questions, QuestionsOptions, skipMin),
        FIELD(questions, QuestionsOptions, skipMax),
        FIELD(questions, QuestionsOptions, growing),
        FIELD(questions, QuestionsOptions, falling),
        FIELD(questions, QuestionsOptions, numAnswers),
        FIELD(questions, QuestionsOptions, rowSkip),
        FIELD(questions, QuestionsOptions, columnSkip),
        FIELD(questions, QuestionsOptions, sign),
        FIELD(questions, QuestionsOptions, numExtraChoices),
        FIELD(questions, QuestionsOptions, minSlotsNum),
        FIELD(questions, QuestionsOptions, maxSlotsNum),
        FIELD(questions, QuestionsOptions, randomOrder),
        FIELD(puzzle, PuzzleOptions, imageSet),
        {"puzzle.number", {setPuzzleNumber, ""}},
        FIELD(puzzle, PuzzleOptions, otherSlot),
        FIELD(puzzle, PuzzleOptions, slotColor),
        FIELD(puzzle, PuzzleOptions, slotAlpha),
        FIELD(puzzle, PuzzleOptions, bgSlot),
        FIELD(puzzle, PuzzleOptions, bgSlotColor),
        FIELD(puzzle, PuzzleOptions, bgSlotAlpha),
        FIELD(puzzle, PuzzleOptions, minRand),
        FIELD(puzzle, PuzzleOptions, maxRand),
        FIELD(puzzle, PuzzleOptions, incorrectChoices),
        FIELD(puzzle, PuzzleOptions, minSlotNum),
        FIELD(puzzle, PuzzleOptions, maxSlotNum),
    };
#undef FIELD
    return all;
}

}  // namespace

std::string setGameField(GameEntry& game, std::string_view field, const std::string& value) {
    const auto setter = setters().find(field);
    if (setter == setters().end()) return "no game has a field \"" + std::string(field) + "\"";
    double scale = 0;
    // Checked before anything is set, so a scale such as 0.1 leaves the game untouched. A text
    // that is no number passes here and is refused by the setter below.
    if ((field.ends_with(".scale") || field.ends_with(".itemsScale")) && read(value, scale) &&
        scale < kSmallestScale)
        return std::string(field) + " is at least 0.2, not \"" + value + "\"";
    switch (setter->second.set(game, value)) {
        case Outcome::Set: return "";
        case Outcome::NoSuchRecord:
            return "a " + std::string(wordOf(game.gameType)) + " game has no field \"" +
                   std::string(field) + "\"";
        case Outcome::NoSuchValue: break;
    }
    // A closed set is answered with its words, so the writer sees what could stand there; other
    // types get the general message.
    if (const std::string& words = setter->second.words; !words.empty())
        return std::string(field) + " is " + words + ", not \"" + value + "\"";
    return "\"" + value + "\" cannot be the value of " + std::string(field);
}

std::string faultOfField(std::string_view field, const std::string& value) {
    // With all optional records in place, no field can fail for want of its record. What remains
    // is an unknown name or a value that does not fit; whether a certain game has the field shows
    // only when setGameField is called on it.
    GameEntry game;  // that has every field
    game.matching.emplace();
    game.equations.emplace();
    game.counting.emplace();
    game.sequence.emplace();
    game.questions.emplace();
    game.puzzle.emplace();
    return setGameField(game, field, value);
}

}  // namespace ravoz
