#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace ravoz {

// Content that cannot be played. Each mistake names its place and its reason, such as
// "grade2/level12/game3: 5 answer cards, but only 4 numbers in 7..10".
class ContentError : public std::runtime_error {
public:
    explicit ContentError(std::vector<std::string> mistakes);
    const std::vector<std::string>& mistakes() const { return mistakes_; }

private:
    std::vector<std::string> mistakes_;
};

}  // namespace ravoz
