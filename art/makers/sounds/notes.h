#pragma once

#include <optional>
#include <string_view>

namespace sounds {

// How many half tones the note of this letter lies above C; none when there is no such note.
inline std::optional<int> aboveC(char letter) {
    constexpr std::string_view notes = "C D EF G A B";
    const auto place = notes.find(letter);
    if (letter == ' ' || place == std::string_view::npos) return {};
    return static_cast<int>(place);
}

}  // namespace sounds
