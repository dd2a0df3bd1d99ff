#pragma once

#include <chrono>
#include <functional>

namespace ravoz {

using namespace std::chrono_literals;

// A span or a point of game time. `700ms` converts to it by itself.
using Millis = std::chrono::duration<double, std::milli>;

// The game advances by steps of one sixtieth of a second, whatever the display does.
inline constexpr Millis kFrame{1000.0 / 60.0};

using Action = std::function<void()>;

// How a transition moves from its start to its end.
enum class Ease {
    linear,
    inQuad,
    inOutQuad,
    outQuart,
    inExpo,
    outExpo,
    inOutExpo,
    outBack,
};

// `t` and the result run from 0 to 1; outBack swings beyond.
double eased(Ease ease, double t);

}  // namespace ravoz
