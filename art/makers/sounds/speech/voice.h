#pragma once

#include "../audio.h"
#include "reader.h"

#include <memory>
#include <optional>

namespace sounds {

// How a line is said. Pitches are in half tones.
struct Manner {
    double speed = 1;              // 1 is the voice's own pace
    double slowest = 1;            // when there is more time
    double pitch = 0;              // above the voice's own
    double liveliness = 1;         // how far the melody moves
    std::optional<double> ending;  // where it ends, from its middle pitch; empty: as it falls
    double size = 1;               // of the speaker's head: 0.7 is a small creature, 1.4 a big one
    double growl = 0;              // 0 to 1
};

// What is said: phones, of which only the words from `first` to `last` are kept. The others lend
// them the melody and the sound of a word inside a sentence.
struct Line {
    std::vector<Phone> phones;
    int first = 1;
    int last = 1000;
};

// The voice: a statistical model of a speaker gives the course of pitch and tone colour, and a
// vocoder of our own makes it sound, with breath between the harmonics instead of the buzz of bare
// pulses. Each thread has a voice of its own.
class Voice {
public:
    Voice();
    ~Voice();
    Samples speak(const Line& line, const Manner& manner);

private:
    struct Model;
    std::unique_ptr<Model> model_;
};

}  // namespace sounds
