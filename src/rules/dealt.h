#pragma once

#include <expected>
#include <string>
#include <utility>

namespace ravoz {

// Why a record can't be played, such as "5 answer cards, but only 4 numbers in 7..10". Content
// that is checked never meets it; a level skips the game and logs the reason.
struct Unplayable {
    std::string why;
};

template <class T>
using Dealt = std::expected<T, Unplayable>;

inline std::unexpected<Unplayable> unplayable(std::string why) {
    return std::unexpected(Unplayable{std::move(why)});
}

}  // namespace ravoz
