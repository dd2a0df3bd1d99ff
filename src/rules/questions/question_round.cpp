/*
 * Judges picks: a card counts only while it is untaken and right cards are left, and a pick
 * changes nothing but its `taken` flag.
 */
#include "rules/questions/question_round.h"

#include <algorithm>

namespace ravoz {

bool QuestionRound::isRight(std::size_t card) const {
    const Choice& choice = choices.at(card);
    if (choice.taken || !choice.right) return false;
    // With 3, 5 and 7 left, only 3 is right; equal smallest cards are all right.
    return !inOrder || std::ranges::none_of(choices, [&](const Choice& other) {
        return !other.taken && other.value < choice.value;
    });
}

std::size_t QuestionRound::left() const {
    return std::size_t(std::ranges::count_if(
        choices, [](const Choice& choice) { return choice.right && !choice.taken; }));
}

bool QuestionRound::pickable(std::size_t card) const {
    return card < choices.size() && !choices[card].taken && left() > 0;
}

Pick QuestionRound::pick(std::size_t card) {
    if (!pickable(card)) return Pick::Ignored;
    // Asked before the card is marked, since a taken card is never right.
    const bool right = isRight(card);
    if (right || !wrongStays) choices[card].taken = true;
    if (!right) return Pick::Wrong;
    return left() == 0 ? Pick::Won : Pick::Right;
}

}  // namespace ravoz
