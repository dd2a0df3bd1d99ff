/*
 * Holds one pack's finished levels and awake hosts, and turns them into the stored table and back.
 * Fixed levels sit in an array of 100, ring slots in a map that has only those reached; both are
 * numbered from 1, so list indexes are one less. Writing uses fixed words and fills gaps with
 * null. Reading refuses a damaged table as a whole but takes a single odd entry as not finished or
 * not awake.
 */
#include "progress/level_progress.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "progress/stored_json.h"

namespace ravoz {

namespace {

using nlohmann::json;

// The stored table is one list: entries 1 to 100 say which levels are finished, 101 to 200 which
// hosts are awake, and 300 holds the ring's slots.
constexpr std::size_t kRingEntry = 300;
constexpr const char *kCompleted = "completed", *kNotCompleted = "not completed";
constexpr const char *kLocked = "locked", *kNotLocked = "not locked";
// More slots than a child could ever play; a larger number comes from a broken file.
constexpr std::size_t kMostSlots = 100000;

bool says(const json& entry, const char* word) {
    return entry.is_string() && entry.get_ref<const std::string&>() == word;
}

bool says(const json& record, const char* member, const char* word) {
    const auto found = record.find(member);
    return found != record.end() && says(*found, word);
}

}  // namespace

LevelProgress::Slot LevelProgress::at(MapPlace place) const {
    // The array's own range check throws for a level outside 1 to 100.
    if (place.kind == MapPlace::Kind::level) return levels_.at(place.number - 1);
    // Looking at an unknown slot must not create it, or it would count as reached. The version
    // that returns a reference does create it.
    const auto slot = repeatedLevels_.find(place.number);
    return slot == repeatedLevels_.end() ? Slot{} : slot->second;
}

LevelProgress::Slot& LevelProgress::at(MapPlace place) {
    return place.kind == MapPlace::Kind::level ? levels_.at(place.number - 1)
                                               : repeatedLevels_[place.number];
}

void LevelProgress::unite(const LevelProgress& other) {
    const auto add = [](Slot& to, const Slot& from) {
        to.completed |= from.completed;
        to.awake |= from.awake;
    };
    for (std::size_t i = 0; i < levels_.size(); ++i) add(levels_[i], other.levels_[i]);
    for (const auto& [number, slot] : other.repeatedLevels_) add(repeatedLevels_[number], slot);
}

int LevelProgress::firstUnfinished() const {
    // When all 100 levels are finished the search stops at the end, and the result is 101.
    return static_cast<int>(std::ranges::find(levels_, false, &Slot::completed) - levels_.begin()) +
           1;
}

std::string LevelProgress::toJson(bool withRing) const {
    json table = json::array();
    for (const Slot& level : levels_) table.push_back(level.completed ? kCompleted : kNotCompleted);
    for (const Slot& level : levels_) table.push_back(level.awake ? kNotLocked : kLocked);
    if (!withRing) return table.dump();
    json slots = json::array();
    // The map goes by rising number, so the list only grows. For slot 52 alone it is filled with
    // nulls to 52 entries, and index 51 then takes the record.
    for (const auto& [number, slot] : repeatedLevels_) {
        while (slots.size() < static_cast<std::size_t>(number)) slots.push_back(nullptr);
        slots[number - 1] = {{"completed", slot.completed ? kCompleted : kNotCompleted},
                             {"locked", slot.awake ? kNotLocked : kLocked}};
    }
    while (table.size() + 1 < kRingEntry) table.push_back(nullptr);
    // The nulls have brought the table to 299 entries, so this becomes entry 300.
    table.push_back({{"repeatedLevels", std::move(slots)}});
    return table.dump();
}

std::optional<LevelProgress> LevelProgress::fromJson(std::string_view text) {
    const json table = readJson(text);
    // One that says nothing of any level has been damaged.
    const auto isWord = [](const json& entry) { return entry.is_string(); };
    if (!table.is_array() || table.size() < 2 * kMaxLevels || std::ranges::none_of(table, isWord))
        return {};
    LevelProgress progress;
    // Level 5 is read from index 4, its host from index 104.
    for (std::size_t i = 0; i < kMaxLevels; ++i)
        progress.levels_[i] = {says(table[i], kCompleted), says(table[kMaxLevels + i], kNotLocked)};
    // A table without the ring is whole too; its levels count and no slot has been reached.
    if (table.size() < kRingEntry || !table[kRingEntry - 1].is_object()) return progress;
    const auto slots = table[kRingEntry - 1].find("repeatedLevels");
    if (slots == table[kRingEntry - 1].end() || !slots->is_array()) return progress;
    for (std::size_t i = 0; i < std::min(slots->size(), kMostSlots); ++i) {
        const json& slot = (*slots)[i];
        if (slot.is_object())
            progress.repeatedLevels_[static_cast<int>(i) + 1] = {
                says(slot, "completed", kCompleted), says(slot, "locked", kNotLocked)};
    }
    return progress;
}

}  // namespace ravoz
