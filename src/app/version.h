#pragma once

#include "rules/pack_id.h"

#include <filesystem>
#include <optional>
#include <string>

namespace ravoz {

// What one edition of the game is: a file shipped with it says where it differs from this.
struct Version {
    std::string appStore = "Google Play";
    std::string rateURL = "https://ravoz.example/rate";
    std::string promoKitID = "ravoz-math-games-free";
    std::string bundleID = "example.ravoz.math";
    int defaultVersion = 4;
    // Where the promotion kit asks; without one the shipped settings hold.
    std::string promoServer;

    // Switches for developers and authors.
    bool calendarEnabled = false;
    bool inTestMode = false;  // a label names the pack, the level and the game
    int sceneSkip = 0;        // the level that opens in place of the title; 0: the child's next one
    std::optional<PackId> ravozMathSkip;  // its pack; without either, the title comes
    int selectSkip = 0;                   // the card at which maps open; 0: the child's own
    int calendarDayNumTest = 0;           // days by which the calendar is ahead
};

// The edition with this identifier shows no promotions at all.
inline constexpr const char* kPromoFreeBundle = "example.ravoz.math.school";

// Reads lines such as "appStore Amazon FTV". Without a file, all is as above. Throws a ContentError
// that tells the first mistake, and calls the file `name` if it has one.
Version readVersion(const std::filesystem::path& file, std::string name = "");

}  // namespace ravoz
