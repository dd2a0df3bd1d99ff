#pragma once

#include "app/title_background.h"
#include "engine/device.h"

#include <functional>
#include <memory>
#include <optional>

namespace ravoz {

class Game;

// From nothing to the title: the logo fades in over the music, everything is built meanwhile, the
// logo goes and the title enters. It lives as long as the game, for the sky and the dots.
class StartUp {
public:
    // Fetches the promotions and calls back when it is done, no sooner than `atLeast` from now.
    using PromoKit = std::function<void(std::function<void()> done, Millis atLeast)>;

    StartUp(Game& game, PromoKit promoKit = {});

    void init();
    bool finished() const { return finished_; }  // `buildScreens` has built all screens

    TitleDots dots;
    std::optional<Sky> sky;

private:
    void buildScreens();
    void startLogoFade();
    void showTitle();
    MuteSwitch* muteSwitch() const;  // null when it is not to be asked
    void checkIfMuted();
    void onSystemEvent(const SystemEvent& event);

    Game& game_;
    PromoKit promoKit_;
    bool finished_ = false;
};

}  // namespace ravoz
