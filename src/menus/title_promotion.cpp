/*
 * Chooses a promotion by weight, fits its picture into the upper left corner and slides it in from
 * above. updatePromo() has to run before slideInPromo(), which does nothing while the group is
 * empty. The picture's centre is kept relative to the safe corner, so place() can find it again
 * after a resize.
 */
#include "menus/title_promotion.h"

#include <algorithm>

namespace ravoz {

namespace {

constexpr double kAboveScreen = -100;
constexpr Millis kSlides{700};
// Whatever its settings say, it stays in the upper left corner, apart from what a child touches.
constexpr Size kCorner{140, 64}, kLargest{124, 56};

}  // namespace

TitlePromotion::TitlePromotion(Game& game, PromoKit& promoKit)
    : game_(game), promoKit_(promoKit), scope_(game.engine) {
    promo = scope_.own(game.layers.titleGroup->add<Group>());
    promo->name = "promo";
    promo->alpha = 0;
}

Vec2 TitlePromotion::home() const {
    const ScreenLayout screen = game_.screen();
    return Vec2{screen.safeScreenOriginX, screen.safeScreenOriginY} + fromCorner_;
}

void TitlePromotion::place() {
    // While it is invisible it waits above the screen, where the slide begins.
    promo->place({home().x, promo->alpha > 0 ? home().y : kAboveScreen});
}

void TitlePromotion::updatePromo() {
    // Cleared first, so that each early return below leaves nothing to slide in.
    promo->clear();
    const auto& options = promoKit_.settings.mainmenuPromo;
    if (!game_.flags.promoEnabled || options.empty()) return;
    const MainMenuPromo& chosen = promoKit_.selectWeightedOption(options);
    if (chosen.width <= 0 || chosen.height <= 0) return;
    // The 1.0 keeps small pictures from growing. One of 248 by 56 gets 0.5 and is shown at 124 by
    // 28.
    const double fit = std::min({1.0, kLargest.w / chosen.width, kLargest.h / chosen.height});
    const Size size{chosen.width * fit, chosen.height * fit};
    const auto image = promoKit_.getImage(chosen.fileName, chosen.path, size);
    if (!image) return;
    promo->insert(image);
    promoLink_ = chosen.promoURL;
    // Half the size is kept free on each side: at 124 by 28, x stays within 62 to 78 and y within
    // 14 to 50. kLargest must not exceed kCorner, or the bounds for std::clamp would cross.
    fromCorner_ = {std::clamp(chosen.x, size.w / 2, kCorner.w - size.w / 2),
                   std::clamp(chosen.y, size.h / 2, kCorner.h - size.h / 2)};
    place();
}

void TitlePromotion::slideInPromo() {
    if (!game_.savedData().enablePromo || promo->empty()) return;
    scope_.move(promo, {.y = home().y, .alpha = 1, .time = kSlides, .ease = Ease::outExpo});
}

void TitlePromotion::slideOutPromo() {
    scope_.move(promo, {.y = kAboveScreen, .alpha = 0, .time = kSlides, .ease = Ease::outExpo});
}

}  // namespace ravoz
