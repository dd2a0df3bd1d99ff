/*
 * Holds the settings in which the packs differ and hands out the right set for a pack. The tables
 * for bubbles and numbers are built first, then copied into the settings, and Starter's settings
 * are copied from kLed. This order matters, as constants of a file are built from top to bottom.
 * countingTraits returns references to these constants, so they stay valid while the program runs,
 * but it must not be called while another file's globals are still being built.
 */
#include "minigames/counting/counting_traits.h"

namespace ravoz {

namespace {

using Row = CountingTraits::Row;
using NumberRow = CountingTraits::NumberRow;

// clang-format off
const CountingTraits::Bubbles kBubbles{
    .containers = {
        Row{0.85, {{0, 0}}},
        Row{0.5, {{84, -30}, {-77, -32}}},
        Row{0.5, {{-155, -30}, {0, 10}, {155, -22}}},
    },
    .lineUp = {
        Row{1, {{0, 0}}},
        Row{0.8, {{-80, 0}, {80, 0}}},
        Row{0.8, {{-155, 0}, {0, 0}, {155, 0}}},
        Row{0.64, {{-180, 0}, {-60, 0}, {60, 0}, {180, 0}}},
        Row{0.52, {{-190, 0}, {-95, 0}, {0, 0}, {95, 0}, {190, 0}}},
        Row{0.61, {{-140, -50}, {0, -50}, {140, -50},
                   {-140, 50}, {0, 50}, {140, 50}}},
        Row{0.58, {{-150, -50}, {-50, -50}, {50, -50}, {150, -50},
                   {-100, 50}, {0, 50}, {100, 50}}},
        Row{0.58, {{-180, -50}, {-60, -50}, {60, -50}, {180, -50},
                   {-180, 50}, {-60, 50}, {60, 50}, {180, 50}}},
        Row{0.53, {{-190, -50}, {-95, -50}, {0, -50}, {95, -50}, {190, -50},
                   {-142.5, 50}, {-47.5, 50}, {47.5, 50}, {142.5, 50}}},
        Row{0.53, {{-190, -50}, {-95, -50}, {0, -50}, {95, -50}, {190, -50},
                   {-190, 50}, {-95, 50}, {0, 50}, {95, 50}, {190, 50}}},
    },
};

// Entry 0 is for one thing, entry 1 for two, and so on. The scales of lineUp are upper bounds: a
// single thing may reach 1.25, while larger groups are reduced if they would come too close.
const CountingTraits::Bubbles kKindergartenBubbles{
    .containers = {
        Row{0.85, {{0, 0}}},
        Row{0.585, {{-90, -18}, {90, -10}}},
        Row{0.52, {{-155, -30}, {0, 10}, {155, -22}}},
    },
    .lineUp = {
        Row{1.25, {{0, 0}}},
        Row{1, {{-88, -14}, {88, -14}}},
        Row{0.88, {{-155, -8}, {0, -15}, {158, -8}}},
        Row{0.672, {{-180, -12}, {-60, -20}, {60, -24}, {180, -16}}},
        Row{0.52, {{-190, -15}, {-95, -23}, {0, -28}, {95, -19}, {190, -13}}},
        Row{0.61, {{-112, -55}, {0, -55}, {112, -55},
                   {-112, 55}, {0, 55}, {112, 55}}},
        Row{0.61, {{-166, -51}, {-56, -53}, {56, -53}, {166, -50},
                   {-110, 52}, {0, 50}, {111, 51}}},
        Row{0.61, {{-166, -51}, {-56, -53}, {56, -52}, {166, -50},
                   {-166, 50}, {-56, 53}, {56, 52}, {166, 51}}},
        Row{0.53, {{-190, -55}, {-95, -53}, {0, -59}, {95, -57}, {190, -55},
                   {-142.5, 51}, {-47.5, 49}, {47.5, 47}, {142.5, 51}}},
        Row{0.53, {{-190, -52}, {-95, -53}, {0, -55}, {95, -54}, {190, -52},
                   {-190, 48}, {-95, 46}, {0, 44}, {95, 47}, {190, 50}}},
    },
    .tenCloser = 10,
};

// The places need not be centred, as numberLayout does that. They must run from left to right
// within a row, and their heights differ by 2 at most here, so each entry counts as one row. The
// third value moves only numbers with two digits: the leftmost of three goes 20 further left.
const CountingTraits::Numbers kNumbers{
    .rows = {
        NumberRow{1.5, {{{0, 0}, 0}}},
        NumberRow{0.78, {{{-100, -35}, 5}, {{35, -35}, -5}}},
        NumberRow{0.78, {{{-170, -37}, -5, {-20, 0}}, {{-39, -36}, 5}, {{100, -38}, 5}}},
        NumberRow{0.7, {{{-180, -67}, -5, {-20, 0}}, {{-60, -66}, 5}, {{60, -68}, 5}, {{180, -67}, -1}}},
    },
};

// Four stand in two rows here, 119 apart, so each row is spread by itself. The factors touch only
// two-digit numbers: among three, a 20 gets 0.78 times 0.85, which is 0.663.
const CountingTraits::Numbers kKindergartenNumbers{
    .rows = {
        NumberRow{.scale = 1.5, .places = {{{0, 0}, 0}}, .hand = {1.1, 1.1}},
        NumberRow{.scale = 0.78, .places = {{{-100, -35}, 5}, {{35, -35}, -5}}, .hand = {1.1, 1.1}},
        NumberRow{.scale = 0.78,
                  .places = {{{-170, -37}, -5, {-20, 0}}, {{-45, -36}, 5}, {{100, -38}, 5}},
                  .twenty = 0.85, .hand = {0.75, 0.75}},
        NumberRow{.scale = 0.53,
                  .places = {{{-64, -73}, 0, {5, 0}}, {{64, -73}, 0},
                             {{-64, 46}, 0, {0, -20}}, {{64, 46}, 0, {0, -20}}},
                  .teens = 1.2, .rise = 30, .hand = {1.1, 1.1}},
    },
    .teachHand = {1.1, 1.1},
    .picks = true,
    .wrongTeaches = false,
    .hop = 850ms,
    .fliesToMiddle = true,
    .claps = true,
};
// clang-format on

using Hand = CountingTraits::Hand;
const CountingTraits kLed{Hand::leads, kBubbles, kNumbers};
const CountingTraits kWalked{Hand::walks, kBubbles, kNumbers};
const CountingTraits kKindergarten{Hand::none, kKindergartenBubbles, kKindergartenNumbers};
// Must stay below kLed, which would otherwise be copied before it is built.
const CountingTraits kStarter = [] {
    CountingTraits traits = kLed;
    traits.numbers.alwaysCheers = true;
    return traits;
}();

}  // namespace

// Second leaves the switch and gets kLed, as would a value that no case names.
const CountingTraits& countingTraits(PackId pack) {
    switch (pack) {
        case PackId::PreK:
        case PackId::First: return kWalked;
        case PackId::Kindergarten: return kKindergarten;
        case PackId::Starter: return kStarter;
        case PackId::Second: break;
    }
    return kLed;
}

}  // namespace ravoz
