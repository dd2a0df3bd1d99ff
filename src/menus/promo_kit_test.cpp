/*
 * Runs the promotion settings through whole starts of the game, most of them against a small HTTP
 * server in the test and with a folder that outlasts the start. What a start leaves on disk is the
 * beginning of the next one, which is how the tests reach the cache, kept downloads and
 * interrupted ones. Results are read from the settings taken, the cache, the files left over and
 * the requests the server got. The last case does without a server and looks at the weighted
 * choice alone.
 */
#include "menus/promo_kit.h"

#include "engine/platform/curl_http.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

#include <chrono>
#include <fstream>
#include <map>
#include <optional>
#include <set>
#include <thread>

using namespace ravoz;
using test::HttpServer;
namespace fs = std::filesystem;

namespace {

constexpr const char* kCache = "promokitSettings.txt";

// Settings for one store, with the privacy link as the mark by which a test tells documents apart.
// Test group "a" is still to be drawn, as -1 says, and "b" has its value already.
std::string document(const std::string& privacyPolicy, const std::string& files = "") {
    return R"({"Google Play": {"testGroups": {"a": -1, "b": 0.25}, "links": {"privacyPolicy": ")" +
           privacyPolicy + R"("}, "files": [)" + files + "]}}";
}
// An entry for the list of files. The empty suffix is the one for plain displays, so such a
// picture is fetched here.
std::string image(const std::string& name, const std::string& suffix = "") {
    return R"({"fileName": ")" + name + R"(", "type": "image", "suffix": ")" + suffix + R"("})";
}

