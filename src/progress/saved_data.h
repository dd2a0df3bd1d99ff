#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/device.h"
#include "progress/player_store.h"
#include "rules/pack_id.h"

namespace ravoz {

// Everything that the game remembers from run to run, apart from the levels played: the parents'
// switches, counters, dates, the calendar's days, and which random level each slot of the maps'
// rings plays. An absent value has never been set.
struct SavedData {
    // One day of the calendar, found by its day, month and year run together: 5 March 2025 is
    // "532025".
    struct Day {
        std::optional<bool> played;      // the day's challenge
        std::optional<int> randomLevel;  // the random challenge drawn for the day
        std::optional<bool> daysInRow;   // the challenge was played on its own day
        bool opened = false;             // the game was opened that day
    };

    bool enableSounds = true, enableMusic = true, enablePromo = true;
    int appOpenNum = 0;
    int showPopupAt = 0;  // the opening at which the rating alert shows next; 0: not yet planned
    std::optional<bool> rateInlineTouched;
    std::optional<bool> audioAlertEnabled;
    std::optional<LocalDate> startDate, startDateTime, currentDate;
    std::optional<bool> enabledNotifications;
    std::optional<std::string> shownCalendarInfo;  // "true" or "false"

    std::map<std::string, Day, std::less<>> days;
    std::map<std::pair<PackId, int>, int> randomLevelSelect;  // by pack and slot of its ring

    std::map<std::string, std::string> others;  // members of a newer version, as JSON: kept

    std::string toJson() const;
    // Nothing when the text is not a JSON object. What it lacks is as in `defaults`.
    static std::optional<SavedData> fromJson(std::string_view text, SavedData defaults);
};

// Loads and saves the record. Everyone who changes `savedData` saves it at once.
//
// Where the stored record can't be read at the start, the session goes on with the defaults. They
// are not written over that record: it gets only what has been switched meanwhile.
class SaveData {
public:
    SavedData savedData;

    // `defaults` is the text of the shipped record, used when nothing is stored.
    SaveData(const PlayerStore& store, std::string defaults);

    void load();
    // Does not wait for the disk. Where it cannot be stored, that is tried again.
    void save();

private:
    const PlayerStore& store_;
    std::string defaults_;
    std::optional<SavedData> inPlaceOfStored_;  // the defaults
    std::map<std::string, bool> switched_;      // since then, by their names in the record
};

}  // namespace ravoz
