#pragma once

#include <vector>

#include "geometry/geometry.h"
#include "rules/calculation.h"

namespace ravoz {

// A digit on a card: a picture of 50 by 50, tinted dark grey and scaled.
struct DigitPlace {
    int digit = 0;
    Vec2 at;
};

// The digits of a number, in one line around the middle of its card.
struct NumberCardGeometry {
    double digitScale = 1;
    std::vector<DigitPlace> digits;
};

// For 0 to 9999.
NumberCardGeometry numberCardGeometry(int value);

// A calculation written in two lines, the second number under the ones of the first, the sign
// before it. The numbers have three digits at most.
struct StackedCalculation {
    static constexpr double kDigitScale = 0.55, kSignScale = 0.6;
    std::vector<DigitPlace> digits;
    Vec2 sign;
    double zoom = 1;  // of it all: less where it would fill its card from edge to edge
};
StackedCalculation stackedCalculation(const Calculation& calculation);

}  // namespace ravoz
