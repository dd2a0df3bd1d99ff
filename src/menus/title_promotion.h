#pragma once

#include "menus/promo_kit.h"

#include <memory>
#include <string>

namespace ravoz {

// The small picture on the title that tells parents of another game. It is chosen anew each time
// the title comes in, and opens its link behind the parental gate. Belongs to the title.
class TitlePromotion {
public:
    TitlePromotion(Game& game, PromoKit& promoKit);

    std::shared_ptr<Group> promo;  // holds the picture; takes its touches
    const std::string& promoLink() const { return promoLink_; }

    void place();  // again, when the window has changed
    void updatePromo();
    void slideInPromo();  // when the parents want promotions
    void slideOutPromo();

private:
    Vec2 home() const;

    Game& game_;
    PromoKit& promoKit_;
    Scope scope_;
    Vec2 fromCorner_;
    std::string promoLink_;
};

}  // namespace ravoz
