#pragma once

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <initializer_list>

namespace ravoz {

// Every game in which cards are picked to answer a question, to fill the gap of a row or to clear
// a grid.
enum class QuestionKind : std::uint8_t {
    HowMany,
    HowManyAre,
    HowManyMore,
    HowManyLess,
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
inline constexpr std::size_t kQuestionKindCount = std::size_t(QuestionKind::PickSide) + 1;

// A set of kinds.
class QuestionKinds {
public:
    QuestionKinds() = default;
    QuestionKinds(std::initializer_list<QuestionKind> kinds) {
        for (QuestionKind kind : kinds) kinds_.set(std::size_t(kind));
    }
    bool has(QuestionKind kind) const { return kinds_.test(std::size_t(kind)); }

private:
    std::bitset<kQuestionKindCount> kinds_;
};

}  // namespace ravoz
