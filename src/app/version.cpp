/*
 * Turns a short text file into a `Version`, starting from the defaults and changing just the
 * fields that the file names. `readVersion` looks up the first word of each line in `kKeys`, and
 * `take` checks the rest of the line and stores it according to the field's type. Mistakes are
 * gathered along the way and the first of them is thrown at the end, so a faulty file yields no
 * `Version` at all.
 */
#include "app/version.h"

#include "content/content_file.h"

#include <algorithm>
#include <array>
#include <functional>
#include <optional>
#include <set>
#include <string_view>
#include <variant>

namespace ravoz {

namespace {

namespace fs = std::filesystem;

constexpr std::array<std::string_view, 9> kStores{
    "Google Play", "iTunes", "Amazon", "Amazon FTV", "Samsung", "Windows", "Mac", "Chrome", "Ouya"};
constexpr int kLargestNumber = 999;

struct Key {
    std::string_view name;
    // A pointer to the member, whose type picks the `take` that reads it. A field of a new type
    // needs an alternative here and a `take` of its own, declared above the one that visits.
    std::variant<std::string Version::*, int Version::*, bool Version::*,
                 std::optional<PackId> Version::*>
        field;
};
constexpr std::array kKeys{Key{"appStore", &Version::appStore},
                           Key{"rateURL", &Version::rateURL},
                           Key{"promoKitID", &Version::promoKitID},
                           Key{"bundleID", &Version::bundleID},
                           Key{"defaultVersion", &Version::defaultVersion},
                           Key{"promoServer", &Version::promoServer},
                           Key{"calendarEnabled", &Version::calendarEnabled},
                           Key{"inTestMode", &Version::inTestMode},
                           Key{"sceneSkip", &Version::sceneSkip},
                           Key{"ravozMathSkip", &Version::ravozMathSkip},
                           Key{"selectSkip", &Version::selectSkip},
                           Key{"calendarDayNumTest", &Version::calendarDayNumTest}};

// Gives "one of Mac, Chrome" for those two, and an empty text for no things. `std::invoke` lets
// `nameOf` be a function or a pointer to a member such as `&Key::name`.
template <class Things, class NameOf>
std::string oneOf(const Things& things, NameOf nameOf) {
    std::string list;
    for (const auto& thing : things)
        list.append(list.empty() ? "one of " : ", ").append(std::invoke(nameOf, thing));
    return list;
}

// Each of these takes a value, or answers what it should have been.
using Wanted = std::optional<std::string>;

Wanted take(std::string& field, const std::string& value) {
    if (value.empty()) return "a text";
    field = value;
    return {};
}

Wanted take(int& field, const std::string& value) {
    const auto number = wholeNumber(value);
    if (!number || *number > kLargestNumber)
        return "a whole number from 0 to " + std::to_string(kLargestNumber);
    field = *number;
    return {};
}

Wanted take(bool& field, const std::string& value) {
    if (value != "true" && value != "false") return "true or false";
    field = value == "true";
    return {};
}

Wanted take(std::optional<PackId>& field, const std::string& value) {
    // An unknown word leaves the field empty, but then `readVersion` throws and the half-filled
    // `Version` is dropped.
    field = fromWord<PackId>(value);
    if (!field) return oneOf(kAllPacks, [](PackId id) { return wordOf(id); });
    return {};
}

Wanted take(Version& version, const Key& key, const std::string& value) {
    // The rules for single keys come before those for types: a store and an address are texts too,
    // and `take` for a text accepts whatever isn't empty.
    if (key.name == "appStore" && std::ranges::find(kStores, value) == kStores.end())
        return oneOf(kStores, std::identity{});
    const bool address = key.name == "rateURL" || key.name == "promoServer";
    if (address && !value.starts_with("https://") && !value.starts_with("http://"))
        return "an address that begins with https:// or http://";
    return std::visit([&](auto field) { return take(version.*field, value); }, key.field);
}

}  // namespace

Version readVersion(const fs::path& file, std::string name) {
    Version version;
    if (!hasContentFile(file)) return version;
    Mistakes mistakes;
    const std::string own = file.filename().string();
    const ContentFile text(file.parent_path(), own, mistakes);
    // The known keys seen so far. One counts as given even if its value was wrong, so a second try
    // on a later line is a mistake as well.
    std::set<std::string> given;
    for (const Line& line : text.lines()) {
        const std::string word = line.first(), value = line.rest();
        const auto key = std::ranges::find(kKeys, word, &Key::name);
        if (key == kKeys.end())
            mistakes.add(text.place(line),
                         '"' + word + "\" is not " + oneOf(kKeys, &Key::name) + ".");
        else if (!given.insert(word).second)
            mistakes.add(text.place(line), word + " is given twice.");
        else if (const Wanted wanted = take(version, *key, value))
            mistakes.add(text.place(line),
                         word + " must be " + *wanted + ", not \"" + value + "\".");
        if (!line.inside.empty())
            mistakes.add(text.place(line.inside.front()), "a key stands at the start of its line.");
    }
    if (name.empty()) name = file.string();
    // With the name "tablet.txt", a mistake that begins "mine.txt:2:" is told as "tablet.txt:2:".
    if (mistakes.any())  // each begins with the file's own name
        throw ContentError({name + mistakes.found().front().substr(own.size())});
    return version;
}

}  // namespace ravoz
