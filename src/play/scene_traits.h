#pragma once

#include "app/channels.h"
#include "engine/time.h"
#include "geometry/geometry.h"
#include "rules/pack_id.h"

#include <vector>

namespace ravoz {

// How the scene around the games of one pack differs from that of the others. Whatever is not
// listed here is the same in all five. The values written here are those of the second grade.
struct SceneTraits {
    int introVoiceChannel = channel::kRandomIntro;  // of a voice that a random level brings along
    std::vector<int> lighterLevels;  // fixed levels that are played on the lighter ground
    Colour markerTint;               // of the numbers at the waypoints
    double starHeight = 30;          // of the star above the path's end
    bool showsGoal = true;           // else the star is first seen when it flies

    // The presenter speaks before the level's ground instead of the white sheet, and its bubble
    // always has the words of the host's row.
    bool introOnGround = false;

    Colour questionColour = Colour::bytes(5, 78, 124);
    bool whiteChartByNight = false;  // else the hundred chart is always blue, on a white sheet
    double questionRim = 0;          // a dark edge around light letters, by day

    bool road = false;           // cars drive along the lower edge
    bool sunBelowNotch = false;  // it stands further in on phones with a notch
    Colour backTint;             // that the back button keeps from a level's end on

    // From a win until the scene goes on, with the host walking and without.
    Millis closeAfterWalk{50}, closeAfter{50};
};

const SceneTraits& sceneTraits(PackId pack);

}  // namespace ravoz
