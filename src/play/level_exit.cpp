/*
 * Turns the running level into white and then lifts the white again. A half-scale picture of the
 * screen goes between two white sheets: the lower sheet hides the live level at once, while the
 * picture shrinks in front of it and the upper sheet fades in. Once the upper sheet is opaque, the
 * lower one and the picture go, and a timer fades the last white away.
 */
#include "play/level_exit.h"

#include <algorithm>

namespace ravoz {

namespace {

// The upper sheet is opaque from 700 ms to 1200 ms, and has faded out at 1900 ms.
constexpr Millis kFade{700}, kLift{1200};

}  // namespace

void LevelExit::run() {
    scope_.end();
    const auto& under = game_.layers.bgWhite;
    const auto& over = game_.layers.bgWhiteTwo;
    const auto& aboveWhite = game_.layers.aboveWhite;  // is seen all the while
    // Hidden for the capture only; otherwise it would also be in the shrinking picture and be seen
    // twice.
    aboveWhite->visible = false;
    const auto picture = scope_.own(game_.engine.stage().capture(0.5));
    aboveWhite->visible = true;
    picture->place(game_.engine.stage().metrics().screen.centre());
    const auto& siblings = over->parent()->children();
    over->parent()->insert(
        picture, std::size_t(std::ranges::find(siblings, NodeRef(over)) - siblings.begin()));

    scope_.still(under);
    under->alpha = 1;
    over->alpha = 0;
    scope_.move(picture, {.xScale = 0.5, .yScale = 0.5, .time = kFade, .ease = Ease::outExpo});
    scope_.move(over, {.alpha = 1, .time = kFade, .ease = Ease::outExpo, .done = [this, picture] {
                           game_.layers.bgWhite->alpha = 0;
                           picture->remove();
                       }});
    scope_.after(kLift, [this] {
        scope_.move(game_.layers.bgWhiteTwo, {.alpha = 0, .time = kFade, .ease = Ease::outExpo});
    });
}

}  // namespace ravoz
