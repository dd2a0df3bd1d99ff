/*
 * Writes a picture as SVG text by walking its layers in order, later ones painting over earlier
 * ones. A layer's kind decides who draws it; most kinds yield a piece with a box of its own, which
 * is scaled into the canvas and then given its effects. A named thing can itself be a picture, so
 * the walk can come back to its own start, and a depth counter ends circles. A second counter
 * numbers the ids of gradients, filters and masks through the whole walk, so it must be reset only
 * at the outermost call. Mistakes found in a recipe here are thrown as RecipeError with the
 * layer's place.
 */
#include "compose.h"

#include <algorithm>
#include <cmath>
#include <regex>

#include "arrange.h"
#include "hosts.h"
#include "text.h"

namespace {

// Empty pieces are kept, and an empty text gives one empty piece, so callers may read [0] without
// a check. "a," gives "a" and "", which is why the loop still runs when `from` equals the size.
std::vector<std::string> commas(const std::string& text) {
    std::vector<std::string> result;
    for (std::size_t from = 0; from <= text.size();) {
        auto comma = std::min(text.find(',', from), text.size());
        result.push_back(text.substr(from, comma - from));
        from = comma + 1;
    }
    return result;
}

// `by` is taken from each side, so width and height lose twice as much.
Box shrink(const Box& box, double by) {
    return {box.x + by, box.y + by, box.w - 2 * by, box.h - 2 * by};
}

// `paint` is a run of finished attributes that brings its own leading space.
std::string roundRect(const Box& b, double round, const std::string& paint) {
    return "<rect x=\"" + num(b.x) + "\" y=\"" + num(b.y) + "\" width=\"" + num(b.w) +
           "\" height=\"" + num(b.h) + "\" rx=\"" + num(round) + "\"" + paint + "/>";
}

// Room for all that reaches over the canvas, as the attributes of a filter or a mask.
std::string around(const Box& canvas) {
    // A canvas of 100 by 80 at 0,0 gets a region from -50,-50 that is 200 by 180. What lies
    // outside the region is cut off, so shadows and blurs must end within these 50 units.
    return " x=\"" + num(canvas.x - 50) + "\" y=\"" + num(canvas.y - 50) + "\" width=\"" +
           num(canvas.w + 100) + "\" height=\"" + num(canvas.h + 100) + "\"";
}

// Filter steps that move every edge of a silhouette outwards, those of its holes too, and keep it
// round: it is blurred, and cut anew where the blur has the strength that it has so far from an
// edge.
std::string growing(double by) {
    constexpr double strengthThere = 0.159, fallThere = 0.242;  // one deviation from the edge
    constexpr double softness = 0.8;                            // of the new edge, in units
    // After a blur of |by|, the strength near the new edge falls by 0.242 / |by| per unit. This
    // slope makes it fall from 1 to 0 within 0.8 units; for by = 2 it is about 10.3.
    double slope = std::abs(by) / (fallThere * softness);
    // Outside the old edge the blur is weak, inside it is strong, so a negative `by` cuts at 0.841
    // and the silhouette shrinks.
    double edge = by > 0 ? strengthThere : 1 - strengthThere;
    // The intercept gives exactly one half at the new edge: for by = 2 it is about 0.5 - 10.3 *
    // 0.159 = -1.14. The result is a silhouette without the colours of the source.
    return "<feGaussianBlur in=\"SourceAlpha\" stdDeviation=\"" + num(std::abs(by)) +
           "\"/><feComponentTransfer><feFuncA type=\"linear\" slope=\"" + num(slope) +
           "\" intercept=\"" + num(0.5 - slope * edge) + "\"/></feComponentTransfer>";
}

// The parts that "parts=1,3-5,6.2" or "without=eyes" names.
std::vector<bool> chosen(const Layer& layer, const std::string& list, const Drawing& drawing) {
    // One flag for each of the drawing's parts, in the same order.
    std::vector<bool> result(drawing.parts.size(), false);
    // The first group holds an optional part number with its dot, so "6.2-4" means 6.2, 6.3 and
    // 6.4.
    static const std::regex range("((?:[0-9]+\\.)?)([0-9]+)-([0-9]+)");
    // A word takes the part of that name, all shapes below it, or the parts with that id. The
    // added dot makes "3" take "3.1" but not "31".
    auto choose = [&](const std::string& word) {
        bool any = false;
        for (std::size_t i = 0; i < result.size(); ++i)
            if (drawing.names[i] == word || drawing.names[i].rfind(word + ".", 0) == 0 ||
                drawing.ids[i] == word)
                any = result[i] = true;
        if (!any)
            throw RecipeError(layer.place, layer.kind + " has no part " + word +
                                               "; see make-pictures --parts " + layer.kind);
    };
    for (auto& word : commas(list)) {
        std::smatch match;
        // The whole word must be a range of numbers; an id with a hyphen in it is looked up as it
        // stands.
        if (!std::regex_match(word, match, range))
            choose(word);
        else
            for (int n = std::stoi(match[2]); n <= std::stoi(match[3]); ++n)
                choose(match[1].str() + std::to_string(n));
    }
    return result;
}

}  // namespace

