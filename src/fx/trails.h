#pragma once

#include "fx/particles.h"
#include "rules/draw.h"

#include <string_view>
#include <vector>

namespace ravoz {

// One burst of a trail.
struct TrailBurst {
    std::string_view type, image;  // "star" lies in Images/Particles; or a whole path

    // Width and height in units: a size times a factor, which is `unit` * draw + `plus`.
    struct Sized {
        Size size;
        Range draw{1, 1};
        double unit = 1, plus = 0;
        enum { times, timesEach, dividedBy } how = times;  // `timesEach`: a factor for either side
        double taller = 0;                                 // on top of the height
        Range drawnTaller{0, 0};                           // the same, drawn
        enum { both, width, neither } grows = both;        // with the actor
        bool sameFactor = false;                           // as the burst before
    } sized;
    int count = 1;

    struct Speed {
        Spread spread{};
        enum {
            plain,
            behind,  // wider than what leaves it behind a traveller
            tossed,  // to any side, but never straight up
        } how = plain;
    };
    Speed xSpeed{{}, Speed::behind};
    Spread ySpeed{-1, 1};

    // The place: so far from the trail's origin or from another point.
    Range right{0, 0}, down{0, 0};
    bool spreads = false;  // these grow with the actor
    enum { origin, screen, top, floor, lickPoint } from = origin;

    Range grey{255, 255};  // its tint
    std::optional<Colour> tint{};
    Range ground{0, 0};  // so far below
    bool groundGrows = false;
    bool ownGround = false;  // the actor knows how far
};

// What an actor leaves behind while it moves.
struct Trail {
    std::string_view name;
    std::vector<std::vector<TrailBurst>> sets;  // one of these sets of bursts
    double chance = 1;                          // in each frame
    int times = 1;                              // a frame
    double mudSound = 0;                        // the chance of one, in each frame
    bool onlyOnFloor = false;                   // in frames in which a gift touches it
};

const std::vector<Trail>& allTrails();
// The trail of that name; null when there is none.
const Trail* findTrail(std::string_view name);

}  // namespace ravoz
