#pragma once

// The plan of the sound channels. A channel plays one sound at a time, so what shares a number
// cuts each other off. Only a voice is safe from effects: they step aside to `kBesideVoice`.
namespace ravoz::channel {

inline constexpr int kCount = 40;

inline constexpr int kMenuMusic = 1, kLevelMusic = 2, kVictoryMusic = 31;

// Voices.
inline constexpr int kGreeting = 7;      // on the title, and the name of the chosen grade
inline constexpr int kSign = 9;          // "plus", "equals"
inline constexpr int kInstruction = 11;  // on the map: a sleeping host breathes out
inline constexpr int kRandomIntro = 13;  // the introduction that a random level brings along
inline constexpr int kPraise = 22;
inline constexpr int kNumberRest = 28, kNumber = 29;  // "forty-five" behind "three hundred"
inline constexpr int kLevelPraise = 29;

// Effects.
inline constexpr int kClick = 8, kGate = 10, kReviewChime = 14, kLevelStarts = 18;
inline constexpr int kHost = 12;  // on the map: it breathes in
inline constexpr int kFlip = 14, kBurst = 15, kHop = 16, kHint = 17;
inline constexpr int kAlarm = 16;  // wakes a host
inline constexpr int kStar = 19, kMagic = 20, kClap = 21, kGameEffect = 28, kApplause = 30;

// A channel that moves on after each sound, so that a few sounds of one kind may overlap.
class Rotating {
public:
    constexpr Rotating(int first, int last) : first_(first), last_(last), next_(first) {}
    int take() {
        const int now = next_;
        next_ = next_ < last_ ? next_ + 1 : first_;
        return now;
    }

private:
    int first_, last_, next_;
};

inline constexpr Rotating kHostNames{9, 10}, kHostSounds{12, 13}, kMainEffects{15, 17},
    kCardNames{18, 19}, kWrongPicks{19, 20}, kActors{20, 25}, kCounting{24, 25}, kCursor{26, 27},
    kPops{26, 27}, kBesideVoice{32, 35};

}  // namespace ravoz::channel
