#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "rules/calculation.h"

namespace ravoz {

// One clip of what is read aloud. A new card or the win cuts off the steps still to come.
struct SpeechStep {
    enum class Clip {
        Number,   // `gameNumSounds`, 1 to 100
        Hundred,  // `hundredSounds`, 1 to 9: "three hundred ..."
        Word,     // `gameSounds`
        Phrase,   // the recording "Audio/" + word + ".mp3"
    };
    // Who speaks: clips of one speaker cut each other off.
    enum class Speaker { Number, Rest, Sign, Card, Instruction };

    Clip clip = Clip::Word;
    int number = 0;
    std::string word;
    Speaker speaker = Speaker::Card;
    // It follows the clip before it at once, unless a pause is meant or a picture sets the time.
    std::chrono::milliseconds pause{0};
    std::chrono::milliseconds at{0};  // from the start of the reading; never earlier

    bool operator==(const SpeechStep&) const = default;
};

using Speech = std::vector<SpeechStep>;

// One sentence of both.
Speech operator+(Speech speech, const Speech& next);
Speech afterPause(std::chrono::milliseconds pause, Speech speech);
Speech startingAt(std::chrono::milliseconds time, Speech speech);

Speech speakNumber(int number);
Speech speakWord(std::string word);
Speech speakPhrase(std::string file);
Speech speakSign(Sign sign);
// "twelve" "plus" "three".
Speech speakCalculation(const Calculation& calculation);

}  // namespace ravoz
