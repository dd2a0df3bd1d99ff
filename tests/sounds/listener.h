#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace ravoz::test {

// Somebody who did not make the recordings and writes down what is said: a speech recogniser that
// knows the words of the game, and so can take one for another. What was once heard is kept beside
// the sounds, under the recording's own bytes, and a recording is heard anew when it has changed.
class Listener {
public:
    struct Clip {
        std::string name;   // "Audio/touchThe.mp3"
        std::string words;  // what is to be heard, in small letters
        std::string heard;
    };

    // Expects one of the clips' texts, each as likely as any other.
    static void hearOneOf(std::vector<Clip>& clips);
    // Expects any words of the clips' texts, a little sooner in the order in which they stand
    // there.
    static void hearWords(std::vector<Clip>& clips);
};

// "Which one's odd?" as the recogniser writes it: "which one's odd".
std::string plainWords(const std::string& text);

}  // namespace ravoz::test
