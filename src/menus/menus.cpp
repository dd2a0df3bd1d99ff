/*
 * Puts the menus together and decides what follows when the parental gate has been solved.
 */
#include "menus/menus.h"

#include "menus/store_links.h"

namespace ravoz {

namespace {

constexpr Millis kGateFades{400};  // before the title begins to go

}  // namespace

// Members are made in the order of the struct. `buttons` must stay last, since its constructor
// reads the title, the chooser and the panel.
Menus::Menus(Game& g, TitleDots& dots, PromoKit& kit)
    : game(g),
      promoKit(kit),
      ground(g, dots),
      titleScreen(g, ground, kit),
      chooser(g, ground),
      panel(g, ground),
      gate(g, [this](const std::string& sceneName) { goToScene(sceneName); }),
      rating(g, kit),
      buttons(g, *this) {}

void Menus::goToScene(const std::string& sceneName) {
    if (sceneName == "parentsMenu") {
        titleScreen.closeMenu(kGateFades);
        panel.open();
        return;
    }
    const bool promo = sceneName == "promo";
    // The gate leaves its own state set and the buttons closed, so both are put right here before
    // a link opens.
    game.menu.enter(promo ? ScreenState::title : ScreenState::select);
    game.menu.makeButtonsActive();
    if (promo) return game.engine.openUrl(titleScreen.promotion.promoLink());
    // The card on the map.
    const bool preK = game.packs.active() == PackId::PreK;
    const auto& offered = preK ? game.storeSettings.promotionPreK : game.storeSettings.promotion;
    openAppStoreURL(game, variant(offered, game.version.appStore));
}

}  // namespace ravoz
