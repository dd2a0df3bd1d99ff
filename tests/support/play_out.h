/*
 * Checks in two ways that a deal can be won. For choice rounds, stuckState searches the states
 * that picks lead to and describes one without a right card. For match rounds, WildPlayer taps and
 * ends motions in random order, then finishes the game pair by pair. It keeps its own list of
 * motions in place of the screen's animations.
 */
#pragma once

#include <set>
#include <string>
#include <vector>

#include "rules/equations/choice_round.h"
#include "rules/matching/match_round.h"
#include "rules/rng.h"

namespace ravoz::test {

// Goes through every state that picks can reach. The first in which no card is right, or "".
inline std::string stuckState(const ChoiceRound& round, std::set<std::string>& seen) {
    // The equation and the values still pickable stand for the state, so different orders of picks
    // that lead to the same text are searched once.
    std::string state = round.equation().text() + " with";
    for (int card = 0; card < std::ssize(round.cards()); ++card)
        if (round.pickable(card))
            state += " " + std::to_string(round.cards()[std::size_t(card)].value);
    // A known state was judged at its first visit. This also ends the search when picks lead round
    // in a circle.
    if (!seen.insert(state).second) return "";

    bool anyRight = false;
    for (int card = 0; card < std::ssize(round.cards()); ++card) {
        if (!round.pickable(card)) continue;
        // A copy, so that each card is tried from the same state.
        ChoiceRound next = round;
        const auto judgement = next.pick(card);
        anyRight |= judgement.kind == ChoiceRound::Judgement::Right;
        // Neither a pick put off for later nor one that completes the round is followed further.
        if (judgement.kind == ChoiceRound::Judgement::Later || judgement.completes) continue;
        if (std::string stuck = stuckState(next, seen); !stuck.empty()) return stuck;
    }
    // Judged after the deeper states, so a dead end further on is reported first.
    return anyRight ? "" : state;
}

inline std::string stuckState(const EquationDeal& deal, const CardTraits& traits) {
    std::set<std::string> seen;
    return stuckState(ChoiceRound(deal, traits), seen);
}

// A child who taps at random while cards still turn, fall back and hop.
class WildPlayer {
public:
    WildPlayer(MatchRound& round, Rng& rng) : round_(round), rng_(rng) {}

    // Plays wildly for a while, then to the end. False when no pair can be found any more.
    bool wins() {
        // Up to 60 random steps, each a tap or the end of a motion, bring the round into an
        // unusual state before the orderly play.
        for (int i = rng_.between(0, 60); i > 0 && !won_; --i)
            if (rng_.coin())
                tap(rng_.between(0, cards() - 1));
            else
                endMotion();
        while (!won_) {
            while (endMotion()) continue;
            if (!won_ && !findPair()) return false;
        }
        return true;
    }

private:
    enum class Motion { Turning, TurningBack, Hopping };
    struct Moving {
        Motion motion;
        int card;
    };

    int cards() const { return static_cast<int>(round_.deal().cards.size()); }

    MatchRound::Pick tap(int card) {
        const auto pick = round_.pick(card);
        if (pick == MatchRound::Pick::First || pick == MatchRound::Pick::Second)
            moving_.push_back({Motion::Turning, card});
        // A refused card in a face-down game still needs its turn back reported to the round, as
        // endMotion does.
        if (pick == MatchRound::Pick::Refused && !round_.deal().faceUp)
            moving_.push_back({Motion::TurningBack, card});
        return pick;
    }

    // Any of the motions under way ends.
    bool endMotion() {
        if (moving_.empty() || won_) return false;
        // Any motion may end next, not just the oldest, so the round meets its events in mixed
        // order.
        const auto at = moving_.begin() + rng_.between(0, static_cast<int>(moving_.size()) - 1);
        // Copied, because erasing would leave a reference dangling.
        const auto [motion, card] = *at;
        moving_.erase(at);
        if (motion == Motion::TurningBack) round_.turnedDown(card);
        if (motion == Motion::Hopping) won_ = round_.pairGone().won;
        if (motion == Motion::Turning)
            for (const auto& verdict : round_.settled(card)) {
                if (verdict.found) {
                    // One hop stands for the pair, so pairGone is called once for each pair found.
                    moving_.push_back({Motion::Hopping, verdict.first});
                } else if (!round_.deal().faceUp) {
                    moving_.push_back({Motion::TurningBack, verdict.first});
                    moving_.push_back({Motion::TurningBack, verdict.second});
                }
            }
        return true;
    }

    // Picks two cards that match, or any second card when one is waiting.
    bool findPair() {
        for (int a = 0; a < cards(); ++a) {
            // With a card already waiting, the next one that the round takes as second will do,
            // whether it matches or not.
            if (round_.anyPicked()) {
                if (tap(a) == MatchRound::Pick::Second) return true;
                continue;
            }
            for (int b = 0; b < cards(); ++b) {
                const MatchCard &one = round_.card(a), &other = round_.card(b);
                // A pair has equal values on different sides, which also keeps a card from
                // matching itself.
                if (one.value != other.value || one.side == other.side) continue;
                if (!round_.pickable(a) || !round_.pickable(b)) continue;
                if (tap(a) != MatchRound::Pick::First) break;
                return tap(b) == MatchRound::Pick::Second;
            }
        }
        return false;
    }

    MatchRound& round_;
    Rng& rng_;
    std::vector<Moving> moving_;
    bool won_ = false;
};

}  // namespace ravoz::test
