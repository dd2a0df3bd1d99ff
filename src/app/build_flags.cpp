/*
 * Turns a store version and a device into one set of switches, in a single pass over a BuildFlags
 * that starts from its defaults. Later steps read what earlier ones set: isAppleTV has to be known
 * before the mute switch, save files and controller are decided, and hasMuteSwitch before the
 * review prompt.
 */
#include "app/build_flags.h"

#include <charconv>

namespace ravoz {

namespace {

// The first four characters of a version, read as a number; "10.3.1" gives 10.3. What does not read
// as one ("9.3.") is older than all that matters here.
double versionNumber(const std::string& version) {
    const std::string start = version.substr(0, 4);
    double number = 0;
    const auto [end, error] = std::from_chars(start.data(), start.data() + start.size(), number);
    // For from_chars a number may end in a dot, so "100." is read to its end and needs the second
    // test; "9.3." stops before its last dot and fails the first.
    const bool whole = end == start.data() + start.size() && !start.ends_with('.');
    return error == std::errc{} && whole ? number : 0;
}

}  // namespace

BuildFlags BuildFlags::decide(const Version& version, const Device& device) {
    BuildFlags flags;
    const std::string& store = version.appStore;
    flags.isAppleTV = device.model == "Apple TV";
    flags.promoFreeEdition = version.bundleID == kPromoFreeBundle;

    flags.hasMuteSwitch = device.platform == "ios" && device.onDevice && store != "Mac" &&
                          !flags.isAppleTV && version.defaultVersion == 4;
    // "10.3.1" is cut to "10.3", which gives the same double as the literal, so the lowest version
    // passes.
    flags.hasReviewPrompt = flags.hasMuteSwitch && versionNumber(device.platformVersion) >= 10.3;

    if (flags.isAppleTV) {
        flags.useSaveFiles = false;
        flags.staysAwake = true;
    } else if (flags.promoFreeEdition || store == "Windows" || store == "Mac" ||
               store == "Chrome") {
        flags.promoEnabled = false;
    }

    flags.calendarEnabled = version.calendarEnabled && store == "iTunes";
    flags.inTestMode = version.inTestMode;

    // At most one of isFireTV and isController gets set. An Amazon device such as "KFTT" gets
    // neither and counts as a touch device.
    if ((store == "Amazon" && device.model.starts_with("AFT")) || store == "Amazon FTV" ||
        device.model == "Nexus Player")
        flags.isFireTV = true;
    else
        flags.isController = flags.isAppleTV || store == "Ouya" || store == "Chrome";

    flags.oniPhoneX =
        device.architecture.contains("iPhone10,3") || device.architecture.contains("iPhone10,6");
    flags.clicksApart = store == "Google Play" || store == "Amazon" || store == "Samsung";
    return flags;
}

}  // namespace ravoz
