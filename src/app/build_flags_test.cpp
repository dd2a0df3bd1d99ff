/*
 * Checks BuildFlags::decide against a table of stores and devices, one row each, and then the
 * promotion-free bundle by itself. Each row names the inputs that differ and the six switches
 * expected from them; whatever a row does not name keeps the default of Version or Device.
 */
#include "app/build_flags.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("every store and device gets its switches") {
    struct Case {
        const char *store, *platform, *version, *model;
        bool files, promo, remote, controller, mute, review;
    };
    // Neighbouring rows differ in one deciding input. "AFTM" and "KFTT" share a store, and only
    // the first is a remote; the iPads on 14.2 and 9.3.5 both have the mute switch, and only the
    // first gets the review prompt.
    for (const Case& c : {
             Case{"Google Play", "Android", "9", "Pixel", true, true, false, false, false, false},
             Case{"Google Play", "Android", "9", "Nexus Player", true, true, true, false, false,
                  false},
             Case{"Amazon", "Android", "5", "AFTM", true, true, true, false, false, false},
             Case{"Amazon", "Android", "5", "KFTT", true, true, false, false, false, false},
             Case{"Amazon FTV", "Android", "5", "any", true, true, true, false, false, false},
             Case{"iTunes", "ios", "10.3.1", "iPhone", true, true, false, false, true, true},
             Case{"iTunes", "ios", "14.2", "iPad", true, true, false, false, true, true},
             Case{"iTunes", "ios", "9.3.5", "iPad", true, true, false, false, true, false},
             Case{"iTunes", "tvos", "12.0", "Apple TV", false, true, false, true, false, false},
             Case{"Mac", "macos", "12.0", "Mac", true, false, false, false, false, false},
             Case{"Windows", "win32", "10", "PC", true, false, false, false, false, false},
             Case{"Chrome", "Android", "9", "Chromebook", true, false, false, true, false, false},
             Case{"Ouya", "Android", "4.1", "OUYA", true, true, false, true, false, false},
             Case{"Samsung", "Android", "9", "SM", true, true, false, false, false, false},
         }) {
        // All rows run through the same checks, so a failure has to print the store and model to
        // tell which row it was.
        CAPTURE(c.store);
        CAPTURE(c.model);
        // The rows that expect a mute switch also rest on two defaults: decide wants onDevice to
        // be true and defaultVersion to be 4.
        const BuildFlags flags = BuildFlags::decide(
            {.appStore = c.store},
            {.platform = c.platform, .platformVersion = c.version, .model = c.model});
        CHECK(flags.useSaveFiles == c.files);
        CHECK(flags.promoEnabled == c.promo);
        CHECK(flags.isFireTV == c.remote);
        CHECK(flags.isController == c.controller);
        CHECK(flags.hasMuteSwitch == c.mute);
        CHECK(flags.hasReviewPrompt == c.review);
    }
}

TEST_CASE("the promotion-free edition has no promotions on any store") {
    // Only the bundle is given, with no store named, to show that it is enough to turn promotions
    // off.
    const BuildFlags flags = BuildFlags::decide({.bundleID = kPromoFreeBundle}, {});
    CHECK(flags.promoFreeEdition);
    CHECK_FALSE(flags.promoEnabled);
}
