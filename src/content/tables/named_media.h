#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace ravoz {

// The pictures and sounds that content names, each with the first line that does.
struct NamedMedia {
    using Places = std::map<std::string, std::string, std::less<>>;

    Places pictures;  // by their files, such as "Images/puzzleEgg.png"
    Places sounds;    // by their words, such as "chomp"
};

// Tells which there are.
struct MediaFinder {
    std::function<bool(const std::string&)> hasPicture, hasSound;

    // A mistake for each that is not there.
    std::vector<std::string> missing(const NamedMedia& named) const;
};

}  // namespace ravoz
