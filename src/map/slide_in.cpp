/*
 * Small steps shared by the screens that slide in: the move itself, the back button and the start
 * of input.
 */
#include "map/slide_in.h"

#include <utility>

namespace ravoz {

void showBackButton(Game& game, Scope& scope) {
    scope.move(game.layers.backButton, {.alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo});
}

void slideIn(Scope& scope, const NodeRef& layer, Action arrived) {
    scope.move(layer, {.x = 0, .alpha = 1, .time = kScreenSlides, .ease = Ease::outExpo});
    // Timed beside the move, with the same length, not chained to it.
    scope.after(kScreenSlides, std::move(arrived));
}

void letChoose(Game& game) {
    game.menu.enter(ScreenState::select);
    game.menu.makeButtonsActive();
}

}  // namespace ravoz
