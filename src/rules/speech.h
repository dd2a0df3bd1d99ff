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
    std::chrono::milliseconds at{0};  // from the moment when the reading starts

    bool operator==(const SpeechStep&) const = default;
};

using Speech = std::vector<SpeechStep>;

Speech speakNumber(int number);
Speech speakWord(std::string word);
Speech speakPhrase(std::string file);
// "twelve" "plus" "three".
Speech speakCalculation(const Calculation& calculation);

}  // namespace ravoz
