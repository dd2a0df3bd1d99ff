#pragma once

#include "engine/time.h"
#include "geometry/geometry.h"
#include "rules/pack_id.h"

#include <array>
#include <vector>

namespace ravoz {

// How counting by touch, the bubbles and touch the number differ between the packs. What they are
// played with stands in the content.
struct CountingTraits {
    // The hand, in counting by touch.
    enum class Hand {
        leads,  // from thing to thing by itself
        walks,  // and the arrows move it
        none,   // the keys count without it
    } hand = Hand::leads;

    // So many things, at one scale; places count from the middle of them all.
    struct Row {
        double scale = 1;
        std::vector<Vec2> places;
    };
    struct Bubbles {
        std::array<Row, 3> containers;  // one to three; more stand alike in all packs
        std::array<Row, 10> lineUp;     // the things of the popped one
        double tenCloser = 0;           // the two digits of its last label
    } bubbles;

    struct NumberPlace {
        Vec2 place;
        double rotation = 0;
        Vec2 wideOffset{};  // of a number with two digits
    };
    struct NumberRow {
        double scale = 1;
        std::vector<NumberPlace> places;
        double teens = 1, twenty = 1;  // factors of the scale, for 10 to 19 and for 20
        double rise = 50;              // of their middle above that of the screen
        Vec2 hand{0.5, 0.6};
    };
    struct Numbers {
        std::array<NumberRow, 4> rows;  // one to four pictures
        Vec2 teachHand{0.4, 0.4};
        bool picks = false;          // the word for choosing, on touch screens too
        bool wrongTeaches = true;    // the missed number; else it only buzzes
        Millis hop{150};             // from the right touch until the others go
        bool fliesToMiddle = false;  // of the screen, not of where the numbers stood
        bool claps = false;          // at the end, in place of the host's glad face
        bool alwaysCheers = false;   // also before a number that is taught
    } numbers;
};

const CountingTraits& countingTraits(PackId pack);

}  // namespace ravoz
