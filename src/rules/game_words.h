#pragma once

#include <cstdint>
#include <string_view>

#include "rules/words.h"

// The closed sets of which a game's record is made, each with the words that content has for it.
namespace ravoz {

// How a number is drawn that a record leaves open. The last two are for steps.
enum class Drawn : std::uint8_t { Random, InRange, EachAnew };

constexpr std::string_view wordOf(Drawn drawn) {
    switch (drawn) {
        case Drawn::Random: return "random";
        case Drawn::InRange: return "randomRange";
        case Drawn::EachAnew: return "none";
    }
    return "";
}

// What is on the cards. Each game has some of these; `ShapeItems` are things of that shape.
enum class CardKind : std::uint8_t {
    Numbers,
    Dots,
    NumbersDots,  // numerals with dots
    Groups,
    Both,  // numbers and groups
    Fruit,
    NumbersOrFruit,
    Operations,
    Pictures,
    Shapes,
    ShapeItems,
    ShapesAndItems,
    Colors,
    ColorItems,
    ColorsAndItems,
};

constexpr std::string_view wordOf(CardKind kind) {
    using enum CardKind;
    switch (kind) {
        case Numbers: return "numbers";
        case Dots: return "dots";
        case NumbersDots: return "numbersDots";
        case Groups: return "groups";
        case Both: return "both";
        case Fruit: return "applesbananas";
        case NumbersOrFruit: return "random";
        case Operations: return "operations";
        case Pictures: return "items";
        case Shapes: return "shape";
        case ShapeItems: return "shapeItem";
        case ShapesAndItems: return "shapeItemAndShape";
        case Colors: return "color";
        case ColorItems: return "colorItem";
        case ColorsAndItems: return "colorItemAndColor";
    }
    return "";
}

// What the two cards of a pair show, in the words of a game's line.
enum class PairKind : std::uint8_t {
    NumbersToNumbers,
    NumbersToGroups,
    GroupsToGroups,
    NumbersToDots,
    DotsToDots,
    ShapeToShape,
    ShapeToShapeItem,
    ShapeItemToShapeItem,
    ColorToColor,
    ColorToColorItem,
    ColorItemToColorItem,
    ColorToWord,
    ColorItemToWord,
    Pictures,
    NumbersToEquations,
};

constexpr std::string_view wordOf(PairKind kind) {
    using enum PairKind;
    switch (kind) {
        case NumbersToNumbers: return "num=num";
        case NumbersToGroups: return "num=group";
        case GroupsToGroups: return "group=group";
        case NumbersToDots: return "num=dots";
        case DotsToDots: return "dots=dots";
        case ShapeToShape: return "shape=shape";
        case ShapeToShapeItem: return "shape=item";
        case ShapeItemToShapeItem: return "sitem=sitem";
        case ColorToColor: return "color=color";
        case ColorToColorItem: return "color=item";
        case ColorItemToColorItem: return "citem=citem";
        case ColorToWord: return "color=word";
        case ColorItemToWord: return "citem=word";
        case Pictures: return "pic=pic";
        case NumbersToEquations: return "sums=num";
    }
    return "";
}

// What a jigsaw shows, if not a number.
enum class JigsawOf : std::uint8_t { Objects, Colors, Shapes };

// What the right cards have in common, or the right one has before the others: the last, the most
// or the biggest is the greater one, the first, the fewest or the smallest the lesser.
enum class Rule : std::uint8_t { Even, Odd, Greater, Less };

constexpr std::string_view wordOf(Rule rule) {
    switch (rule) {
        case Rule::Even: return "even";
        case Rule::Odd: return "odd";
        case Rule::Greater: return "greater";
        case Rule::Less: return "less";
    }
    return "";
}

}  // namespace ravoz
