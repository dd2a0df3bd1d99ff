#pragma once

#include "../audio.h"

#include <array>

namespace sounds {

// One moment of speech.
struct SpeechFrame {
    static constexpr double seconds = 0.005;
    std::array<double, 45> colour{};  // mel cepstrum, warped as the model was trained
    double pitch = 0;                 // in Hz; 0 is voiceless
    double breath = 0;                // 0 a clear vowel, 1 a voiced hiss as in "z"
};

// `size` is that of the speaker's head, 1 the model's own; `growl` makes the vocal folds rattle.
Samples vocode(const std::vector<SpeechFrame>& frames, double size = 1, double growl = 0);

}  // namespace sounds