std::string Composer::compose(const Picture& picture) {
    // Starting again at 0 gives the same text for the same picture. Nested pictures go through
    // `whole`, since a reset halfway would give ids out twice.
    ids_ = 0;
    return whole(picture);
}

std::string Composer::whole(const Picture& picture) {
    Box canvas{0, 0, picture.size.w, picture.size.h};
    auto svg = layers(picture.layers, canvas);
    // Whitening comes last and turns all layers into one white silhouette.
    return picture.white ? whitened(svg, canvas) : svg;
}

std::string Composer::layers(const std::vector<Layer>& list, const Box& canvas) {
    std::string svg;
    // An "onto" layer sees only what was painted before it, so its place in the list matters; as
    // the first layer it has no ground and does not show. The ground is written a second time,
    // inside the mask.
    for (auto& one : list)
        svg += one.says("onto") ? onto(svg, layer(one, canvas), canvas) : layer(one, canvas);
    return svg;
}

// What is left of `svg` where `ground` has painted.
std::string Composer::onto(const std::string& ground, const std::string& svg, const Box& canvas) {
    // A mask lets through by brightness as well as by opacity. The ground is made white first, so
    // that dark ground shows the layer as fully as light ground does.
    auto id = "m" + std::to_string(++ids_);
    return "<mask id=\"" + id + "\" maskUnits=\"userSpaceOnUse\"" + around(canvas) + ">" +
           whitened(ground, canvas) + "</mask><g mask=\"url(#" + id + ")\">" + svg + "</g>";
}

std::string Composer::whitened(const std::string& svg, const Box& canvas) {
    // A made-up layer with nothing but a tint, so `dress` adds no other effect.
    Layer white;
    white.options["tint"] = "#ffffff";
    return dress(white, svg, canvas);
}

// A colour by its name in the recipes, or as #rrggbb.
std::string Composer::colour(const Layer& layer, const std::string& name) {
    // Names in the recipes come first. Otherwise "none" and hex colours of three or six digits
    // pass unchanged, and everything else is an error.
    if (auto found = recipes_.colours.find(name); found != recipes_.colours.end())
        return found->second;
    static const std::regex hex("#([0-9a-fA-F]{3}|[0-9a-fA-F]{6})");
    if (name == "none" || std::regex_match(name, hex)) return name;
    throw RecipeError(layer.place, "there is no colour called " + name);
}

// fill=COLOUR or fill=TOP,BOTTOM and line=COLOUR,WIDTH as SVG attributes.
Composer::Paint Composer::paint(const Layer& layer, const std::string& fillOtherwise) {
    auto fill = commas(layer.get("fill", fillOtherwise));
    std::string attributes, before;
    // Exactly two colours make a gradient from the shape's top to its bottom; with any other
    // number the first colour fills the shape. The gradient is returned apart, because it is an
    // element and cannot stand among the attributes.
    if (fill.size() == 2) {
        auto id = "f" + std::to_string(++ids_);
        attributes = " fill=\"url(#" + id + ")\"";
        before = "<linearGradient id=\"" + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" +
                 colour(layer, fill[0]) + "\"/><stop offset=\"1\" stop-color=\"" +
                 colour(layer, fill[1]) + "\"/></linearGradient>";
    } else {
        attributes = " fill=\"" + colour(layer, fill[0]) + "\"";
    }
    if (layer.has("line")) {
        // The width is 1 if only a colour is given. dash= counts only together with line=.
        auto line = commas(layer.get("line"));
        attributes += " stroke=\"" + colour(layer, line[0]) + "\" stroke-width=\"" +
                      (line.size() > 1 ? line[1] : "1") +
                      "\" stroke-linecap=\"round\" stroke-linejoin=\"round\"";
        if (layer.has("dash")) attributes += " stroke-dasharray=\"" + layer.get("dash") + "\"";
    }
    return {before, attributes};
}

