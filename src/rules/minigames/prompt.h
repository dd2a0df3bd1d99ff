#pragma once

#include "rules/lines.h"
#include "rules/speech.h"

namespace ravoz {

// What a game writes and says to ask for something.
struct Prompt {
    Lines lines;
    Speech speech;
};

// Makes a number or a name a part of the instruction, so that it falls silent with it.
inline Speech inInstruction(Speech words) {
    for (SpeechStep& word : words) word.speaker = SpeechStep::Speaker::Instruction;
    return words;
}

}  // namespace ravoz
