/*
 * At each frame the ear compares the log of clips in SilentAudio with the state of the game. It
 * looks at the screen first, then at the voices, then at the music, and what breaks a rule goes to
 * the watcher as a fault. What it sees on the way becomes notes, and score() merges these with the
 * clips by time. heard_ and speaking_ are places in the log, so the log has to be kept from the
 * start.
 */
#include "game/ear.h"

#include "minigames/mover.h"
#include "support/spoken.h"
#include "support/way.h"

#include <cstdio>
#include <sstream>
#include <utility>

namespace ravoz::test {

namespace {

using channel::kLevelMusic, channel::kMenuMusic, channel::kVictoryMusic;

constexpr Millis kStill{4s};  // a child looks on so long without hearing anything but music
constexpr Millis kWithoutMusic{8s};
constexpr Millis kJoint{60};      // words of one sentence may touch
constexpr Millis kAtOnce{150};    // from a touch to what it starts or ends
constexpr Millis kFlight{420};    // a thing that a key sends to its place is named there
constexpr Millis kNextHost{2s};   // until it is there and says its name
constexpr Millis kQuestion{400};  // from a game's first frame to its first word
constexpr Millis kOffered{700};   // the same from when a mini-game first offers something

std::string seconds(Millis time) {
    char text[16];
    std::snprintf(text, sizeof text, "%8.2f", time.count() / 1000);
    return text;
}

}  // namespace

Ear::Ear(const Headless& world, RavozMath& math, Watcher& watcher)
    : world_(world),
      math_(math),
      watcher_(watcher),
      audio_(dynamic_cast<SilentAudio&>(math.game.engine.audio())),
      scope_(math.game.engine) {
    audio_.keepHeard = true;
    scope_.eachFrame([this] { listen(); });
}

// The empty string is static because a reference to it is returned.
const std::string& Ear::wordsOf(const std::string& file) const {
    static const std::string none;
    const auto words = spokenWords().find(file);
    return words == spokenWords().end() ? none : words->second;
}

bool Ear::speaking() const { return speaking_ && !audio_.heard()[*speaking_].end; }

// With no game at all the cast gives null, so the answer is false.
bool Ear::movesThings() const {
    return dynamic_cast<const MovingGame*>(math_.play().currentGame()) != nullptr;
}

// It takes from a copy, so the shared constant stays as it is.
bool Ear::findSounds() const {
    channel::Rotating both = channel::kHostSounds;
    return audio_.busy(both.take()) || audio_.busy(both.take());
}

// look() comes first: it stores how many voices there were before the game, and a first word that
// begins in the same frame must be counted after that.
void Ear::listen() {
    look();
    hearVoices();
    hearMusic();
}

// A voice that has ended is judged before the new clips are read, because the loop below
// overwrites speaking_ and the old voice would then go unjudged.
void Ear::hearVoices() {
    const auto& heard = audio_.heard();
    const auto lengthOf = [this](const auto& clip) {
        return math_.game.sounds.file(clip.file)->length;
    };
    if (speaking_ && heard[*speaking_].end) {
        const auto& clip = heard[*speaking_];
        const Millis answer = math_.game.menu.onMap() ? kNextHost
                              : movesThings()         ? kFlight
                                                      : kAtOnce;
        // A clip of 1000 ms that stops after 950 lacks only 50 ms and passes. Stopped after 900 it
        // is a fault, unless the last input is recent enough to explain it.
        if (clip.cut && lengthOf(clip) - (*clip.end - clip.start) > kJoint &&
            now() - world_.lastInput() > answer)
            watcher_.fault("\"" + wordsOf(clip.file) + "\" is cut off");
        speaking_.reset();
    }
    for (; heard_ < heard.size(); ++heard_) {
        const auto& clip = heard[heard_];
        const std::string& words = wordsOf(clip.file);
        if (words.empty()) continue;
        if (speaking())
            watcher_.fault("\"" + words + "\" is said over \"" + wordsOf(heard[*speaking_].file) +
                           "\"");
        // lastVoice_ is the last voice on whatever channel, so the same praise may come again once
        // something else has been said between.
        if (clip.channel == channel::kPraise && words.ends_with('!') && clip.file == lastVoice_)
            watcher_.fault("\"" + words + "\" is echoed");
        if (clip.channel == channel::kInstruction && math_.play().currentGame() && findSounds())
            watcher_.fault("\"" + words + "\" is said over what the host has found");
        lastVoice_ = clip.file;
        speaking_ = heard_;
        ++voices_;
    }
}

void Ear::hearMusic() {
    const auto sounds = [this](int channel) {
        return audio_.busy(channel) && audio_.volume(channel) > 0;
    };
    std::string music;
    for (const auto& [channel, name] :
         {std::pair{kMenuMusic, " menu"}, {kLevelMusic, " level"}, {kVictoryMusic, " victory"}})
        if (sounds(channel)) music += name;
    if (music != music_) note("music:" + (music.empty() ? " none" : music));
    music_ = music;
    // Each name begins with a space, so a space after the first character means a second name, as
    // in " menu level".
    if (music.find(' ', 1) != music.npos) watcher_.fault("two pieces of music at once:" + music);
    withoutMusic_ = music.empty() ? withoutMusic_ + kFrame : 0ms;
    if (withoutMusic_ > kWithoutMusic) watcher_.fault("there is no music");

    // Silence counts only while the buttons are off. As soon as they work, or a channel from 3 to
    // 40 is busy, the time starts again from zero.
    bool still = !math_.game.menu.buttonsActive();
    for (int channel = 3; still && channel <= 40; ++channel) still = !audio_.busy(channel);
    still_ = still ? still_ + kFrame : 0ms;
    if (still_ > kStill) watcher_.fault("nothing is heard and nothing can be done");
}

void Ear::look() {
    const std::string place = watcher_.where();
    // After a game is over a new place waits: place_ keeps its old value, so the change is still
    // noticed later.
    if (place != place_ && !math_.play().currentGameOver()) note("== " + (place_ = place));
    const DisplayLayers& layers = math_.game.layers;
    const std::string asked = layers.questionText->text() + " " + layers.questionTextTwo->text();
    // Two empty texts make " ". That is not noted but is remembered, so the same question is noted
    // again after a blank.
    if (asked != asked_ && asked != " ") note("reads: " + asked);
    asked_ = asked;

    const GameEntry* const game = math_.play().currentRecord();
    LevelGame* const played = math_.play().currentGame();
    // The count of voices before the game is kept here. The exchange below empties it, so the
    // first word is checked once for each opening.
    if (game != game_) opening_ = game ? std::optional(voices_) : std::nullopt;
    // A mini-game opens with a show: its first word is due when it offers something.
    if (opening_ && (!dynamic_cast<MiniGame*>(played) || !tries(*played, true).empty()))
        scope_.after(kOffered, [this, game, before = *std::exchange(opening_, std::nullopt)] {
            // A game that was left within the 700 ms owes no word any more.
            const bool left = game_ != game;
            if (voices_ == before && !left) watcher_.fault("nobody says what is to be done");
        });
    game_ = game;
}

std::string Ear::score() const {
    std::ostringstream text;
    auto note = notes_.begin();
    // The iterator is shared by the calls, so each note is written once, before the first clip
    // that is late enough.
    const auto notesUntil = [&](Millis time) {
        for (; note != notes_.end() && note->at <= time; ++note)
            text << (note->text.starts_with("==") ? "\n" : "") << seconds(note->at) << "  "
                 << note->text << "\n";
    };
    for (const SilentAudio::Heard& clip : audio_.heard()) {
        // hearMusic() has already noted these two.
        if (clip.channel == kMenuMusic || clip.channel == kLevelMusic) continue;
        notesUntil(clip.start + 1.5 * kFrame);  // the screen is looked at a frame later
        const std::string& words = wordsOf(clip.file);
        // A clip that still sounds gets the present as its end, and "|" marks one that was cut.
        text << seconds(clip.start) << seconds(clip.end.value_or(now())) << (clip.cut ? "|" : " ")
             << (clip.channel < 10 ? "  " : " ") << clip.channel << "  "
             << (words.empty() ? "        " + clip.file : "\"" + words + "\"") << "\n";
    }
    notesUntil(now());
    return text.str();
}

}  // namespace ravoz::test
