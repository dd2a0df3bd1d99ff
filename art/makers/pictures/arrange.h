// Where n equal things stand so that a child sees at a glance how many they are.
#pragma once

#include <vector>

#include "svg.h"

struct Spot {
    double x = 0, y = 0;  // centre
    double w = 0, h = 0;  // room for one thing
};

// Things of this shape (width by height) in a box: 1 to 6 as on dice, more in even rows. A thing is
// at most `each` wide, and its neighbours keep near.
std::vector<Spot> arrange(int count, const Box& box, double aspect, double each);

// The places of the dots on dice and dominoes, 1 to 9.
std::vector<Spot> dice(int count, const Box& box, double each);

// Two and two below each other, so that the odd one is left alone.
std::vector<Spot> pairs(int count, const Box& box, double aspect, double each);

// Two rows of five, filled from the left, as in a ten-frame.
std::vector<Spot> tenFrame(int count, const Box& box);

// Centred rows of up to five.
std::vector<Spot> rowsOfFive(int count, const Box& box);
