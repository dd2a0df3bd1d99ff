#pragma once

#include <string>
#include <string_view>

#include "rules/game_entry.h"

namespace ravoz {

// Sets a field of a game by its name, such as "cards.scale". Returns what is wrong with it, or "".
std::string setGameField(GameEntry& game, std::string_view field, const std::string& value);

// What is wrong with such a value in any game that has the field, or "".
std::string faultOfField(std::string_view field, const std::string& value);

}  // namespace ravoz
