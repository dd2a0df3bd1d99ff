#pragma once

#include <optional>
#include <vector>

#include "geometry/geometry.h"
#include "rules/dealt.h"

namespace ravoz {

// Answer cards stand in one row of up to five, or in two rows, the longer one above.
struct AnswerRows {
    int upper = 0, lower = 0;

    explicit AnswerRows(int cards);
    // The row of card `index`, counted from 0: the upper row is dealt first.
    int rowOf(int index) const { return index < upper ? 0 : 1; }
};

// Why so many answer cards make no game: the rows hold ten.
std::optional<Unplayable> problemWithCards(int cards, int fewest);

inline constexpr double kAnswerPitch = 83.2;  // from card to card
inline constexpr double kAnswerRowPitch = 100;

// Where the cards stand, from the middle of all rows. `standing` has an entry for every dealt
// card; those that have left their row get no place, the others close up around its middle.
std::vector<std::optional<Vec2>> answerPlaces(const std::vector<bool>& standing,
                                              double pitch = kAnswerPitch,
                                              double rowPitch = kAnswerRowPitch);

}  // namespace ravoz