// The built-in kinds are tried before the names of things. `card` and `several` fill their room
// themselves and only need `dress`, `plain` dresses its own shape, and the others go through
// `put`.
std::string Composer::layer(const Layer& layer, const Box& canvas) {
    const auto& kind = layer.kind;
    if (kind == "card") return dress(layer, card(layer, canvas), canvas);
    if (kind == "box" || kind == "oval" || kind == "path") return plain(layer, canvas);
    if (kind == "text") return put(layer, text(layer), canvas);
    if (kind == "group") {
        // Without a size the group's layers use the units of the canvas. With "100x50" they draw
        // in a canvas of their own from 0,0 to 100,50, which `put` then scales.
        Box inner = canvas;
        if (!layer.words.empty()) {
            inner = {0, 0, 0, 0};
            if (std::sscanf(layer.words[0].c_str(), "%lfx%lf", &inner.w, &inner.h) != 2)
                throw RecipeError(layer.place, "write: group WIDTHxHEIGHT");
        }
        return put(layer, {layers(layer.inside, inner), inner}, canvas);
    }
    if (kind == "several") {
        if (layer.words.empty()) throw RecipeError(layer.place, "write: several THING count=N");
        auto size = layer.numbers("size"), at = layer.numbers("at");
        Box room = canvas;
        // A single number in size= serves for both width and height.
        if (!size.empty()) room = {0, 0, size[0], size.back()};
        // at= is the middle of the room. Alone it moves a room as large as the canvas; size= alone
        // leaves the room in the canvas's middle.
        if (at.size() == 2) {
            room.x = at[0] - room.w / 2;
            room.y = at[1] - room.h / 2;
        } else if (!size.empty()) {
            room.x = canvas.x + (canvas.w - room.w) / 2;
            room.y = canvas.y + (canvas.h - room.h) / 2;
        }
        // Effects are laid on the whole set once, while rotate= and flip have already been applied
        // to each thing.
        return dress(layer, several(layer, room), canvas);
    }
    return put(layer, thing(layer, kind), canvas);
}

// Scales a piece into its room (size=, else the whole canvas) around at=, and turns it there.
std::string Composer::put(const Layer& layer, const Piece& piece, const Box& canvas) {
    auto size = layer.numbers("size"), at = layer.numbers("at");
    double margin = layer.number("margin", 0);
    // The margin counts only when the canvas is the room; a given size is taken as it is.
    double w = size.empty() ? canvas.w - 2 * margin : size[0],
           h = size.empty() ? canvas.h - 2 * margin : size.back();
    double cx = at.size() == 2 ? at[0] : canvas.x + canvas.w / 2,
           cy = at.size() == 2 ? at[1] : canvas.y + canvas.h / 2;
    // A piece of 32 by 32 in a canvas of 100 by 80 could grow 3.125 times in width and 2.5 in
    // height; the smaller factor is used for both, so it becomes 80 by 80. The piece's box must
    // not be empty, as it divides here.
    double sx = w / piece.box.w, sy = h / piece.box.h;
    if (layer.get("fit") != "stretch") sx = sy = std::min(sx, sy);
    // Words with a letter size of their own only shrink, and only into a given room.
    if (layer.has("font")) sx = sy = size.empty() ? 1 : std::min(1.0, sx);
    // scale= is read last and overrules the fitted size and the letter size.
    if (layer.has("scale")) sx = sy = layer.number("scale", 1);
    // align= pushes the piece to an edge of its room.
    auto align = layer.get("align");
    // This needs the final scale. The 80 wide piece in a room of 100 has 20 to spare, so left
    // moves its middle by 10. Words such as "left" and "top" can stand together in one align=.
    if (align.find("left") != std::string::npos) cx -= (w - sx * piece.box.w) / 2;
    if (align.find("right") != std::string::npos) cx += (w - sx * piece.box.w) / 2;
    if (align.find("top") != std::string::npos) cy -= (h - sy * piece.box.h) / 2;
    if (align.find("bottom") != std::string::npos) cy += (h - sy * piece.box.h) / 2;
    // The shift comes on top of the alignment, in units of the canvas.
    if (auto shift = layer.numbers("shift"); shift.size() == 2) {
        cx += shift[0];
        cy += shift[1];
    }
    // SVG applies such a list from its end: the piece's middle goes to the origin, is scaled and
    // mirrored there, then turned, and last moved to its place. In another order it would swing
    // around a distant point.
    std::string transform = "translate(" + num(cx) + " " + num(cy) + ")";
    if (layer.has("rotate")) transform += " rotate(" + num(layer.number("rotate", 0)) + ")";
    bool flip = layer.says("flip");
    // A negative width factor mirrors the piece about its own middle, so its place does not
    // change.
    transform += " scale(" + num(flip ? -sx : sx) + " " + num(sy) + ")";
    transform += " translate(" + num(-piece.box.x - piece.box.w / 2) + " " +
                 num(-piece.box.y - piece.box.h / 2) + ")";
    return dress(layer, "<g transform=\"" + transform + "\">" + piece.svg + "</g>", canvas);
}

