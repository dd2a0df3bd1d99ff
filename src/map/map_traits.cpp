#include "map/map_traits.h"

namespace ravoz {

const MapTraits& mapTraits(PackId pack) {
    static constexpr MapTraits common, first{.opensBeforeEnd = 5},
        preK{.offersPuzzles = true,
             .starOnReplay = true,
             .starChannel = channel::kGameEffect,
             .alarmChannel = channel::kHost},
        kindergarten{.mirrorsHosts = true,
                     .wakesTheAwake = true,
                     .replayStepsOn = 3100ms,
                     .starPopsFrom = 1.15,
                     .starRestsAt = 1,
                     .musicOnEveryReturn = true};
    switch (pack) {
        case PackId::First: return first;
        case PackId::PreK: return preK;
        case PackId::Kindergarten: return kindergarten;
        case PackId::Starter:
        case PackId::Second: break;
    }
    return common;
}

}  // namespace ravoz
