#pragma once

#include "app/channels.h"
#include "engine/time.h"
#include "rules/pack_id.h"

namespace ravoz {

// How the map of one pack differs from that of the others. Whatever is not listed here is the same
// in all five. The values written here are those of the second grade.
struct MapTraits {
    bool mirrorsHosts = false;   // where their rows ask for it
    bool offersPuzzles = false;  // the card of the other game: that for the youngest

    // The return after a won level.
    bool starOnReplay = false;     // the star pops although the level had been won before
    bool ringStarOnReplay = true;  // the same in the ring
    bool wakesTheAwake = false;    // behind a first win the alarm rings for any host
    Millis replayStepsOn{2200};
    double starPopsFrom = 1.5, starRestsAt = 1.15;
    int starChannel = channel::kStar, alarmChannel = channel::kAlarm;
    bool musicOnEveryReturn = false;  // not only when the map stops there
};

const MapTraits& mapTraits(PackId pack);

}  // namespace ravoz
