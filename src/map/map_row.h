#pragma once

#include "progress/level_progress.h"

#include <optional>

namespace ravoz {

// What stands at one place of the map.
struct MapCard {
    enum class Kind { host, rate, promotion };  // the two last ones are for parents
    Kind kind = Kind::host;
    int levelID = 0;  // the host's row in the pack's list of levels
    MapPlace place;   // what the host plays, and where its progress is kept

    bool host() const { return kind == Kind::host; }
    bool onRing() const { return host() && place.kind == MapPlace::Kind::ringSlot; }
    bool operator==(const MapCard&) const = default;
};

// The cards of one pack's map from left to right, counted from 0: the levels, the parents' cards
// between them, and behind them the ring, whose hosts come round again and again without end.
class MapRow {
public:
    struct Plan {
        int levels = 0, ringHosts = 0;
        bool rateCard = false, promotionCard = false;
    };
    explicit MapRow(Plan plan) : plan_(plan) {}

    MapCard at(int index) const;  // of a place that the map has
    int indexOf(MapPlace place) const;

    bool endless() const { return plan_.ringHosts > 0; }
    bool contains(int index) const { return index >= 0 && index == nearest(index); }
    int nearest(int index) const;  // itself, or the first or last card

    int levels() const { return plan_.levels; }

private:
    int cardsBeforeRing() const { return plan_.rateCard + plan_.promotionCard; }
    int rateIndex() const;  // -1: none

    Plan plan_;
};

}  // namespace ravoz