// grow=, tint=, blur=, shadow= and opacity= of a finished layer.
std::string Composer::dress(const Layer& layer, std::string svg, const Box& canvas) {
    // Each effect wraps the result of those before it, so the order is part of the look: the tint
    // colours the grown silhouette, the blur softens it, and the shadow follows that shape.
    // Without such options the layer comes back unchanged.
    auto region =
        " filterUnits=\"userSpaceOnUse\" color-interpolation-filters=\"sRGB\"" + around(canvas);
    if (double by = layer.number("grow", 0); by != 0) {
        // Growing leaves only a silhouette, so a colour has to come from the tint.
        if (!layer.has("tint")) throw RecipeError(layer.place, "grow= wants a tint=");
        auto id = "g" + std::to_string(++ids_);
        svg = "<filter id=\"" + id + "\"" + region + ">" + growing(by) +
              "</filter><g filter=\"url(#" + id + ")\">" + svg + "</g>";
    }
    // The flood of colour is kept only where the layer has painted, so all its own colours give
    // way to one.
    if (layer.has("tint")) {
        auto id = "t" + std::to_string(++ids_);
        svg = "<filter id=\"" + id + "\"" + region + "><feFlood flood-color=\"" +
              colour(layer, layer.get("tint")) +
              "\"/><feComposite operator=\"in\" in2=\"SourceAlpha\"/></filter><g filter=\"url(#" +
              id + ")\">" + svg + "</g>";
    }
    if (layer.has("blur")) {
        auto id = "b" + std::to_string(++ids_);
        svg = "<filter id=\"" + id + "\"" + region + "><feGaussianBlur stdDeviation=\"" +
              num(layer.number("blur", 0)) + "\"/></filter><g filter=\"url(#" + id + ")\">" + svg +
              "</g>";
    }
    if (layer.has("shadow")) {
        auto s = layer.numbers("shadow");
        if (s.size() < 2)
            throw RecipeError(layer.place, "write: shadow=RIGHT,DOWN or shadow=RIGHT,DOWN,BLUR");
        auto id = "s" + std::to_string(++ids_);
        // Without a blur an offset of zero just names the silhouette "a", so the steps after it
        // are the same in both cases. The moved silhouette is then filled with the shadow's colour
        // and merged below the layer.
        svg = "<filter id=\"" + id + "\"" + region + ">" +
              (s.size() > 2 ? "<feGaussianBlur in=\"SourceAlpha\" stdDeviation=\"" + num(s[2]) +
                                  "\" result=\"a\"/>"
                            : "<feOffset in=\"SourceAlpha\" result=\"a\"/>") +
              "<feOffset in=\"a\" dx=\"" + num(s[0]) + "\" dy=\"" + num(s[1]) +
              "\" result=\"b\"/><feFlood flood-color=\"#054e7c\" flood-opacity=\"" +
              num(layer.number("shade", 0.18)) +
              "\"/><feComposite operator=\"in\" in2=\"b\" result=\"c\"/><feMerge><feMergeNode "
              "in=\"c\"/><feMergeNode "
              "in=\"SourceGraphic\"/></feMerge></filter><g filter=\"url(#" +
              id + ")\">" + svg + "</g>";
    }
    // Opacity comes last and on a group, so the layer fades together with its shadow and
    // overlapping parts do not shine through each other.
    if (layer.has("opacity"))
        svg = "<g opacity=\"" + num(layer.number("opacity", 1)) + "\">" + svg + "</g>";
    return svg;
}

