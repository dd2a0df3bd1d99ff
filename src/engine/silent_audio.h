#pragma once

#include "engine/audio.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace ravoz {

// Keeps account of what each channel plays, by the engine's clock. On its own it is the audio of
// tests and of machines without a sound device; with an output derived from it, it is heard.
class SilentAudio : public Audio {
public:
    explicit SilentAudio(std::filesystem::path resources);

    SoundRef load(const std::string& file) override;
    void reserveChannels(int count) override;
    void play(int channel, const SoundRef& sound, int loops = 0) override;
    void stop(int channel) override;
    bool busy(int channel) const override;
    void setVolume(int channel, double volume) override;
    double volume(int channel) const override;
    void fade(int channel, double volume, Millis time) override;
    void playShort(const SoundRef& sound, Action done = {}) override;
    void suspend(bool) override {}
    void step(Millis now) override;

    // All that was played so far, for those who judge what a child hears. `end` is when it was cut
    // off or over; what still plays has none.
    struct Heard {
        std::string file;
        int channel = 0;  // 0: the short-sound player
        Millis start{0};
        std::optional<Millis> end;
        bool cut = false;
    };
    const std::vector<Heard>& heard() const { return heard_; }
    void forgetHeard() {
        forgotten_ += static_cast<long>(heard_.size());
        heard_.clear();
    }
    bool keepHeard = false;

protected:
    // What the index of the built sounds says of a file.
    struct Entry {
        Millis length{0};
        long samples = 0;  // a second has 44,100; 0: unknown
        long delay = 0;    // samples of silence that the encoder put in front
        bool voice = false, joins = false;
    };
    const Entry* entry(const std::string& file) const;
    const std::filesystem::path& resources() const { return resources_; }
    void tell(const std::string& problem) const;
    void forgetLoaded();

    virtual SoundRef open(const std::string& file, const Entry& entry);
    static void describe(Sound& sound, const std::string& file, const Entry& entry);
    virtual void emit(int channel, const SoundRef& sound, int loops);
    virtual void silence(int channel);
    virtual void level(int channel, double volume);

private:
    struct Channel {
        SoundRef sound;
        Millis start{0};
        int loops = 0;
        double volume = 1;
        double fadeFrom = 1, fadeTo = 1;
        Millis fadeStart{0}, fadeTime{0};
        bool fading = false;
        long log = -1;
    };
    void over(Channel& channel, bool cut);
    Channel& at(int channel);

    std::filesystem::path resources_;
    std::unordered_map<std::string, Entry> index_;
    std::unordered_map<std::string, SoundRef> loaded_;
    std::map<int, Channel> channels_;
    Action shortDone_;
    Millis now_{0};
    std::vector<Heard> heard_;
    long forgotten_ = 0;
};

}  // namespace ravoz
