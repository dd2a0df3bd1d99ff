#pragma once

#include <string>

#include "rules/speech.h"

namespace ravoz {

// What one and many of a thing are called.
struct Noun {
    std::string name, plural;  // as they are written
    std::string pluralVO;

    const std::string& written(int count) const { return count == 1 ? name : plural; }
    // The name is that of its recording: as a word, "block" stands for a picture of many.
    Speech spoken(int count) const { return count == 1 ? speakPhrase(name) : speakWord(pluralVO); }
};

}  // namespace ravoz
