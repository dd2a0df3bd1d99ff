#pragma once

#include "app/game.h"

#include <map>
#include <set>
#include <string>

namespace ravoz {

// What a child can do on the map and in the calendar, by touch, keys or stick.
class MapMoves {
public:
    virtual ~MapMoves() = default;
    virtual bool takesInput() const = 0;
    virtual void step(int cards) = 0;  // 1: on, -1: back
    // Takes the card in the middle, by a tap so far from the middle of the screen. True when this
    // has woken a host.
    virtual bool pick(Vec2 fromMiddle) = 0;
    virtual void drag(double offset) = 0;  // since the finger came down
    virtual void letGo() = 0;
};

// Turns touches, keys and the stick into moves on the map, while the map takes input. One finger
// draws the map, whatever the others do; each finger and key counts only when it came down there.
class MapInput {
public:
    static constexpr double kBand = 100;  // where hosts stand: above and below the middle

    MapInput(Game& game, MapMoves& moves);

private:
    bool touchedMenu(const TouchEvent& event);
    void keyMenu(const KeyEvent& key);
    void touchedMenuAxis(const AxisEvent& event);
    void tap(Vec2 place);
    void press(const std::string& key);

    Game& game_;
    MapMoves& moves_;
    Scope scope_;
    std::map<int, Vec2> fingers_;  // where those came down that are on the map
    int drawing_ = -1;             // the finger that draws
    double dragOffsetX_ = 0;
    std::set<std::string> keys_;    // held down
    bool wakePressActive_ = false;  // this press has woken a host; its release is not meant
    Millis axisRests_{0};           // until then the stick has no effect
};

}  // namespace ravoz
