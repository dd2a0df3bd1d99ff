// Where n equal things stand so that a child sees at a glance how many they are.
#pragma once

#include <vector>

#include "drawings.h"

struct Spot {
    double x = 0, y = 0;  // centre
    double w = 0, h = 0;  // room for one thing
};

// Things of this shape (width by height) in a box: 1 to 6 as on dice, more in even rows.
std::vector<Spot> arrange(int count, const Box& box, double aspect);

// Two rows of five, filled from the left, as in a ten-frame.
std::vector<Spot> tenFrame(int count, const Box& box);
