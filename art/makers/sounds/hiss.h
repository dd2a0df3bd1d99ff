#pragma once

#include "audio.h"

namespace sounds {

// Our speaker's recordings hiss: her vowels buzz above 8 kHz, and each "s" is louder than the
// vowels beside it. This turns both down to where people have them (the second step is a
// "de-esser"). `ratio` is the one that the recording was read with, which moved the hiss, too.
void softenHiss(Samples& voice, double ratio = 1);

}  // namespace sounds
