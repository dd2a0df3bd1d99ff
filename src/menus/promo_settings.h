#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json_fwd.hpp>

namespace ravoz {

class Rng;

// A file that the promotions need, by its name on the promotion server.
struct PromoFile {
    std::string fileName;
    std::string type;    // "image": only wanted when `suffix` fits the display
    std::string suffix;  // "", or "@2x" for double resolution
};

// A picture on the title that advertises another game.
struct MainMenuPromo {
    std::string fileName;
    std::string path;  // "<promokit>": a downloaded file; else the folder of a shipped one
    double width = 0, height = 0;
    double x = 0, y = 0;  // its centre, from the safe top left corner
    std::string promoURL;
    double weighting = 0;  // how often it is chosen, among the others; 0: as often as the average
};

// What the promotion settings hold for one store.
struct StorePromoSettings {
    std::vector<PromoFile> files;
    struct Links {
        std::string rateThisAppURL, privacyPolicy;
    } links;
    std::vector<MainMenuPromo> mainmenuPromo;

    // What is missing or of the wrong kind is left empty.
    static StorePromoSettings fromJson(const nlohmann::json& entry);
};

// Numbers the test groups that are still without one (-1) by chance.
void resolveTestGroups(nlohmann::json& entry, Rng& rng);

// The shares of all options, 1 together.
std::vector<double> shares(const std::vector<MainMenuPromo>& options);

// A name that stays in its folder and needs no escaping in an address.
bool isPlainFileName(std::string_view name);

}  // namespace ravoz
