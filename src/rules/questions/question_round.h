#pragma once

#include <chrono>
#include <cstddef>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "geometry/geometry.h"
#include "rules/calculation.h"
#include "rules/face.h"
#include "rules/instruction.h"
#include "rules/lines.h"
#include "rules/question_traits.h"
#include "rules/questions/question_kind.h"
#include "rules/speech.h"

namespace ravoz {

// What stands on the message band above the cards, in content units from the middle of the group.

// Pictures to count.
struct Things {
    struct Thing {
        std::string image;
        Vec2 at;
        double scale = 1;
        bool crossedOut = false;
    };
    double size = 58;  // of a picture at scale 1
    std::vector<Thing> things;
    double height = size;  // where that is not its width too
};

// The picture whose twin is looked for.
struct Sample {
    PictureFace picture;
};

// Numbers and signs in one line, such as 12 _ 7 or 3 + 4 = 9 - 2.
struct SignRow {
    enum class Mark { Equals, Blank };
    using Piece = std::variant<int, Sign, Mark>;
    std::vector<Piece> row;
};

// A piece of the hundred chart: two rows of squares, one number hidden. It has no band.
struct NumberChart {
    std::vector<int> numbers;  // row by row
    std::size_t hidden = 0;
    std::size_t across() const { return numbers.size() / 2; }
};

struct Story {
    std::vector<std::string> lines;
};

// Numbers or pictures that follow a rule, one of them under a blank card.
struct ItemRow {
    struct Picture {
        std::string image;
        double width = 0, height = 0;  // at scale 1
    };
    struct Item {
        std::variant<int, Picture> shown;
        Speech speech;  // said when it is touched; empty: nothing
    };
    std::vector<Item> items;
    std::size_t blank = 0;
};

using Board = std::variant<std::monostate, Things, Sample, SignRow, NumberChart, Story, ItemRow>;

struct Choice {
    int value = 0;
    bool right = false;
    Face face;
    Speech speech;       // said when the card turns out right
    bool taken = false;  // found, or fallen after a wrong pick
};

enum class Pick {
    Ignored,  // the card is gone, or the round is won
    Wrong,
    Right,  // but there are more to be found
    Won,
};

// What happens to the right cards when the last one is found.
enum class Ending {
    Burst,       // they hop and burst into stars
    FlyToBlank,  // the card lands on the blank of the board
    ShowHidden,  // as Burst, and the hidden number of the chart appears
    WholeGrid,   // all cards of the grid hop and burst
};

// One question, number row or counting grid: what it shows and says, and what a pick means. The
// screen draws it and hands back picks; nobody else judges them.
struct QuestionRound {
    QuestionKind kind{};
    Lines lines;
    Instruction instruction;
    Board board;

    std::vector<Choice> choices;  // in the order in which they are laid
    std::size_t across = 0;       // cards in a line of a counting grid; 0: answer rows
    bool inOrder = false;         // counting grid: only the smallest number left is right

    // How it looks, settled by the pack and the kind.
    Ending ending = Ending::Burst;
    double cardScale = 1;         // of large cards, beside the record's scale
    std::optional<double> pitch;  // of large cards, from one to the next
    Pop pop;
    bool wrongStays = false;  // a wrong card stays and may be picked again; else it falls
    bool shadow = false;      // under a right card
    std::chrono::milliseconds winDelay{0};  // from the burst or landing to the win

    bool pickable(std::size_t card) const;
    // Judges the pick of `choices[card]`. After a wrong pick the card is `taken` if it falls.
    Pick pick(std::size_t card);

    // Whether the card is the next one, or one of those, that a right pick would take.
    bool isRight(std::size_t card) const;
    std::size_t left() const;  // right cards still to be found
};

}  // namespace ravoz
