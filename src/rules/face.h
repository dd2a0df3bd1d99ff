#pragma once

#include <string>
#include <string_view>
#include <variant>

#include "rules/calculation.h"
#include "rules/card_traits.h"
#include "rules/image_sets.h"
#include "rules/rng.h"
#include "rules/speech.h"

namespace ravoz {

// A number, written in digits on a blank card.
struct NumberFace {
    int number = 0;
    bool onSand = false;
    bool operator==(const NumberFace&) const = default;
};

// A picture that fills the card: "Images/" + image + ".png".
struct PictureFace {
    std::string image;
    bool mirrored = false;
    double size = 1;
    bool operator==(const PictureFace&) const = default;
};

// A calculation on a blank card, the second number under the first.
struct CalculationFace {
    Calculation calculation;
    bool operator==(const CalculationFace&) const = default;
};

// What a card shows. Cards with equal faces look the same.
using Face = std::variant<NumberFace, PictureFace, CalculationFace>;

// A number, the name of a picture, or a calculation read aloud.
Speech speakFace(const Face& face);

// Makes the faces of answer cards, as the record's `cards.category` wants them: "numbers",
// "dots", "numbersDots" (a numeral with dots), "groups" (so many things) or "both" (half numbers,
// half groups). A card of groups draws one of three kinds of things.
class AnswerFaces {
public:
    AnswerFaces(std::string_view category, const CardTraits& traits, const ImageSets& sets);

    bool known() const { return kind_ != Kind::Unknown; }
    // Whether there is a card for `value`. No deal asks for one that there isn't.
    bool has(int value) const;
    Face draw(int value, Rng& rng) const;
    // What the card says when it is picked.
    Speech speech(int value, const Face& face) const;

private:
    enum class Kind { Unknown, Numbers, Dots, NumbersDots, Groups, Both };

    bool hasNumber(int value) const;
    bool hasGroup(int value) const;

    Kind kind_;
    const CardTraits& traits_;
    const ImageSets& sets_;
};

}  // namespace ravoz
