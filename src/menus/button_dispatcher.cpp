/*
 * Binds touches and keys to the steps that lead from one menu to another. The constructor hangs
 * one action on each button through `add`, which runs it when a touch begins on the right screen
 * while buttons are active. Keys reach the same steps through `buttonTouched`. `leaveTitle` leads
 * forward, and `back` looks at the current state to decide what has to leave and whether the title
 * comes next.
 */
#include "menus/button_dispatcher.h"

#include "app/remote_keys.h"
#include "menus/menus.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kTitleLingers{400};  // until the calendar is about to come

}  // namespace

ButtonDispatcher::ButtonDispatcher(Game& game, Menus& menus)
    : game_(game), menus_(menus), scope_(game.engine) {
    const TitleScreen& title = menus.titleScreen;
    add(title.playLogoButton, ScreenState::title, [this] { leaveTitle(); });
    add(title.playArrow, ScreenState::title, [this] { leaveTitle(); });
    add(title.exitGameBtn, ScreenState::title, [this] { game_.engine.quit(); });
    add(title.forParentsButton, ScreenState::title,
        [this] { menus_.gate.openParentalGate("parentsMenu"); });
    add(title.calendarButton, ScreenState::title, [this] {
        // When the calendar does not open, the title stays as it is.
        if (game_.screens->openCalendar()) menus_.titleScreen.closeMenu(kTitleLingers);
    });
    add(title.promotion.promo, ScreenState::title,
        [this] { menus_.gate.openParentalGate("promo"); });

    // The handler refers to the element in the chooser's vector, not to a copy. That holds because
    // the vector is filled before this constructor runs and does not grow afterwards.
    for (const GradeChooser::GradeButton& button : menus.chooser.buttons())
        add(button.picture, ScreenState::select, [&] { menus_.chooser.choose(button); });

    add(menus.panel.rateAppButton, ScreenState::parentsMenu,
        [this] { menus_.rating.openRateLink(); });
    add(menus.panel.privacyPolicyButton, ScreenState::parentsMenu,
        [this] { game_.engine.openUrl(menus_.promoKit.settings.links.privacyPolicy); });

    add(game.layers.backButton, std::nullopt, [this] { back(); });
    onGameKey(scope_, game.flags.isFireTV, game.flags.isController,
              [this](const KeyEvent& key) { return buttonTouched(key); });
}

void ButtonDispatcher::add(const NodeRef& button, std::optional<ScreenState> state, Action action) {
    scope_.onTouch(button, [this, state, action = std::move(action)](const TouchEvent& touch) {
        // The rest of this touch means no other thing, whatever comes onto the screen meanwhile.
        if (touch.began()) game_.engine.capture(touch.finger, touch.target);
        const bool here = !state || game_.menu.currentState() == state;
        // A touch that is ignored, or that moves or ends, gets the same answer as one that acts.
        if (!touch.began() || !game_.menu.buttonsActive() || !here) return true;
        game_.sounds.click(false);
        action();
        return true;
    });
}

bool ButtonDispatcher::buttonTouched(const KeyEvent& key) {
    if (!key.down() || key.isRepeat || !game_.menu.buttonsActive()) return false;
    const bool onTitle = game_.menu.currentState() == ScreenState::title;
    if (key.keyName == "menu" && game_.flags.isController) {
        // The system's key; on the Apple TV it leaves the game, as the title's hint says.
        if (!game_.flags.isAppleTV) return false;
        if (onTitle) return game_.engine.quit(), true;
    }
    // On the title, a key that comes this far starts the game; elsewhere it must be a back key. So
    // "select" leaves the title, but on the chooser it gets false here and is left to the hand.
    if (!onTitle && !isBackKey(key, game_.flags.isAppleTV)) return false;
    game_.sounds.click(false);
    onTitle ? leaveTitle() : back();
    return true;
}

void ButtonDispatcher::leaveTitle() {
    menus_.titleScreen.closeMenu();
    game_.screens->showChooser();
}

// Cases that return leave the next state to whomever they call; those that break go on to the
// title below. The state changes at once, so a second touch during the slide meets the first case
// and does nothing.
void ButtonDispatcher::back() {
    MenuState& menu = game_.menu;
    switch (menu.currentState()) {
        case ScreenState::title:
        case ScreenState::calendarInfo:
        case ScreenState::parentalGate: return;  // which any other touch closes
        case ScreenState::game: return game_.screens->leaveLevel();
        case ScreenState::select:
            // The grades and the map share this state.
            if (menu.onMap()) return game_.screens->leaveMap();
            menu.showRateInline = false;
            menus_.chooser.leave();
            break;
        case ScreenState::parentsMenu: menus_.panel.leave(); break;
        case ScreenState::calendar: game_.screens->leaveCalendar(); break;
    }
    menu.enter(ScreenState::title);
    game_.screens->title();
}

}  // namespace ravoz
