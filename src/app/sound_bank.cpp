/*
 * Finds the files behind the game's sound handles, loads them and plays them so that one voice is
 * heard at a time. The constructor fills a map of handles and two lists for reading ahead from
 * sounds.tsv. The lookups end in file(), which has the engine's audio load the sound, and
 * playReservedChannel then picks the channel. Its choice rests on speaking_, the channel of the
 * last voice, or 0.
 */
#include "app/sound_bank.h"

#include "content/tables/number_words.h"
#include "engine/engine.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <utility>

namespace ravoz {

namespace {

constexpr std::size_t kFilesAFrame = 12;  // a few milliseconds' reading

std::string audioFile(std::string_view name) { return "Audio/" + std::string(name) + ".mp3"; }

std::string joined(std::string_view table, std::string_view key) {
    return std::string(table) + "." + std::string(key);
}

}  // namespace

SoundBank::SoundBank(Engine& engine, const std::filesystem::path& contentFolder,
                     std::function<bool()> soundsOn,
                     std::function<std::string(std::string_view)> voiceOf)
    : engine_(engine), soundsOn_(std::move(soundsOn)), voiceOf_(std::move(voiceOf)) {
    std::ifstream table(contentFolder / "sounds.tsv");
    for (std::string line; std::getline(table, line);) {
        // A line such as "popSounds game a b" gives the handle two files, Audio/a.mp3 and
        // Audio/b.mp3, and puts both on the game list.
        if (line.empty() || line.starts_with('#')) continue;
        std::istringstream fields(line);
        std::string handle, batch, name;
        fields >> handle >> batch;
        auto& files = files_[handle];
        while (fields >> name) files.push_back(audioFile(name));
        auto& together = batch == "menu" ? menuFiles_ : gameFiles_;
        together.insert(together.end(), files.begin(), files.end());
    }
    // Reading to the end sets eof; a table that did not open stops the loop without it, and is
    // reported.
    if (!table.eof()) engine_.report("sounds.tsv: cannot be read");
    for (int number = 0; number <= 100; ++number)
        gameFiles_.push_back(audioFile(numberWord(number)));
}

void SoundBank::playReservedChannel(const SoundRef& sound, int channel) {
    if (!soundsOn_()) return;
    Audio& audio = engine_.audio();
    const bool voice = sound && sound->voice;
    // An effect moves to a spare channel only while the voice on its own one still sounds. An
    // absent sound counts as an effect, so it does not silence the voice either.
    if (!voice && channel == speaking_ && speaking()) channel = spare_.take();
    if (voice && speaking_) audio.stop(speaking_);
    // An effect that gets here on the voice's old channel finds the voice finished. Storing 0 then
    // keeps speaking() from taking the effect for a voice.
    if (voice || speaking_ == channel) speaking_ = voice ? channel : 0;
    if (voice) heard_[sound] = engine_.now();
    audio.stop(channel);
    audio.setVolume(channel, 1);
    audio.play(channel, sound);
}

Millis SoundBank::heardFor(const SoundRef& sound) const {
    return sound && soundsOn_() ? sound->length : 0ms;
}

Millis SoundBank::lastHeard(const SoundRef& voice) const {
    const auto heard = heard_.find(voice);
    return heard == heard_.end() ? 0ms : heard->second;
}

bool SoundBank::speaking() const { return speaking_ && engine_.audio().busy(speaking_); }

void SoundBank::click(bool apart) {
    if (!soundsOn_()) return;
    if (apart)
        engine_.audio().playShort(get("clickSound"));
    else
        play("clickSound", channel::kClick);
}

SoundRef SoundBank::file(const std::string& name) { return engine_.audio().load(name); }

SoundRef SoundBank::get(std::string_view handle, int number) {
    const auto it = files_.find(handle);
    // Numbers count from 1: a list of three takes 1 to 3, while 0 and 4 are reported and give
    // null.
    if (it == files_.end() || number < 1 || number > static_cast<int>(it->second.size())) {
        engine_.report("unknown sound: " + std::string(handle) + " " + std::to_string(number));
        return nullptr;
    }
    return file(it->second[static_cast<std::size_t>(number) - 1]);
}

int SoundBank::count(std::string_view list) const {
    const auto it = files_.find(list);
    return it == files_.end() ? 0 : static_cast<int>(it->second.size());
}

// A "gameSounds." row in the table comes first; without one, voiceOf_ names the file.
std::string SoundBank::gameSoundFile(std::string_view key) const {
    const auto it = files_.find(joined("gameSounds", key));
    return it == files_.end() ? audioFile(voiceOf_(key)) : it->second.at(0);
}

SoundRef SoundBank::gameSounds(std::string_view key) {
    return key.empty() ? nullptr : file(gameSoundFile(key));
}

SoundRef SoundBank::gameNumSounds(int number) {
    // 0 is accepted as well as 1 to 100, matching the number words that the constructor lists.
    return number >= 0 && number <= 100 ? file(audioFile(numberWord(number))) : nullptr;
}

SoundRef SoundBank::hundredSounds(int hundreds) {
    return hundreds >= 1 && hundreds <= 9 ? get("hundredSounds", hundreds) : nullptr;
}

SoundRef SoundBank::onward(const SoundRef& sound) {
    if (!sound || !sound->joins) return sound;
    std::string name = sound->file;
    // The ending goes in before the last dot: "Audio/ten.mp3" becomes "Audio/ten-on.mp3".
    return file(name.insert(name.rfind('.'), "-on"));
}

SoundRef SoundBank::introSounds(std::string_view key) {
    return key.empty() ? nullptr : file(audioFile(key));
}

SoundRef SoundBank::characterSounds(std::string_view key) {
    if (key.empty()) return nullptr;
    const std::string handle = joined("characterSounds", key);
    return files_.contains(handle) ? get(handle) : file(audioFile(key));
}

void SoundBank::loadMenuSounds() {
    for (const std::string& name : menuFiles_) file(name);
}

void SoundBank::loadGameSounds(Scope& scope) {
    // Later calls do nothing, whatever scope they bring, so the first scope has to last until the
    // reading is done.
    if (std::exchange(gameSoundsAsked_, true)) return;
    // Rounded up so that a last, partly filled frame is run too: 101 files need 9 frames, the last
    // one reading 5.
    const std::size_t frames = (gameFiles_.size() + kFilesAFrame - 1) / kFilesAFrame;
    scope.every(
        kFrame,
        [this, next = std::size_t{0}]() mutable {
            // The lambda keeps next from one frame to the following one, and the minimum stops it
            // at the end of the list.
            for (const std::size_t end = std::min(next + kFilesAFrame, gameFiles_.size());
                 next < end; ++next)
                file(gameFiles_[next]);
        },
        static_cast<int>(frames));
}

}  // namespace ravoz
