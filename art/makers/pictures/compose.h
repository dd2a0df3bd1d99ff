// Turns a picture's layers into one SVG body on the picture's canvas.
#pragma once

#include <string>

#include "drawings.h"
#include "lettering.h"
#include "recipes.h"

class Composer {
public:
    Composer(const Recipes& recipes, Drawings& drawings, Typeface& typeface)
        : recipes_(recipes), drawings_(drawings), typeface_(typeface) {}

    std::string compose(const Picture& picture);

private:
    // Something drawn, and the box that is fitted into the room given to it.
    struct Piece {
        std::string svg;
        Box box;
    };
    // The fill and line of a shape, and the gradient that must stand before it.
    struct Paint {
        std::string before, attributes;
    };

    std::string whole(const Picture& picture);
    std::string layers(const std::vector<Layer>& layers, const Box& canvas);
    std::string layer(const Layer& layer, const Box& canvas);
    std::string put(const Layer& layer, const Piece& piece, const Box& canvas);
    std::string dress(const Layer& layer, std::string svg, const Box& canvas);
    std::string onto(const std::string& ground, const std::string& svg, const Box& canvas);
    std::string whitened(const std::string& svg, const Box& canvas);
    Paint paint(const Layer& layer, const std::string& fillOtherwise);
    std::string colour(const Layer& layer, const std::string& name);

    std::string card(const Layer& layer, const Box& canvas);
    std::string plain(const Layer& layer, const Box& canvas);
    std::string several(const Layer& layer, const Box& room);
    Piece turned(const Piece& piece, double degrees);
    Piece text(const Layer& layer);
    Piece thing(const Layer& layer, const std::string& name);
    Piece drawing(const Layer& layer, const Drawing& drawing);

    const Recipes& recipes_;
    Drawings& drawings_;
    Typeface& typeface_;
    int ids_ = 0;
    int depth_ = 0;
};