// The bytes of a real picture from the game, since a download has to unpack to be accepted.
std::string picture() {
    std::ifstream file(test::assets() / "Images/UI/exitButton.png", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// One start of the game with a promotion server that answers by path; all else is not found.
struct Start {
    using Replies = std::map<std::string, HttpServer::Reply>;

    Start(const fs::path& documents, Replies replies, std::string key = "kit")
        : server([replies](const std::string& path) {
              const auto it = replies.find(path);
              return it == replies.end() ? HttpServer::Reply{404, "{}"} : it->second;
          }),
          t({.screen = {512, 384}, .documents = documents, .http = std::make_unique<CurlHttp>()},
            {.promoServer = server.url("")}),
          kit(t.game) {
        // The key "kit" becomes part of the path asked for, which is why kSettings below ends in
        // kit.js.
        kit.init(
            key, [this] { ++calls, calledAt = t.world->now(); }, 1100ms);
    }
    // The server answers in real time, the game's clock goes faster.
    void finish() {
        // The limit is in real time, so a start that doesn't come to an end fails and doesn't
        // hang. Each millisecond of waiting moves the game on by one step.
        const auto end = std::chrono::steady_clock::now() + 10s;
        while (calls == 0 && std::chrono::steady_clock::now() < end) {
            t.world->step();
            std::this_thread::sleep_for(1ms);
        }
        // Stops here unless the callback came exactly once and the files are written: the next
        // start in the same folder reads them.
        REQUIRE(calls == 1);
        REQUIRE(t.world->files().written());
    }
    std::string cache() { return t.world->files().readDocument(kCache).value_or(""); }

    // The order of these members is needed: the game gets the server's address, and the kit gets
    // the game. They are destroyed the other way round, so nothing outlives what it uses.
    HttpServer server;
    test::TestGame t;
    PromoKit kit;
    int calls = 0;
    Millis calledAt{0};
};

const std::string kSettings = "/pk/settings/kit.js";
const std::string kOld = "https://old.example", kNew = "https://new.example",
                  kShipped = "https://ravoz.example/privacy";

}  // namespace

TEST_CASE("the promotion settings are the server's only when these and their files are whole") {
    struct Case {
        const char* what;
        Start::Replies replies;
        bool adopted;
    };
    const std::string two = image("one.png") + "," + image("two.png");
    const HttpServer::Reply good{200, document(kNew, two)}, file{200, picture()};
    const auto listing = [](const std::string& files) {
        return HttpServer::Reply{200, document(kNew, files)};
    };
    // 101 entries, where 50 are allowed. They are for doubled displays, so not one would be
    // fetched, and the document can fail by the length of its list alone.
    std::string many = image("big.png", "@2x");
    for (int i = 0; i < 100; ++i) many += "," + image("big.png", "@2x");
    // 200,000 brackets stay below the 262,144 bytes allowed for a document, so it is the depth
    // that has to be refused and not the length.
    const std::string deep = std::string(100000, '[') + std::string(100000, ']');
    std::string bomb = picture();
    // In a PNG the width and height stand at bytes 16 to 23, after the signature and the head of
    // the first chunk. 0xEA60 is 60,000.
    bomb.replace(16, 8, "\0\0\xEA\x60\0\0\xEA\x60", 8);  // 60,000 by 60,000
    std::string told = picture();
    // Byte 33 is where the first chunk ends: 8 for the signature and 25 for the chunk. What goes
    // in is a chunk of packed text: 4 bytes of length, 4 of type, 4 of data and 4 of checksum.
    told.insert(33, std::string("\0\0\0\4zTXtabcd\1\2\3\4", 16));
    std::string heavy;
    Start::Replies parts;
    // Three files of 1,572,864 bytes. Two make 3,145,728 and fit into the 4,194,304 allowed, the
    // third brings the sum to 4,718,592. They have no type, so they are judged by size alone.
    for (const char* name : {"a", "b", "c"}) {
        heavy += std::string(heavy.empty() ? "" : ",") + R"({"fileName": ")" + name + R"("})";
        parts["/pk/files/" + std::string(name)] = {200, std::string(3 << 19, ' ')};
    }
    parts[kSettings] = listing(heavy);
    // One fault to a row, in the document or in its files. A third value in a reply is the length
    // announced: where it is larger than the body, the transfer breaks off. The picture for other
    // displays is not on the server at all, and yet its document is taken, because nobody asks for
    // it.
    for (const Case& c : {
             Case{"all there",
                  {{kSettings, good}, {"/pk/files/one.png", file}, {"/pk/files/two.png", file}},
                  true},
             Case{"no files", {{kSettings, listing("")}}, true},
             Case{"a picture for other displays",
                  {{kSettings, listing(image("big.png", "@2x"))}},
                  true},
             Case{"an error answered as settings", {{kSettings, {500, document(kNew)}}}, false},
             Case{"not JSON", {{kSettings, {200, "<html>"}}}, false},
             Case{"cut off", {{kSettings, {200, document(kNew), 5000}}}, false},
             Case{"without this store", {{kSettings, {200, R"({"iTunes": {}})"}}}, false},
             Case{"a missing file", {{kSettings, good}, {"/pk/files/one.png", file}}, false},
             Case{"a file cut off",
                  {{kSettings, good}, {"/pk/files/one.png", {200, picture(), 90000}}},
                  false},
             Case{"a picture that is none",
                  {{kSettings, good}, {"/pk/files/one.png", {200, "sorry"}}},
                  false},
             Case{"a path for a name",
                  {{kSettings, listing(image("../savedData.txt"))},
                   {"/pk/files/../savedData.txt", file}},
                  false},
             Case{"a list without end", {{kSettings, listing(many)}}, false},
             Case{"lists in lists in lists", {{kSettings, listing(deep)}}, false},
             Case{"a file without end",
                  {{kSettings, listing(image("one.png"))},
                   {"/pk/files/one.png", {200, picture() + std::string(5 << 20, ' ')}}},
                  false},
             Case{"a picture larger than the memory",
                  {{kSettings, listing(image("one.png"))}, {"/pk/files/one.png", {200, bomb}}},
                  false},
             Case{"a picture with packed texts",
                  {{kSettings, listing(image("one.png"))}, {"/pk/files/one.png", {200, told}}},
                  false},
             Case{"files that are large together", parts, false},
             Case{"silence", {{kSettings, {.silent = true}}}, false},
             Case{"a silent download",
                  {{kSettings, good}, {"/pk/files/one.png", {.silent = true}}},
                  false},
         }) {
        CAPTURE(c.what);
        test::TemporaryFolder documents;
        // A good older document lies in the cache, so a refusal shows as the old link and can't be
        // mistaken for empty or shipped settings.
        std::ofstream(documents.path() / kCache) << document(kOld);
        Start start(documents.path(), c.replies);
        start.finish();
        CHECK(start.kit.settings.links.privacyPolicy == (c.adopted ? kNew : kOld));
        CHECK(start.cache().contains(c.adopted ? kNew : kOld));
        // Not before the least time given to init, and hardly later than the ten seconds of
        // patience, even when the server stays silent.
        CHECK(start.calledAt >= 1100ms);
        CHECK(start.calledAt <= 10.1s);
        // Nothing half loaded may be left, and the entry with a path for a name must not have
        // written outside the folder for downloads.
        for (const auto& entry : fs::recursive_directory_iterator(documents.path())) {
            CAPTURE(entry.path());
            CHECK_FALSE(entry.path().extension() == ".part");
            CHECK_FALSE(entry.path().filename() == "savedData.txt");
        }
    }
}

TEST_CASE("a file that has arrived is not fetched again, one that was cut off is") {
    test::TemporaryFolder documents;
    const std::string files = image("one.png") + "," + image("two.png");
    Start::Replies replies{{kSettings, {200, document(kNew, files)}},
                           {"/pk/files/one.png", {200, picture()}},
                           {"/pk/files/two.png", {200, picture(), 90000}}};
    Start first(documents.path(), replies);
    first.finish();
    // There is no cache in this folder yet, so the refused document leaves the shipped settings.
    CHECK(first.kit.settings.links.privacyPolicy == kShipped);

    // Now the length announced fits the body, and the download can end well.
    replies["/pk/files/two.png"].announced = -1;
    Start second(documents.path(), replies);
    second.finish();
    // one.png isn't asked for again. It has outlasted the first start because the refused document
    // names it, and such files are kept.
    CHECK(second.server.asked() == std::vector<std::string>{kSettings, "/pk/files/two.png"});
    CHECK(second.kit.settings.links.privacyPolicy == kNew);
    CHECK(second.kit.getImage("two.png", "<promokit>", {28, 28}));
    // A picture that can be shown is still refused at a size larger than the screen, as is a file
    // that wasn't downloaded and a name that leads out of the folder.
    CHECK_FALSE(second.kit.getImage("two.png", "<promokit>", {1e9, 1e9}));
    CHECK_FALSE(second.kit.getImage("three.png", "<promokit>", {28, 28}));
    CHECK_FALSE(second.kit.getImage("../promokitSettings.txt", "<promokit>", {28, 28}));
}

TEST_CASE("downloads go when the settings name them no more") {
    test::TemporaryFolder documents;
    const auto kept = [&] {
        std::set<std::string> names;
        for (const auto& entry : fs::directory_iterator(documents.path() / "promokit"))
            names.insert(entry.path().filename());
        return names;
    };
    // The object lives for this one statement, so each start is over before the next begins.
    // Without `online` the settings are not found, while the files could still be had.
    const auto start = [&](const std::string& files, bool online = true) {
        Start::Replies replies{{"/pk/files/one.png", {200, picture()}},
                               {"/pk/files/two.png", {200, picture()}}};
        if (online) replies[kSettings] = {200, document(kNew, files)};
        Start(documents.path(), replies).finish();
    };
    using Names = std::set<std::string>;
    start(image("one.png"));
    CHECK(kept() == Names{"one.png"});
    start(image("two.png") + "," + image("lost.png"));  // not adopted: one.png is still shown
    // Both stay: one.png because the settings in use name it, two.png because the refused document
    // does and may be whole the next time.
    CHECK(kept() == Names{"one.png", "two.png"});
    // With no document from the server nothing is deleted, whatever the cache says.
    start("", false);
    CHECK(kept() == Names{"one.png", "two.png"});
    // Once this document is taken, one.png is named neither by the old settings nor by the new,
    // and goes.
    start(image("two.png"));
    CHECK(kept() == Names{"two.png"});
    start("");
    CHECK(kept() == Names{});
}

TEST_CASE("without a server the game is whole: the shipped settings hold") {
    test::TemporaryFolder documents;
    const auto start = [&](Version version) {
        test::TestGame t({.documents = documents.path()}, std::move(version));
        PromoKit kit(t.game);
        int calls = 0;
        kit.init(
            t.game.version.promoKitID, [&] { ++calls; }, 1100ms);
        // Just short of the 1100 ms asked for, so the callback must not have come. The 20 s after
        // it are longer than the patience and would bring a second call to light.
        t.world.pass(1080ms);
        CHECK(calls == 0);
        t.world.pass(20s);
        CHECK(calls == 1);
        CHECK(t.world->problems().empty());
        CHECK_FALSE(kit.settings.links.rateThisAppURL.empty());
        CHECK(kit.settings.links.privacyPolicy == kShipped);
        REQUIRE_FALSE(kit.settings.mainmenuPromo.empty());
        // What ships with the game has to be complete: its promotions need pictures among the
        // resources, at sizes that fit the screen.
        for (const MainMenuPromo& promo : kit.settings.mainmenuPromo)
            CHECK(kit.getImage(promo.fileName, promo.path, {promo.width, promo.height}));
        // An alert is expected for an empty key and for nothing else, so "none" has to stay quiet.
        CHECK(t.world->alertShown() == t.game.version.promoKitID.empty());
    };
    for (const char* store : {"Google Play", "iTunes", "Amazon", "Amazon FTV", "Samsung", "Ouya"}) {
        CAPTURE(store);
        start({.appStore = store});  // with another store's cache, too
    }
    start({.promoKitID = "none", .promoServer = "http://127.0.0.1:1"});
    start({.promoKitID = "", .promoServer = "http://127.0.0.1:1"});
    // The cache breaks off in the middle, and the copy beside it is removed so that it can't help
    // out. The first start after this has to go back to the shipped settings, the second reads
    // what the first has written.
    std::ofstream(documents.path() / kCache) << "{\"Google Play\": ";  // the power went out
    fs::remove(documents.path() / (std::string(kCache) + ".last"));
    start({});
    start({});
}

TEST_CASE("test groups are drawn once for each document") {
    test::TemporaryFolder documents;
    Start start(documents.path(), {{kSettings, {200, document(kNew)}}});
    start.finish();
    // The -1 has been replaced by a drawn value before the cache was written, and the 0.25 that
    // was there has stayed.
    CHECK_FALSE(start.cache().contains("-1"));
    CHECK(start.cache().contains("0.25"));
    const std::string drawn = start.cache();
    Start offline(documents.path(), {});
    offline.finish();
    // A start without the server takes the document from the cache and must not draw again, so the
    // text stays the same to the letter.
    CHECK(offline.cache() == drawn);
}

TEST_CASE("promotions are chosen by their weightings") {
    const auto weighted = [](std::vector<double> weightings) {
        std::vector<MainMenuPromo> options;
        for (const double weighting : weightings)
            options.push_back({.promoURL = std::to_string(options.size()), .weighting = weighting});
        return options;
    };
    // A weighting below zero counts like zero, and both still get a share: 0.75 + 0.125 + 0.125 =
    // 1.
    const std::vector<double> parts = shares(weighted({2, 0, -3}));
    CHECK(parts[0] == doctest::Approx(0.75));
    CHECK(parts[1] == doctest::Approx(0.125));
    CHECK(parts[2] == doctest::Approx(0.125));

    test::TestGame t;
    PromoKit kit(t.game);
    // Kept in a variable because the choice is returned as a reference into it.
    const auto options = weighted({2, 0, 0});
    std::map<std::string, int> chosen;
    for (int i = 0; i < 4000; ++i) ++chosen[kit.selectWeightedOption(options).promoURL];
    // Of 4000 draws 3000 and 500 are to be expected. Chance moves these by about 27 and 21, and
    // the margins of roughly 150 and 100 are several times that.
    CHECK(chosen["0"] == doctest::Approx(3000).epsilon(0.05));
    CHECK(chosen["2"] == doctest::Approx(500).epsilon(0.2));
}
