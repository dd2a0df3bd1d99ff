#pragma once

#include <vector>

#include "content/pack_loading.h"
#include "support/paths.h"

namespace ravoz::test {

// The packs that have levels to play.
inline std::vector<PackId> writtenPacks() {
    std::vector<PackId> packs;
    for (const PackId id : kAllPacks)
        if (isWritten(source() / "content", id)) packs.push_back(id);
    return packs;
}

}  // namespace ravoz::test
