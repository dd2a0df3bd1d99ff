/*
 * Settles by a single switch which packs have which game types: ten types are in every pack, four
 * are in all but PreK, and one is in PreK and Kindergarten alone.
 */
#include "rules/game_type.h"

namespace ravoz {

bool packHas(PackId pack, GameType type) {
    using enum GameType;
    switch (type) {
        case matching:
        case equation:
        case counting:
        case sequence:
        case question:
        case puzzle:
        case basket:
        case puzzleSlots:
        case touchCounting:
        case touchTheNumber: return true;
        case complexEquation:
        case basketEvenOdd:
        case basketGreaterLessThan:
        case cardSlots: return pack != PackId::PreK;
        case bubbleCounting: return pack == PackId::PreK || pack == PackId::Kindergarten;
    }
    return false;
}

}  // namespace ravoz
