#pragma once

#include "menus/promo_kit.h"

namespace ravoz {

// Asks parents to rate the game: an alert on a few of its openings, which are counted here, and the
// store's own prompt after some won levels.
class RatingPrompts {
public:
    RatingPrompts(Game& game, const PromoKit& promoKit);

    void countOpening();
    // The map waits meanwhile.
    void openRatePopup();
    void openRateLink();

private:
    void agreed();

    Game& game_;
    const PromoKit& promoKit_;
    Scope scope_;
};

}  // namespace ravoz
