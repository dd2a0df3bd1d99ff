#pragma once

#include <string>

namespace ravoz {

// The two lines above a game.
struct Lines {
    std::string first, second;
    bool operator==(const Lines&) const = default;
};

// "Touch a number, then ..." becomes "Pick a number, then ..." where nobody touches the screen.
std::string forRemote(std::string line);

}  // namespace ravoz
