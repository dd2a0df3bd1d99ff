/*
 * Picks the constant traits of a pack; a set names only what departs from the defaults in
 * MapTraits, so `common` is those defaults.
 */
#include "map/map_traits.h"

namespace ravoz {

const MapTraits& mapTraits(PackId pack) {
    // Static, because callers keep the returned reference: PackMap holds it for its whole life.
    static constexpr MapTraits common,
        preK{.offersPuzzles = true,
             .starOnReplay = true,
             .starChannel = channel::kGameEffect,
             .alarmChannel = channel::kHost},
        kindergarten{.mirrorsHosts = true,
                     .ringStarOnReplay = false,
                     .wakesTheAwake = true,
                     .replayStepsOn = 3100ms,
                     .starPopsFrom = 1.15,
                     .starRestsAt = 1,
                     .musicOnEveryReturn = true};
    switch (pack) {
        case PackId::PreK: return preK;
        case PackId::Kindergarten: return kindergarten;
        // Without a default label, a compiler can warn of a pack that is not handled.
        case PackId::Starter:
        case PackId::First:
        case PackId::Second: break;
    }
    return common;
}

}  // namespace ravoz
