/*
 * Lays out name, subtitle and star on a panel that widens with the words. show writes the texts
 * and notes where the name belongs; arrange then sets name and star around that point, so showStar
 * can switch the star without writing anew.
 */
#include "map/map_caption.h"

#include "app/tunables.h"

#include <algorithm>

namespace ravoz {

namespace {

constexpr double kNameSize = 33, kSubtitleSize = 20, kNameY = 126, kSubtitleY = 155, kStarY = 123;
constexpr double kStarGap = 5, kPanelHeight = 62, kPanelMargin = 26, kNarrowest = 190,
                 kWidest = 400;
constexpr double kBelow = 8;  // from the panel to the screen's edge, at least
constexpr Colour kDay{1, 1, 1, 0.78}, kNight = Colour::bytes(17, 22, 66, 0.62);

// Shrinks a text but does not enlarge it: with room for 348, a name 400 wide is scaled to 0.87.
// Taking the width as at least 1 avoids a division by zero for an empty text.
void fit(Text& text, double room) { text.scale(std::min(1.0, room / std::max(text.width, 1.0))); }

}  // namespace

MapCaption::MapCaption(Game& game, Scope& scope, const std::shared_ptr<Group>& container) {
    const ScreenLayout screen = game.screen();
    group = scope.own(container->add<Group>());
    group->name = "caption";
    panel_ = group->add<Box>(Size{kNarrowest, kPanelHeight}, kDay, 24);
    panel_->y = (kNameY + kSubtitleY) / 2 - 1;
    levelNameText = group->add<Text>("", Text::Style{.font = screen.textFont, .size = kNameSize});
    levelSubtitleText =
        group->add<Text>("", Text::Style{.font = screen.newFont1, .size = kSubtitleSize});
    star = group->add<Picture>("Images/UI/selectionStar.png", Size{31, 29}, Vec2{0, kStarY});
    star->alpha = 0;
    colour(false);

    // Some screens cut off the lower edge of the stage.
    const auto place = [&game, this] {
        const ScreenLayout now = game.screen();
        // The panel's middle lies at 139.5, so bottom is 139.5 + 31 + 8 = 178.5. With the screen's
        // edge at 360, the group stands no lower than 181.5.
        const double bottom = panel_->y + kPanelHeight / 2 + kBelow;
        group->place({now.halfW, std::min(now.halfH, now.screenEdgeY - bottom)});
    };
    place();
    scope.onResize(place);
}

void MapCaption::show(const std::string& name, const std::string& subtitle, const LevelEntry* row) {
    static const LevelEntry plain;
    const LevelEntry& moved = row ? *row : plain;
    // fit comes last, as it needs the width of the new words in their new size.
    const auto put = [](Text& text, const std::string& words, double size, Vec2 place) {
        Text::Style style = text.style();
        style.size = size;
        text.restyle(style);
        text.write(words);
        text.place(place);
        fit(text, kWidest - 2 * kPanelMargin);
    };
    put(*levelNameText, name, kNameSize + moved.selectScreenNameTextSizeOffset,
        {moved.selectScreenNameTextXOffset, kNameY + moved.selectScreenNameTextYOffset});
    put(*levelSubtitleText, subtitle, kSubtitleSize + moved.selectScreenSubtitleTextSizeOffset,
        {moved.selectScreenSubtitleTextXOffset,
         kSubtitleY + moved.selectScreenSubtitleTextYOffset});
    // Kept apart from the text's own x, which arrange changes; otherwise each call would push the
    // name further.
    nameX_ = levelNameText->x;
    star->scale(1);
    arrange();
}

void MapCaption::showStar(bool shown) {
    if (shown == starShown()) return;
    star->alpha = shown ? 1 : 0;
    arrange();
}

// The star and the name stand together in the middle.
void MapCaption::arrange() {
    const double name = levelNameText->width * levelNameText->xScale;
    // With the star, room is 31 + 5 = 36. The name moves 18 to the right and the star fills the
    // space on its left, so the pair stays centred on nameX_.
    const double room = starShown() ? star->width + kStarGap : 0;
    levelNameText->x = nameX_ + room / 2;
    star->x = levelNameText->x - name / 2 - kStarGap - star->width / 2;
    const double words =
        std::max(name + room, levelSubtitleText->width * levelSubtitleText->xScale);
    panel_->width = std::max(kNarrowest, words + 2 * kPanelMargin);
    panel_->visible = !levelNameText->text().empty();
}

void MapCaption::colour(bool night) {
    panel_->tint = night ? kNight : kDay;
    levelNameText->tint = levelSubtitleText->tint =
        night ? tunables::kLightText : tunables::kDarkText;
}

}  // namespace ravoz
