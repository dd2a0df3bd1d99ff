#include "app/start_up.h"

#include "app/day_records.h"
#include "app/game.h"
#include "app/remote_keys.h"

#include <utility>

namespace ravoz {

namespace {

constexpr Millis kLogoFade{1100};
constexpr int kChannels = 40, kMusicChannel = 1;

}  // namespace

StartUp::StartUp(Game& game, PromoKit promoKit)
    : dots(game), game_(game), promoKit_(std::move(promoKit)) {
    if (game.flags.isFireTV) mapRemoteKeys(game.run);
    if (game.flags.staysAwake) game.engine.keepAwake(true);
    game.run.onSystem([this](const SystemEvent& event) { onSystemEvent(event); });
}

void StartUp::init() {
    game_.menu.appStart = true;
    Audio& audio = game_.engine.audio();
    audio.setVolume(kMusicChannel, game_.musicOn() ? 1 : 0);
    audio.play(kMusicChannel, game_.sounds.get("introMenuSound"), -1);
    game_.run.move(game_.layers.logoMain, {.alpha = 1, .time = kLogoFade});

    if (game_.flags.promoEnabled && promoKit_)
        promoKit_([this] { finishInit(); }, kLogoFade);
    else
        game_.run.after(kLogoFade, [this] { finishInit(); });
}

void StartUp::finishInit() {
    if (std::exchange(finished_, true)) return;
    game_.engine.audio().reserveChannels(kChannels);
    game_.screens->buildMenus();
    game_.sounds.loadMenuSounds();
    game_.menu.currentState = "title";
    recordDay(game_);
    game_.run.after(5ms, [this] { startLogoFade(); });
}

void StartUp::startLogoFade() {
    game_.run.move(game_.layers.logoMain,
                   {.alpha = 0, .time = kLogoFade, .ease = Ease::inExpo, .done = [this] {
                        bgAnimationStart();
                    }});
    SavedData& data = game_.savedData();
    if (!data.audioAlertEnabled) data.audioAlertEnabled = true;
    checkMuteSwitch([this] { game_.screens->countOpening(); });
}

void StartUp::bgAnimationStart() {
    sky.emplace(game_);
    if (game_.menu.currentState == "title") game_.screens->title();
}

void StartUp::checkMuteSwitch(std::function<void()> then) {
    MuteSwitch* const muteSwitch = game_.engine.services().muteSwitch;
    if (!game_.flags.hasMuteSwitch || !muteSwitch || game_.savedData().audioAlertEnabled != true)
        return then();
    muteSwitch->ask([this, then = std::move(then)](bool muted) {
        if (!muted) return then();
        game_.engine.alert(
            {"AUDIO MUTED",
             "This app will be silent while your mute switch is on. To hear the app's "
             "sound, flip your device's mute switch located near the volume buttons.",
             {"OK"}},
            [then](int) { then(); });
    });
}

void StartUp::onSystemEvent(const SystemEvent& event) {
    const bool asks = event.type == SystemEvent::Type::resumed && !game_.menu.appStart &&
                      game_.flags.hasMuteSwitch && game_.engine.services().muteSwitch &&
                      game_.savedData().audioAlertEnabled == true;
    if (asks) checkMuteSwitch([this] { game_.screens->countOpening(); });
}

}  // namespace ravoz
