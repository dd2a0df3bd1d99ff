#include "play/level_intro.h"

#include "app/tunables.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kVoice{200}, kSecondLine{1300}, kFade{1200};
constexpr double kMargin = 12;

}  // namespace

LevelIntro::LevelIntro(Game& game, const LevelPlan::Intro& intro, const SceneTraits& traits,
                       Action done)
    : game_(game), intro_(intro), scope_(game.engine), presenter_(game, scope_) {
    const auto& instructions = game.layers.instructions;
    const ScreenLayout screen = game.screen();
    instructions->alpha = 1;

    const auto line = [&](const std::string& text, double y) {
        const auto node = scope_.own(instructions->add<Text>(
            text,
            Text::Style{.font = screen.dynamicFont, .size = intro.size, .align = Align::left}));
        node->anchor(0, 0.5);
        node->place({0, y});
        node->tint = tunables::kDarkGrey;
        node->alpha = 0;
        return node;
    };
    line1_ = line(intro.line1, -intro.spacing / 2);
    line5_ = line(intro.line2, intro.spacing / 2);

    place();
    scope_.on<ScreenMetrics>("resize", [this](const ScreenMetrics&) { place(); });

    scope_.move(line1_, {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    scope_.after(kVoice, [this, channel = intro.ownVoice ? 11 : traits.introVoiceChannel] {
        game_.sounds.playReservedChannel(game_.sounds.introSounds(intro_.voice), channel);
    });
    scope_.after(kSecondLine, [this] {
        scope_.move(line5_, {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    });
    scope_.after(kSecondLine + Millis(intro.showTime), [this, done = std::move(done)] {
        presenter_.removeCharAnim(HostFigure::Exit::fade);
        done();
    });
    presenter_.startCharAnim(HostFigure::Mode::intro);
}

void LevelIntro::place() {
    const auto& instructions = game_.layers.instructions;
    const ScreenLayout screen = game_.screen();
    const double left = game_.engine.stage().metrics().visible.w / 1.62;  // beside the presenter
    instructions->place({left + intro_.xOffset, screen.halfH + intro_.yOffset});
    // Long lines grow smaller until they end on the screen.
    const double room = screen.safeScreenEdgeX - kMargin - instructions->x;
    instructions->scale(std::min(1.0, room / std::max(line1_->width, line5_->width)));
}

}  // namespace ravoz
