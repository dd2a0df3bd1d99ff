#pragma once

#include "engine/time.h"
#include "rules/rng.h"

namespace ravoz {

// How long eyes are closed, and how long they are open until the next time.
inline Millis blinkTime(Rng& rng) { return Millis(rng.between(140, 240)); }
inline Millis untilBlink(Rng& rng) { return Millis(rng.between(1000, 10000)); }

}  // namespace ravoz