// box, oval and path: shapes in the canvas's own units.
std::string Composer::plain(const Layer& layer, const Box& canvas) {
    // A path with a line is left unfilled unless fill= says otherwise; other shapes start out
    // white.
    auto [before, attributes] =
        paint(layer, layer.kind == "path" && layer.has("line") ? "none" : "#ffffff");
    std::string svg;
    // A path keeps the coordinates it is written in, so it turns about the middle of the canvas; a
    // box or oval turns about its own middle.
    double turnX = canvas.x + canvas.w / 2, turnY = canvas.y + canvas.h / 2;
    if (layer.kind == "path") {
        if (layer.words.empty()) throw RecipeError(layer.place, "write: path \"M0 0 L10 10\"");
        svg = "<path d=\"" + layer.words[0] + "\"" + attributes + "/>";
    } else {
        auto size = layer.numbers("size"), at = layer.numbers("at");
        // The added ",1" supplies a missing width: "red" becomes "red,1" and gives 1, while
        // "red,3" becomes "red,3,1" and still gives 3.
        double line = layer.has("line") ? std::stod(commas(layer.get("line") + ",1")[1]) : 0;
        double margin = layer.number("margin", 0);
        // Half of a line lies outside its shape. On a canvas 100 wide with a line of 4 the shape
        // is 96 wide, and the line ends at the canvas's edge. With size= the line comes on top of
        // the given size.
        Box box =
            size.empty() ? shrink(canvas, margin + line / 2) : Box{0, 0, size[0], size.back()};
        if (at.size() == 2) {
            turnX = at[0];
            turnY = at[1];
        }
        box.x = turnX - box.w / 2;
        box.y = turnY - box.h / 2;
        if (layer.kind == "box")
            svg = roundRect(box, layer.number("round", 0), attributes);
        else
            svg = "<ellipse cx=\"" + num(turnX) + "\" cy=\"" + num(turnY) + "\" rx=\"" +
                  num(box.w / 2) + "\" ry=\"" + num(box.h / 2) + "\"" + attributes + "/>";
    }
    // Turned before it is dressed, so a shadow falls the same way whatever the angle.
    if (layer.has("rotate"))
        svg = "<g transform=\"rotate(" + num(layer.number("rotate", 0)) + " " + num(turnX) + " " +
              num(turnY) + ")\">" + svg + "</g>";
    return dress(layer, before + svg, canvas);
}

// A warm card face in the middle of the canvas, its soft shadow in the rim around it, things or
// layers on it.
std::string Composer::card(const Layer& layer, const Box& canvas) {
    // The shorter side decides, so a canvas of 158 by 200 has a unit of 2 and all rims double.
    double unit = std::min(canvas.w, canvas.h) / 79;  // measures below are those of a card 79 wide
    // The rim and the shadow are alike on both sides: the game also shows cards mirrored.
    Box face{canvas.x + 1.2 * unit, canvas.y + 1.8 * unit, canvas.w - 2.4 * unit,
             canvas.h - 3.6 * unit};
    // It starts 1.8 units below the face and is as high, so it ends exactly at the canvas's lower
    // edge; at the sides it shows 0.8 units.
    Box under{canvas.x + 0.4 * unit, face.y + 1.8 * unit, canvas.w - 0.8 * unit, face.h};
    std::string svg =
        roundRect(under, 10 * unit,
                  " fill=\"#054e7c\" fill-opacity=\"" + num(layer.number("shade", 0.18)) + "\"");
    svg += roundRect(face, 9.5 * unit, " fill=\"#ffffff\"");
    svg += roundRect(shrink(face, 3 * unit), 7 * unit,
                     " fill=\"" + colour(layer, layer.get("face", "#fffdf6")) + "\" stroke=\"" +
                         colour(layer, layer.get("frame", "#ffe1a8")) + "\" stroke-width=\"" +
                         num(1.6 * unit) + "\"");
    // margin= is in card units here, unlike in `put`, so it grows with the card.
    Box room = shrink(face, layer.number("margin", 9) * unit);
    // The things named on the card lie below its inner layers, and both use the same room.
    if (!layer.words.empty()) svg += several(layer, room);
    return svg + layers(layer.inside, room);
}

