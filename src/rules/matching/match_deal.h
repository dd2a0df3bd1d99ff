#pragma once

#include <string>
#include <vector>

#include "geometry/geometry.h"
#include "rules/dealt.h"
#include "rules/face.h"
#include "rules/game_entry.h"
#include "rules/lines.h"
#include "rules/matching/match_memory.h"
#include "rules/traits.h"

namespace ravoz {

// Names the pair that is to be found now, in games that ask for one after the other.
struct MatchPrompt {
    std::string line;  // "Now find the threes."
    std::string word;  // what is asked for, "threes": also the name of its voice
    bool first = true;
    bool operator==(const MatchPrompt&) const = default;
};

// Two cards match when they have the same value and lie on different sides. Several equations may
// have one answer: then each of them matches any card that shows it.
struct MatchCard {
    Face face;
    Speech speech;  // read aloud when the card is picked
    int value = 0;
    enum class Side { First, Second } side = Side::First;
    int pair = 0;  // that it was dealt for, from 0
    Vec2 place;    // from the middle of all cards
};

// A matching game as it lies on the table.
struct MatchDeal {
    std::vector<MatchCard> cards;
    Lines lines;                     // above the cards when the game begins
    bool faceUp = false;             // "showme": every card lies face up all the time
    int back = 0;                    // "Images/cardBG" + back + ".png"
    std::vector<MatchPrompt> asked;  // one for every pair; empty: any pair may be found
    bool hints = true;               // an idle child is shown a card

    int pairs() const { return static_cast<int>(cards.size() / 2); }
};

// `remote`: the game is played with a remote or a controller, which picks where fingers touch.
Dealt<MatchDeal> dealMatching(const GameEntry& record, const PackTraits& traits,
                              const ImageSets& sets, MatchMemory& memory, Rng& rng,
                              bool remote = false);

}  // namespace ravoz
