#pragma once

#include "app/game.h"

#include <string>

namespace ravoz {

struct Menus;

// Every button of the title, the chooser and the parents' panel, the back button of all screens,
// and the keys of remotes and controllers come together here. A button works on its own screen and
// only while `buttonsActive`; a screen that changes clears that, so nothing is touched twice.
class ButtonDispatcher {
public:
    ButtonDispatcher(Game& game, Menus& menus);

private:
    // `state` is the screen on which it works; none: on all.
    void add(const NodeRef& button, std::optional<ScreenState> state, Action action);
    bool buttonTouched(const KeyEvent& key);

    void leaveTitle();
    void back();

    Game& game_;
    Menus& menus_;
    Scope scope_;
};

}  // namespace ravoz
