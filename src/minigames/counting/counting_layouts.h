#pragma once

#include "app/game.h"
#include "content/tables/mini_game_tables.h"
#include "minigames/counting/counting_traits.h"
#include "minigames/counting/floater.h"
#include "rules/rng.h"

#include <span>
#include <vector>

namespace ravoz {

// Where the things of counting by touch, of the bubbles and of touch the number stand on the
// screen. Counts are 1 to 10.

// What is free below the question as it is written now, in a window of any shape. All layouts keep
// within it, so nothing gets lost when the window changes.
Rect freeRoom(const Game& game);

// In reading order.
std::vector<Pose> spotsToCount(int count, Size thing, Rect room, Rng& rng);

std::vector<Pose> containerSpots(int count, Size container, Rect room,
                                 const CountingTraits::Bubbles& traits);
// From the middle of them all.
std::vector<Pose> spotsInContainer(int count, const BubbleImageOption& thing);
std::vector<Pose> lineUpSpots(int count, const BubbleImageOption& thing, Rect room,
                              const CountingTraits::Bubbles& traits);

struct NumberLayout {
    std::vector<Pose> spots;
    std::vector<Vec2> places;  // that tell the hand's rows and columns
    Vec2 shift;                // that has brought them from the table's places to the middle
};
NumberLayout numberLayout(std::span<const int> shown, std::span<const ColorfulNumber> pictures,
                          Rect room, const CountingTraits::Numbers& traits);
// Where the found one of these numbers is shown alone.
Vec2 foundPlace(int number, const NumberLayout& layout, const CountingTraits::Numbers& traits);

Pose taughtSpot(const ColorfulNumber& picture, Rect room, Rng& rng);

}  // namespace ravoz
