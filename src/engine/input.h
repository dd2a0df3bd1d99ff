#pragma once

#include "engine/display.h"
#include "engine/time.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace ravoz {

// A finger, or the mouse, which is finger 0.
struct TouchEvent {
    enum class Phase { began, moved, ended, cancelled };
    Phase phase = Phase::began;
    int finger = 0;
    Vec2 position;   // on the stage
    Vec2 start;      // where this touch began
    NodeRef target;  // the node whose handler is being asked; null for handlers of the whole screen

    bool began() const { return phase == Phase::began; }
    bool over() const { return phase == Phase::ended || phase == Phase::cancelled; }
};

// A key of a keyboard, a remote or a controller. `keyName` is the platform's name ("left", "a",
// "buttonA", "back"); remote keys that were mapped anew carry the game's names.
struct KeyEvent {
    enum class Phase { down, up };
    std::string keyName;
    Phase phase = Phase::down;
    int nativeKeyCode = 0;
    Millis time{0};
    bool isRepeat = false;

    bool down() const { return phase == Phase::down; }
};

// A controller's stick or trigger, from -1 to 1. Axes 1 and 2 are the left stick's x and y.
struct AxisEvent {
    int axis = 1;
    double value = 0;
    Millis time{0};
};

struct SystemEvent {
    enum class Type { suspended, resumed, exiting } type = Type::resumed;
};

// A handler answers true when it has dealt with the event: nothing behind it is asked then.
using TouchHandler = std::function<bool(const TouchEvent&)>;
using KeyHandler = std::function<bool(const KeyEvent&)>;
using AxisHandler = std::function<void(const AxisEvent&)>;

}  // namespace ravoz
