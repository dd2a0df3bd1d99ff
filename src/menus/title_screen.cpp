/*
 * Builds the title from pictures that start invisible, brings them in and fades them out again.
 * title() brings the ground first; comeIn() follows 900 ms later with the buttons, the promotion
 * and the presenter, and greet() makes the buttons active 600 ms after that. The timers and
 * movements of one showing run in visit_, which closeMenu() ends at a stroke. scope_ holds what
 * outlasts a showing, such as the pictures and the resize handler.
 */
#include "menus/title_screen.h"

#include "app/day_records.h"
#include "app/tunables.h"

#include <cmath>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kComes{900}, kFades{700}, kNameComes{300}, kGreets{600}, kExitHint{400};
constexpr double kParkedRight = 120;  // beyond the edge
constexpr double kPresenterIn = 7;    // so that both its ears are on the narrowest screen

}  // namespace

TitleScreen::TitleScreen(Game& game, TitleGround& ground, PromoKit& promoKit)
    : promotion(game, promoKit),
      game_(game),
      ground_(ground),
      scope_(game.engine),
      visit_(game.engine),
      presenter_(game, scope_) {
    const auto& layer = game.layers.titleGroup;
    const auto picture = [&](const char* file, Size size, const char* name) {
        const auto made =
            scope_.own(layer->add<Picture>(std::string("Images/UI/") + file + ".png", size));
        made->name = name;
        made->alpha = 0;
        return made;
    };
    const std::string& store = game.version.appStore;
    playLogoButton = picture("playButtonColorLogo", {700, 300}, "play");
    presenterLayer_ = scope_.own(layer->add<Group>());
    presenterLayer_->x = kPresenterIn;
    titleGameLogo_ = picture("gameLogoV2", {283.88, 159.8}, "titleGameLogo");
    playArrow = picture("playButtonV2", {90, 98}, "play");
    if (!game.flags.hasCursor())
        forParentsButton = picture("forParentsButton", {106, 48}, "openParentsMenu");
    // The calendar's button needs the parents' button, so a build with a cursor has neither.
    if (forParentsButton && game.flags.calendarEnabled)
        calendarButton = picture("calendarButton", {52, 48}, "calendar");
    if (store == "Mac" || store == "Windows" || store == "Chrome")
        exitGameBtn = picture("exitButton", {28, 28}, "exitGame");
    if (game.flags.isAppleTV)
        titleBackButton_ = picture("appleTVExitButton", {52, 20}, "titleBackButton");
    // The promotion is a member and was built before these pictures, so its group is raised above
    // them here.
    promotion.promo->toFront();
    place();
    scope_.onResize([this] { place(); });
}

void TitleScreen::place() {
    const ScreenLayout screen = game_.screen();
    const double right = screen.safeScreenEdgeX, top = screen.safeScreenOriginY;
    playLogoButton->place({screen.halfW - 6, screen.contentHeight / 1.45});
    titleGameLogo_->place({right + (screen.halfW - 130 - right) * 0.385, screen.halfH - 57});
    // Takes its x from the logo, which must be placed first.
    playArrow->place({titleGameLogo_->x, screen.halfH + 92});
    promotion.place();
    if (exitGameBtn) exitGameBtn->place({screen.screenEdgeX - 20, screen.screenOriginY + 20});
    if (titleBackButton_) titleBackButton_->place({screen.safeScreenOriginX + 36, top + 11});
    // A button that shows is put at its place, an invisible one beyond the edge, so a resize
    // leaves either state as it was. In the constructor both are still invisible and start
    // outside.
    for (const PictureRef& button : {forParentsButton, calendarButton})
        if (button) button->place({buttonX(button, button->alpha > 0), top + 24});
}

// The parents' button stands beside the exit, where there is one, and the calendar's beside that.
double TitleScreen::buttonX(const PictureRef& button, bool in) const {
    const ScreenLayout screen = game_.screen();
    // With the safe edge at 480 and an exit button, the parents' button stands at 391 and the
    // calendar's at 312. Parked, the calendar's centre is still 120 - 79 = 41 beyond the edge,
    // more than half its width of 52.
    const double parents = in ? screen.safeScreenEdgeX - 57 - (exitGameBtn ? 32 : 0)
                              : screen.screenEdgeX + kParkedRight;
    return parents - (button == calendarButton ? 79 : 0);
}

