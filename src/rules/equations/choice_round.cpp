#include "rules/equations/choice_round.h"

#include <utility>

namespace ravoz {

using Judgement = ChoiceRound::Judgement;

ChoiceRound::ChoiceRound(EquationDeal deal, const CardTraits& traits)
    : deal_(std::move(deal)),
      anyPartnersCount_(traits.anyPartnersCount),
      states_(deal_.cards.size(), State::InRow) {}

bool ChoiceRound::pickable(int card) const {
    return states_.at(std::size_t(card)) == State::InRow && !equation().blanks().empty();
}

// With several blanks, the other cards still in their rows are tried beside the picked one, in the
// order in which they lie; the first that makes it fit anywhere decides.
Judgement::Kind ChoiceRound::judge(int card) const {
    const int picked = deal_.cards[std::size_t(card)].value;
    std::vector<int> others;
    for (int i = 0; i < std::ssize(states_); ++i)
        if (i != card && states_[std::size_t(i)] == State::InRow)
            others.push_back(deal_.cards[std::size_t(i)].value);

    const Equation& e = equation();
    switch (e.blanks().size()) {
        case 1: return e.holdsWith({picked}) ? Judgement::Right : Judgement::Wrong;
        case 2:
            for (int other : others) {
                if (e.holdsWith({picked, other})) return Judgement::Right;
                if (e.holdsWith({other, picked})) return Judgement::Later;
            }
            return Judgement::Wrong;
        default: break;
    }
    // Three blanks take two partners. In some packs the first two that decide do so for good; in
    // the others the card is right when any first partner makes it so.
    Judgement::Kind best = Judgement::Wrong;
    for (std::size_t i = 0; i < others.size(); ++i)
        for (std::size_t j = 0; j < others.size(); ++j) {
            if (i == j) continue;
            const int a = others[i], b = others[j];
            Judgement::Kind kind = Judgement::Wrong;
            if (e.holdsWith({picked, a, b}) || e.holdsWith({picked, b, a}))
                kind = Judgement::Right;
            else if (e.holdsWith({a, picked, b}) || e.holdsWith({b, picked, a}) ||
                     e.holdsWith({a, b, picked}) || e.holdsWith({b, a, picked}))
                kind = Judgement::Later;
            if (kind == Judgement::Wrong) continue;
            if (kind == Judgement::Right || !anyPartnersCount_) return kind;
            best = kind;
            break;
        }
    return best;
}

Judgement ChoiceRound::pick(int card) {
    if (!pickable(card)) return {};
    State& state = states_[std::size_t(card)];
    Judgement judgement{judge(card)};
    if (judgement.kind == Judgement::Wrong) state = State::Fallen;
    if (judgement.kind == Judgement::Right) {
        state = deal_.picksStayInRow ? State::Floating : State::Placed;
        judgement.place = equation().blanks().front();
        deal_.equation.at(judgement.place) = deal_.cards[std::size_t(card)].value;
        judgement.completes = equation().blanks().empty();
    }
    return judgement;
}

std::vector<std::optional<Vec2>> ChoiceRound::places(double pitch, double rowPitch) const {
    std::vector<bool> standing;
    for (State state : states_)
        standing.push_back(state == State::InRow || state == State::Floating);
    return answerPlaces(standing, pitch, rowPitch);
}

}  // namespace ravoz
