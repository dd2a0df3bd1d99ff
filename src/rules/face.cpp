#include "rules/face.h"

#include <array>

namespace ravoz {

Speech speakFace(const Face& face) {
    if (const auto* number = std::get_if<NumberFace>(&face)) return speakNumber(number->number);
    if (const auto* picture = std::get_if<PictureFace>(&face)) return speakWord(picture->image);
    if (const auto* thing = std::get_if<ThingFace>(&face)) return speakWord(thing->image);
    if (const auto* written = std::get_if<CalculationFace>(&face))
        return speakCalculation(written->calculation);
    return {};
}

AnswerFaces::AnswerFaces(std::string_view category, const CardTraits& traits, const ImageSets& sets)
    : AnswerFaces(category, traits.answerNumbers, traits.groupsSpeakForThemselves, sets) {}

AnswerFaces::AnswerFaces(std::string_view category, CardTraits::Numbers numbers,
                         bool groupsSpeakForThemselves, const ImageSets& sets)
    : cards_(category == "numbers"       ? Cards::Numbers
             : category == "dots"        ? Cards::Dots
             : category == "numbersDots" ? Cards::NumbersDots
             : category == "groups"      ? Cards::Groups
             : category == "both"        ? Cards::Both
                                         : Cards::Unknown),
      numbers_(numbers),
      groupsSpeakForThemselves_(groupsSpeakForThemselves),
      sets_(sets) {}

bool AnswerFaces::hasNumber(int value) const {
    if (numbers_ == CardTraits::Numbers::Pictures)
        return entry(sets_.firstImageSet, value) != nullptr;
    return value >= 0 && value <= 9999;
}

bool AnswerFaces::hasGroup(int value) const {
    return entry(sets_.secondImageSet, value) && entry(sets_.thirdImageSet, value) &&
           entry(sets_.fourthImageSet, value);
}

bool AnswerFaces::has(int value) const {
    switch (cards_) {
        case Cards::Unknown: return false;
        case Cards::Numbers: return hasNumber(value);
        case Cards::Dots: return entry(sets_.fifthImageSet, value) != nullptr;
        case Cards::NumbersDots: return value == 0 || entry(sets_.sixthImageSet, value);
        case Cards::Groups: return hasGroup(value);
        case Cards::Both: return hasGroup(value) && hasNumber(value);
    }
    return false;
}

Face AnswerFaces::draw(int value, Rng& rng) const {
    switch (cards_) {
        case Cards::Dots: return PictureFace{*entry(sets_.fifthImageSet, value)};
        case Cards::NumbersDots:
            return PictureFace{value == 0 ? "dotsCard0" : *entry(sets_.sixthImageSet, value)};
        case Cards::Both:
            if (rng.coin()) break;
            [[fallthrough]];
        case Cards::Groups: {
            const std::array sets{&sets_.secondImageSet, &sets_.thirdImageSet,
                                  &sets_.fourthImageSet};
            return PictureFace{*entry(*rng.pick(sets), value)};
        }
        case Cards::Numbers:
        case Cards::Unknown: break;
    }
    if (numbers_ == CardTraits::Numbers::Pictures)
        return PictureFace{*entry(sets_.firstImageSet, value)};
    return NumberFace{value};
}

Speech AnswerFaces::speech(int value, const Face& face) const {
    const bool group = cards_ == Cards::Groups || cards_ == Cards::Both;
    return group && groupsSpeakForThemselves_ ? speakFace(face) : speakNumber(value);
}

}  // namespace ravoz
