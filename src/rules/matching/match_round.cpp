/*
 * Judges picks two at a time, in the order they were made, and keeps a state for each card. A pick
 * joins a queue, settled() marks it as at rest and takes pairs off the front once both of their
 * cards rest, and turnedDown() frees a card that is turning back. pairGone() moves on the pair
 * that is asked for. IdleHint reads this state to count frames, and shares the memory with the
 * round.
 */
#include "rules/matching/match_round.h"

#include <algorithm>
#include <utility>

namespace ravoz {

using namespace std::chrono_literals;

namespace {

// The later the pair was dealt, the longer a wrong one stays up.
std::chrono::milliseconds lookingTime(int pair) {
    // Pairs 0 to 2 give 300 ms, pair 3 gives 400 ms and pair 4 gives 500 ms.
    return pair < 3 ? 300ms : 300ms + (pair - 2) * 100ms;
}

}  // namespace

MatchRound::MatchRound(MatchDeal deal, MatchMemory& memory)
    : deal_(std::move(deal)), memory_(memory), states_(deal_.cards.size(), State::Lying) {}

// With prompts, only the pair numbered gone_ counts, so pairs are found in the order they were
// dealt.
bool MatchRound::asked(int index) const { return deal_.asked.empty() || card(index).pair == gone_; }

MatchRound::Pick MatchRound::pick(int card) {
    if (!pickable(card)) return Pick::Ignored;
    if (!asked(card)) {
        // The card can't be picked again until turnedDown() sets it back to Lying.
        if (!deal_.faceUp) states_[std::size_t(card)] = State::TurningDown;
        return Pick::Refused;
    }
    states_[std::size_t(card)] = State::Picked;
    picks_.push_back({card});
    return picks_.size() % 2 == 1 ? Pick::First : Pick::Second;
}

bool MatchRound::match(int a, int b) const {
    return card(a).value == card(b).value && card(a).side != card(b).side;
}

bool MatchRound::isRight(int card) const {
    if (!pickable(card) || !asked(card)) return false;
    // An odd queue means that the newest pick lacks its partner, even while an older pair is still
    // unjudged.
    if (picks_.size() % 2 == 1) return match(picks_.back().card, card);
    for (int other = 0; other < std::ssize(states_); ++other)
        if (other != card && pickable(other) && match(card, other)) return true;
    return false;
}

std::vector<MatchRound::Verdict> MatchRound::settled(int card) {
    for (PickedCard& pick : picks_)
        if (pick.card == card) pick.settled = true;

    std::vector<Verdict> verdicts;
    // Only the two oldest picks are tried, so a later pair that rests first waits for them.
    while (picks_.size() >= 2 && picks_[0].settled && picks_[1].settled) {
        Verdict verdict{picks_[0].card, picks_[1].card};
        picks_.erase(picks_.begin(), picks_.begin() + 2);
        State state = State::Found;
        verdict.found = match(verdict.first, verdict.second);
        if (!verdict.found) {
            const int later =
                std::max(this->card(verdict.first).pair, this->card(verdict.second).pair);
            memory_.showCardsDelay = lookingTime(later);
            if (!deal_.faceUp) verdict.flipBackDelay = memory_.showCardsDelay;
            state = deal_.faceUp ? State::Lying : State::TurningDown;
        }
        for (int judged : {verdict.first, verdict.second}) states_[std::size_t(judged)] = state;
        verdicts.push_back(verdict);
    }
    return verdicts;
}

MatchRound::AfterPair MatchRound::pairGone() {
    ++gone_;
    AfterPair after{gone_ == deal_.pairs(), {}};
    // gone_ is already raised, so it is the index of the next prompt; the check for a win keeps it
    // in bounds.
    if (!after.won && !deal_.asked.empty()) after.prompt = deal_.asked[std::size_t(gone_)];
    return after;
}

bool MatchRound::allFound() const {
    return std::ranges::count(states_, State::Found) == 2 * deal_.pairs();
}

void MatchRound::turnedDown(int card) {
    if (state(card) == State::TurningDown) states_[std::size_t(card)] = State::Lying;
}

std::chrono::milliseconds MatchRound::settleDelay() const {
    return deal_.faceUp ? memory_.showCardsDelay : 0ms;
}

std::vector<int> MatchRound::hintable() const {
    std::vector<int> cards;
    if (anyPicked() && !waiting()) return cards;
    for (int i = 0; i < std::ssize(deal_.cards); ++i)
        if (waiting() ? isRight(i) : pickable(i) && asked(i)) cards.push_back(i);
    return cards;
}

std::optional<int> IdleHint::frame(const MatchRound& round, Rng& rng) {
    const std::optional<int> waiting = round.waiting();
    const bool judging = round.anyPicked() && !waiting;
    // After a pair the count starts at -21, so a hint takes 521 frames; once a card waits it
    // starts at 0.
    if (judging || waiting != waiting_) idle_ = waiting ? 0 : -kRestFrames;
    waiting_ = waiting;
    if (judging || (!waiting && !round.deal().hints)) return std::nullopt;
    if (++idle_ < kFrames) return std::nullopt;
    idle_ = 0;
    return drawFresh(round.hintable(), memory_.lastHinted, rng);
}

}  // namespace ravoz
