/*
 * Checks that wins and settings outlast trouble with the place they are stored in: broken texts, a
 * folder that goes away and returns, disk errors and a process killed while saving. A typical test
 * saves through one GradePacks or SaveData, disturbs the files, and reads through a new object,
 * which remembers nothing and must get its answer from the store. Player gives a test its own
 * folder; Home and Session play a folder that can vanish and one start of the game. The packs come
 * from the source tree, so numbers such as the 36 fixed levels of Second depend on it.
 */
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
namespace fs = std::filesystem;

namespace {

constexpr auto level = [](int number) { return MapPlace{MapPlace::Kind::level, number}; };
constexpr auto slot = [](int number) { return MapPlace{MapPlace::Kind::ringSlot, number}; };

// These live as long as the tests, because GradePacks keeps references to the details and the
// hosts. The folder comes first, since the details are loaded from it.
const auto kContent = test::source() / "content";
const LevelDetails kDetails = loadLevelDetails(kContent);
const Characters kHosts = loadCharacters(test::source() / "art/pictures/hosts/hosts.tsv");

// The order of the members matters: `files` needs the folder's path, and `store` keeps a reference
// to `files`.
struct Player {
    test::TemporaryFolder folder;
    Files files{folder.path() / "resources", folder.path()};
    PlayerStore store{files};

    std::string read(const char* name) const {
        return files.readDocument(name).value_or("(no file)");
    }
    void put(const char* name, const std::string& text) const {
        // Lets earlier saves finish first, so that none of them lands on top of the text put here.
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
    // Choosing a pack without stored progress writes a table at once: 100 entries for the levels
    // and 100 for the hosts, with no ring while nothing has been won.
    CHECK(json::parse(player.read(kSecond)).size() == 200);

    packs.saveWin(level(5));

    // The second object shares only the store with the first, so the win must come from the stored
    // text and not from `kept_`.
    GradePacks later(player.store, kContent, kDetails, kHosts);
    later.choose(PackId::Second);
    CHECK(later.levels.completed(level(5)));
    CHECK(later.levels.awake(level(6)));
    CHECK(!later.levels.completed(level(6)));
    const json table = json::parse(player.read(kSecond));
    CHECK(table.size() == 300);
    // Level 5 is at index 4, and the host of level 6 at index 100 + 5. From index 200 on the
    // entries are null, up to index 299 with the ring, which is still empty.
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
    // Level 36 is the last fixed one, so the host behind it is slot 37. Slot 36 must stay
    // untouched, for it would mean that the level had been taken for a slot.
    packs.saveWin(level(36));
    CHECK(packs.levels.completed(level(36)));
    CHECK(packs.levels.awake(slot(37)));
    CHECK(!packs.levels.completed(slot(36)));

    packs.saveWin(slot(52));
    packs.choose(PackId::Second);
    CHECK(packs.levels.completed(slot(52)));
    CHECK(packs.levels.awake(slot(53)));
    // Slot 52 is at index 51. It is finished but still locked, because a win wakes only the place
    // behind it. Slot 51 was never reached and is null.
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
    // The win of level 2 has woken the host of level 3, so this shows that an awake host does not
    // make its level finished.
    CHECK(!packs.levels.completed(level(3)));
}

TEST_CASE("a pack that cannot be played leaves the active one") {
    Player player;
    // The test spoils one pack, so it works on a copy of the content.
    std::filesystem::copy(kContent, player.folder.path() / "content",
                          std::filesystem::copy_options::recursive);
    GradePacks packs(player.store, player.folder.path() / "content", kDetails, kHosts);
    packs.choose(PackId::Second);
    // This wake is in `levels` only and was never saved. If the failed choice below loaded any
    // progress, it would be lost and the check would notice.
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
    // No pack is chosen here: the Pre-K hosts are loaded on their own at the first call.
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    for (const char* character : {"RalphieV2", "PinkieV2", "PeteV2"})
        CHECK(std::ranges::count(packs.preKLevels(), character, &LevelEntry::character) >= 1);
}

TEST_CASE("progress that cannot be read is set aside, and the last good copy is played on") {
    Player player;
    {
        GradePacks packs(player.store, kContent, kDetails, kHosts);
        packs.choose(PackId::Second);
        // The last good copy may be one save behind. After two wins it has level 1 for certain,
        // and that is the level checked below.
        for (const int number : {1, 2}) packs.saveWin(level(number));
    }
    // An empty text, one cut off in the middle, an object and an empty list: none is a list of at
    // least 200 entries, so each is refused.
    for (const char* broken : {"", "[\"completed\",\"comp", "{}", "[]"}) {
        player.put(kSecond, broken);
        GradePacks packs(player.store, kContent, kDetails, kHosts);
        packs.choose(PackId::Second);
        CHECK_MESSAGE(packs.levels.completed(level(1)), "after \"", broken, "\"");
    }
    GradePacks packs(player.store, kContent, kDetails, kHosts);
    packs.choose(PackId::Second);
    // The second broken text is found under the second name, so the texts set aside later have not
    // replaced it.
    CHECK(player.files.readDocument(std::string(kSecond) + ".unreadable2") ==
          "[\"completed\",\"comp");
    // And it stays safe when the child goes on.
    packs.saveWin(level(2));
    packs.choose(PackId::Second);
    CHECK(packs.levels.completed(level(2)));
}

namespace {

// A home on a stick or a server. While it is away nobody can make another in its place.
struct Home {
    test::TemporaryFolder folder;
    fs::path path = folder.path() / "home", elsewhere = folder.path() / "elsewhere";

