#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace ravoz {

// What a card of the map plays: a fixed level, or one slot of the endless ring behind them. It
// goes by the kind of the card, whatever stands between the cards of the map.
struct MapPlace {
    enum class Kind { level, ringSlot };
    Kind kind = Kind::level;
    int number = 1;  // of the level or of the slot; the ring's first slot follows the last level
    bool operator==(const MapPlace&) const = default;
};

// One pack's progress: which levels have been finished and which hosts are awake.
class LevelProgress {
public:
    struct Slot {
        bool completed = false, awake = false;
        bool operator==(const Slot&) const = default;
    };

    static constexpr int kMaxLevels = 100;

    bool completed(MapPlace place) const { return at(place).completed; }
    bool awake(MapPlace place) const { return at(place).awake; }
    void complete(MapPlace place) { at(place).completed = true; }
    void wake(MapPlace place) { at(place).awake = true; }

    // Progress only grows: what either knows as finished or awake is so.
    void unite(const LevelProgress& other);

    // The smallest level that has not been finished.
    int firstUnfinished() const;
    // The ring slots that have been reached.
    const std::map<int, Slot>& repeatedLevels() const { return repeatedLevels_; }

    // The table of a child who hasn't played yet is stored without the ring's slots.
    std::string toJson(bool withRing = true) const;
    // Nothing when the text is not a progress table.
    static std::optional<LevelProgress> fromJson(std::string_view text);

    bool operator==(const LevelProgress&) const = default;

private:
    Slot at(MapPlace place) const;
    Slot& at(MapPlace place);

    std::array<Slot, kMaxLevels> levels_{};  // level 1 comes first
    std::map<int, Slot> repeatedLevels_;
};

}  // namespace ravoz
