/*
 * Builds the cards of the map and moves the letters of a sleeping host. Each factory makes a card,
 * sets its offset and adds its pictures from the back to the front. Only host fills letters and,
 * where the character has them, eyelids, so the other methods check for null. floatLetters keeps a
 * letter's state in its picture: place, size and alpha are read back from it and changed a little
 * with every call.
 */
#include "map/map_item.h"

#include "app/tunables.h"

#include <cmath>
#include <string>

namespace ravoz {

namespace {

using namespace tunables;

constexpr Size kCard{308, 254}, kPromotionBoard{248, 104}, kRateBoard{252, 232};
// The three letters at first: how far risen, how much larger than a new one, how faint.
constexpr std::array<std::array<double, 3>, 3> kLetters{
    {{0, 0, 1}, {30, 0.3, 0.6}, {60, 0.6, 0.2}}};

// The .0 matters: in whole numbers 180 / 255 would be 0, and the button would lose its green.
constexpr Colour kRateButton{0, 180 / 255.0, 1}, kBlack{0, 0, 0}, kWhite{1, 1, 1};
constexpr const char* kRateMessage =
    "Dear teachers and parents,\n\n"
    "Taking a few seconds to rate Ravoz First Grade Math Games is very important to us. "
    "It allows us to continually improve the app and helps others make an informed decision.\n\n"
    "How about telling us what you think?";

}  // namespace

std::shared_ptr<MapItem> MapItem::host(const CharacterEntry& character, bool mirrored) {
    // Mirroring turns the pictures by a negative xScale, and the letters' and lids' x with them,
    // so that both stay at the face. The card's own offset is not mirrored.
    const double side = mirrored ? -1 : 1;
    const auto card = std::make_shared<MapItem>();
    card->offset = {character.character.x, character.character.y};
    card->zInitY_ = character.zOffset.y;
    for (std::size_t i = 0; i < card->letters.size(); ++i) {
        const auto [risen, larger, alpha] = kLetters[i];
        Letter& letter = card->letters[i];
        letter.initX = side * character.zOffset.x;
        letter.picture = card->add<Picture>("Images/UI/z.png", Size{28, 25},
                                            Vec2{letter.initX, character.zOffset.y - risen});
        letter.picture->scale(initScale + larger);
        letter.picture->alpha = alpha;
    }
    const auto& picture = character.character;
    card->item = card->add<Picture>(picture.image, Size{picture.width, picture.height});
    card->item->xScale = side;
    if (const auto& lids = character.eyelids; !lids.image.empty()) {
        card->eyelids =
            card->add<Picture>("Images/UI/" + lids.image + ".png", Size{lids.width, lids.height},
                               Vec2{side * lids.x, lids.y});
        card->eyelids->xScale = side;
    }
    card->asleep_ = true;
    return card;
}

std::shared_ptr<MapItem> MapItem::promotion(bool puzzles) {
    const auto card = std::make_shared<MapItem>();
    card->offset = {2, -21};
    // The board is smaller than the picture, which is added at the full size of kCard.
    card->board = kPromotionBoard;
    card->item = card->add<Picture>(
        puzzles ? "Images/UI/selection43PreK.png" : "Images/UI/selection43.png", kCard);
    return card;
}

std::shared_ptr<MapItem> MapItem::rate(const ScreenLayout& screen) {
    const auto card = std::make_shared<MapItem>();
    card->offset = {2, -14};
    card->board = kRateBoard;
    card->add<Picture>("Images/UI/inlineBG.png", kRateBoard);
    card->item = card->add<Picture>("Images/UI/ratePanel.png", Size{228, 208});
    card->item->tint = kBlack;
    card->add<Picture>("Images/UI/rateCardButton.png", Size{210, 58}, Vec2{0, 65})->tint =
        kRateButton;
    card->add<Text>(
        kRateMessage,
        Text::Style{.font = screen.dynamicFont, .size = 10, .wrapWidth = 200, .align = Align::left},
        Vec2{4, -28}, kWhite);
    card->add<Text>("Sure, I'll rate", Text::Style{.font = screen.dynamicFont, .size = 27},
                    Vec2{0, 65}, kWhite);
    return card;
}

// floatLetters does not look at asleep_, and a letter that starts over gets alpha 1 again. So
// whoever calls it has to stop once the eyes are open, or the letters come back.
void MapItem::openEyes() {
    asleep_ = false;
    if (eyelids) eyelids->alpha = 0;
    for (const Letter& letter : letters)
        if (letter.picture) letter.picture->alpha = 0;
}

void MapItem::floatLetters() {
    double sway = floatRangeZ;
    for (Letter& letter : letters) {
        // The cards for parents have no letters; host fills all three, so the first empty one
        // means that there are none.
        if (!letter.picture) return;
        Picture& z = *letter.picture;
        // A full sway takes 2 * pi * 30, about 188 frames. The count is not set back when the
        // letter starts over, so the sway has no jump.
        z.x = letter.initX + sway * std::sin(++letter.frame / 30.0);
        sway = -sway;  // the middle one goes the other way
        if (z.alpha >= alphaAmount) z.alpha -= alphaAmount;
        z.scale(z.xScale + scalingAmount);
        z.y -= floatSpeed;
        // y grows downwards: a letter has risen far enough when its y is less than the start minus
        // floatHeight. Until then it only rises, grows and fades.
        if (z.y >= zInitY_ - floatHeight) continue;
        z.y = zInitY_;
        z.alpha = 1;
        z.scale(initScale);
    }
}

void MapItem::tintLetters(Colour colour) {
    for (const Letter& letter : letters)
        if (letter.picture) letter.picture->tint = colour;
}

}  // namespace ravoz
