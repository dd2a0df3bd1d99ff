#include "menus/button_dispatcher.h"

#include "app/remote_keys.h"
#include "menus/menus.h"

#include <utility>

namespace ravoz {

ButtonDispatcher::ButtonDispatcher(Game& game, Menus& menus)
    : game_(game), menus_(menus), scope_(game.engine) {
    const TitleScreen& title = menus.titleScreen;
    add(title.playLogoButton, "title", [this] { leaveTitle(); });
    add(title.playArrow, "title", [this] { leaveTitle(); });
    add(title.exitGameBtn, "title", [this] { game_.engine.quit(); });
    add(title.forParentsButton, "title", [this] { menus_.gate.openParentalGate("parentsMenu"); });
    add(title.promotion.promo, "title", [this] { menus_.gate.openParentalGate("promo"); });

    for (const GradeChooser::GradeButton& button : menus.chooser.buttons())
        if (button.awake)
            add(button.picture, "select", [&] { menus_.chooser.mainGameMenuSelected(button); });

    add(menus.panel.rateAppButton, "parentsMenu", [this] { menus_.rating.openRateLink(); });
    add(menus.panel.privacyPolicyButton, "parentsMenu",
        [this] { game_.engine.openUrl(menus_.promoKit.settings.links.privacyPolicy); });

    add(game.layers.backButton, "", [this] { back(); });
    onGameKey(scope_, game.flags.isFireTV, game.flags.isController,
              [this](const KeyEvent& key) { return buttonTouched(key); });
}

void ButtonDispatcher::add(const NodeRef& button, const std::string& state, Action action) {
    scope_.onTouch(button, [this, state, action = std::move(action)](const TouchEvent& touch) {
        // The rest of this touch means no other thing, whatever comes onto the screen meanwhile.
        if (touch.began()) game_.engine.capture(touch.finger, touch.target);
        const bool here = state.empty() || game_.menu.currentState == state;
        if (!touch.began() || !game_.menu.buttonsActive || !here) return true;
        game_.sounds.click(false);
        action();
        return true;
    });
}

bool ButtonDispatcher::buttonTouched(const KeyEvent& key) {
    if (!key.down() || key.isRepeat || !game_.menu.buttonsActive) return false;
    const bool onTitle = game_.menu.currentState == "title";
    if (key.keyName == "menu" && game_.flags.isController) {
        // The system's key; on the Apple TV it leaves the game, as the title's hint says.
        if (!game_.flags.isAppleTV) return false;
        if (onTitle) return game_.engine.quit(), true;
    }
    if (!onTitle && !isBackKey(key, game_.flags.isAppleTV)) return false;
    game_.sounds.click(false);
    onTitle ? leaveTitle() : back();
    return true;
}

void ButtonDispatcher::leaveTitle() {
    menus_.titleScreen.closeMenu();
    game_.screens->showChooser();
}

void ButtonDispatcher::back() {
    MenuState& menu = game_.menu;
    if (menu.onMap()) return game_.screens->leaveMap();
    if (menu.currentState == "game") return game_.screens->leaveLevel();
    if (menu.currentState == "select") {
        menu.showRateInline = false;
        menus_.chooser.leave();
    } else if (menu.currentState == "parentsMenu") {
        menus_.panel.leave();
    } else {
        return;
    }
    menu.currentState = "title";
    game_.screens->title();
}

}  // namespace ravoz
