#pragma once

#include "minigames/mover.h"
#include "play/games/card_view.h"
#include "rules/minigames/slot_layout.h"
#include "rules/minigames/slot_round.h"
#include "rules/speech.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <vector>

namespace ravoz {

// What the two slot games share on the screen: a row of slots, pieces that say their name when
// they are tapped, and how a piece lands. The games draw both, show them and celebrate.
class SlotGame : public MovingGame {
protected:
    // From a pick of the remote until the piece is in its slot, and until it is greeted there.
    struct Flight {
        Millis time, landing;
    };
    SlotGame(LevelStage& stage, Mover::Feel feel, Flight byKey, SlotDeal deal, SlotLayout layout);

    struct Slot {
        std::shared_ptr<Group> node;  // at scale 1; what is placed goes into it
        NodeRef picture;
        std::vector<NodeRef> covered;  // what goes when the piece has landed
    };
    // Both from left to right. `hand` is where it points, in shares of the size from the middle.
    Slot& addSlot(Group& row, NodeRef picture, Vec2 hand, double reach = 1);
    CardView& addPiece(const Face& face, Vec2 hand, std::optional<double> pickedGrows,
                       std::optional<double> pickedStays);
    Pose home(std::size_t piece) const;
    void slideIn(std::size_t piece, Millis delay = 0ms);  // from beyond the right edge

    // As soon as nothing is being said.
    void whenQuiet(Action action);

    virtual Speech nameOf(const SlotValue& value) const = 0;
    virtual Speech nameIn(const SlotValue& value, std::size_t) const { return nameOf(value); }
    virtual void lifted(std::size_t) {}
    virtual void letGo(std::size_t) {}  // placed, or on its way home
    virtual void goOn() {}              // after a piece that was not the last
    virtual void finale() = 0;

    static constexpr Millis kSlide{700};

    SlotRound round_;
    const SlotLayout layout_;
    std::vector<Slot> slots_;
    std::vector<CardView> pieces_;

private:
    static Mover::Asks asks(SlotGame* game);
    void tapped(std::size_t piece);
    void placePiece(std::size_t piece, std::size_t slot, bool byKey);
    void landPiece(std::size_t piece, std::size_t slot);

    const Flight byKey_;
};

}  // namespace ravoz
