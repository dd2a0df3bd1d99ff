#pragma once

#include "engine/scope.h"
#include "fx/effects.h"
#include "play/games/card_view.h"

#include <vector>

namespace ravoz {

// How cards move. Each game has one, and what it has set in motion ends with the game's scope. A
// card can be given something new to do at any moment, so nothing here tells a game how to go on:
// what a pick leads to, and when, is the game's own affair.
class CardMotion {
public:
    using Cards = std::vector<CardView*>;

    CardMotion(Game& game, Scope& scope, Effects& effects);
    ~CardMotion() { stopWiggle(); }
    CardMotion(const CardMotion&) = delete;
    CardMotion& operator=(const CardMotion&) = delete;

    void grow(CardView& card, double scale, Ease ease);
    void turn(CardView& card, bool faceUp);
    void pop(CardView& card);  // large at once, and down to its size

    // A picked card bobs until its game goes on.
    void startFloat(CardView& card);
    void settle(CardView& card);  // back to where it lies

    void startWiggle(CardView& card);
    void stopWiggle();

    void hop(const Cards& cards);  // up and down again
    void rise(CardView& card);
    void flyTo(CardView& card, const Node& place);  // which it then covers
    void fall(CardView& card);                      // with its cross, out of sight

    void burst(const Cards& cards, int stars = Effects::kStars);  // they are gone

    static constexpr Millis kGrow{100}, kTurn{100}, kHalfHop{150}, kHop{300}, kFall{500};

private:
    void cardFloat();
    void leaveFloat(CardView& card);

    Game& game_;
    Scope& scope_;
    Effects& effects_;
    Cards floaters_;

    ActorRef wiggler_;
};

}  // namespace ravoz
