/*
 * Puts together the record of differences for each pack and lends it out by reference.
 */
#include "rules/traits.h"

#include <cstddef>
#include <vector>

namespace ravoz {

namespace {

constexpr int largestNumber(PackId pack) {
    switch (pack) {
        case PackId::Second: return 999;
        case PackId::Starter:
        case PackId::PreK:
        case PackId::Kindergarten:
        case PackId::First: break;
    }
    return 100;
}

}  // namespace

std::string PackTraits::shapeName(const std::string& picture) const {
    if (questions.saysDiamond) return picture;
    return picture == "diamond" ? "rhombus" : picture == "diamonds" ? "rhombuses" : picture;
}

const PackTraits& packTraits(PackId pack) {
    // Built at the first call and never changed afterwards, so the references handed out stay
    // valid.
    static const auto all = [] {
        std::vector<PackTraits> traits;
        for (const PackId id : kAllPacks)
            traits.push_back({id, cardTraits(id), questionTraits(id), largestNumber(id)});
        return traits;
    }();
    // This relies on `kAllPacks` listing the packs in the order of their values, from 0 on.
    return all[static_cast<std::size_t>(pack)];
}

}  // namespace ravoz