std::string Composer::several(const Layer& layer, const Box& room) {
    int count = int(layer.number("count", 1));
    if (count < 1 || count > 100) throw RecipeError(layer.place, "count= wants 1 to 100");
    // A layer for one single thing takes over only what changes the drawing itself. The place,
    // size and effects of the outer layer are left out, or they would be applied to every thing
    // again.
    Layer one;
    one.kind = layer.words[0];
    one.place = layer.place;
    for (auto* option : {"parts", "without", "recolour", "view"})
        if (layer.has(option)) one.options[option] = layer.get(option);
    if (layer.says("flip")) one.words.push_back("flip");
    // Drawn once and turned before the places are worked out, so that the layout uses the shape of
    // the turned thing.
    auto piece = turned(thing(one, one.kind), layer.number("rotate", 0));
    auto order = layer.get("order", "group");
    std::vector<Spot> spots;
    if (order == "frame")
        spots = tenFrame(count, room);
    else if (order == "rows")
        spots = rowsOfFive(count, room);
    else if (order == "pairs")
        spots = pairs(count, room, piece.box.w / piece.box.h, layer.number("each", 1e6));
    else if (order == "dice" && count < 10)
        spots = dice(count, room, layer.number("each", room.w / 3));
    else if (order == "group" || order == "dice")
        spots = arrange(count, room, piece.box.w / piece.box.h, layer.number("each", 1e6));
    else
        throw RecipeError(layer.place, "order= is group, dice, frame, pairs or rows");
    // The share of its place that a thing may fill: a place 50 wide gives 44, and the rest is the
    // gap to its neighbours.
    double filled = layer.number("filled", count == 1 ? 0.94 : 0.88);
    std::string svg;
    for (auto& spot : spots) {
        // `one` is used again for each place, with both options overwritten. They are in the
        // room's units, and `put` keeps the thing's proportions within them.
        one.options["at"] = num(spot.x) + "," + num(spot.y);
        one.options["size"] = num(spot.w * filled) + "," + num(spot.h * filled);
        svg += put(one, piece, room);
    }
    return svg;
}

// The piece turned, in the box that it then needs.
Composer::Piece Composer::turned(const Piece& piece, double degrees) {
    if (degrees == 0) return piece;
    double turn = degrees * 3.14159265358979 / 180;
    // Absolute values make the sum right for every angle. A piece of 40 by 20 turned by 30 degrees
    // needs about 44.6 by 37.3; the middle stays where it was.
    double c = std::abs(std::cos(turn)), s = std::abs(std::sin(turn));
    double cx = piece.box.x + piece.box.w / 2, cy = piece.box.y + piece.box.h / 2;
    double w = piece.box.w * c + piece.box.h * s, h = piece.box.w * s + piece.box.h * c;
    return {"<g transform=\"rotate(" + num(degrees) + " " + num(cx) + " " + num(cy) + ")\">" +
                piece.svg + "</g>",
            {cx - w / 2, cy - h / 2, w, h}};
}

Composer::Piece Composer::text(const Layer& layer) {
    if (layer.words.empty()) throw RecipeError(layer.place, "write: text \"words\"");
    auto& letters = typeface_.set(layer.words[0], int(layer.number("weight", 700)));
    std::string d = " d=\"" + letters.path + "\"", svg;
    // outline=COLOUR,WIDTH lies behind the letters; the width is in hundredths of the letter size.
    if (layer.has("outline")) {
        auto outline = commas(layer.get("outline"));
        // The line is centred on the edge of the letters and their fill is painted over it, so
        // only the outer half shows: a width of 10 shows 5.
        svg += "<path" + d + " fill=\"" + colour(layer, outline[0]) + "\" stroke=\"" +
               colour(layer, outline[0]) + "\" stroke-width=\"" +
               (outline.size() > 1 ? outline[1] : "10") + "\" stroke-linejoin=\"round\"/>";
    }
    svg += "<path" + d + " fill=\"" + colour(layer, layer.get("fill", "#403f54")) + "\"/>";
    auto box = layer.says("ink") ? letters.ink : letters.box;
    // font=N fixes the letter size; otherwise the words grow into their room.
    if (layer.has("font")) {
        // font=50 halves the letters. The box must shrink with them, since `put` then keeps the
        // scale at 1 and places the words by this box.
        double scale = layer.number("font", 100) / 100;
        svg = "<g transform=\"scale(" + num(scale) + ")\">" + svg + "</g>";
        box = {box.x * scale, box.y * scale, box.w * scale, box.h * scale};
    }
    return {svg, box};
}

