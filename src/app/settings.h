#pragma once

#include <map>
#include <string>

namespace ravoz {

// Texts by store or country; "default" holds for all that have none of their own.
using Variants = std::map<std::string, std::string>;
inline std::string variant(const Variants& all, const std::string& key) {
    const auto own = all.find(key), found = own == all.end() ? all.find("default") : own;
    return found == all.end() ? "" : found->second;
}

// Fixed texts and plans of the rating alert and the store links.
struct StoreSettings {
    struct RatingAlert {
        int frequency = 0;  // openings from one alert to the next; 0: never
        int iterations = 3;
        std::string title;
        std::string description =
            "Your rating is very important to us.\nWould you mind rating\nRavoz First Grade Math "
            "Games?";
        std::string yesButton = "Sure, I'll rate";
        std::string noButton = "No, thanks";
    } ratingAlert;

    // What is added to a store link, by the country of the device.
    Variants iTunes{{"default", "&uo=4&at=ravozm"}};
    Variants googlePlay{{"default", ""}};

    // The page, by store, of the game that the map's card for parents tells of: for the graded
    // packs and for Pre-K. One store does not have it.
    Variants promotion{{"Google Play", "https://ravoz.example/google-play/logic"},
                       {"Amazon", "https://ravoz.example/amazon/logic"},
                       {"Samsung", ""},
                       {"default", "https://ravoz.example/logic"}};
    Variants promotionPreK{{"Google Play", "https://ravoz.example/google-play/puzzles"},
                           {"Amazon", "https://ravoz.example/amazon/puzzles"},
                           {"Samsung", ""},
                           {"default", "https://ravoz.example/puzzles"}};
};

}  // namespace ravoz
