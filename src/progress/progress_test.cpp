#include <doctest/doctest.h>

#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <random>

#include "engine/files.h"
#include "progress/grade_packs.h"
#include "progress/saved_data.h"
#include "support/cloud.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;
using nlohmann::json;

namespace {

constexpr auto level = [](int number) { return MapPlace{MapPlace::Kind::level, number}; };
constexpr auto slot = [](int number) { return MapPlace{MapPlace::Kind::ringSlot, number}; };

const auto kContent = test::source() / "content";
const LevelDetails kDetails = loadLevelDetails(kContent);
const Characters kHosts = loadCharacters(test::source() / "art/pictures/hosts/hosts.tsv");

struct Player {
    test::TemporaryFolder folder;
    Files files{folder.path() / "resources", folder.path()};
    PlayerStore store{files};

    std::string read(const char* name) const {
        return files.readDocument(name).value_or("(no file)");
    }
    void put(const char* name, const std::string& text) const {
        files.written();
        std::ofstream(folder.path() / name) << text;
    }
};

constexpr const char* kSecond = "levelDataRavozSecondGradeMath.txt";

}  // namespace

TEST_CASE("a finished level is kept, and the host behind it is awake") {
    Player player;
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    CHECK(json::parse(player.read(kSecond)).size() == 200);

    packs.saveWin(level(5));

    GradePacks later(player.store, kContent, kDetails, kHosts);
    later.choose(PackId::Second);
    CHECK(later.levels.completed(level(5)));
    CHECK(later.levels.awake(level(6)));
    CHECK(!later.levels.completed(level(6)));
    const json table = json::parse(player.read(kSecond));
    CHECK(table.size() == 300);
    CHECK(table[4] == "completed");
    CHECK(table[105] == "not locked");
    CHECK(table[106] == "locked");
    CHECK(table[250].is_null());
    CHECK(table[299]["repeatedLevels"] == json::array());
}

// With the rate card on the map, the last level used to be stored as a slot of the ring and looked
// unfinished on the next day.
TEST_CASE("the last level and the ring behind it each keep their own place") {
    Player player;
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    packs.saveWin(level(36));
    CHECK(packs.levels.completed(level(36)));
    CHECK(packs.levels.awake(slot(37)));
    CHECK(!packs.levels.completed(slot(36)));

    packs.saveWin(slot(52));
    packs.choose(PackId::Second);
    CHECK(packs.levels.completed(slot(52)));
    CHECK(packs.levels.awake(slot(53)));
    const json slots = json::parse(player.read(kSecond))[299]["repeatedLevels"];
    CHECK(slots[50].is_null());
    CHECK(slots[51] == json{{"completed", "completed"}, {"locked", "locked"}});
}

TEST_CASE("waking a host finishes no level") {
    Player player;
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    packs.saveWin(level(2));
    packs.saveWake(level(9));
    packs.choose(PackId::Second);
    CHECK(packs.levels.awake(level(9)));
    CHECK(!packs.levels.completed(level(3)));
}

TEST_CASE("a pack that cannot be played leaves the active one") {
    Player player;
    std::filesystem::copy(kContent, player.folder.path() / "content",
                          std::filesystem::copy_options::recursive);
    GradePacks packs(player.store, player.folder.path() / "content", kDetails, kHosts);
    packs.choose(PackId::Second);
    packs.levels.wake(level(9));
    std::filesystem::create_directories(player.folder.path() / "content/grade1");
    player.put("content/grade1/levels.txt", "level 1: Half a Level\n");
    CHECK(!packs.choose(PackId::First));
    CHECK(!packs.contentMistakes().empty());
    CHECK(packs.levels.awake(level(9)));
    CHECK(packs.active() == PackId::Second);
    CHECK(packs.content().numFixedLevels() == 36);
}

TEST_CASE("the grade chooser finds its three roaming hosts") {
    Player player;
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    for (const char* character : {"RalphieV2", "PinkieV2", "PeteV2"})
        CHECK(std::ranges::count(packs.preKLevels(), character, &LevelEntry::character) >= 1);
}

TEST_CASE("progress that cannot be read is set aside, and the last good copy is played on") {
    Player player;
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    for (const int number : {1, 2}) {
        packs.saveWin(level(number));
    }
    for (const char* broken : {"", "[\"completed\",\"comp", "{}", "[]"}) {
        player.put(kSecond, broken);
        packs.choose(PackId::Second);
        CHECK_MESSAGE(packs.levels.completed(level(1)), "after \"", broken, "\"");
    }
    CHECK(player.files.readDocument(std::string(kSecond) + ".unreadable2") ==
          "[\"completed\",\"comp");
    // And it stays safe when the child goes on.
    packs.saveWin(level(2));
    packs.choose(PackId::Second);
    CHECK(packs.levels.completed(level(2)));
}

