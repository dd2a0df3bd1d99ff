/*
 * Turns the saved record into JSON text and back, and carries it between the player's store and
 * memory. Reading lays the members of a text over a record of defaults; what it can't place is
 * kept as raw JSON and written out again. Fixed names go through one list for both directions,
 * while keys of days and slots begin with their number. load() has to come before save(): it notes
 * whether the stored text was unusable, and save() then merges changed switches into that text
 * instead of replacing it.
 */
#include "progress/saved_data.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <nlohmann/json.hpp>

#include "progress/stored_json.h"

namespace ravoz {

namespace {

using nlohmann::json;

constexpr const char* kFile = "savedData.txt";
// Behind the digits of a day or a slot.
constexpr std::string_view kRandomLevel = "randomLevel", kDaysInRow = "daysInRow",
                           kOpened = "opened";
constexpr std::string_view kSlot = "randomLevelSelect";

// These names must match those looked up when a LocalDate is read; a name changed on one side only
// would lose that part.
json toJson(const LocalDate& date) {
    return {{"year", date.year}, {"month", date.month}, {"day", date.day},
            {"hour", date.hour}, {"min", date.min},     {"sec", date.sec},
            {"yday", date.yday}, {"wday", date.wday},   {"isdst", date.isdst}};
}

// ---- Reading: a value of the wrong kind counts as absent

// A switch is on only when it says so.
void read(const json& value, bool& to) { to = value == true; }

// Numbers may also be written as text.
void read(const json& value, int& to) {
    // Starts from the present value, because from_chars leaves `number` alone when the text
    // doesn't begin with a number or goes beyond a double.
    double number = to;
    if (value.is_number()) {
        number = value.get<double>();
    } else if (value.is_string()) {
        const auto& text = value.get_ref<const std::string&>();
        std::from_chars(text.data(), text.data() + text.size(), number);
    }
    // Casting a double outside int's range is undefined, so such values are dropped, and NaN fails
    // both comparisons. Fractions are cut off: 3.7 becomes 3.
    if (number > -2e9 && number < 2e9) to = static_cast<int>(number);
}

void read(const json& value, std::optional<bool>& to) {
    if (value.is_boolean()) to = value.get<bool>();
}

void read(const json& value, std::optional<std::string>& to) {
    if (value.is_string()) to = value.get<std::string>();
}

void read(const json& value, std::optional<LocalDate>& to) {
    if (!value.is_object()) return;
    // A fresh date: parts that the object lacks get LocalDate's own defaults, not those of a date
    // already in `to`.
    LocalDate date;
    const auto member = [&](const char* name, auto& part) {
        if (const auto found = value.find(name); found != value.end()) read(*found, part);
    };
    member("year", date.year);
    member("month", date.month);
    member("day", date.day);
    member("hour", date.hour);
    member("min", date.min);
    member("sec", date.sec);
    member("yday", date.yday);
    member("wday", date.wday);
    member("isdst", date.isdst);
    to = date;
}

// The members with a fixed name, for reading and for writing.
template <class Data, class Visit>
void eachNamed(Data& data, Visit visit) {
    // `Data` is const when toJson() writes and mutable when fromJson() reads. Each member arrives
    // with its own type, which picks the overload of read() or write().
    visit("enableSounds", data.enableSounds);
    visit("enableMusic", data.enableMusic);
    visit("enablePromo", data.enablePromo);
    visit("appOpenNum", data.appOpenNum);
    visit("showPopupAt", data.showPopupAt);
    visit("rateInlineTouched", data.rateInlineTouched);
    visit("audioAlertEnabled", data.audioAlertEnabled);
    visit("startDate", data.startDate);
    visit("startDateTime", data.startDateTime);
    visit("currentDate", data.currentDate);
    visit("enabledNotifications", data.enabledNotifications);
    visit("shownCalendarInfo", data.shownCalendarInfo);
}

template <class T>
void write(json& record, const std::string& key, const T& value) {
    record[key] = value;
}
void write(json& record, const std::string& key, const LocalDate& value) {
    record[key] = toJson(value);
}
// More specialised than the first template, so optionals come here. An empty one leaves no member
// in the record, and the next load finds the default there.
template <class T>
void write(json& record, const std::string& key, const std::optional<T>& value) {
    if (value) write(record, key, *value);
}

// By default dump() throws on invalid UTF-8; with `replace` the bad bytes become replacement
// characters and saving goes on.
std::string textOf(const json& record) {
    return record.dump(-1, ' ', false, json::error_handler_t::replace);
}

// "532025opened", "17randomLevelSelectSecond": a member whose name begins with a day or a slot.
bool readNumbered(SavedData& data, const std::string& key, const json& value) {
    // Taken as unsigned, because isdigit is undefined for negative characters.
    const auto end = std::ranges::find_if_not(key, [](unsigned char c) { return std::isdigit(c); });
    const auto digits = static_cast<std::size_t>(end - key.begin());
    if (digits == 0) return false;
    const std::string day = key.substr(0, digits);
    const std::string_view what = std::string_view(key).substr(digits);
    // "17randomLevelSelectSecond" splits into "17" and "randomLevelSelectSecond"; what follows the
    // prefix, "Second", names the pack.
    if (what.starts_with(kSlot)) {
        const auto pack = fromWord<PackId>(what.substr(kSlot.size()));
        int slot = 0, level = 0;
        // A slot too large for an int stays 0 and is turned down below.
        std::from_chars(day.data(), day.data() + day.size(), slot);
        read(value, level);
        // What is turned down here stays in the record all the same: fromJson() puts its raw JSON
        // among `others`.
        if (!pack || slot < 1 || level < 1) return false;
        data.randomLevelSelect[{*pack, slot}] = level;
        return true;
    }
    if (what.empty()) {
        read(value, data.days[day].played);
    } else if (what == kRandomLevel) {
        int level = 0;
        read(value, level);
        // A level below 1 makes no day, yet the key counts as known and so is not kept in
        // `others`.
        if (level > 0) data.days[day].randomLevel = level;
    } else if (what == kDaysInRow) {
        read(value, data.days[day].daysInRow);
    } else if (what == kOpened) {
        read(value, data.days[day].opened);
    } else {
        return false;
    }
    return true;
}

}  // namespace

std::string SavedData::toJson() const {
    json record = json::object();
    // The kept members go in first, so that a live value written later under the same name
    // replaces the kept one.
    for (const auto& [key, text] : others) record[key] = readJson(text);
    eachNamed(*this, [&](const char* key, const auto& value) { write(record, key, value); });
    for (const auto& [day, kept] : days) {
        write(record, day, kept.played);
        write(record, day + std::string(kRandomLevel), kept.randomLevel);
        write(record, day + std::string(kDaysInRow), kept.daysInRow);
        if (kept.opened) write(record, day + std::string(kOpened), true);
    }
    // Slot, fixed word, pack: the order in which readNumbered() takes the key apart.
    for (const auto& [slot, level] : randomLevelSelect)
        record[std::to_string(slot.second) + std::string(kSlot) + std::string(wordOf(slot.first))] =
            level;
    return textOf(record);
}

std::optional<SavedData> SavedData::fromJson(std::string_view text, SavedData data) {
    const json record = readJson(text);
    // Malformed text ends here as well, since a discarded value is no object.
    if (!record.is_object()) return {};
    // Becomes true once a numbered key is accepted or a fixed name holds something other than
    // null. An empty object, or one of unknown names only, therefore gives nothing.
    bool says = false;
    for (const auto& [key, value] : record.items()) {
        bool known = readNumbered(data, key, value);
        says |= known;
        eachNamed(data, [&](const char* name, auto& member) {
            if (key != name) return;
            read(value, member);
            known = true;
            says |= !value.is_null();
        });
        if (!known) data.others[key] = value.dump();
    }
    if (!says) return {};  // damaged
    return data;
}

// Holds a reference to `store`, which must outlive this object.
SaveData::SaveData(const PlayerStore& store, std::string defaults)
    : store_(store), defaults_(std::move(defaults)) {}

void SaveData::load() {
    savedData = SavedData::fromJson(defaults_, {}).value_or(SavedData{});
    // Copied before the stored text is laid over it, as save() may need the untouched defaults for
    // comparison.
    const SavedData defaults = savedData;
    const bool isNew = store_.isNew(kFile);
    // The result tells the store whether the text was usable; `savedData` changes only if it was.
    const bool seen = store_.read(kFile, [this](const std::string& text) {
        auto read = SavedData::fromJson(text, savedData);
        if (read) savedData = std::move(*read);
        return read.has_value();
    });
    if (!seen && !isNew) inPlaceOfStored_ = defaults;
}

void SaveData::save() {
    if (!inPlaceOfStored_) return store_.write(kFile, savedData.toJson());
    // Compared as JSON, so that days are covered under their record names just like the fixed
    // switches.
    const json begun = readJson(inPlaceOfStored_->toJson()), now = readJson(savedData.toJson());
    // Only booleans are collected, and one missing from the defaults counts as false. Once
    // collected, a switch is followed further: sounds turned off and on again equal the default,
    // but must still replace the false noted before.
    for (const auto& [key, value] : now.items())
        if (value.is_boolean() &&
            (value != begun.value(key, json(false)) || switched_.contains(key)))
            switched_[key] = value;
    // Lays the switches over the stored text: equal names are replaced, all other members stay. If
    // the stored text is no object, the switches alone are the record.
    const auto join = [](const std::string& stored, const std::string& switched) {
        json record = readJson(stored);
        if (!record.is_object()) return switched;
        record.update(readJson(switched));
        return textOf(record);
    };
    store_.write(kFile, textOf(switched_), join);
}

}  // namespace ravoz
