#pragma once

#include "app/game.h"
#include "rules/equation.h"
#include "rules/round.h"

#include <memory>
#include <vector>

namespace ravoz {

// What stands above the cards, on the message band: things to count, an equation, a row with a gap,
// a story. What is drawn slides in. Its game owns it, or the level when the next game asks about
// the same things.
class BoardView {
public:
    BoardView(Game& game, const GameEntry& record);

    void draw(const Board& board);
    void draw(const Equation& equation);

    void fade(Millis time);

    // Where the right cards land, from left to right.
    const Node& blank(std::size_t number = 0) const { return *blanks_.at(number); }
    void fill(std::size_t number = 0) { blanks_.at(number)->alpha = 0; }

    void showHidden();  // the number that the chart has kept back

private:
    class Row;
    class Drawing;

    void enter();

    Game& game_;
    const EquationGroupOptions look_;
    const double height_;  // where the band lies
    Scope scope_;
    std::shared_ptr<Picture> band_;
    std::shared_ptr<Group> things_;
    std::vector<NodeRef> blanks_;
    NodeRef hidden_;
};

}  // namespace ravoz
