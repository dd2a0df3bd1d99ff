#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace sounds {

// A note of an instrument. Times are in beats from the tune's start.
struct Note {
    double start = 0, length = 0;
    int key = 60;       // as in MIDI: 60 is the C in the middle
    int strength = 80;  // 1 to 127
    double late = 0;    // in ms: the strings of a strummed chord follow each other
};

struct Part {
    int instrument = 0;           // of the General MIDI list; the drums are 128
    double volume = 0;            // against the loudest part, in decibels
    double side = 50, room = 40;  // 0 to 100; side 0 is left
    std::vector<Note> notes;
};

// A piece of music, read from a score that a person can write.
struct Tune {
    double tempo = 100;  // beats a minute
    double swing = 0.5;  // where the beat's second half begins
    double level = 0;    // against the voice, in decibels
    double thin = 0;     // taken away where voices are, in decibels
    bool loops = false;
    int bars = 0;
    std::vector<Part> parts;
};

Tune readTune(const std::filesystem::path& file);

}  // namespace sounds
