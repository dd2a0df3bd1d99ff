#pragma once

#include <array>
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

struct GameTypeRow {
    enum class Packs : std::uint8_t { all, butPreK, youngest };  // Pre-K and Kindergarten

    GameType type;
    std::string_view word;  // in messages, and in the table of how games look
    Packs packs = Packs::all;
};

// In the order of the enum.
inline constexpr auto kGameTypes = std::to_array<GameTypeRow>({
    {GameType::matching, "matching"},
    {GameType::equation, "equation"},
    {GameType::complexEquation, "complex equation", GameTypeRow::Packs::butPreK},
    {GameType::counting, "counting"},
    {GameType::sequence, "sequence"},
    {GameType::question, "question"},
    {GameType::puzzle, "puzzle"},
    {GameType::basket, "basket"},
    {GameType::basketEvenOdd, "basketEvenOdd", GameTypeRow::Packs::butPreK},
    {GameType::basketGreaterLessThan, "basketGreaterLessThan", GameTypeRow::Packs::butPreK},
    {GameType::cardSlots, "cardSlots", GameTypeRow::Packs::butPreK},
    {GameType::puzzleSlots, "puzzleSlots"},
    {GameType::touchCounting, "touchCounting"},
    {GameType::bubbleCounting, "bubbleCounting", GameTypeRow::Packs::youngest},
    {GameType::touchTheNumber, "touchTheNumber"},
});

std::string_view wordOf(GameType type);
bool packHas(PackId pack, GameType type);

}  // namespace ravoz