void TitleScreen::slideButtons(bool in, Millis delay) {
    for (const PictureRef& button : {forParentsButton, calendarButton})
        if (button)
            visit_.move(button, {.x = buttonX(button, in),
                                 .alpha = in ? 1 : 0,
                                 .time = kFades,
                                 .ease = Ease::outExpo,
                                 .delay = delay});
}

void TitleScreen::title() {
    // The flag stays up until greet(), so a second call while the title is coming in does nothing.
    if (std::exchange(game_.menu.playingTitleStart, true)) return;
    recordDay(game_);
    ground_.show();  // its dots drift in before all else
    visit_.after(kComes, [this] { comeIn(); });
}

void TitleScreen::comeIn() {
    const auto fadeIn = [this](const NodeRef& node, Millis time = kFades,
                               Millis delay = Millis{0}) {
        // Buttons that this build does not have are null.
        if (node)
            visit_.move(node, {.alpha = 1, .time = time, .ease = Ease::outExpo, .delay = delay});
    };
    // Promotions come only where there is a parents' button. The picture is chosen before the
    // slide, which would otherwise find an empty group or the last one.
    if (forParentsButton) {
        promotion.updatePromo();
        promotion.slideInPromo();
    }
    slideButtons(true, 0ms);
    fadeIn(titleBackButton_, kExitHint);
    fadeIn(playLogoButton);
    fadeIn(exitGameBtn);
    fadeIn(playArrow, kFades, kNameComes);
    fadeIn(titleGameLogo_, kFades, kNameComes);
    visit_.after(kNameComes,
                 [this] { presenter_.startCharAnim(Presenter::Mode::title, presenterLayer_); });
    visit_.eachFrame([this] { playArrowFloat(); });
    visit_.after(kGreets,
                 [this, first = std::exchange(game_.menu.appStart, false)] { greet(first); });
}

void TitleScreen::greet(bool appStart) {
    game_.menu.playingTitleStart = false;
    game_.menu.makeButtonsActive();
    // The very first opening gets the welcome for certain, later starts only by chance, and a
    // return to the title within the same run not at all.
    const bool welcome = appStart && (game_.savedData().appOpenNum == 1 || game_.rng.oneIn(3));
    game_.sounds.play(welcome ? "hiSoundFirst" : "hiSound", channel::kGreeting);
}

void TitleScreen::playArrowFloat() {
    // One swing takes about 188 frames (2 pi * 30), and the breathing is twice as fast, between
    // 0.975 and 1.025. The x is worked out from the logo each time, so nothing adds up and the
    // arrow follows a resize.
    const double swing = std::sin(++arrowFrame_ / 30.0);
    playArrow->x = titleGameLogo_->x + tunables::floatRangeArrow * swing;
    playArrow->scale(1 + 0.025 * std::sin(arrowFrame_ / 15.0));  // it breathes: touch me
}

void TitleScreen::closeMenu(Millis delay) {
    // Comes first, because the fades below run in visit_ too and would be cut off with the rest.
    // It also calls off a comeIn() or greet() that is still due.
    visit_.end();
    game_.engine.audio().stop(channel::kGreeting);
    presenter_.removeCharAnim(Presenter::Exit::down);
    promotion.slideOutPromo();
    for (const PictureRef& node : {titleGameLogo_, playArrow, exitGameBtn, titleBackButton_})
        if (node) visit_.move(node, {.alpha = 0, .time = kFades, .ease = Ease::outExpo});
    // `delay` holds back only this picture and the two corner buttons; the others begin to fade at
    // once.
    visit_.move(playLogoButton,
                {.alpha = 0, .time = kFades, .ease = Ease::outExpo, .delay = delay});
    slideButtons(false, delay);
}

}  // namespace ravoz
