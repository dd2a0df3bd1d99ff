#pragma once

#include <chrono>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "geometry/geometry.h"
#include "rules/game_entry.h"
#include "rules/pack_id.h"

namespace ravoz {

// How large a slot or a piece is drawn.
struct SlotScale {
    enum class Times {
        One,
        Cards,  // the record's `cards.scale`
        Row,    // the factor of its row
        Shape,  // that, and the shape's own scale
    };
    Times times = Times::One;
    double small = 1;
    double large = small, twenty = large;  // numbers of two digits are wider
};

// How a row of so many stands. The first step that holds them counts.
struct RowStep {
    int upTo = 0;
    double gap = 0, factor = 1;
};

// One of the picture sets of the puzzle slots: all that tells it from the others.
struct SlotSet {
    std::string_view name;  // a record's `puzzle.imageSet`

    enum class Task { Digits, Gap, Order, Equation, Shapes, CountOn, CountFromLowest };
    // Where the pieces that fit nowhere come from.
    enum class Wrong { Digits, Range, NearFirst, NearBlank };
    Task task{};
    Wrong wrong = Wrong::Range;
    bool oneOpen = false;        // the other slots show their pieces from the start
    bool mayBeginRight = false;  // the first piece may be that of the first slot

    struct Slots {
        enum class Picture { Outline, Dashes, Card };  // a card stays under its piece
        Picture picture{};
        Size size{};  // outlines have their own
        SlotScale scale;
        double y = 0;  // from the middle of the screen
        std::vector<RowStep> row;
        double moreGap = 0;
        bool shaded = false;   // a faint silhouette, darker under the hand
        Vec2 hand{0.37, 0.5};  // in shares of its size
    } slots;

    struct Pieces {
        enum class Picture { Colourful, FlatDigit, Card };
        enum class Held { AsSlot, AsPlaced, AsAtHome };
        Picture picture{};
        SlotScale scale;
        double y = 0;
        std::vector<RowStep> row;
        double moreGap = 0;
        double atHome = 1;  // times its scale
        // In its slot; none: as large as the slot.
        std::optional<SlotScale> placed{};
        bool placedGrowsWithSlot = false;
        Held held = Held::AsSlot;
        double heldTimes = 1;
        int growsUpTo = std::numeric_limits<int>::max();  // higher numbers are held as at home
        bool followsAtOnce = false;
        bool shadowOnlyWhenHeld = false;
        Vec2 hand{0.37, 0.5};
        std::optional<double> pickedGrows{}, pickedStays{};
    } pieces;

    // With a remote: a piece and then its slot; only a piece; or a slot for one piece at a time.
    enum class Keys { PieceThenSlot, Piece, Slot };
    Keys keys = Keys::PieceThenSlot;

    // How the board is shown before the pieces leave it, or come.
    struct Show {
        enum class Pace { Even, Together, ByValue };
        enum class Voice { None, Each, WholeNumber };
        bool finished = false;  // the pieces pop up in their places; else the slots
        Pace pace = Pace::Even;
        Voice voice = Voice::None;
        bool fromLeft = false;  // the pieces are blown in; else out of their slots
    } show;

    // What dances at the end.
    enum class Finish { Pieces, Slots, ReadSlots, Number };
    Finish finish = Finish::Pieces;
    bool reward = true;
};

// What the slot games of a pack do differently.
struct SlotTraits {
    std::vector<SlotSet> (*sets)(bool remote);
    Size card{79, 99};
    int highestWrong = 19;  // of the pieces that are drawn from the record's range
    double bobFrames = 30, rock = 0;
    bool downPutsBack = false;
    bool criesVary = false;  // "uh-oh", "whoa" or nothing when the wind blows
    std::chrono::milliseconds dance{1200};
};

const SlotTraits& slotTraits(PackId pack);

// Nothing: the pack has no set of that name.
std::optional<SlotSet> slotSet(const PuzzleOptions& puzzle, const SlotTraits& traits, bool remote);

}  // namespace ravoz
