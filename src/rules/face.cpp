/*
 * Decides which numbers a kind of card can show, draws the face for one, and finds what to say for
 * it. Callers ask has first and then draw, which looks up the same picture sets and dereferences
 * what it finds; the face drawn then goes to speech.
 */
#include "rules/face.h"

#include <array>

namespace ravoz {

// Tries the kinds of face one by one; a face of any other kind gets an empty Speech.
Speech speakFace(const Face& face) {
    if (const auto* number = std::get_if<NumberFace>(&face)) return speakNumber(number->number);
    if (const auto* picture = std::get_if<PictureFace>(&face)) return speakWord(picture->image);
    if (const auto* thing = std::get_if<ThingFace>(&face)) return speakWord(thing->image);
    if (const auto* written = std::get_if<CalculationFace>(&face))
        return speakCalculation(written->calculation);
    return {};
}

AnswerFaces::AnswerFaces(CardKind category, const CardTraits& traits, const ImageSets& sets)
    : AnswerFaces(category, traits.answerNumbers, traits.groupsSpeakForThemselves, sets) {}

AnswerFaces::AnswerFaces(CardKind category, CardTraits::Numbers numbers,
                         bool groupsSpeakForThemselves, const ImageSets& sets)
    : cards_(category),
      numbers_(numbers),
      groupsSpeakForThemselves_(groupsSpeakForThemselves),
      sets_(sets) {}

// Where numbers are pictures, only those with a picture exist; written ones go from 0 to 9999.
bool AnswerFaces::hasNumber(int value) const {
    if (numbers_ == CardTraits::Numbers::Pictures)
        return entry(sets_.firstImageSet, value) != nullptr;
    return value >= 0 && value <= 9999;
}

// All three sets must have the value, because draw picks one of them at random.
bool AnswerFaces::hasGroup(int value) const {
    return entry(sets_.secondImageSet, value) && entry(sets_.thirdImageSet, value) &&
           entry(sets_.fourthImageSet, value);
}

bool AnswerFaces::has(int value) const {
    switch (cards_) {
        case CardKind::Numbers: return hasNumber(value);
        case CardKind::Dots: return entry(sets_.fifthImageSet, value) != nullptr;
        case CardKind::NumbersDots: return value == 0 || entry(sets_.sixthImageSet, value);
        case CardKind::Groups: return hasGroup(value);
        case CardKind::Both: return hasGroup(value) && hasNumber(value);
        default: return false;
    }
}

// Needs a value for which has is true.
Face AnswerFaces::draw(int value, Rng& rng) const {
    switch (cards_) {
        case CardKind::Dots: return PictureFace{*entry(sets_.fifthImageSet, value)};
        case CardKind::NumbersDots:
            return PictureFace{value == 0 ? "dotsCard0" : *entry(sets_.sixthImageSet, value)};
        case CardKind::Both:
            // Half the time this leaves the switch for the number below, otherwise it falls
            // through to a group, so has demands both.
            if (rng.coin()) break;
            [[fallthrough]];
        case CardKind::Groups: {
            // Holds pointers, so the sets are not copied for each draw.
            const std::array sets{&sets_.secondImageSet, &sets_.thirdImageSet,
                                  &sets_.fourthImageSet};
            return PictureFace{*entry(*rng.pick(sets), value)};
        }
        default: break;
    }
    if (numbers_ == CardTraits::Numbers::Pictures)
        return PictureFace{*entry(sets_.firstImageSet, value)};
    return NumberFace{value};
}

// Only groups may be named by their picture; other cards speak their value.
Speech AnswerFaces::speech(int value, const Face& face) const {
    const bool group = cards_ == CardKind::Groups || cards_ == CardKind::Both;
    return group && groupsSpeakForThemselves_ ? speakFace(face) : speakNumber(value);
}

}  // namespace ravoz
