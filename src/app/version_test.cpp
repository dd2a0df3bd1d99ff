/*
 * Tests how edition files are read, and the files in `editions` themselves. The first two cases
 * write small files of their own, and check the fields that `readVersion` returns or the sentence
 * that it throws. The last one reads the real edition files and follows them through
 * `BuildFlags::decide`.
 */
#include "app/version.h"

#include "app/build_flags.h"
#include "content/content_error.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <fstream>

using namespace ravoz;

namespace {

struct VersionFile {
    // The stream is a temporary, so the file is closed before the constructor returns and can be
    // read at once.
    explicit VersionFile(const char* text) { std::ofstream(path) << text; }
    // Has to stand before `path`, which is built from it: members are initialised in the order of
    // their declaration.
    const test::TemporaryFolder folder;
    const std::filesystem::path path = folder.path() / "mine.txt";
};

std::string mistakeIn(const std::filesystem::path& file, const std::string& name = "") {
    try {
        readVersion(file, name);
        // An empty text fails the `starts_with` checks below, as none of the expected beginnings
        // is empty, so a mistake that goes unnoticed is caught.
        return "";
    } catch (const ContentError& error) {
        return error.what();
    }
}

}  // namespace

TEST_CASE("a version file says what differs, and the rest is as shipped") {
    // A value is the rest of its line, so the store's name may hold spaces, while the remark after
    // it is dropped.
    const VersionFile file(
        "# Mine\nappStore Amazon FTV  # a box\n\ninTestMode true\nravozMathSkip PreK\n"
        "sceneSkip 12\npromoServer https://example.org\n");
    const Version version = readVersion(file.path);
    CHECK(version.appStore == "Amazon FTV");
    CHECK(version.inTestMode);
    CHECK(version.ravozMathSkip == PackId::PreK);
    CHECK(version.sceneSkip == 12);
    CHECK(version.promoServer == "https://example.org");
    CHECK(version.promoKitID == "ravoz-math-games-free");
    CHECK_FALSE(version.calendarEnabled);
    CHECK(readVersion(file.folder.path() / "none.txt").appStore == "Google Play");
}

TEST_CASE("a mistake in a version file gets one sentence, with the file and the line") {
    for (const auto& [text, begins] : {
             std::pair{"appStore Mac\nscene 3\nselect 4", ":2: \"scene\" is not one of appStore, "},
             {"appStore Linux", ":1: appStore must be one of Google Play, iTunes, "},
             {"sceneSkip -1", ":1: sceneSkip must be a whole number from 0 to 999, not \"-1\"."},
             {"selectSkip 1000", ":1: selectSkip must be a whole number"},
             {"inTestMode yes", ":1: inTestMode must be true or false, not \"yes\"."},
             {"ravozMathSkip Third", ":1: ravozMathSkip must be one of Ravoz Math, PreK, "},
             {"bundleID", ":1: bundleID must be a text"},
             {"promoServer file:///etc", ":1: promoServer must be an address"},
             {"sceneSkip 1\nsceneSkip 2", ":2: sceneSkip is given twice."},
             {"appStore Mac\n  sceneSkip 2", ":2: a key stands at the start of its line."},
         }) {
        const VersionFile file(text);
        const std::string mistake = mistakeIn(file.path);
        CAPTURE(mistake);
        CHECK(mistake.starts_with(file.path.string() + begins));
        CHECK(mistakeIn(file.path, "tablet.txt").starts_with(std::string("tablet.txt") + begins));
        CHECK_FALSE(mistake.contains('\n'));
    }
}

TEST_CASE("each edition is played in its own way") {
    struct Case {
        std::string name;
        bool promotions, remote, controller;
        std::optional<PackId> opens{};
    };
    for (const Case& c : {Case{"desktop", false, false, false}, Case{"phone", true, false, false},
                          Case{"controller", false, false, true}, Case{"tv", true, true, false},
                          Case{"calendar", true, false, false},
                          Case{"starter", false, false, false, PackId::Starter}}) {
        CAPTURE(c.name);
        const auto file = test::source() / "editions" / (c.name + ".txt");
        // A missing file reads as the defaults, so without this a misspelt name would test those
        // instead of an edition.
        REQUIRE(std::filesystem::exists(file));
        const Version version = readVersion(file);
        const BuildFlags flags = BuildFlags::decide(version, {});
        CHECK(flags.promoEnabled == c.promotions);
        CHECK(flags.isFireTV == c.remote);
        CHECK(flags.isController == c.controller);
        // No edition here may open at a set level. A set pack is allowed, and `starter` has one.
        CHECK(version.sceneSkip == 0);
        CHECK(version.ravozMathSkip == c.opens);
        CHECK(flags.calendarEnabled == (c.name == "calendar"));
    }
}
