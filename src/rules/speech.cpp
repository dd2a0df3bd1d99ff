/*
 * Builds what is read aloud as lists of clips, which `operator+` strings together in order. An
 * empty list stands for nothing to say and can be joined or delayed like any other.
 */
#include "rules/speech.h"

#include <utility>

namespace ravoz {

using Clip = SpeechStep::Clip;
using Speaker = SpeechStep::Speaker;

namespace {

// Plus leaves the switch for the last return, so every path gives a word. There is no default, so
// that the compiler can point out a sign that is not handled.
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

Speech operator+(Speech speech, const Speech& next) {
    speech.insert(speech.end(), next.begin(), next.end());
    return speech;
}

Speech afterPause(std::chrono::milliseconds pause, Speech speech) {
    // Pauses add up, whereas `startingAt` replaces the time set before.
    if (!speech.empty()) speech.front().pause += pause;
    return speech;
}

Speech startingAt(std::chrono::milliseconds time, Speech speech) {
    if (!speech.empty()) speech.front().at = time;
    return speech;
}

Speech speakNumber(int number) {
    if (number == 0) return {{Clip::Word, 0, "zero", Speaker::Number}};
    if (number < 0 || number > 999) return {};  // there are no words for them
    if (number <= 100) return {{Clip::Number, number, "", Speaker::Number}};
    // 345 becomes "three hundred" and 45, and 300 needs the first clip only. The second clip has
    // another speaker, so it does not cut off the first.
    Speech speech{{Clip::Hundred, number / 100, "", Speaker::Number}};
    if (number % 100 != 0) speech.push_back({Clip::Number, number % 100, "", Speaker::Rest});
    return speech;
}

Speech speakWord(std::string word) { return {{Clip::Word, 0, std::move(word), Speaker::Card}}; }

Speech speakPhrase(std::string file) {
    return {{Clip::Phrase, 0, std::move(file), Speaker::Instruction}};
}

Speech speakSign(Sign sign) { return {{Clip::Word, 0, signWord(sign), Speaker::Sign}}; }

Speech speakCalculation(const Calculation& calculation) {
    return speakNumber(calculation.first) + speakSign(calculation.sign) +
           speakNumber(calculation.second);
}

}  // namespace ravoz
