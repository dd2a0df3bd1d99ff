#pragma once

#include "audio.h"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace sounds {

// One sound to make: the file's name without ending, all that it is made from, and the way. When
// that is the same as last time, the sound is not made again.
struct Order {
    std::string name;
    std::string recipe;
    std::string kind = "sound";  // or "voice", or "word" for a voice that has a second reading
    std::function<Clip()> make;
};

// All voices have this loudness; effects and music say how far they are from it.
constexpr double voiceLoudness = -19;

std::vector<Order> voiceOrders(const std::filesystem::path& recipes);
std::vector<Order> musicOrders(const std::filesystem::path& recipes);
std::vector<Order> effectOrders(const std::filesystem::path& recipes);

}  // namespace sounds
