#pragma once

#include <string_view>

#include "rules/words.h"

namespace ravoz {

// The five packs of levels. The starter pack has no button in the grade chooser.
enum class PackId { Starter, PreK, Kindergarten, First, Second };

// The id that saved data and the chooser's rows use.
constexpr std::string_view wordOf(PackId id) {
    switch (id) {
        case PackId::Starter: return "Ravoz Math";
        case PackId::PreK: return "PreK";
        case PackId::Kindergarten: return "Kindergarten";
        case PackId::First: return "First";
        case PackId::Second: return "Second";
    }
    return "";
}

inline constexpr auto kAllPacks = kAllOf<PackId>;

}  // namespace ravoz
