#pragma once

#include <string>
#include <string_view>
#include <variant>

#include "rules/calculation.h"
#include "rules/card_traits.h"
#include "rules/game_words.h"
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
    bool operator==(const PictureFace&) const = default;
};

// A thing on a blank card, drawn at `size` times its full size.
struct ThingFace {
    std::string image;
    double size = 1;
    bool mirrored = false;
    bool operator==(const ThingFace&) const = default;
};

// A calculation on a blank card, the second number under the first.
struct CalculationFace {
    Calculation calculation;
    bool operator==(const CalculationFace&) const = default;
};

// "3 + 4 = 7" in one line on a blank card. It need not be true.
struct SentenceFace {
    Calculation calculation;
    int result = 0;
    bool operator==(const SentenceFace&) const = default;
};

// What a card shows. Cards with equal faces look the same.
using Face = std::variant<NumberFace, PictureFace, ThingFace, CalculationFace, SentenceFace>;

// A number, the name of a picture, or a calculation read aloud. A sentence is for reading.
Speech speakFace(const Face& face);

// Makes the faces of answer cards for numbers: numerals, dots, numerals with dots, groups of so
// many things, or half numbers and half groups. A card of groups draws one of three kinds of
// things.
class AnswerFaces {
public:
    AnswerFaces(CardKind category, const CardTraits& traits, const ImageSets& sets);
    AnswerFaces(CardKind category, CardTraits::Numbers numbers, bool groupsSpeakForThemselves,
                const ImageSets& sets);

    // Whether there is a card for `value`; never for cards that show no numbers. No deal asks for
    // one that there isn't.
    bool has(int value) const;
    Face draw(int value, Rng& rng) const;
    // What the card says when it is picked.
    Speech speech(int value, const Face& face) const;

private:
    bool hasNumber(int value) const;
    bool hasGroup(int value) const;

    CardKind cards_;
    CardTraits::Numbers numbers_;
    bool groupsSpeakForThemselves_;
    const ImageSets& sets_;
};

}  // namespace ravoz
