#include "rules/game_type.h"

#include <algorithm>
#include <utility>

namespace ravoz {

static_assert(std::ranges::is_sorted(kGameTypes, {}, &GameTypeRow::type) &&
              std::to_underlying(kGameTypes.back().type) == kGameTypes.size() - 1);

std::string_view wordOf(GameType type) { return kGameTypes.at(std::to_underlying(type)).word; }

bool packHas(PackId pack, GameType type) {
    using enum GameTypeRow::Packs;
    switch (kGameTypes.at(std::to_underlying(type)).packs) {
        case all: return true;
        case butPreK: return pack != PackId::PreK;
        case youngest: return pack == PackId::PreK || pack == PackId::Kindergarten;
    }
    return false;
}

}  // namespace ravoz
