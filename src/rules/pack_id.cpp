/*
 * Turns a pack into its text key and back. The way back compares against packKey itself, so both
 * directions share one list of keys.
 */
#include "rules/pack_id.h"

namespace ravoz {

std::string_view packKey(PackId id) {
    switch (id) {
        case PackId::Starter: return "Ravoz Math";
        case PackId::PreK: return "PreK";
        case PackId::Kindergarten: return "Kindergarten";
        case PackId::First: return "First";
        case PackId::Second: return "Second";
    }
    return "";
}

std::optional<PackId> packFromKey(std::string_view key) {
    // The match is exact, capitals and spaces included.
    for (PackId id : kAllPacks)
        if (packKey(id) == key) return id;
    return std::nullopt;
}

}  // namespace ravoz
