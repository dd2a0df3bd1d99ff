#pragma once

#include "rules/game_entry.h"

#include <string>

namespace ravoz::test {

// "matching memory", "question Compare", "equation": what a game is, whatever its numbers.
inline std::string kindOf(const GameEntry& record) {
    std::string kind(wordOf(record.gameType));
    if (record.matching) kind += record.matching->faceUp ? " face up" : " memory";
    if (record.questions) kind.append(" ").append(wordOf(record.questions->kind));
    return kind;
}

}  // namespace ravoz::test
