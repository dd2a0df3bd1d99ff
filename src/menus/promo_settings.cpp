/*
 * Reads one store's promotion settings from JSON into plain structs, numbers undecided test groups
 * and scales promotion weightings. Reading is lenient: the helpers look a key up without throwing,
 * and give an empty string, 0 or an empty list when it is missing or of the wrong kind, so a
 * partial entry still gives a complete struct. Only resolveTestGroups() changes the JSON it is
 * given.
 */
#include "menus/promo_settings.h"

#include "rules/rng.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <numeric>

namespace ravoz {

using nlohmann::json;

namespace {

std::string text(const json& object, const char* key) {
    const auto it = object.find(key);
    return it != object.end() && it->is_string() ? it->get<std::string>() : "";
}

double number(const json& object, const char* key) {
    const auto it = object.find(key);
    return it != object.end() && it->is_number() ? it->get<double>() : 0;
}

// The objects in the list that stands under `key`.
std::vector<json> list(const json& object, const char* key) {
    std::vector<json> found;
    const auto it = object.find(key);
    if (it == object.end() || !it->is_array()) return found;
    // Elements that are not objects are dropped: [1, {}, "a"] gives one entry, whose fields are
    // then all empty.
    std::ranges::copy_if(*it, std::back_inserter(found), &json::is_object);
    return found;
}

}  // namespace

StorePromoSettings StorePromoSettings::fromJson(const json& entry) {
    StorePromoSettings settings;
    for (const json& file : list(entry, "files"))
        settings.files.push_back(
            {text(file, "fileName"), text(file, "type"), text(file, "suffix")});
    if (const auto it = entry.find("links"); it != entry.end() && it->is_object())
        settings.links = {text(*it, "rateThisAppURL"), text(*it, "privacyPolicy")};
    for (const json& promo : list(entry, "mainmenuPromo"))
        settings.mainmenuPromo.push_back({text(promo, "fileName"), text(promo, "path"),
                                          number(promo, "width"), number(promo, "height"),
                                          number(promo, "x"), number(promo, "y"),
                                          text(promo, "promoURL"), number(promo, "weighting")});
    return settings;
}

void resolveTestGroups(json& entry, Rng& rng) {
    const auto groups = entry.find("testGroups");
    if (groups == entry.end() || !groups->is_object()) return;
    // A group with any other value keeps it, so a number drawn earlier survives a repeated call.
    // The comparison is numeric: -1.0 matches too, the string "-1" does not.
    for (json& group : *groups)
        if (group == -1) group = rng.real();
}

// A weighting of 0 or less counts as 1 / n before the scaling. Weightings 2 and 0 become 2 and
// 0.5, their sum is 2.5, and the shares are 0.8 and 0.2. Each term is above zero, so the sum is
// too; no options give an empty list.
std::vector<double> shares(const std::vector<MainMenuPromo>& options) {
    std::vector<double> all;
    for (const MainMenuPromo& option : options)
        all.push_back(option.weighting > 0 ? option.weighting
                                           : 1 / static_cast<double>(options.size()));
    const double sum = std::accumulate(all.begin(), all.end(), 0.0);
    for (double& share : all) share /= sum;
    return all;
}

bool isPlainFileName(std::string_view name) {
    constexpr std::string_view kAllowed =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789._-@+";
    // Slashes are not in the allowed set, and the ban on a leading dot rules out "." and "..".
    return !name.empty() && name.size() <= 100 && name.front() != '.' &&
           name.find_first_not_of(kAllowed) == std::string_view::npos;
}

}  // namespace ravoz
