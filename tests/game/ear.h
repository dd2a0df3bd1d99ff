#pragma once

#include "engine/silent_audio.h"
#include "engine/testing/headless.h"
#include "game/watcher.h"

#include <optional>
#include <string>
#include <vector>

namespace ravoz::test {

// Hears all that is played while somebody plays, tells the watcher what a child would not
// understand or would miss, and writes the score of it.
class Ear {
public:
    Ear(const Headless& world, RavozMath& math, Watcher& watcher);

    // Something to be read in the score between what is heard.
    void note(const std::string& text) { notes_.push_back({now(), text}); }
    bool speaking() const;
    std::string score() const;

private:
    struct Note {
        Millis at;
        std::string text;
    };

    void listen();  // in every frame
    void hearVoices();
    void hearMusic();
    void look();
    bool movesThings() const;  // the game that is played
    bool findSounds() const;   // or the living host
    Millis now() const { return math_.game.engine.now(); }
    const std::string& wordsOf(const std::string& file) const;  // "" for effects and music

    const Headless& world_;
    RavozMath& math_;
    Watcher& watcher_;
    SilentAudio& audio_;
    Scope scope_;
    std::vector<Note> notes_;
    std::string place_, asked_, music_, lastVoice_;
    const GameEntry* game_ = nullptr;
    std::size_t heard_ = 0;                // clips that have begun
    std::size_t voices_ = 0;               // the voices among them
    std::optional<std::size_t> opening_;   // those before a game, until its first word is due
    std::optional<std::size_t> speaking_;  // the last voice, while it lasts
    Millis still_{0}, withoutMusic_{0};
};

}  // namespace ravoz::test
