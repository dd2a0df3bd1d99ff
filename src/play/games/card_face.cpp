/*
 * Draws the face of a card into its group, by the kind of face it is given. drawFace() visits the
 * face with a Drawing, which lays a blank card of the full size and then sets digits, signs, a
 * picture or a written sentence on it. A plain picture face fills the card by itself. Places for
 * digits and signs are given for one card height and multiplied by zoom_, so the same layout
 * serves cards of other sizes.
 */
#include "play/games/card_face.h"

#include "rules/number_card.h"

#include <algorithm>
#include <string>
#include <variant>

namespace ravoz {

namespace {

constexpr double kSymbol = 50;      // the size at which digits and signs are set
constexpr double kWritten = 86;     // the height of the card for which their places are given
constexpr double kStep = 0.92;      // digits stand a little closer than on their own
constexpr double kSentence = 0.85;  // of the card's width
constexpr double kLetters = 0.4;    // of its height, at most
constexpr double kWordGap = 0.12;   // of the letters' size
constexpr double kDigit = 0.6;      // a digit's width, about
constexpr int kFewestDigits = 4;
constexpr Size kThing{120, 136};  // at full size, on a card as wide as this:
constexpr double kBigCard = 155;

std::string fileOf(const std::string& image) { return "Images/" + image + ".png"; }

class Drawing {
public:
    Drawing(Group& card, Size size)
        : card_(card), size_(size), zoom_(std::max(size.w, size.h) / kWritten) {}

    void operator()(const NumberFace& face) const {
        blank(face.onSand ? "blankWideCardSand" : "blankWideCard");
        const NumberCardGeometry number = numberCardGeometry(face.number);
        for (const DigitPlace& digit : number.digits)
            symbol(std::to_string(digit.digit) + "Digit", {digit.at.x * kStep, digit.at.y},
                   number.digitScale);
    }

    void operator()(const PictureFace& face) const {
        const auto picture = card_.add<Picture>(fileOf(face.image), size_);
        if (face.mirrored) picture->xScale = -1;
    }

    void operator()(const ThingFace& face) const {
        blank("bigBlankCard");
        // The thing follows the card's width: 120 by 136 on a card 155 wide, 60 by 68 on one of
        // 77.5.
        const auto thing = card_.add<Picture>(fileOf(face.image), kThing * (size_.w / kBigCard));
        thing->scale(face.size);
        // Multiplied, not set, because scale() has already put the size into xScale.
        if (face.mirrored) thing->xScale *= -1;
    }

    void operator()(const CalculationFace& face) const {
        blank("blankFlashcard");
        const StackedCalculation stack = stackedCalculation(face.calculation);
        // Place and size both take the stack's zoom, so digits and sign keep their distances when
        // it shrinks.
        for (const DigitPlace& digit : stack.digits)
            symbol(std::to_string(digit.digit) + "Digit", digit.at * stack.zoom,
                   StackedCalculation::kDigitScale * stack.zoom);
        symbol(signPicture(face.calculation.sign), stack.sign * stack.zoom,
               StackedCalculation::kSignScale * stack.zoom);
    }

    void operator()(const SentenceFace& face) const {
        blank(size_.w > size_.h ? "blankLyingCard" : "blankWideCard");
        const Calculation& c = face.calculation;
        const double size = size_.h * kLetters;
        const auto line = card_.add<Group>();
        double x = 0;
        int digits = 0;
        for (const std::string& word :
             {std::to_string(c.first), std::string(sign(c.sign)), std::to_string(c.second),
              std::string("="), std::to_string(face.result)}) {
            const auto text = line->add<Text>(word, Text::Style{.size = size});
            // x is the left edge of the next word, while a text is placed by its middle.
            text->place({x + text->width / 2, 0});
            text->tint = kCardInk;
            x += text->width + size * kWordGap;
            // Only digits count here; signs, also the minus of a negative number, don't.
            digits +=
                int(std::ranges::count_if(word, [](char one) { return one >= '0' && one <= '9'; }));
        }
        // The last word has also added a gap behind it, which must go or the line would stand off
        // the middle.
        const double width = x - size * kWordGap;
        for (const NodeRef& word : line->children()) word->x -= width / 2;
        // Short sentences leave room for more digits, so that all on a table are written alike.
        const double room = std::max(0, kFewestDigits - digits) * kDigit * size;
        // 3 + 4 = 7 has three digits and so reserves room for one more, 0.6 of the letter size;
        // from four digits on nothing is reserved. The line is only ever shrunk, never enlarged.
        line->scale(std::min(1.0, size_.w * kSentence / (width + room)));
    }

private:
    void blank(const char* name) const { card_.add<Picture>(fileOf(name), size_); }

    void symbol(const std::string& name, Vec2 at, double scale) const {
        const auto picture = card_.add<Picture>(fileOf(name), Size{kSymbol, kSymbol},
                                                Vec2{at.x * zoom_, at.y * zoom_});
        picture->scale(scale * zoom_);
        picture->tint = kCardInk;
    }

    static const char* sign(Sign sign) {
        switch (sign) {
            case Sign::Plus: return "+";
            // The signs are written as Unicode characters, this one a true minus and not a hyphen.
            case Sign::Minus: return "\u2212";
            case Sign::Times: return "\u00d7";
            case Sign::Divide: return "\u00f7";
        }
        // Reached only by a value outside the enum, for which plus is taken, as in signPicture().
        return "+";
    }

    Group& card_;
    Size size_;
    double zoom_;
};

}  // namespace

// Gives the bare name; folder and ending are added by whoever draws it, here and on the board.
const char* signPicture(Sign sign) {
    switch (sign) {
        case Sign::Plus: return "plus";
        case Sign::Minus: return "minus";
        case Sign::Times: return "multiply";
        case Sign::Divide: return "divide";
    }
    return "plus";
}

void drawFace(Group& card, const Face& face, Size size) { std::visit(Drawing(card, size), face); }

}  // namespace ravoz
