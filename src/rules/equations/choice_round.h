#pragma once

#include <optional>
#include <vector>

#include "rules/answer_row.h"
#include "rules/equations/equation_deal.h"

namespace ravoz {

// The play of one equation, or of a question for numbers that add up. The view owns it and calls
//   pick(card)  when a card is touched. A right card flies to `place` of the equation, a wrong one
//               falls; one that fits only a later blank stays, and the hand of a remote control
//               comes back at once.
//   places()    half a second after each of these, to close up the rows.
// The value of a right card stands in the equation at once, so that a quick second pick is judged
// against the next blank.
class ChoiceRound {
public:
    ChoiceRound(EquationDeal deal, const CardTraits& traits);

    const Equation& equation() const { return deal_.equation; }
    const std::vector<AnswerCard>& cards() const { return deal_.cards; }

    struct Judgement {
        enum Kind {
            Ignored,  // the card isn't there to be picked
            Wrong,
            Later,
            Right,
        } kind = Ignored;
        int place = 0;           // of the equation, that a right card fills
        bool completes = false;  // the game is won
    };
    Judgement pick(int card);

    // Whether `card` can be picked. The hand of a remote control rests only on such cards.
    bool pickable(int card) const;
    bool isRight(int card) const { return pickable(card) && judge(card) == Judgement::Right; }

    // Where the cards stand that are in their rows; the others have no place there.
    std::vector<std::optional<Vec2>> places(double pitch = kAnswerPitch,
                                            double rowPitch = kAnswerRowPitch) const;

private:
    enum class State { InRow, Floating, Placed, Fallen };

    Judgement::Kind judge(int card) const;

    EquationDeal deal_;
    bool anyPartnersCount_;
    std::vector<State> states_;
};

}  // namespace ravoz
