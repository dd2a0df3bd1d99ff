#pragma once

#include <array>
#include <optional>
#include <string_view>

namespace ravoz {

// The five packs of levels. The starter pack has no button in the grade chooser.
enum class PackId { Starter, PreK, Kindergarten, First, Second };

inline constexpr std::array kAllPacks{PackId::Starter, PackId::PreK, PackId::Kindergarten,
                                      PackId::First, PackId::Second};

// The id that saved data and the chooser's rows use, such as "Second".
std::string_view packKey(PackId id);
std::optional<PackId> packFromKey(std::string_view key);

}  // namespace ravoz
