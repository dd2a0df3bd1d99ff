#pragma once

#include <chrono>
#include <optional>
#include <vector>

#include "rules/matching/match_deal.h"
#include "rules/matching/match_memory.h"

namespace ravoz {

// The play of one matching game. The view owns it and calls
//   pick(card)        when a card is touched, and turns or lifts the card if it is taken;
//   settled(card)     when the card has come to rest, and shows the pairs that are judged now;
//   pairGone()        when a found pair has burst: the game is won, or the next pair is asked for;
//   turnedDown(card)  when a card that was wrong lies face down again.
// Children tap faster than cards turn: of three quick picks the first two are judged as a pair,
// and the third opens the next one.
class MatchRound {
public:
    MatchRound(MatchDeal deal, MatchMemory& memory);

    const MatchDeal& deal() const { return deal_; }
    const MatchCard& card(int index) const { return deal_.cards.at(std::size_t(index)); }

    enum class Pick {
        Ignored,  // the card isn't there to be picked
        Refused,  // it isn't the one that is asked for: one that lies face down is shown, and turns
                  // back
        First,    // the first card of a pair: it floats while the child looks for the second
        Second,
    };
    Pick pick(int card);

    // Whether `card` can be picked at all. The hand of a remote control rests only on such cards.
    bool pickable(int card) const { return state(card) == State::Lying; }
    // Whether a pick of `card` finds a pair, or begins one that can be found.
    bool isRight(int card) const;

    struct Verdict {
        int first = 0, second = 0;
        bool found = false;
        std::chrono::milliseconds flipBackDelay{0};  // of a wrong pair that lies face up
    };
    std::vector<Verdict> settled(int card);

    struct AfterPair {
        bool won = false;
        std::optional<MatchPrompt> prompt;  // to be shown and spoken
    };
    AfterPair pairGone();
    bool allFound() const;  // while the last pair still bursts, too

    void turnedDown(int card);

    // How long a lifted card waits until it counts as settled, in games that lie face up.
    std::chrono::milliseconds settleDelay() const;

    // The cards that a hint may point at: while one card waits for its partner, only that; none
    // while a pair is judged.
    std::vector<int> hintable() const;
    bool anyPicked() const { return !picks_.empty(); }
    std::optional<int> waiting() const {
        return picks_.size() == 1 ? std::optional(picks_.front().card) : std::nullopt;
    }

private:
    enum class State { Lying, Picked, TurningDown, Found };
    struct PickedCard {
        int card;
        bool settled = false;
    };

    State state(int card) const { return states_.at(std::size_t(card)); }
    bool match(int a, int b) const;
    bool asked(int card) const;

    MatchDeal deal_;
    MatchMemory& memory_;
    std::vector<State> states_;
    std::vector<PickedCard> picks_;  // not judged yet, oldest first
    int gone_ = 0;                   // pairs
};

// Points out a card to a child who has stopped playing. The view calls `frame` in every frame.
class IdleHint {
public:
    static constexpr int kFrames = 500;     // before each hint
    static constexpr int kRestFrames = 21;  // after a pair, before the count starts

    explicit IdleHint(MatchMemory& memory) : memory_(memory) {}

    // The card to be hinted at now: one that lies face up wiggles, and so does the partner of a
    // picked card; one that lies face down shows its face for a while and may be picked meanwhile.
    std::optional<int> frame(const MatchRound& round, Rng& rng);

private:
    MatchMemory& memory_;
    int idle_ = 0;
    std::optional<int> waiting_;
};

}  // namespace ravoz
