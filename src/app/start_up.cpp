/*
 * Leads from the logo to the title by a chain of timers and callbacks. init starts the music and
 * the logo's fade, and buildScreens follows when the promotions or the fade are done. After a
 * short pause startLogoFade sends the logo away, and the end of that move calls showTitle. The
 * mute check runs beside this fade, so the opening may be counted before or after the title
 * enters.
 */
#include "app/start_up.h"

#include "app/day_records.h"
#include "app/game.h"
#include "app/music.h"
#include "app/remote_keys.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kLogoFade{1100};

}  // namespace

StartUp::StartUp(Game& game, PromoKit promoKit)
    : dots(game), game_(game), promoKit_(std::move(promoKit)) {
    if (game.flags.isFireTV) mapRemoteKeys(game.run);
    if (game.flags.staysAwake) game.engine.keepAwake(true);
    // The listener and the timers below hold this pointer, so the object must stay in place while
    // game.run lives.
    game.run.onSystem([this](const SystemEvent& event) { onSystemEvent(event); });
}

void StartUp::init() {
    game_.menu.appStart = true;
    playMenuMusic(game_);
    game_.run.move(game_.layers.logoMain, {.alpha = 1, .time = kLogoFade});

    if (game_.flags.promoEnabled && promoKit_)
        promoKit_([this] { buildScreens(); }, kLogoFade);
    else
        game_.run.after(kLogoFade, [this] { buildScreens(); });
}

void StartUp::buildScreens() {
    // Only the first call builds, even if the promotions call back again.
    if (std::exchange(finished_, true)) return;
    game_.engine.audio().reserveChannels(channel::kCount);
    game_.screens->buildMenus();
    game_.sounds.loadMenuSounds();
    game_.menu.enter(ScreenState::title);
    recordDay(game_);
    game_.run.after(5ms, [this] { startLogoFade(); });
}

void StartUp::startLogoFade() {
    game_.run.move(
        game_.layers.logoMain,
        {.alpha = 0, .time = kLogoFade, .ease = Ease::inExpo, .done = [this] { showTitle(); }});
    SavedData& data = game_.savedData();
    // Has to come before checkIfMuted, because muteSwitch() gives null unless this is true.
    if (!data.audioAlertEnabled) data.audioAlertEnabled = true;
    checkIfMuted();
}

void StartUp::showTitle() {
    sky.emplace(game_);
    // The sky is made in any case, but the title does not enter if another screen became current
    // during the fade.
    if (game_.menu.currentState() == ScreenState::title) game_.screens->title();
}

MuteSwitch* StartUp::muteSwitch() const {
    const bool asks = game_.flags.hasMuteSwitch && game_.savedData().audioAlertEnabled == true;
    return asks ? game_.engine.services().muteSwitch : nullptr;
}

// The opening counts once a muted device's player has read why nothing is heard.
void StartUp::checkIfMuted() {
    const auto finishLoading = [this] { game_.screens->countOpening(); };
    MuteSwitch* const asked = muteSwitch();
    if (!asked) return finishLoading();
    asked->ask([this, finishLoading](bool muted) {
        if (!muted) return finishLoading();
        game_.engine.alert(
            {"AUDIO MUTED",
             "This app will be silent while your mute switch is on. To hear the app's sound, flip "
             "your device's mute switch located near the volume buttons.",
             {"OK"}},
            [finishLoading](int) { finishLoading(); });
    });
}

void StartUp::onSystemEvent(const SystemEvent& event) {
    // Without the muteSwitch() test, a return to the app on a device with no switch to ask would
    // count an opening. While appStart holds, the check made by startLogoFade is the one that
    // counts.
    if (event.type == SystemEvent::Type::resumed && !game_.menu.appStart && muteSwitch())
        checkIfMuted();
}

}  // namespace ravoz
