#pragma once

#include <map>
#include <string>

namespace ravoz {

// What one edition of the game is built as.
struct Version {
    std::string appStore = "Google Play";
    std::string rateURL = "https://ravoz.example/rate";
    std::string promoKitID = "ravoz-math-games-free";
    std::string bundleID = "example.ravoz.math";
    int defaultVersion = 4;
    // Where the promotion kit asks; without one the shipped settings hold.
    std::string promoServer;
};

// The edition with this identifier shows no promotions at all.
inline constexpr const char* kPromoFreeBundle = "example.ravoz.math.school";

// Fixed texts and plans of the rating alert and the store links.
struct SettingsLua {
    struct AlertLinkValues {
        int frequency = 0;  // openings from one alert to the next; 0: never
        int iterations = 3;
        std::string title;
        std::string description =
            "Your rating is very important to us.\nWould you mind rating\nRavoz First Grade Math "
            "Games?";
        std::string yesButton = "Sure, I'll rate";
        std::string noButton = "No, thanks";
        std::string remindButton;
    } alertLinkValues;

    // What is added to a store link, by the country of the device; "default" for all others.
    using Affiliates = std::map<std::string, std::string>;
    Affiliates iTunes{{"default", "&uo=4&at=ravozm"}};
    Affiliates googlePlay{{"default", ""}};

    // The product that the cross-promotion card offers, for the graded packs and for Pre-K.
    struct Promotion {
        std::string shortName, link;
    };
    Promotion promotion{"Ravoz Logic", "https://ravoz.example/logic"};
    Promotion promotionPreK{"Ravoz Puzzles", "https://ravoz.example/puzzles"};
};

}  // namespace ravoz
