#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

namespace ravoz {

// A closed set of things that is written as words, or gone through as a whole, is an enum with a
// constexpr `wordOf` beside it: a switch, for which the compiler asks when the enum grows. Its
// values count up from 0, and nothing else has to know how many there are.

template <class Enum>
inline constexpr std::size_t kCountOf = [] {
    std::size_t count = 0;
    while (!wordOf(Enum(count)).empty()) ++count;
    return count;
}();

template <class Enum>
inline constexpr std::array kAllOf = [] {
    std::array<Enum, kCountOf<Enum>> all{};
    for (std::size_t i = 0; i < all.size(); ++i) all[i] = Enum(i);
    return all;
}();

template <class Enum>
constexpr std::optional<Enum> fromWord(std::string_view word) {
    for (const Enum one : kAllOf<Enum>)
        if (wordOf(one) == word) return one;
    return std::nullopt;
}

}  // namespace ravoz
