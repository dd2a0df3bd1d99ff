// SVG bodies on a drawing board: as a whole document, and where they paint.
#pragma once

#include <cairo.h>

#include <string>

struct Box {
    double x = 0, y = 0, w = 0, h = 0;
};

std::string svgDocument(const std::string& body, const Box& canvas, double w, double h);
void paintSvg(const std::string& document, cairo_t* cairo, double w, double h);

// The painted area of an SVG body on a board of this size.
Box inkOf(const std::string& body, const Box& canvas);

// Whether an SVG body paints this point of its board.
bool covers(const std::string& body, const Box& canvas, double x, double y);
