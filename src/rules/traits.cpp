#include "rules/traits.h"

#include <array>
#include <cstddef>

namespace ravoz {

const PackTraits& packTraits(PackId pack) {
    static const auto all = [] {
        auto traits = [](PackId id, int largestNumber) {
            return PackTraits{id, cardTraits(id), questionTraits(id), largestNumber};
        };
        return std::array{traits(PackId::Starter, 100), traits(PackId::PreK, 10),
                          traits(PackId::Kindergarten, 100), traits(PackId::First, 100),
                          traits(PackId::Second, 999)};
    }();
    return all[static_cast<std::size_t>(pack)];
}

}  // namespace ravoz
