/*
 * Reckons from the sounds' lengths and the time given to step what each channel plays and when it
 * ends. load looks a file up in the index that the constructor has read and keeps the result. play
 * and stop update the channel and call emit, silence and level, which do nothing here and are
 * there for a derived class. Starts, ends and fades are dated by now_, which only step moves on.
 */
#include "engine/silent_audio.h"

#include <fstream>
#include <sstream>
#include <utility>

namespace ravoz {

namespace {

constexpr int kShortPlayer = 0;  // kept beside the numbered channels

}  // namespace

SilentAudio::SilentAudio(std::filesystem::path resources) : resources_(std::move(resources)) {
    // One line a sound: file, milliseconds, samples, encoder delay, and "voice" where one speaks or
    // "word" where it has two readings.
    std::ifstream index(resources_ / "Audio" / "index.tsv");
    for (std::string line; std::getline(index, line);) {
        std::istringstream fields(line);
        std::string file, kind;
        double length = 0;
        Entry entry;
        // A line without a name and a length is skipped; the other fields may be missing and stay
        // 0 or false. With 1500, 66150, 1000 and word, a sound lasts 1.5 s and is both voice and
        // joins.
        if (std::getline(fields, file, '\t') && fields >> length) {
            fields >> entry.samples >> entry.delay >> kind;
            entry.joins = kind == "word";
            entry.voice = entry.joins || kind == "voice";
            entry.length = Millis{length};
            // emplace keeps the first of several lines for one file.
            index_.emplace(file, entry);
        }
    }
}

void SilentAudio::tell(const std::string& problem) const {
    if (report) report(problem);
}

void SilentAudio::forgetLoaded() {
    channels_.clear();
    loaded_.clear();
}

const SilentAudio::Entry* SilentAudio::entry(const std::string& file) const {
    const auto it = index_.find(file);
    return it == index_.end() ? nullptr : &it->second;
}

SoundRef SilentAudio::load(const std::string& file) {
    if (const auto it = loaded_.find(file); it != loaded_.end()) return it->second;
    SoundRef sound;
    if (const Entry* known = entry(file)) sound = open(file, *known);
    if (!sound) tell("missing sound: " + file);
    // A failure is kept as null as well, so a missing sound is told once and not at every load.
    return loaded_.emplace(file, sound).first->second;
}

SoundRef SilentAudio::open(const std::string& file, const Entry& entry) {
    auto sound = std::make_shared<Sound>();
    describe(*sound, file, entry);
    return sound;
}

void SilentAudio::describe(Sound& sound, const std::string& file, const Entry& entry) {
    sound.file = file;
    sound.length = entry.length;
    sound.voice = entry.voice;
    sound.joins = entry.joins;
}

void SilentAudio::emit(int, const SoundRef&, int) {}
void SilentAudio::silence(int) {}
void SilentAudio::level(int, double) {}

SilentAudio::Channel& SilentAudio::at(int channel) { return channels_[channel]; }

void SilentAudio::reserveChannels(int count) {
    for (int channel = 1; channel <= count; ++channel) at(channel);
}

void SilentAudio::over(Channel& channel, bool cut) {
    if (!std::exchange(channel.sound, nullptr)) return;
    // log counts from the first entry ever written: with log 12 and 10 forgotten, the place is 2.
    // A negative place means that the entry was dropped while the sound still played.
    const long place = channel.log - forgotten_;
    if (channel.log >= 0 && place >= 0 && place < static_cast<long>(heard_.size())) {
        heard_[static_cast<std::size_t>(place)].end = now_;
        heard_[static_cast<std::size_t>(place)].cut = cut;
    }
    channel.log = -1;
}

void SilentAudio::play(int number, const SoundRef& sound, int loops) {
    Channel& channel = at(number);
    // What played is logged as cut before the new sound is looked at, so playing null just stops
    // the channel.
    if (channel.sound) {
        over(channel, true);
        silence(number);
    }
    if (!sound) return;
    channel.sound = sound;
    channel.start = now_;
    channel.loops = loops;
    if (keepHeard) {
        channel.log = forgotten_ + static_cast<long>(heard_.size());
        heard_.push_back({sound->file, number, now_, std::nullopt, false});
    }
    level(number, channel.volume);
    emit(number, sound, loops);
}

void SilentAudio::stop(int number) {
    Channel& channel = at(number);
    if (!channel.sound) return;
    over(channel, true);
    silence(number);
}

bool SilentAudio::busy(int number) const {
    const auto it = channels_.find(number);
    return it != channels_.end() && it->second.sound;
}

void SilentAudio::setVolume(int number, double volume) {
    Channel& channel = at(number);
    // A fade still running would overwrite the volume at the next step.
    channel.fading = false;
    channel.volume = volume;
    level(number, volume);
}

double SilentAudio::volume(int number) const {
    const auto it = channels_.find(number);
    return it == channels_.end() ? 1 : it->second.volume;
}

void SilentAudio::fade(int number, double volume, Millis time) {
    // step divides by the time, so 0 must not get there.
    if (time <= Millis{0}) return setVolume(number, volume);
    Channel& channel = at(number);
    channel.fading = true;
    channel.fadeFrom = channel.volume;
    channel.fadeTo = volume;
    channel.fadeStart = now_;
    channel.fadeTime = time;
}

void SilentAudio::playShort(const SoundRef& sound, Action done) {
    // Cleared first, so the action of a short sound that is cut off here is not called; without a
    // sound, done is dropped too.
    shortDone_ = nullptr;
    play(kShortPlayer, sound);
    if (sound) shortDone_ = std::move(done);
}

void SilentAudio::step(Millis now) {
    now_ = now;
    bool shortOver = false;
    for (auto& [number, channel] : channels_) {
        if (channel.fading) {
            // A fade from 1 to 0 over 400 ms has a share of 0.25 after 100 ms, which gives 0.75.
            // The limit of 1 ends it at fadeTo however late the step comes.
            const double share = std::min(1.0, (now_ - channel.fadeStart) / channel.fadeTime);
            channel.volume = channel.fadeFrom + (channel.fadeTo - channel.fadeFrom) * share;
            channel.fading = share < 1;
            level(number, channel.volume);
        }
        if (!channel.sound || channel.loops < 0) continue;
        // loops counts repeats: 500 ms with 2 loops are over after 1500 ms. Negative loops were
        // passed over above and go on until stopped.
        if (now_ - channel.start < channel.sound->length * (channel.loops + 1)) continue;
        over(channel, false);
        shortOver |= number == kShortPlayer;
    }
    // Runs after the loop, since done may play sounds and change channels_. It is taken out of
    // shortDone_ first, so that a playShort inside it can store the next action.
    if (shortOver)
        if (const Action done = std::exchange(shortDone_, nullptr)) done();
}

}  // namespace ravoz