    Home() { fs::create_directories(path / "player"); }
    void goAway() const {
        fs::rename(path, elsewhere);
        // With a plain file at this path, no folder can be created at or below it, and each save
        // there fails.
        std::ofstream(path) << "in its place";
    }
    void comeBack(const Files& files) const {
        files.written();  // nobody looks for it just then
        fs::remove(path);
        fs::rename(elsewhere, path);
    }
};

// One start of the game.
struct Session {
    // A new session begins with an empty `kept_`, so it knows only what the disk can give. The
    // members are built in the order below, each from those before it.
    explicit Session(const Home& home) : files("", home.path / "player") {}

    Files files;
    PlayerStore store{files};
    GradePacks packs{store, kContent, kDetails, kHosts};
    SaveData data{store, R"({"enableSounds": true, "enableMusic": true})"};
};

// Each read of it gives an error of the disk, and each other step succeeds.
void makeUnreadable(const fs::path& file) {
    fs::rename(file, file.string() + ".whole");
    // The link can be opened and renamed like a file, but reading starts at address 0 of the
    // process, which is not mapped, and gives an input/output error. This needs Linux.
    fs::create_symlink("/proc/self/mem", file);
}
// It has been set aside meanwhile.
void makeReadable(const fs::path& file) {
    // The whole text takes the name under which the store looks for what it has set aside, so the
    // next read is offered it again.
    fs::rename(file.string() + ".whole", file.string() + ".unreadable");
}

}  // namespace

// A child had won eight levels, and began at the first one again: the home had been away for a
// moment when the grade was chosen, and its empty table was written over the old one.
TEST_CASE("progress that is away for a while is united with what is won meanwhile") {
    // Doctest runs the body again for each subcase, so each one starts with a new home and eight
    // wins, and ends with the checks at the bottom.
    const Home home;
    {
        Session first(home);
        first.packs.choose(PackId::Second);
        for (int number = 1; number <= 8; ++number) first.packs.saveWin(level(number));
    }
    SUBCASE("when a grade is chosen, and only looked at") {
        Session session(home);
        home.goAway();
        session.packs.choose(PackId::Second);
        // Nothing could be read and this session has won nothing, so level 8 is unknown. The empty
        // table that choosing writes must still not replace the old one later.
        CHECK(!session.packs.levels.completed(level(8)));
        home.comeBack(session.files);
    }
    SUBCASE("when a level is won") {
        Session session(home);
        home.goAway();
        session.packs.choose(PackId::Second);
        session.packs.saveWin(level(9));
        // The save has failed, but its text is held for another try.
        CHECK(!session.files.written());
        CHECK(session.files.keepsUnwritten());
        home.comeBack(session.files);
        // Now the old table can be read again and brings level 8, while level 9 comes from
        // `kept_`.
        session.packs.choose(PackId::Second);
        CHECK(session.packs.levels.completed(level(8)));
        CHECK(session.packs.levels.completed(level(9)));
    }
    SUBCASE("when a grade is chosen again") {
        Session session(home);
        session.packs.choose(PackId::Second);
        home.goAway();
        // Going to another pack and back reloads Second while the disk is away, so level 8 can
        // only come from `kept_`.
        session.packs.choose(PackId::First);
        session.packs.choose(PackId::Second);
        CHECK(session.packs.levels.completed(level(8)));
        home.comeBack(session.files);
    }
    SUBCASE("when no copy can be read") {
        // The good copy has the ending `.last`. Both it and the file must fail, or the store would
        // simply play on with the copy.
        const fs::path file = home.path / "player" / kSecond, last = file.string() + ".last";
        makeUnreadable(file);
        fs::remove(last);
        fs::create_symlink("/proc/self/mem", last);
        {
            Session session(home);
            session.packs.choose(PackId::Second);
            for (const int number : {1, 2, 9}) session.packs.saveWin(level(number));
        }
        // One more start while the old text still gives errors: it must stay set aside until it
        // can be read.
        CHECK(Session(home).packs.choose(PackId::Second));
        makeReadable(file);
        Session later(home);
        later.packs.choose(PackId::Second);
        CHECK(later.packs.levels.completed(level(9)));
    }
    // Level 8 was won only in the first session, so this shows that the old table has come through
    // in each case.
    Session last(home);
    last.packs.choose(PackId::Second);
    CHECK(last.packs.levels.completed(level(1)));
    CHECK(last.packs.levels.completed(level(8)));
    CHECK(last.packs.levels.awake(level(9)));
}

TEST_CASE("wins last as long as the session where nothing can be saved, and are saved later") {
    const Home home;
    home.goAway();
    Session session(home);
    session.packs.choose(PackId::Second);
    session.packs.saveWin(level(1));
    session.packs.choose(PackId::First);
    session.packs.choose(PackId::Second);
    // First has replaced `levels` in between and no table was ever stored, so the win has come
    // back from `kept_`.
    CHECK(session.packs.levels.completed(level(1)));
    CHECK(session.files.keepsUnwritten());
    home.comeBack(session.files);
    // Tries the held texts once more. Now they reach the disk, and none is left waiting.
    session.files.writeAgain();
    CHECK(session.files.written());
    CHECK(!session.files.keepsUnwritten());
    Session later(home);
    later.packs.choose(PackId::Second);
    CHECK(later.packs.levels.completed(level(1)));
}

// The parents had switched the sounds off.
TEST_CASE("settings that cannot be read at the start are not replaced by the defaults") {
    const Home home;
    const fs::path file = home.path / "player/savedData.txt";
    {
        Session first(home);
        first.data.load();
        SavedData& record = first.data.savedData;
        record.enableSounds = false;
        record.appOpenNum = 7;
        record.startDate = LocalDate{2025, 3, 5};
        record.days["532025"].played = true;
        record.randomLevelSelect[{PackId::Second, 37}] = 7;
        first.data.save();
    }
    const auto goOn = [](Session& session) {
        session.data.load();
        SavedData& record = session.data.savedData;
        // The stored choice cannot be seen, so the session runs on the defaults it was given, with
        // the sounds on.
        CHECK(record.enableSounds);
        ++record.appOpenNum;
        record.startDate = LocalDate{2026, 12, 27};
        record.days["532025"].played = false;
        record.days["27122026"].opened = true;
        record.randomLevelSelect[{PackId::Second, 37}] = 2;
        session.data.save();
        record.enableMusic = false;
        session.data.save();
        // Each step is saved by itself, so several saves in a row have to be joined with the old
        // record, and the last value must win.
        for (const bool on : {false, true}) {  // and back
            record.enablePromo = on;
            session.data.save();
        }
    };
    SUBCASE("the home is away") {
        home.goAway();
        Session session(home);
        goOn(session);
        home.comeBack(session.files);
    }
    SUBCASE("the file gives an error, and there is no good copy") {
        makeUnreadable(file);
        {
            Session session(home);
            goOn(session);
        }
        makeReadable(file);
    }
    Session later(home);
    later.data.load();
    const SavedData& record = later.data.savedData;
    // The session never touched the sounds, so the parents' choice stands. It did switch off the
    // music, and that change is kept as well.
    CHECK(!record.enableSounds);
    CHECK(!record.enableMusic);
    CHECK(record.enablePromo);
    // The session counted from 0 to 1, and the stored 7 stands against it. So do the earlier start
    // date and the old choice of 7 against 2.
    CHECK(record.appOpenNum == 7);
    CHECK(record.startDate->year == 2025);
    // Days are united one by one: the first was played according to the old record, the second is
    // known only from the session.
    CHECK(record.days.at("532025").played == true);
    CHECK(record.days.at("27122026").opened);
    CHECK(record.randomLevelSelect.at({PackId::Second, 37}) == 7);
}

TEST_CASE("a disk error costs no more than the last save") {
    const Home home;
    {
        Session first(home);
        first.data.load();
        for (const int openings : {6, 7}) {
            first.data.savedData.appOpenNum = openings;
            first.data.save();
        }
    }
    // Only the newest text, with 7, becomes unreadable. The good copy is one save older and still
    // says 6.
    makeUnreadable(home.path / "player/savedData.txt");
    Session session(home);
    session.data.load();
    CHECK(session.data.savedData.appOpenNum == 6);
}

TEST_CASE("a record that is nested without end is set aside, and the game starts") {
    const std::string opening(100000, '[');
    // The first value is correct JSON but nested 100000 deep, and is refused. The third has as
    // many brackets inside a string, after an escaped quote that does not end it, so they are mere
    // text and the record is read.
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
    // The number of the place and the name of the pack are both part of the key. A day is spread
    // over four members in the same way, with its date in front of each.
    CHECK(stored["17randomLevelSelectSecond"] == 7);
    CHECK(stored["532025"] == false);
    CHECK(stored["532025randomLevel"] == 2);
    CHECK(stored["532025daysInRow"] == true);
    CHECK(stored["532025opened"] == true);
    CHECK(stored["startDate"]["year"] == 2025);
    CHECK(!stored.contains("rateInlineTouched"));

    // Empty defaults, so that every value compared below has to come from the stored text.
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
    // A number in a string is read, and a word where a switch belongs counts as off. Members the
    // text lacks come from the given defaults, as the promo switch shows.
    CHECK(record->appOpenNum == 12);
    CHECK(!record->enableSounds);
    CHECK(record->enableMusic);
    CHECK(!record->enablePromo);
    CHECK(!record->startDate);
    // This is the largest 32-bit int, and counting one more start would overflow it. It is read as
    // 0.
    CHECK(SavedData::fromJson(R"({"appOpenNum": "2147483647"})", {})->appOpenNum == 0);
    const json again = json::parse(record->toJson());
    // Unknown members are written back unchanged. The key ending in Tenth looks like one of the
    // record's own but names no pack, so it is kept in the same way.
    CHECK(again["newThing"]["a"][0] == 1);
    CHECK(again["5randomLevelSelectTenth"] == 3);
    // Only a whole JSON object is a record; an empty or cut off text, a list and null give
    // nothing.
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
    // The key is the file's name without its ending, and index 0 is level 1. The player's folder
    // must stay empty, although the store was given its files too.
    CHECK(json::parse(cloud.texts.at("levelDataRavozSecondGradeMath"))[0] == "completed");
    CHECK(cloud.texts.contains("savedData"));
    CHECK(std::filesystem::is_empty(player.folder.path()));
}

// A child process finishes one level after the other as fast as it can and reports each one that
// was saved. It is killed at a random moment; whatever it had reported must still be there.
TEST_CASE("killing the game while it saves never loses progress") {
    Player player;
    // A fixed seed gives the same row of delays in each run, though the moment of the kill still
    // depends on the machine.
    std::mt19937 random(20250305);
    for (int round = 0; round < 50; ++round) {
        int pipe[2];
        REQUIRE(::pipe(pipe) == 0);
        const pid_t child = ::fork();
        REQUIRE(child >= 0);
        if (child == 0) {
            GradePacks packs(player.store, kContent, kDetails, kHosts);
            packs.choose(PackId::Second);
            // Later rounds go on where the last one stopped. Each win wakes the slot behind it, so
            // after slot 52 the highest known slot is 53, the next to be won.
            for (int number = packs.levels.repeatedLevels().empty()
                                  ? 37
                                  : packs.levels.repeatedLevels().rbegin()->first;
                 ; ++number) {
                packs.saveWin(slot(number));
                // A number is reported only once its save is on the disk. The child leaves by
                // _exit, so that it does not run the test program's own cleanup.
                if (!player.files.written()) ::_exit(1);
                if (::write(pipe[1], &number, sizeof number) != sizeof number) ::_exit(1);
            }
        }
        ::close(pipe[1]);
        int reported = 0;
        // Waits for the first report, so that the kill falls among the saves and not into the
        // loading of the pack.
        REQUIRE(::read(pipe[0], &reported, sizeof reported) == sizeof reported);  // it is at work
        ::usleep(std::uniform_int_distribution(0, 20000)(random));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // The pipe still holds what was sent before the kill. The parent has closed its own
        // writing end, so with the child gone the loop comes to an end, and the last number is the
        // highest.
        for (int number; ::read(pipe[0], &number, sizeof number) == sizeof number;)
            reported = number;
        ::close(pipe[0]);

        GradePacks packs(player.store, kContent, kDetails, kHosts);
        packs.choose(PackId::Second);
        CHECK(packs.levels.completed(slot(reported)));
        // Slot 37 was won in the first round, so it must outlast all the kills since then.
        CHECK(packs.levels.completed(slot(37)));
    }
}
