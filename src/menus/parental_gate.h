#pragma once

#include "app/game.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

namespace ravoz {

// Stands before everything that is meant for adults: three digits, written as words, are to be
// typed. Who can read gets through. Made once, hidden; it opens over the title or the map.
class ParentalGate {
public:
    // `goToScene` opens what lies behind the gate, by the name that the opener has given.
    ParentalGate(Game& game, std::function<void(const std::string&)> goToScene);

    void openParentalGate(const std::string& nextScene);

private:
    void initParentalGate();
    void coverScreen();
    void clear();
    bool parentalGateTouched(const TouchEvent& touch);
    void typed(const std::string& digit);
    void leave();
    void closeParentalGate();
    void gateShakeLeft();
    void gateShakeRight();

    Game& game_;
    std::function<void(const std::string&)> goToScene_;
    Scope scope_;  // as long as the gate
    Scope open_;   // while it takes touches

    std::shared_ptr<Group> gate_, board_;
    std::shared_ptr<Picture> gateBG_;  // dims the screen behind
    std::shared_ptr<Text> gateNumberWords_;
    std::array<std::shared_ptr<Text>, 3> gateNumbers_;  // what has been typed
    std::vector<NodeRef> gateNumberButtons_;            // named by their digits

    std::array<int, 3> gateRandomNumbers_{};
    std::string nextScene_;
    ScreenState prevState_ = ScreenState::parentalGate;
    int gateShakeNum_ = 0;  // swings to the right
};

}  // namespace ravoz
