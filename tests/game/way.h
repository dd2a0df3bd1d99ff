#pragma once

#include "app/version.h"
#include "engine/testing/headless.h"
#include "rules/rng.h"

#include <memory>
#include <string>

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
    virtual void back() = 0;
    virtual void popBalloon() = 0;
};

enum class Played { byTouch, byRemote, byController, byKeyboard };

const char* nameOf(Played how);
HeadlessOptions machineOf(Played how, int day);  // a family has several
Version editionOf(Played how);
std::unique_ptr<Way> wayOf(Played how, Headless& world, Rng& rng);

}  // namespace ravoz::test
