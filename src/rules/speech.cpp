#include "rules/speech.h"

#include <utility>

namespace ravoz {

using namespace std::chrono_literals;
using Clip = SpeechStep::Clip;
using Speaker = SpeechStep::Speaker;

namespace {

const char* signWord(Sign sign) {
    switch (sign) {
        case Sign::Plus: break;
        case Sign::Minus: return "minus";
        case Sign::Times: return "times";
        case Sign::Divide: return "dividedBy";
    }
    return "plus";
}

}  // namespace

Speech speakNumber(int number) {
    if (number == 0) return {{Clip::Word, 0, "zero", Speaker::Number}};
    if (number < 0 || number > 999) return {};  // there are no words for them
    if (number <= 100) return {{Clip::Number, number, "", Speaker::Number}};
    Speech speech{{Clip::Hundred, number / 100, "", Speaker::Number}};
    if (number % 100 != 0) speech.push_back({Clip::Number, number % 100, "", Speaker::Rest, 900ms});
    return speech;
}

Speech speakWord(std::string word) { return {{Clip::Word, 0, std::move(word), Speaker::Card}}; }

Speech speakPhrase(std::string file) {
    return {{Clip::Phrase, 0, std::move(file), Speaker::Instruction}};
}

Speech speakCalculation(const Calculation& calculation) {
    const bool longFirst = calculation.first > 100;
    Speech speech = speakNumber(calculation.first);
    speech.push_back(
        {Clip::Word, 0, signWord(calculation.sign), Speaker::Sign, longFirst ? 1650ms : 550ms});
    for (SpeechStep step : speakNumber(calculation.second)) {
        step.at += longFirst ? 2450ms : 1200ms;
        speech.push_back(std::move(step));
    }
    return speech;
}

}  // namespace ravoz
