/*
 * Fades the title's background and its dots together. hide() stops the dots only when the fade is
 * over, by a timer in the same scope as the fades. A show() in the meantime ends that timer, so
 * the dots keep running.
 */
#include "menus/title_ground.h"

#include "app/title_background.h"

namespace ravoz {

namespace {

constexpr Millis kFades{700};

}  // namespace

TitleGround::TitleGround(Game& game, TitleDots& dots)
    : game_(game), dots_(dots), scope_(game.engine) {}

void TitleGround::show() {
    dots_.start();
    fade(1);
}

void TitleGround::hide() {
    fade(0);  // which ends what is under way
    scope_.after(kFades, [this] { dots_.stop(); });
}

void TitleGround::fade(double alpha) {
    scope_.end();
    for (const NodeRef& part :
         {NodeRef(game_.layers.bgTitle), NodeRef(game_.layers.titleDotsGroup)})
        scope_.move(part, {.alpha = alpha, .time = kFades});
}

}  // namespace ravoz
