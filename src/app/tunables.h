#pragma once

#include "engine/time.h"
#include "geometry/geometry.h"

#include <array>

// The numbers that give the game its rhythm. Speeds and steps are per frame.
namespace ravoz::tunables {

// How far floating things bob: range * sin(frame / 30).
inline constexpr double floatRangeArrow = 2.5, floatRangeBird = 10, floatRangeSun = 1.5,
                        floatRangeStar = 1, floatRangeVictoryStar = 5, floatRangeZ = 5,
                        floatRange = 5;
inline constexpr double rotationRange = 0.06, rotationRate = 40;

// The sleep letters over the hosts.
inline constexpr double floatSpeed = 0.5, scalingAmount = 0.003, alphaAmount = 0.004,
                        floatHeight = 100, initScale = 0.4;

// Cards.
inline constexpr Millis timeToFlip{50}, timeToShowAll{1500}, timeToShowWin{1000};
inline constexpr double shadowOffsetX = 3.1, shadowOffsetY = 4.75;

// Sticks.
inline constexpr double controllerSensitivity = 0.7;
inline constexpr Millis controllerAxisDelay{300};

inline constexpr std::array colorsTable{Colour::bytes(227, 6, 19),    Colour::bytes(18, 109, 181),
                                        Colour::bytes(134, 67, 143),  Colour::bytes(255, 129, 0),
                                        Colour::bytes(255, 167, 213), Colour::bytes(251, 224, 21)};

// The two colour schemes of the worlds' texts, and the grey of sleep letters and digits.
inline constexpr Colour kDarkText = Colour::bytes(5, 78, 124), kLightText{1, 1, 1, 1},
                        kDarkGrey = Colour::bytes(64, 64, 64);

}  // namespace ravoz::tunables
