/*
 * Holds the catalogue of slot sets: the pictures, scales, gaps and behaviour that a puzzle selects
 * by name. A few base sets are written out in full, and others copy one and overwrite fields, so a
 * change to a base reaches all that derive from it. Kindergarten's functions reuse the names of
 * the outer ones and call those through ravoz::. slotTraits() chooses the list for a pack;
 * slotSet() builds that list anew on each call, finds the name and may adapt the set to an
 * equation with one blank.
 */
#include "rules/minigames/slot_sets.h"

#include <utility>

namespace ravoz {

namespace {

using Task = SlotSet::Task;
using Wrong = SlotSet::Wrong;
using Ground = SlotSet::Slots::Picture;
using Look = SlotSet::Pieces::Picture;
using Held = SlotSet::Pieces::Held;
using Pace = SlotSet::Show::Pace;
using Voice = SlotSet::Show::Voice;
using Finish = SlotSet::Finish;
using Steps = std::vector<RowStep>;
using enum SlotScale::Times;

constexpr Size kDashes{65, 79}, kLargeCard{108, 132};
constexpr Vec2 kOnShape{0.2, 0.27};  // the hand; the corners of a shape's picture are empty
// Closes each table of steps. The layout needs a step that covers its count, so rows can't be
// longer than this.
constexpr int kMore = 20;
constexpr double kApart = 22;  // more between loose numbers, or 15 and 6 would read as 156

// Each step gives the highest count it serves, the gap and, for some, a factor. Two to four digits
// stand 26 apart; six or more stand 10 apart and are scaled by 0.9.
Steps digitSlots() { return {{1, 15}, {4, 26}, {5, 15}, {kMore, 10, 0.9}}; }
// Piece rows are looked up by slots plus wrong choices: three slots and two wrong ones use the
// step for 5.
Steps digitPieces() { return {{5, 6}, {kMore, 10, 0.9}}; }
Steps cardSlots(double gapOfFive = 15) {
    // Few cards are drawn larger: three at a scale of 0.5 come to 0.5 * 1.75 = 0.875. Sets that
    // scale by Cards take only the gaps from here.
    return {{1, 15}, {2, 20}, {3, 4, 1.75}, {4, 5, 1.6}, {5, gapOfFive}, {kMore, 10, 0.9}};
}
Steps cardPieces() {
    return {{1, 15}, {2, 20, 1.33}, {3, 15, 1.2}, {4, 10, 1.33}, {5, 15}, {kMore, 10, 0.9}};
}
Steps shapeRow(RowStep five = {5, 15}) {
    // A replacement for the fifth step must still reach exactly 5, or the steps around it lose
    // their order.
    return {{1, 15}, {2, 20, 1.33}, {3, 15, 1.33}, {4, 10, 1.33}, five, {kMore, 10, 0.9}};
}

// The twin of a set that doesn't show the answer first.
SlotSet difficult(SlotSet set, std::string_view name, Pace pace) {
    // All that isn't set here, such as scales, voice and finish, comes from the set passed in.
    set.name = name;
    set.show.finished = false;
    set.show.fromLeft = true;
    set.show.pace = pace;
    return set;
}

// ---- The sets of most packs

SlotSet num() {
    // Slots and pieces share one scale, so that a digit matches its outline.
    constexpr SlotScale scale{Row, 0.5};
    return {.name = "Num",
            .task = Task::Digits,
            .wrong = Wrong::Digits,
            .slots = {.picture = Ground::Outline,
                      .scale = scale,
                      .y = -80,
                      .row = digitSlots(),
                      .moreGap = -20,
                      .shaded = true,
                      .hand = {0.4, 0.4}},
            .pieces = {.picture = Look::Colourful,
                       .scale = scale,
                       .y = 50,
                       .row = digitPieces(),
                       .moreGap = 10,
                       .hand = {0.4, 0.4}},
            .show = {.finished = true, .pace = Pace::Together, .voice = Voice::WholeNumber},
            .finish = Finish::Number};
}

SlotSet cardsNum() {
    // Dashes have no size of their own in the pictures, so the set must give one, as it must for
    // cards on the ground.
    return {.name = "CardsNum",
            .task = Task::Digits,
            .wrong = Wrong::Digits,
            .slots = {.picture = Ground::Dashes,
                      .size = kDashes,
                      .scale = {Cards},
                      .y = -80,
                      .row = digitSlots(),
                      .moreGap = -8},
            .pieces = {.picture = Look::FlatDigit,
                       .scale = {Cards, 0.75},
                       .y = 50,
                       .row = digitPieces(),
                       .followsAtOnce = true},
            .show = {},
            .finish = Finish::Number,
            .reward = false};
}

SlotSet cards() {
    // Single digits get 0.5 and 10 to 19 get 0.375, as two digits are wider. When placed, this is
    // multiplied by the slot's scale: a digit at 0.5 * 1.33 in a slot at 0.875 comes to about
    // 0.58, unless the card's edge limits it first.
    constexpr SlotScale piece{Row, 0.5, 0.375};
    return {.name = "Cards",
            .task = Task::Gap,
            .oneOpen = true,
            .slots = {.picture = Ground::Card,
                      .size = kLargeCard,
                      .scale = {Row, 0.5},
                      .y = -92,
                      .row = cardSlots()},
            .pieces = {.picture = Look::Colourful,
                       .scale = piece,
                       .y = 25,
                       .row = cardPieces(),
                       .moreGap = kApart,
                       .placed = piece,
                       .placedGrowsWithSlot = true,
                       .growsUpTo = 10},
            .show = {.voice = Voice::Each},
            .finish = Finish::ReadSlots};
}

SlotSet putInOrder() {
    // Also the base of the equation sets and of Kindergarten's rows to put in order, so check
    // those when changing it. A card is 0.75 at home and 0.8 when placed, before the record's
    // scale, and is held at a multiple of the latter.
    return {.name = "CardsPutInOrder",
            .task = Task::Order,
            .wrong = Wrong::NearFirst,
            .slots = {.picture = Ground::Dashes,
                      .size = kDashes,
                      .scale = {Cards},
                      .y = -92,
                      .row = cardSlots()},
            .pieces = {.picture = Look::Card,
                       .scale = {Cards, 0.75},
                       .y = 25,
                       .row = cardPieces(),
                       .placed = SlotScale{Cards, 0.8},
                       .held = Held::AsPlaced,
                       .followsAtOnce = true},
            .show = {.fromLeft = true}};
}

SlotSet wholeEquation() {
    // Dashes and cards have fixed sizes, which an equation needs: outlines and colourful pictures
    // are looked up by number, and signs have none.
    SlotSet set = putInOrder();
    set.name = "CardsEquation";
    set.task = Task::Equation;
    set.wrong = Wrong::NearBlank;
    set.pieces.followsAtOnce = false;
    return set;
}

SlotSet withOneBlank(SlotSet equation) {
    // The name stays that of the whole equation, since slotSet() applies this after the search.
    equation.oneOpen = true;
    equation.pieces.placedGrowsWithSlot = true;
    // A held piece now follows the scale of the slot it belongs to, and a wrong one that of the
    // first slot.
    equation.pieces.held = Held::AsSlot;
    return equation;
}

SlotSet shapes() {
    // Scale Shape multiplies in a factor from each shape's own picture, so shapes in one row can
    // differ in scale.
    return {.name = "Shapes",
            .task = Task::Shapes,
            .slots = {.picture = Ground::Outline,
                      .scale = {Shape},
                      .y = -97,
                      .row = shapeRow(),
                      .shaded = true,
                      .hand = kOnShape},
            .pieces = {.picture = Look::Colourful,
                       .scale = {Shape},
                       .y = 23,
                       .row = shapeRow(),
                       .hand = kOnShape},
            .show = {.finished = true, .voice = Voice::Each}};
}

SlotSet countOn() {
    // Numbers from 10 to 19 are drawn smaller, in outline and piece alike.
    constexpr SlotScale scale{Row, 0.5, 0.4};
    return {.name = "",
            .task = Task::CountOn,
            .slots = {.picture = Ground::Outline,
                      .scale = scale,
                      .y = -80,
                      .row = digitSlots(),
                      .shaded = true},
            .pieces = {.picture = Look::Colourful,
                       .scale = scale,
                       .y = 30,
                       .row = {{5, 15}, {kMore, 10, 0.9}},
                       .moreGap = kApart},
            .show = {.finished = true, .voice = Voice::Each}};
}

std::vector<SlotSet> usualSets(bool) {
    // The first match is returned, so names must differ within a list. The parameter is there only
    // because both lists are called alike.
    return {num(),           difficult(num(), "NumDifficult", Pace::Together),
            cardsNum(),      difficult(cardsNum(), "CardsNumDifficult", Pace::Even),
            cards(),         putInOrder(),
            wholeEquation(), shapes(),
            countOn()};
}

// ---- Kindergarten's, by what they change

namespace kindergarten {

constexpr double kByRemote = 0.85;  // pieces leave room for the one that is picked

SlotSet pickedAt(SlotSet set, double grows, double stays) {
    // The layout reads neither value, so they don't affect the room a row takes.
    set.pieces.pickedGrows = grows;
    set.pieces.pickedStays = stays;
    return set;
}

SlotSet num(bool remote) {
    SlotSet set = ravoz::num();
    set.mayBeginRight = true;
    // Set in one go so that outline and digit can't drift apart.
    set.slots.scale = set.pieces.scale = {Row, 0.575};
    set.slots.y = -90;
    set.slots.moreGap = -22;
    set.pieces.y = 30;
    set.pieces.moreGap = kApart;
    // For a remote, digits rest at 0.575 * 0.85, about 0.49, while the row keeps the spacing of
    // full size.
    set.pieces.atHome = remote ? kByRemote : 1;
    set.pieces.hand = {0.43, 0.43};
    set.reward = false;
    return pickedAt(set, 0.9, 0.61);
}

SlotSet cardsNum(bool remote) {
    SlotSet set = ravoz::cardsNum();
    set.slots.y = -85;
    set.slots.moreGap = -20;
    set.slots.shaded = true;
    set.slots.hand = {0.37, 0.37};
    set.pieces.picture = Look::Card;
    set.pieces.y = 37;
    set.pieces.hand = {0.4, 0.35};
    if (remote) {
        set.pieces.scale = {Cards};
        // The negative gap is made up for by atHome. Cards 69 wide at scale 1 stand 66 apart from
        // middle to middle but are drawn 58.65 wide, which leaves 7.35 between them.
        set.pieces.row = {{5, -3}, {7, -3, 0.9}, {kMore, 10, 0.9}};
        set.pieces.atHome = kByRemote;
    }
    // Replaces the whole of show, so nothing the base had set there carries over.
    set.show = {.finished = true, .pace = Pace::Together};
    return pickedAt(set, 1.5, 1.25);
}

SlotSet cards() {
    // Without ravoz:: this would call itself without end.
    SlotSet set = ravoz::cards();
    set.wrong = Wrong::NearBlank;
    // Scale One ignores both the record's scale and the step's factor, so cards are equally large
    // in short and long rows.
    set.slots.scale = {One, 0.8};
    set.slots.row = cardSlots(5);
    // At home a 7 has 0.45, a 12 has 0.35 and a 20 has 0.33. The base lets placed pieces grow with
    // the slot, so the 7 lands at 0.45 * 0.8 = 0.36.
    set.pieces.placed = set.pieces.scale = {One, 0.45, 0.35, 0.33};
    set.pieces.held = Held::AsAtHome;
    set.pieces.shadowOnlyWhenHeld = true;
    set.pieces.hand = {0.45, 0.45};
    set.keys = SlotSet::Keys::Piece;
    set.show.pace = Pace::ByValue;
    set.finish = Finish::Pieces;
    return set;
}

SlotSet cardsClassic() {
    // Starts from Kindergarten's own cards(), not the outer one, for its keys, pace and finish.
    // Slots and pieces are then replaced whole, so a field changed there in cards() doesn't reach
    // this set.
    SlotSet set = cards();
    set.name = "CardsClassic";
    set.wrong = Wrong::NearBlank;
    set.slots = {.picture = Ground::Dashes,
                 .size = {78, 94.8},
                 .scale = {Cards, 0.95},
                 .y = -85,
                 .row = cardSlots(5),
                 .moreGap = 10};
    set.pieces = {.picture = Look::Card,
                  .scale = {Cards, 0.93},
                  .y = 38,
                  .row = {{kMore, 10}},
                  .placed = SlotScale{Cards, 0.93},
                  .placedGrowsWithSlot = true,
                  .heldTimes = 1.2};
    return set;
}

SlotSet putInOrder(bool remote) {
    SlotSet set = ravoz::putInOrder();
    set.slots.picture = Ground::Card;
    // The picture and its size belong together: the base's size is that of the dashes.
    set.slots.size = kLargeCard;
    set.slots.row = cardSlots(5);
    set.slots.hand = {0.37, 0.37};
    set.pieces.picture = Look::Colourful;
    set.pieces.scale = {Cards, 0.5};
    set.pieces.moreGap = kApart;
    set.pieces.atHome = remote ? kByRemote : 1;
    // Multiplied by the slot's scale and then limited by the card's edge, because the ground is
    // now a card.
    set.pieces.placed = SlotScale{Cards, 0.55, 0.43};
    set.pieces.placedGrowsWithSlot = true;
    set.pieces.held = Held::AsAtHome;
    set.pieces.hand = {0.5, 0.35};
    set.finish = Finish::Slots;
    return pickedAt(set, 0.6, 0.45);
}

SlotSet putInOrderClassic(double heldTimes) {
    SlotSet set = ravoz::putInOrder();
    set.name = "CardsPutInOrderClassic";
    set.slots = cardsClassic().slots;
    // Overrides the larger dashes that came with cardsClassic().
    set.slots.size = kDashes;
    set.slots.shaded = true;
    set.slots.hand = {0.37, 0.37};
    set.pieces.placed = set.pieces.scale = {Cards, 0.93};
    set.pieces.y = 38;
    set.pieces.row = {{kMore, -9}};
    // Brings the resting scale to 0.75 while the row is spaced for 0.93. At a record scale of 1,
    // cards 69 wide are then 55.17 apart and 51.75 wide, so they don't touch in spite of the gap
    // of -9.
    set.pieces.atHome = 0.75 / 0.93;
    // At 1.1 a held card is a tenth larger than in its slot; at 1 it is the same size in both.
    set.pieces.heldTimes = heldTimes;
    set.pieces.hand = {0.37, 0.37};
    set.show = {.finished = true};
    return pickedAt(set, 1.5, 1.25);
}

SlotSet wholeEquation() {
    SlotSet set = ravoz::wholeEquation();
    set.slots.row = cardSlots(5);
    set.show.pace = Pace::ByValue;
    return pickedAt(set, 1.5, 1.15);
}

SlotSet shapes(bool remote) {
    SlotSet set = ravoz::shapes();
    set.slots.hand = {0.4, 0.4};
    // Five shapes also get the factor 1.33 here, with a smaller gap to make up for it.
    set.pieces.row = shapeRow({5, 10, 1.33});
    // This also makes the layout put all the pieces in the middle instead of side by side.
    if (remote) set.keys = SlotSet::Keys::Slot;
    return set;
}

SlotSet countFromLowest(bool remote) {
    // Shares its looks with the outer countOn(), so changes there show here too.
    SlotSet set = countOn();
    set.task = Task::CountFromLowest;
    set.slots.hand = {0.5, 0.5};
    set.pieces.atHome = remote ? kByRemote : 1;
    set.pieces.hand = {0.43, 0.39};
    return pickedAt(set, 0.9, 0.61);
}

std::vector<SlotSet> sets(bool remote) {
    // Names shared with the usual list let the same imageSet find this pack's version. The classic
    // sets and two of the difficult ones exist only here.
    return {num(remote),
            difficult(num(remote), "NumDifficult", Pace::Together),
            cardsNum(remote),
            difficult(cardsNum(remote), "CardsNumDifficult", Pace::ByValue),
            cards(),
            cardsClassic(),
            putInOrder(remote),
            putInOrderClassic(1.1),
            difficult(putInOrderClassic(1), "CardsPutInOrderClassicDifficult", Pace::Together),
            wholeEquation(),
            shapes(remote),
            difficult(shapes(remote), "ShapesDifficult", Pace::Even),
            countFromLowest(remote)};
}

}  // namespace kindergarten

}  // namespace

const SlotTraits& slotTraits(PackId pack) {
    // Static, because the caller gets a reference.
    static constexpr SlotTraits usual{.sets = usualSets};
    static constexpr SlotTraits young{.sets = kindergarten::sets,
                                      .card = {69, 86},
                                      .highestWrong = 9,
                                      .bobFrames = 25,
                                      .rock = 0.06,
                                      .downPutsBack = true,
                                      .criesVary = true,
                                      .dance = std::chrono::milliseconds{1700}};
    // Each pack is named and there is no default, so a compiler that checks enum switches can
    // point out a new pack here.
    switch (pack) {
        case PackId::Kindergarten: return young;
        case PackId::Starter:
        case PackId::PreK:
        case PackId::First:
        case PackId::Second: break;
    }
    return usual;
}

std::optional<SlotSet> slotSet(const PuzzleOptions& puzzle, const SlotTraits& traits, bool remote) {
    for (SlotSet& set : traits.sets(remote)) {
        if (set.name != puzzle.imageSet) continue;
        // Either bound above 0, with the other not negative, asks for one blank; 0 and 0 leave the
        // equation as it is.
        const bool oneBlank =
            set.task == Task::Equation && puzzle.maxSlotNum + puzzle.minSlotNum > 0;
        // The list is a temporary of this call, so the set can be moved out of it.
        return oneBlank ? withOneBlank(std::move(set)) : std::move(set);
    }
    // A name the pack's list doesn't have ends here, and the caller must expect it.
    return std::nullopt;
}

}  // namespace ravoz
