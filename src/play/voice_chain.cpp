/*
 * Turns a speech into clips with times, all worked out when it is added. The first may sound at
 * once, the others wait as timers in the scope, and over_ remembers when the last one ends so that
 * append() can go on from there.
 */
#include "play/voice_chain.h"

#include <algorithm>

namespace ravoz {

namespace {

// A clip begins up to a frame after it is asked for, and so ends that much later.
constexpr Millis kBreath = kFrame;

int channelOf(SpeechStep::Speaker speaker, SoundBank& sounds) {
    using Speaker = SpeechStep::Speaker;
    switch (speaker) {
        case Speaker::Number: return channel::kNumber;
        case Speaker::Rest: return channel::kNumberRest;
        case Speaker::Sign: return channel::kSign;
        case Speaker::Card: return sounds.currentCardChannel.take();
        case Speaker::Instruction: break;
    }
    return channel::kInstruction;
}

SoundRef soundOf(const SpeechStep& step, SoundBank& sounds) {
    using Clip = SpeechStep::Clip;
    switch (step.clip) {
        case Clip::Number: return sounds.gameNumSounds(step.number);
        case Clip::Hundred: return sounds.hundredSounds(step.number);
        case Clip::Word: return sounds.gameSounds(step.word);
        case Clip::Phrase: break;
    }
    return sounds.file("Audio/" + step.word + ".mp3");
}

}  // namespace

void VoiceChain::play(const Speech& speech) {
    scope_.end();
    over_ = 0ms;
    append(speech);
}

void VoiceChain::append(const Speech& speech) {
    const Millis start = left();
    Millis spoken = start;
    for (std::size_t i = 0; i < speech.size(); ++i) {
        const SpeechStep& step = speech[i];
        // The later of two times wins: the step's own, counted from the start of this speech, or
        // the end of the last clip plus the pause.
        const Millis at = std::max(start + step.at, spoken + step.pause);
        SoundRef sound = soundOf(step, game_.sounds);
        if (sound && i + 1 < speech.size()) {
            // Where a picture gives it time, a word is said to its end.
            const SpeechStep& next = speech[i + 1];
            const Millis whole = at + sound->length + kBreath;
            // With a word that would end at 800 ms, a next step at 100 ms without a pause takes
            // the onward clip; one at 1400 ms leaves the word whole.
            if (next.pause == 0ms && start + next.at < whole) sound = game_.sounds.onward(sound);
        }
        // Uses the length of the clip finally chosen. A missing sound takes no time.
        if (sound) spoken = at + sound->length + kBreath;
        if (at == 0ms)
            play(sound, step.speaker);
        else
            scope_.after(at, [this, sound, speaker = step.speaker] { play(sound, speaker); });
    }
    over_ = game_.engine.now() + spoken;
}

void VoiceChain::play(const SoundRef& sound, SpeechStep::Speaker speaker) {
    // The channel is picked only when the clip sounds, so a waiting card clip takes none
    // beforehand.
    game_.sounds.playReservedChannel(sound, channelOf(speaker, game_.sounds));
}

void VoiceChain::stop() {
    scope_.end();
    over_ = 0ms;
    game_.engine.audio().stop(channel::kInstruction);
}

Millis VoiceChain::left() const {
    if (!game_.savedData().enableSounds) return 0ms;
    return std::max(Millis{0}, over_ - game_.engine.now());
}

}  // namespace ravoz
