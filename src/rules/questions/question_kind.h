/*
 * Names the kinds of question games, gives each a word, and offers a small set type to ask whether
 * a kind belongs to a group. The number behind each kind is used as an index, here for the bits of
 * QuestionKinds and elsewhere for the memory of each kind, so the kinds have to run from 0 without
 * gaps.
 */
#pragma once

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "rules/words.h"

namespace ravoz {

// Every game in which cards are picked to answer a question, to fill the gap of a row or to clear
// a grid.
enum class QuestionKind : std::uint8_t {
    HowMany,
    HowManyAre,
    Apples,
    NumberIs,
    OneHas,
    ItemIs,
    Parity,
    Named,
    Same,
    DifferentHidden,
    DifferentCategory,
    Animal,
    WhichIs,
    Relation,
    SignMissing,
    TrueFalse,
    Sentence,
    SentenceCard,
    GridNumber,
    Story,
    Sum,
    Sequence,
    CountInOrder,
    PickParity,
    PickSide,
};

constexpr std::string_view wordOf(QuestionKind kind) {
    using enum QuestionKind;
    // There is no default, so that a compiler that warns about switches can point out a kind
    // without a word.
    switch (kind) {
        case HowMany: return "how many";
        case HowManyAre: return "how many are";
        case Apples: return "apples";
        case NumberIs: return "which number";
        case OneHas: return "more or fewer";
        case ItemIs: return "bigger or smaller";
        case Parity: return "even or odd";
        case Named: return "named";
        case Same: return "same";
        case DifferentHidden: return "odd look";
        case DifferentCategory: return "odd kind";
        case Animal: return "animal";
        case WhichIs: return "step";
        case Relation: return "greater, less or equal";
        case SignMissing: return "missing sign";
        case TrueFalse: return "true or false";
        case Sentence: return "sentence";
        case SentenceCard: return "sentence card";
        case GridNumber: return "chart";
        case Story: return "story";
        case Sum: return "sum";
        case Sequence: return "row";
        case CountInOrder: return "grid";
        case PickParity: return "all even or odd";
        case PickSide: return "all greater or less";
    }
    // Reached only by a value that is none of the kinds.
    return "";
}

// A set of kinds.
class QuestionKinds {
public:
    // An empty set: `has` is false for each kind.
    QuestionKinds() = default;
    QuestionKinds(std::initializer_list<QuestionKind> kinds) {
        // A kind listed twice sets the same bit again and changes nothing.
        for (QuestionKind kind : kinds) kinds_.set(std::size_t(kind));
    }
    bool has(QuestionKind kind) const { return kinds_.test(std::size_t(kind)); }

private:
    // One bit for each kind, at the position of its number.
    std::bitset<kCountOf<QuestionKind>> kinds_;
};

}  // namespace ravoz
