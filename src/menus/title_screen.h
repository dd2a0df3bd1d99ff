#pragma once

#include "fx/presenter.h"
#include "menus/title_ground.h"
#include "menus/title_promotion.h"

#include <memory>

namespace ravoz {

// The game's home: its name, the bear who waves and greets, and one big button. Made once, hidden;
// it comes in at the start and after every way back.
class TitleScreen {
public:
    TitleScreen(Game& game, TitleGround& ground, PromoKit& promoKit);

    void title();  // comes in; nothing happens while it already does

    // It goes, after a while.
    void closeMenu(Millis delay = Millis{0});

    using PictureRef = std::shared_ptr<Picture>;
    PictureRef playLogoButton, playArrow;  // both mean: let's play
    PictureRef forParentsButton;           // null on remotes and controllers
    PictureRef calendarButton;             // beside it; null without the calendar
    PictureRef exitGameBtn;                // null where the device has a way out
    TitlePromotion promotion;

private:
    void place();
    void slideButtons(bool in, Millis delay);
    double buttonX(const PictureRef& button, bool in) const;
    void comeIn();
    void greet(bool appStart);
    void playArrowFloat();

    Game& game_;
    TitleGround& ground_;
    Scope scope_;  // as long as the title
    Scope visit_;  // from its coming until it goes
    Presenter presenter_;
    std::shared_ptr<Group> presenterLayer_;
    PictureRef titleGameLogo_, titleBackButton_;
    int arrowFrame_ = 0;
};

}  // namespace ravoz
