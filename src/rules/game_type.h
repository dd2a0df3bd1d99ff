/*
 * Gives each type of game a one-byte value and a fixed word, and declares the test that tells
 * whether a given pack has it.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "rules/pack_id.h"

namespace ravoz {

// Every type of game that a record can ask for.
enum class GameType : std::uint8_t {
    matching,
    equation,
    complexEquation,
    counting,
    sequence,
    question,
    puzzle,
    basket,
    basketEvenOdd,
    basketGreaterLessThan,
    cardSlots,
    puzzleSlots,
    touchCounting,
    bubbleCounting,
    touchTheNumber,
};

// In messages, and in the table of how games look.
constexpr std::string_view wordOf(GameType type) {
    using enum GameType;
    switch (type) {
        case matching: return "matching";
        case equation: return "equation";
        // The one word with a space; the other words are spelled like their enumerators, so this
        // one can't be derived from the name.
        case complexEquation: return "complex equation";
        case counting: return "counting";
        case sequence: return "sequence";
        case question: return "question";
        case puzzle: return "puzzle";
        case basket: return "basket";
        case basketEvenOdd: return "basketEvenOdd";
        case basketGreaterLessThan: return "basketGreaterLessThan";
        case cardSlots: return "cardSlots";
        case puzzleSlots: return "puzzleSlots";
        case touchCounting: return "touchCounting";
        case bubbleCounting: return "bubbleCounting";
        case touchTheNumber: return "touchTheNumber";
    }
    // Reached only with a value that is no enumerator, as each one returns above; a new type needs
    // its own case to get a word.
    return "";
}

bool packHas(PackId pack, GameType type);

}  // namespace ravoz
