#pragma once

#include "engine/headless.h"
#include "engine/silent_audio.h"
#include "game/ravoz_math.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace ravoz::test {

// What each voice says, by its file: "Audio/howMany.mp3" says "How many …".
std::map<std::string, std::string> spokenWords();

// A child that plays level after level of the second grade, and all that it hears meanwhile.
class Hearing {
public:
    enum class Manner {
        patient,  // hears everything out before it touches a card
        hasty,    // touches a card as soon as it can
    };
    Hearing(Manner manner, std::uint64_t seed, Version version = {});

    // From the logo over the title and the chooser to the map, where so many levels are finished.
    void open(int finished);
    // Takes the host in the middle of the map if nobody has called yet, and wins its level.
    void playLevel();
    // Until the map is left alone, or the next level has begun.
    void comeBack();

    // Everything in its order, as a score to read.
    std::string score();
    // What is wrong with it, each with the moment when it is heard.
    std::vector<std::string> faults();

    Headless world;
    RavozMath math;

private:
    struct Note {  // what happens on the screen
        enum class Kind { place, asked, pick };
        Kind kind;
        Millis at;
        std::string text;
    };
    struct Clip {
        std::string file, words;  // no words: an effect or music
        int channel;
        Millis start, end;
        bool cut, music;
        bool voice() const { return !words.empty(); }
    };

    void note(Note::Kind kind, std::string text);
    void look();  // in every frame
    std::vector<Clip> clips();
    std::string told(Millis from);  // until the next pick, in words
    bool speaking() const;
    void waitFor(const std::string& what, Millis atMost, const std::function<bool()>& there);
    void touch(const std::string& name);
    void hearOut();
    void playGame();

    const Manner manner_;
    const std::map<std::string, std::string> words_;
    Rng rng_;
    Scope scope_;
    std::vector<Note> notes_;
    std::string place_, asked_;
};

}  // namespace ravoz::test
