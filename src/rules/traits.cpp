#include "rules/traits.h"

#include <array>
#include <cstddef>

namespace ravoz {

const PackTraits& packTraits(PackId pack) {
    static const auto all = [] {
        auto traits = [](PackId id) { return PackTraits{id, cardTraits(id), questionTraits(id)}; };
        return std::array{traits(kAllPacks[0]), traits(kAllPacks[1]), traits(kAllPacks[2]),
                          traits(kAllPacks[3]), traits(kAllPacks[4])};
    }();
    return all[static_cast<std::size_t>(pack)];
}

}  // namespace ravoz
