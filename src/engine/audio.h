#pragma once

#include "engine/time.h"

#include <functional>
#include <memory>
#include <string>

namespace ravoz {

// One sound file, loaded whole and ready to be heard at once.
struct Sound {
    virtual ~Sound() = default;
    std::string file;
    Millis length{0};
    bool voice = false;  // somebody speaks
    // A word of which "NAME-on" is the other reading: with more of the sentence to come.
    bool joins = false;
};
// An empty reference is an absent sound: playing it is silent.
using SoundRef = std::shared_ptr<const Sound>;

// Plays sounds on numbered channels, from 1 on. A channel plays one sound at a time and keeps its
// volume until it is changed. Without a sound device everything goes on in silence, at the same
// times.
class Audio {
public:
    virtual ~Audio() = default;

    // A missing or broken file is reported once, with its path, and gives an absent sound.
    virtual SoundRef load(const std::string& file) = 0;

    virtual void reserveChannels(int count) = 0;
    // Stops what the channel plays. `loops` is the number of repetitions; -1 repeats without end.
    virtual void play(int channel, const SoundRef& sound, int loops = 0) = 0;
    virtual void stop(int channel) = 0;
    virtual bool busy(int channel) const = 0;
    virtual void setVolume(int channel, double volume) = 0;  // 0 to 1
    virtual double volume(int channel) const = 0;
    virtual void fade(int channel, double volume, Millis time) = 0;

    // The separate player for clicks: one sound at a time, beside the channels.
    virtual void playShort(const SoundRef& sound, Action done = {}) = 0;

    virtual void suspend(bool silent) = 0;  // while the window is hidden
    virtual void step(Millis now) = 0;      // once a frame: fades and ends

    // Told of sounds that are missing or broken.
    std::function<void(const std::string&)> report;
};

}  // namespace ravoz
