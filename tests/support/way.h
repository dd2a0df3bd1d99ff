#pragma once

#include "app/version.h"
#include "engine/testing/headless.h"
#include "play/level_game.h"
#include "rules/rng.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace ravoz::test {

// How a child tells the game what it wants: with a finger, a remote or a controller. Whatever it
// does goes through the engine's input, at things that are to be seen on the screen.
class Way {
public:
    virtual ~Way() = default;

    virtual void begin() = 0;                       // on the title
    virtual void choose(const NodeRef& thing) = 0;  // a grade, a card
    virtual void stepOnMap(int direction) = 0;      // 1: on, -1: back
    virtual void takeHost() = 0;                    // the one in the middle of the map
    // One of the items of a game's cursor field.
    virtual void pick(LevelGame& game, std::size_t item) = 0;
    // Drags a thing to a place, or picks the one and then the other.
    virtual void move(LevelGame& game, const Move& move) = 0;
    virtual void back() = 0;
    virtual void popBalloon() = 0;
};

// What can be done in a game now, be it picked or dragged.
struct Try {
    std::size_t item = 0;
    std::optional<Move> move;

    void make(Way& way, LevelGame& game) const;
    bool stillRight(LevelGame& game) const;  // a right one has not been taken
};
std::vector<Try> tries(LevelGame& game, bool right);
// Makes the first of them. False when there is none.
bool tryOne(Way& way, LevelGame& game, bool right);

// A small hand touches off the middle, slips while it taps, lets go too early, and rests its wrist
// on the screen's lower edge.
enum class Played { byTouch, byRemote, byController, byKeyboard, bySmallHand };

const char* nameOf(Played how);
HeadlessOptions machineOf(Played how, int day);  // a family has several
Version editionOf(Played how);
std::unique_ptr<Way> wayOf(Played how, Headless& world, Rng& rng);

}  // namespace ravoz::test
