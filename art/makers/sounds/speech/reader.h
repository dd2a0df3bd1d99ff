#pragma once

#include <string>
#include <vector>

namespace sounds {

// One sound of speech with all that surrounds it, as the voice model asks for it.
struct Phone {
    std::string name;     // "ah", "t"; "pau" is silence
    std::string context;  // the model's description: neighbours, stress, place in the phrase
    int word = 0;         // counted from 1; 0 in a pause
    bool stressed = false;
};

// Turns written words into phones, with festival's American rules and dictionary. Festival keeps
// global state: there is one reader, and only the main thread uses it.
class Reader {
public:
    static Reader& shared();
    // `word` is said as `sounds` from now on: "CH-AO-N s-iy", the stressed syllable in capitals.
    void teach(const std::string& word, const std::string& sounds);
    std::vector<Phone> read(const std::string& text);

private:
    Reader();
};

}  // namespace sounds
