// Whatever the content names must have been drawn and spoken.
#include <doctest/doctest.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <string>

#include "art/used_files.h"
#include "content/calendar_content.h"
#include "content/pack_loading.h"
#include "content/tables/characters.h"
#include "support/paths.h"

using namespace ravoz;

namespace {

const auto kContent = test::source() / "content";

// The first two columns of the index of built pictures or sounds: names, and widths or lengths.
std::map<std::string, double> built(const std::string& index) {
    std::ifstream file(test::assets() / index);
    // An unreadable index must stop the test here, or every file would be reported as missing.
    REQUIRE_MESSAGE(file, "cannot read " << index);
    std::map<std::string, double> files;
    std::string line, name;
    while (std::getline(file, line)) {
        std::istringstream row(line);
        double size = 0;
        // A row whose second column does not begin with a number, such as a heading, is left out.
        if (std::getline(row, name, '\t') && row >> size) files[name] = size;
    }
    return files;
}

std::string audioFile(const std::string& voice) { return "Audio/" + voice + ".mp3"; }

// All missing names are gathered in one string, so that a failed comparison with "" shows the
// whole list at once.
std::string missingVoices(const std::set<std::string>& wanted,
                          const std::map<std::string, double>& there) {
    std::string list;
    for (const std::string& voice : wanted)
        if (!there.contains(audioFile(voice))) list += voice + " ";
    return list;
}

}  // namespace

TEST_CASE("every picture, voice and host that the content names exists") {
    const auto pictures = built("Images/index.tsv"), sounds = built("Audio/index.tsv");
    UsedFiles shared = usedFiles(loadLevelDetails(kContent));
    const CalendarContent calendar = loadCalendar(kContent);
    // The calendar gives bare names, while the index lists its pictures with their folder. Both
    // the days drawn at random and the fixed ones are added before anything is checked.
    for (const CalendarDayEntry& day : calendar.calendarLevelDetails.random)
        shared.pictures.insert("UI/" + day.image);
    for (const auto& [number, day] : calendar.calendarLevelDetails.day)
        shared.pictures.insert("UI/" + day.image);
    for (const std::string& picture : shared.pictures)
        CHECK_MESSAGE(pictures.contains(picture), picture);
    CHECK(missingVoices(shared.voices, sounds) == "");

    const Characters hosts = loadCharacters(test::assets() / "hosts.tsv");
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(kContent, id);
        // The messages below name only a file or a host; this adds the pack in which it was found.
        CAPTURE(packFolder(id));
        const UsedFiles used = usedFiles(pack);
        CHECK(missingVoices(used.voices, sounds) == "");
        for (const std::string& picture : used.pictures)
            CHECK_MESSAGE(pictures.contains(picture), picture);
        // A level's host must have a row in the built table, or there would be nobody to show.
        for (const LevelEntry& row : pack.levels)
            CHECK_MESSAGE(hosts.contains(row.character), row.character);
    }
}

TEST_CASE("the first game doesn't cut its level's introduction off") {
    const auto sounds = built("Audio/index.tsv");
    // The voice starts 200 ms into the introduction, whose time runs from 1300 ms on; the first
    // game speaks half a second after its end.
    constexpr double kMore = 1300 + 500 - 200;
    // Lengths are in milliseconds. An introduction shown for 3000 ms leaves room for a voice of
    // less than 3000 + 1600 = 4600 ms. A voice that is not in the index makes `at` throw, which
    // fails the test as well.
    for (const PackId id : kAllPacks) {
        const PackContent pack = loadPack(kContent, id);
        for (const LevelEntry& row : pack.levels)
            CHECK_MESSAGE(sounds.at(audioFile(row.levelIntroVO)) <
                              double(row.levelIntroShowTime.count()) + kMore,
                          row.levelIntroVO);
        for (const RandomLevelEntry& level : pack.randomLevelDetails) {
            if (level.voID.empty()) continue;  // its host speaks
            // A random level without a time of its own is measured against that of the pack's last
            // level, so the pack needs at least one level here.
            const auto shown = level.showTime.value_or(pack.levels.back().levelIntroShowTime);
            CHECK_MESSAGE(sounds.at(audioFile(level.voID)) < double(shown.count()) + kMore,
                          level.voID);
        }
    }
}
