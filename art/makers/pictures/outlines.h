// Takes an SVG path element apart into the separate shapes that it paints.
#pragma once

#include <string>
#include <vector>

#include "svg.h"

// One element a shape; holes stay with the shape around them. Other elements come back as they are.
std::vector<std::string> separateShapes(const std::string& element, const Box& canvas);