TEST_CASE("a record that is nested without end is set aside, and the game starts") {
    const std::string opening(100000, '[');
    for (const auto& [value, readable] : {std::pair{opening + std::string(100000, ']'), false},
                                          {"[[[[1]]]]", true},
                                          {"\"\\\"" + opening + "\"", true}}) {
        Player player;
        player.put("savedData.txt", R"({"appOpenNum": 7, "x": )" + value + "}");
        SaveData data(player.store, "{}");
        data.load();
        data.save();
        CHECK(data.savedData.appOpenNum == (readable ? 7 : 0));
        CHECK(player.files.hasDocument("savedData.txt.unreadable") == !readable);
    }
}

TEST_CASE("the saved record comes back as it was") {
    Player player;
    SaveData data(player.store,
                  R"({"enableSounds": true, "enablePromo": false, "appOpenNum": "0"})");
    data.load();
    CHECK(data.savedData.appOpenNum == 0);
    CHECK(!data.savedData.enablePromo);

    SavedData& record = data.savedData;
    record.enableSounds = false;
    record.appOpenNum = 3;
    record.startDate = LocalDate{2025, 3, 5, 0, 0, 0, 64, 4, false};
    record.shownCalendarInfo = "false";
    record.days["532025"] = {false, 2, true, true};
    record.randomLevelSelect[{PackId::Second, 17}] = 7;
    data.save();
    REQUIRE(player.files.written());

    const json stored = json::parse(player.read("savedData.txt"));
    CHECK(stored["enableSounds"] == false);
    CHECK(stored["17randomLevelSelectSecond"] == 7);
    CHECK(stored["532025"] == false);
    CHECK(stored["532025randomLevel"] == 2);
    CHECK(stored["532025daysInRow"] == true);
    CHECK(stored["532025opened"] == true);
    CHECK(stored["startDate"]["year"] == 2025);
    CHECK(!stored.contains("rateInlineTouched"));

    SaveData later(player.store, "{}");
    later.load();
    CHECK(json::parse(later.savedData.toJson()) == stored);
    CHECK(later.savedData.startDate == record.startDate);
    CHECK(later.savedData.randomLevelSelect == record.randomLevelSelect);
}

TEST_CASE("the record keeps what a newer version wrote, and stands odd values") {
    const auto record = SavedData::fromJson(
        R"({"newThing": {"a": [1]}, "appOpenNum": "12", "enableSounds": "loud", "5randomLevelSelectTenth": 3,
            "startDate": 7, "showPopupAt": 1e300})",
        SavedData{.enablePromo = false});
    REQUIRE(record);
    CHECK(record->appOpenNum == 12);
    CHECK(!record->enableSounds);
    CHECK(record->enableMusic);
    CHECK(!record->enablePromo);
    CHECK(!record->startDate);
    const json again = json::parse(record->toJson());
    CHECK(again["newThing"]["a"][0] == 1);
    CHECK(again["5randomLevelSelectTenth"] == 3);
    for (const char* text : {"", "[1]", "{\"appOpenNum\": 1", "null"})
        CHECK(!SavedData::fromJson(text, {}));
}

TEST_CASE("a device without files keeps everything in the cloud") {
    Player player;
    test::Cloud cloud;
    const PlayerStore store(player.files, &cloud);
    GradePacks packs(store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    packs.saveWin(level(1));
    SaveData data(store, "{}");
    data.load();
    data.save();
    CHECK(json::parse(cloud.texts.at("levelDataRavozSecondGradeMath"))[0] == "completed");
    CHECK(cloud.texts.contains("savedData"));
    CHECK(std::filesystem::is_empty(player.folder.path()));
}

// A child process finishes one level after the other as fast as it can and reports each one that
// was saved. It is killed at a random moment; whatever it had reported must still be there.
TEST_CASE("killing the game while it saves never loses progress") {
    Player player;
    std::mt19937 random(20250305);
    for (int round = 0; round < 50; ++round) {
        int pipe[2];
        REQUIRE(::pipe(pipe) == 0);
        const pid_t child = ::fork();
        REQUIRE(child >= 0);
        if (child == 0) {
            GradePacks packs(player.store, kContent, kDetails, kHosts);
            packs.choose(PackId::Second);
            for (int number = packs.levels.repeatedLevels().empty()
                                  ? 37
                                  : packs.levels.repeatedLevels().rbegin()->first;
                 ; ++number) {
                packs.saveWin(slot(number));
                if (!player.files.written()) ::_exit(1);
                if (::write(pipe[1], &number, sizeof number) != sizeof number) ::_exit(1);
            }
        }
        ::close(pipe[1]);
        int reported = 0;
        REQUIRE(::read(pipe[0], &reported, sizeof reported) == sizeof reported);  // it is at work
        ::usleep(std::uniform_int_distribution(0, 20000)(random));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        for (int number; ::read(pipe[0], &number, sizeof number) == sizeof number;)
            reported = number;
        ::close(pipe[0]);

        GradePacks packs(player.store, kContent, kDetails, kHosts);
        packs.choose(PackId::Second);
        CHECK(packs.levels.completed(slot(reported)));
        CHECK(packs.levels.completed(slot(37)));
    }
}
