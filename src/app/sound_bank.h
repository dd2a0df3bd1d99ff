#pragma once

#include "app/channels.h"
#include "engine/audio.h"
#include "engine/scope.h"

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace ravoz {

class Engine;

// Every sound by the name that the game has for it, and the one way to play it. The names and their
// files stand in content/sounds.tsv.
class SoundBank {
public:
    // `soundsOn` tells whether the player wants sounds; `voiceOf` names the voice file of a
    // picture.
    SoundBank(Engine& engine, const std::filesystem::path& contentFolder,
              std::function<bool()> soundsOn, std::function<std::string(std::string_view)> voiceOf);

    // Plays only when sounds are on, at full volume, and cuts off what the channel plays. An absent
    // sound is silent.
    // Only one voice speaks at a time, whatever its channel: a new one ends the last one. An effect
    // never does: it plays on a spare channel while a voice has its own.
    void playReservedChannel(const SoundRef& sound, int channel);
    void play(std::string_view handle, int channel) { playReservedChannel(get(handle), channel); }
    // On the next of the channels that the things of a game share.
    void playInGame(const SoundRef& sound) {
        playReservedChannel(sound, currentGameChannel.take());
    }
    void playInGame(std::string_view handle) { playInGame(get(handle)); }
    bool speaking() const;                          // somebody
    Millis heardFor(const SoundRef& sound) const;   // nothing waits for a sound that is off
    Millis lastHeard(const SoundRef& voice) const;  // when it began; 0: never
    // A button's click, by the player that this store has for it.
    void click(bool apart);

    // "clickSound"; for lists, entry `number` from 1: ("popSounds", 2).
    SoundRef get(std::string_view handle, int number = 1);
    int count(std::string_view list) const;
    SoundRef gameSounds(std::string_view key);  // a word, a picture's name, an effect
    std::string gameSoundFile(std::string_view key) const;
    SoundRef gameNumSounds(int number);    // 1 to 100
    SoundRef hundredSounds(int hundreds);  // 1 to 9
    SoundRef introSounds(std::string_view key);
    SoundRef characterSounds(std::string_view key);
    SoundRef file(const std::string& name);  // "Audio/x.mp3"
    // The same word as it is said when its sentence goes on.
    SoundRef onward(const SoundRef& sound);

    // Read the files ahead: those of the menus at once, those of the games a few in every frame.
    void loadMenuSounds();
    void loadGameSounds(Scope& scope);

    channel::Rotating currentCharNameChannel = channel::kHostNames,
                      currCharSoundChannel = channel::kHostSounds,
                      currOtherMainChannel = channel::kMainEffects,
                      currentCardChannel = channel::kCardNames,
                      currentWrongChannel = channel::kWrongPicks,
                      currentGameChannel = channel::kActors,
                      currentCountChannel = channel::kCounting,
                      currentCursorChannel = channel::kCursor, currentPopChannel = channel::kPops;

private:
    Engine& engine_;
    std::function<bool()> soundsOn_;
    std::function<std::string(std::string_view)> voiceOf_;
    std::map<std::string, std::vector<std::string>, std::less<>> files_;  // by handle, in order
    std::vector<std::string> menuFiles_, gameFiles_;
    channel::Rotating spare_ = channel::kBesideVoice;
    bool gameSoundsAsked_ = false;
    std::map<SoundRef, Millis> heard_;  // the voices
    int speaking_ = 0;  // the channel of the last voice, unless it plays something else by now
};

}  // namespace ravoz
