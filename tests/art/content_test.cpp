// Whatever the content names must have been drawn and spoken.
#include <doctest/doctest.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <string>

#include "content/characters.h"
#include "content/used_files.h"
#include "support/packs.h"
#include "support/paths.h"

using namespace ravoz;

namespace {

// The names in the first column of a table.
std::set<std::string> namesIn(const std::filesystem::path& table) {
    std::ifstream file(table);
    REQUIRE_MESSAGE(file, "cannot read " << table);
    std::set<std::string> names;
    for (std::string line; std::getline(file, line);) names.insert(line.substr(0, line.find('\t')));
    return names;
}

std::string missing(const std::set<std::string>& wanted, const std::set<std::string>& there) {
    std::string list;
    for (const std::string& name : wanted)
        if (!there.contains(name)) list += name + " ";
    return list;
}

}  // namespace

TEST_CASE("every picture, voice and host that the content names exists") {
    const auto content = test::source() / "content";
    const LevelDetails details = loadLevelDetails(content);
    const UsedFiles shared = usedFiles(details);
    CHECK(missing(shared.pictures, namesIn(test::assets() / "Images/index.tsv")) == "");

    auto voices = namesIn(test::source() / "art/sounds/voices.tsv");
    // The animals are not spoken: their calls are recordings.
    for (const std::string& animal : details.imageSets.whatAnimalSoundList)
        voices.insert(details.voiceOf(animal));
    CHECK(missing(shared.voices, voices) == "");

    const Characters hosts = loadCharacters(test::assets() / "hosts.tsv");
    for (const PackId id : test::writtenPacks()) {
        const PackContent pack = loadPack(content, id);
        CAPTURE(packFolder(id));
        CHECK(missing(usedFiles(pack).voices, voices) == "");
        for (const LevelEntry& row : pack.levelEditor)
            CHECK_MESSAGE(hosts.contains(row.character), row.character);
    }
}

// The first game's instruction cuts the introduction off.
TEST_CASE("an introduction shows as long as it is spoken") {
    std::ifstream file(test::source() / "art/sounds/voices.tsv");
    std::map<std::string, int> limits;
    for (std::string line; std::getline(file, line);) {
        std::istringstream row(line);
        std::string voice, words, manner, limit;
        for (std::string* column : {&voice, &words, &manner, &limit})
            std::getline(row, *column, '\t');
        if (!limit.empty() && !line.starts_with('#')) limits[voice] = std::stoi(limit);
    }
    constexpr int kLead = 900;  // it starts before the time runs and may outlast it a little
    for (const PackId id : test::writtenPacks()) {
        const PackContent pack = loadPack(test::source() / "content", id);
        for (const LevelEntry& row : pack.levelEditor)
            CHECK_MESSAGE(limits[row.levelIntroVO] <= row.levelIntroShowTime.count() + kLead,
                          row.levelIntroVO);
        for (const RandomLevelEntry& level : pack.randomLevelDetails)
            CHECK_MESSAGE(
                limits[level.voID] <=
                    level.showTime.value_or(pack.levelEditor.back().levelIntroShowTime).count() +
                        kLead,
                level.voID);
    }
}