// A thing of the recipes, an SVG file of ours, a drawing of the icon set, or else a finished
// picture: pictures come last, since the card "fish" is made from the drawing "fish".
Composer::Piece Composer::thing(const Layer& layer, const std::string& name) {
    auto* picture = recipes_.find(name);
    // A picture without `file` is composed at once, even if a drawing has the same name. With
    // `file`, our own drawings and the icons are tried first, and the picture is used only if
    // neither is found.
    if (!picture || picture->file) {
        if (auto* own = recipes_.drawing(name, layer.place)) {
            if (own->parent_path().filename() != "hosts")
                return drawing(layer, drawings_.file(*own));
            // Figures from the folder "hosts" are built by `hostFigure`, so the options for parts
            // and colours do not reach them. Their box is measured in a window from -200 to 200.
            auto host = hostFigure(*own, layer.says("whole"), layer.says("asleep"));
            return {host, inkOf(host, {-200, -200, 400, 400})};
        }
        if (auto* icon = drawings_.icon(name)) return drawing(layer, *icon);
    }
    if (!picture)
        throw RecipeError(layer.place, "there is no thing, drawing or rule called " + name);
    // A thing that contains itself would never end, so nesting stops here. `whole` is called
    // rather than `compose`, to let the ids count on.
    if (depth_ > 12) throw RecipeError(layer.place, name + " is made of itself");
    ++depth_;
    Box canvas{0, 0, picture->size.w, picture->size.h};
    auto svg = whole(*picture);
    --depth_;
    return {svg, canvas};
}

Composer::Piece Composer::drawing(const Layer& layer, const Drawing& coarse) {
    // Finds a dotted number at the start of a list or after a comma or hyphen, as in "1,6.2". Only
    // then is the drawing cut into single shapes; "6" still takes all shapes of part 6.
    static const std::regex shape("(^|[,-])[0-9]+\\.[0-9]");
    bool fine = false;
    for (auto* option : {"parts", "without", "recolour"})
        fine = fine || std::regex_search(layer.get(option), shape);
    auto& drawing = fine ? drawings_.apart(coarse) : coarse;
    std::vector<bool> shown(drawing.parts.size(), true);
    if (layer.has("parts")) shown = chosen(layer, layer.get("parts"), drawing);
    // Taken away after parts= has chosen: parts=1-5 with without=3 leaves 1, 2, 4 and 5.
    if (layer.has("without")) {
        auto left = chosen(layer, layer.get("without"), drawing);
        for (std::size_t i = 0; i < shown.size(); ++i) shown[i] = shown[i] && !left[i];
    }
    std::string svg = drawing.before;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        if (!shown[i]) continue;
        // A copy, because the drawing is kept and used again by other layers.
        auto part = drawing.parts[i];
        // recolour=#old:new for a colour, recolour=3:new for one part.
        if (layer.has("recolour"))
            for (auto& change : commas(layer.get("recolour"))) {
                // Changes run one after the other on the same part, so #a:#b followed by #b:#c
                // turns the first colour into the third.
                auto colon = change.find(':');
                if (colon == std::string::npos)
                    throw RecipeError(layer.place,
                                      "write: recolour=#old:#new or recolour=PART:#new");
                auto from = change.substr(0, colon), to = colour(layer, change.substr(colon + 1));
                // A part that is only an outline has its colour in its stroke.
                static const std::regex painted("(fill|stroke)=\"#[0-9a-fA-F]+\"");
                // The quotes make the whole value count: "#fff" does not touch "#ffffff". In the
                // branch for a part all its hex fills and strokes change, while "none" and
                // gradients stay.
                if (from[0] == '#')
                    replaceAll(part, "\"" + from + "\"", "\"" + to + "\"");
                else if (from == drawing.names[i] || drawing.names[i].rfind(from + ".", 0) == 0 ||
                         from == drawing.ids[i])
                    part = std::regex_replace(part, painted, "$1=\"" + to + "\"");
            }
        svg += part;
    }
    // The box is that of the whole drawing, so layers taken from one drawing lie exactly on each
    // other.
    auto box = drawing.ink;
    // With "grid" the box is the full canvas, empty rim included, so drawings on equal canvases
    // keep their sizes to each other. view= overrules both boxes.
    if (std::find(layer.words.begin(), layer.words.end(), "grid") != layer.words.end())
        box = drawing.canvas;
    if (auto part = layer.numbers("view"); part.size() == 4)
        box = {part[0], part[1], part[2], part[3]};
    return {svg + drawing.after, box};
}
