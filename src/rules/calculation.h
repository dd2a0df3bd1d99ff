#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "rules/rng.h"

namespace ravoz {

enum class Sign { Plus, Minus, Times, Divide };

constexpr std::string_view wordOf(Sign sign) {
    switch (sign) {
        case Sign::Plus: return "+";
        case Sign::Minus: return "-";
        case Sign::Times: return "x";
        case Sign::Divide: return "/";
    }
    return "";
}

constexpr bool addsOrTakesAway(Sign sign) { return sign == Sign::Plus || sign == Sign::Minus; }

// The sign that a record asks for; where it leaves that open, plus or minus.
Sign drawSign(std::optional<Sign> wanted, Rng& rng);

// Two numbers and what is done with them, such as 12 + 3.
struct Calculation {
    int first = 0;
    Sign sign = Sign::Plus;
    int second = 0;

    int result() const;        // a division has a result only when it leaves no rest
    std::string text() const;  // "12+3"
    bool operator==(const Calculation&) const = default;
};

// Whether the ones of a sum make a new ten, or those of a difference need one to be opened. Never:
// each place is worked out for itself, also the tens and the hundreds.
enum class Regroup { Either, Always, Never };
bool suits(Regroup wanted, const Calculation& calculation);

}  // namespace ravoz
