#pragma once

#include "play/level_stage.h"
#include "rules/equations/equation.h"
#include "rules/questions/question_round.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz {

// What stands above the cards, on the message band: things to count, an equation, a row with a gap,
// a story. What is drawn slides in. Its game owns it, or the level when the next game asks about
// the same things.
class BoardView {
public:
    explicit BoardView(const LevelStage& stage);

    void draw(const Board& board);
    // With `dots`, as many dots lie under every number: pictures, from one on.
    void draw(const Equation& equation, const std::vector<std::string>* dots = nullptr);

    // Room of that size around the middle of the band, for what a game draws itself.
    Group& room(Size size);

    void fade(Millis time);
    void leave();  // the way it came

    // The numbers or pictures of a row, but for the blank.
    const NodeRef& item(std::size_t place) const { return items_.at(place); }

    // Where the right cards land, from left to right.
    const Node& blank(std::size_t number = 0) const { return *blanks_.at(number); }
    void fill(std::size_t number = 0) { blanks_.at(number)->alpha = 0; }

    void showHidden();  // the number that the chart has kept back

private:
    class Row;
    class Drawing;

    void fit();
    void enter();

    Game& game_;
    EquationGroupOptions look_;
    Vec2 dotsOffset_;
    std::optional<double> itemsSpacing_;
    const double height_;  // where the band lies
    const bool whiteChart_;
    Scope scope_;
    std::shared_ptr<Picture> band_;
    std::shared_ptr<Group> things_;
    Size drawn_;          // of the things, before they are fitted
    double largest_ = 1;  // their scale at most
    std::vector<NodeRef> blanks_, items_;
    const std::vector<std::string>* dots_ = nullptr;  // while an equation is drawn
    NodeRef hidden_;
};

}  // namespace ravoz
