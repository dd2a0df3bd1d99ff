#include "play/level_intro.h"

#include "app/tunables.h"

#include <algorithm>
#include <utility>

namespace ravoz {

namespace {

constexpr Millis kVoice{200}, kSecondLine{1300}, kFade{1200};

constexpr Millis kSheetLifts{700};
constexpr double kMargin = 6, kNarrower = 8;
constexpr double kWholeLines = 20, kSmallest = 12;  // sizes of letters

// As narrow as it gets without a further line, so that no word is left alone in the last one.
void evenOut(Text& text) {
    const double height = text.height, narrowest = text.style().wrapWidth / 2;
    Text::Style fits = text.style(), tried = fits;
    for (; text.height == height && tried.wrapWidth > narrowest; text.restyle(tried)) {
        fits = tried;
        tried.wrapWidth -= kNarrower;
    }
    text.restyle(fits);
}

}  // namespace

void sayIntro(Game& game, Scope& scope, const LevelPlan::Intro& intro, const SceneTraits& traits) {
    scope.after(kVoice, [&game, &intro, &traits] {
        game.sounds.playReservedChannel(
            game.sounds.introSounds(intro.voice),
            intro.ownVoice ? channel::kInstruction : traits.introVoiceChannel);
    });
}

// The bubble, and the room that it leaves for the texts, whose anchor is the origin.
struct LevelIntro::Bubble {
    const char* image;
    Size size, room;
    Vec2 middle;
    Align align;
    double alpha, largest;  // its scale on a wide screen
    Millis comes;
    Vec2 offset;  // of the origin, from the right of the presenter at the screen's middle height

    static const Bubble& of(const SceneTraits& traits) {
        static const Bubble kOnSheet{.image = "Images/UI/introBubble.png",
                                     .size = {236, 136},
                                     .room = {186, 94},
                                     .middle = {83, 2},
                                     .align = Align::left,
                                     .alpha = 1,
                                     .largest = 1.2,
                                     .comes = 300ms,
                                     .offset = {-11, -98}};
        static const Bubble kOnGround{.image = "Images/UI/speechBubble.png",
                                      .size = {228, 156},
                                      .room = {190, 102},
                                      .middle = {0, 13},
                                      .align = Align::centre,
                                      .alpha = 0.9,
                                      .largest = 1.05,
                                      .comes = 600ms,
                                      .offset = {70, -103}};
        return traits.introOnGround ? kOnGround : kOnSheet;
    }
};

LevelIntro::LevelIntro(Game& game, const LevelPlan::Intro& intro, const SceneTraits& traits,
                       Action done)
    : game_(game),
      intro_(intro),
      look_(Bubble::of(traits)),
      scope_(game.engine),
      presenter_(game, scope_) {
    const auto& instructions = game.layers.instructions;
    const ScreenLayout screen = game.screen();
    instructions->alpha = 1;

    bubble_ = scope_.own(instructions->add<Picture>(look_.image, look_.size, look_.middle));
    bubble_->alpha = 0;
    const auto line = [&](const std::string& text) {
        const auto node = scope_.own(instructions->add<Text>(
            text,
            Text::Style{.font = screen.dynamicFont, .size = intro.size, .align = look_.align}));
        node->anchor(look_.align == Align::left ? 0 : 0.5, 0.5);
        node->tint = tunables::kDarkGrey;
        node->alpha = 0;
        return node;
    };
    line1_ = line(intro.line1);
    line5_ = line(intro.line2);
    fit();

    place();
    scope_.onResize([this] { place(); });

    if (traits.introOnGround)
        scope_.move(game.layers.bgWhite, {.alpha = 0, .time = kSheetLifts, .ease = Ease::outExpo});
    scope_.move(bubble_, {.alpha = look_.alpha, .time = look_.comes, .ease = Ease::outExpo});
    scope_.move(line1_, {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    sayIntro(game, scope_, intro, traits);
    scope_.after(kSecondLine, [this] {
        scope_.move(line5_, {.alpha = 1, .time = kFade, .ease = Ease::outExpo});
    });
    scope_.after(kSecondLine + Millis(intro.showTime), [this, done = std::move(done)] {
        presenter_.removeCharAnim(Presenter::Exit::fade);
        done();
    });
    presenter_.startCharAnim(Presenter::Mode::intro);
}

// Long texts are written smaller or fall into more lines, until both have room in the bubble.
void LevelIntro::fit() {
    for (double size = intro_.size; size >= kWholeLines; --size)
        if (write(size, 0)) return;
    for (double size = intro_.size; size >= kSmallest; --size)
        if (write(size, look_.room.w)) return;
}

bool LevelIntro::write(double size, double wrapWidth) {
    for (const auto& line : {line1_, line5_}) {
        Text::Style style = line->style();
        style.size = size;
        style.wrapWidth = wrapWidth;
        line->restyle(style);
        if (wrapWidth > 0) evenOut(*line);
    }
    // From the middle of the first text to that of the second, if there is one.
    const double both = (line1_->height + line5_->height) / 2;
    const double step = std::max(intro_.spacing * size / intro_.size, both);
    const double height = line5_->text().empty() ? line1_->height : both + step;
    line1_->y = (line1_->height - height) / 2;
    line5_->y = line1_->y + step;
    return std::max(line1_->width, line5_->width) <= look_.room.w && height <= look_.room.h;
}

void LevelIntro::place() {
    const auto& instructions = game_.layers.instructions;
    const ScreenLayout screen = game_.screen();
    const double left = game_.engine.stage().metrics().visible.w / 1.62;  // beside the presenter
    instructions->place(Vec2{left + intro_.xOffset, screen.halfH + intro_.yOffset} + look_.offset);
    // It fills what a wide screen has beside the presenter, and stays on a narrow one.
    const double room = screen.safeScreenEdgeX - kMargin - instructions->x;
    instructions->scale(std::min(look_.largest, room / (look_.middle.x + look_.size.w / 2)));
}

}  // namespace ravoz
