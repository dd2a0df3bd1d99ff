#pragma once

#include "play/level_game.h"

namespace ravoz {

// The hand that remotes and controllers move over the things of a game. It follows the thing that
// it points at. It belongs to one game and is hidden at first.
class HandCursor {
public:
    struct Asks {
        std::function<CursorField()> field;
        std::function<void(std::size_t)> pick;
        std::function<bool(Direction)> takes;
        std::function<bool()> inputOpen;
    };
    HandCursor(Game& game, Scope& scope, double scale, Asks asks);

    void show(Millis fade);  // on the first item that can take it
    void hide();
    bool shown() const { return shown_; }
    HandSpot spot() const;

    // Arrows move the hand, keys without another meaning pick. True: the key has been used.
    bool key(const KeyEvent& event);
    void axis(const AxisEvent& event);

private:
    void steer(Direction direction);
    void pointAt(const CursorField& field, std::size_t item);
    void follow();

    Game& game_;
    Scope& scope_;
    Asks asks_;
    std::shared_ptr<Picture> cursor_;
    bool shown_ = false;
    std::size_t selected_ = 0;
    std::weak_ptr<Node> target_;
    Vec2 point_;
    Millis lastStickMove_{-1000};
};

}  // namespace ravoz
