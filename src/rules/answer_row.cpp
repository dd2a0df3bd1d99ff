/*
 * Splits answer cards into rows and centres those still standing.
 */
#include "rules/answer_row.h"

#include <array>
#include <string>

namespace ravoz {

// An odd card goes to the upper row: 7 gives 4 and 3. `upper` is declared first, so it is set when
// `lower` uses it.
AnswerRows::AnswerRows(int cards)
    : upper(cards <= 5 ? cards : (cards + 1) / 2), lower(cards - upper) {}

std::optional<Unplayable> problemWithCards(int cards, int fewest) {
    if (cards >= fewest && cards <= 10) return std::nullopt;
    return Unplayable{std::to_string(cards) + " answer cards, but this game has " +
                      std::to_string(fewest) + " to 10"};
}

std::vector<std::optional<Vec2>> answerPlaces(const std::vector<bool>& standing, double pitch,
                                              double rowPitch) {
    const AnswerRows rows(static_cast<int>(standing.size()));
    std::array<int, 2> left{};  // cards still in each row
    for (int i = 0; i < std::ssize(standing); ++i) left[rows.rowOf(i)] += standing[i];

    std::vector<std::optional<Vec2>> places(standing.size());
    std::array<int, 2> placed{};
    for (int i = 0; i < std::ssize(standing); ++i) {
        if (!standing[i]) continue;
        const int row = rows.rowOf(i);
        // With three cards left in a row, they stand at -1, 0 and 1 times the pitch.
        const double x = (placed[row]++ - (left[row] - 1) / 2.0) * pitch;
        // Depends on the cards dealt, so a row keeps its height when the other empties.
        const double y = rows.lower == 0 ? 0 : (row - 0.5) * rowPitch;
        places[i] = Vec2{x, y};
    }
    return places;
}

}  // namespace ravoz
