#include "rules/face.h"

#include <array>
#include <vector>

namespace ravoz {

namespace {

const std::string* entry(const std::vector<std::string>& set, int value) {
    return value >= 1 && value <= std::ssize(set) ? &set[std::size_t(value) - 1] : nullptr;
}

}  // namespace

Speech speakFace(const Face& face) {
    if (const auto* number = std::get_if<NumberFace>(&face)) return speakNumber(number->number);
    if (const auto* picture = std::get_if<PictureFace>(&face)) return speakWord(picture->image);
    return speakCalculation(std::get<CalculationFace>(face).calculation);
}

AnswerFaces::AnswerFaces(std::string_view category, const CardTraits& traits, const ImageSets& sets)
    : kind_(category == "numbers"       ? Kind::Numbers
            : category == "dots"        ? Kind::Dots
            : category == "numbersDots" ? Kind::NumbersDots
            : category == "groups"      ? Kind::Groups
            : category == "both"        ? Kind::Both
                                        : Kind::Unknown),
      traits_(traits),
      sets_(sets) {}

bool AnswerFaces::hasNumber(int value) const {
    if (traits_.answerNumbers == CardTraits::Numbers::Pictures)
        return entry(sets_.firstImageSet, value) != nullptr;
    return value >= 0 && value <= 9999;
}

bool AnswerFaces::hasGroup(int value) const {
    return entry(sets_.secondImageSet, value) && entry(sets_.thirdImageSet, value) &&
           entry(sets_.fourthImageSet, value);
}

bool AnswerFaces::has(int value) const {
    switch (kind_) {
        case Kind::Unknown: return false;
        case Kind::Numbers: return hasNumber(value);
        case Kind::Dots: return entry(sets_.fifthImageSet, value) != nullptr;
        case Kind::NumbersDots: return value == 0 || entry(sets_.sixthImageSet, value);
        case Kind::Groups: return hasGroup(value);
        case Kind::Both: return hasGroup(value) && hasNumber(value);
    }
    return false;
}

Face AnswerFaces::draw(int value, Rng& rng) const {
    switch (kind_) {
        case Kind::Dots: return PictureFace{*entry(sets_.fifthImageSet, value)};
        case Kind::NumbersDots:
            return PictureFace{value == 0 ? "dotsCard0" : *entry(sets_.sixthImageSet, value)};
        case Kind::Both:
            if (rng.coin()) break;
            [[fallthrough]];
        case Kind::Groups: {
            const std::array sets{&sets_.secondImageSet, &sets_.thirdImageSet,
                                  &sets_.fourthImageSet};
            return PictureFace{*entry(*rng.pick(sets), value)};
        }
        case Kind::Numbers:
        case Kind::Unknown: break;
    }
    if (traits_.answerNumbers == CardTraits::Numbers::Pictures)
        return PictureFace{*entry(sets_.firstImageSet, value)};
    return NumberFace{value};
}

Speech AnswerFaces::speech(int value, const Face& face) const {
    const bool group = kind_ == Kind::Groups || kind_ == Kind::Both;
    return group && traits_.groupsSpeakForThemselves ? speakFace(face) : speakNumber(value);
}

}  // namespace ravoz
