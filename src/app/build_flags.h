#pragma once

#include "app/version.h"
#include "engine/device.h"

namespace ravoz {

// What differs between stores and devices, decided once when the game starts.
struct BuildFlags {
    bool useSaveFiles = true;  // false: the player's data lives in the cloud store
    bool promoEnabled = true;
    bool promoFreeEdition = false;
    bool calendarEnabled = false;  // asked for, and in the one store that has it
    bool inTestMode = false;
    bool oniPhoneX = false;
    bool isFireTV = false;      // a remote, whose keys Scope::onRemoteKey hears
    bool isController = false;  // a game controller or a keyboard
    bool isAppleTV = false;
    bool staysAwake = false;
    bool hasMuteSwitch = false;  // the device has the service and this build uses it
    bool hasReviewPrompt = false;
    bool clicksApart = false;  // clicks go through the separate short-sound player

    // The store's review prompt opens after the fifth level of the second or fourth opening.
    static constexpr int showOnPlayFirst = 2, showOnPlaySecond = 4, showReviewFrequency = 5;

    bool hasCursor() const { return isFireTV || isController; }

    static BuildFlags decide(const Version& version, const Device& device);
};

}  // namespace ravoz
