#include "menus/title_promotion.h"

namespace ravoz {

namespace {

constexpr double kAboveScreen = -100;
constexpr Millis kSlides{700};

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
    promo->place({home().x, promo->alpha > 0 ? home().y : kAboveScreen});
}

void TitlePromotion::updatePromo() {
    promo->clear();
    const auto& options = promoKit_.settings.mainmenuPromo;
    if (!game_.flags.promoEnabled || options.empty()) return;
    const MainMenuPromo& chosen = promoKit_.selectWeightedOption(options);
    const auto image =
        promoKit_.getImage(chosen.fileName, chosen.path, {chosen.width, chosen.height});
    if (!image) return;
    promo->insert(image);
    promoLink_ = chosen.promoURL;
    fromCorner_ = {chosen.x, chosen.y};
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
