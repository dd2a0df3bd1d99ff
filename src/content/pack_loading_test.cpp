#include "content/pack_loading.h"

#include <doctest/doctest.h>

#include <chrono>
#include <fstream>
#include <set>

#include "content/check.h"
#include "content/tables/level_details.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;
namespace fs = std::filesystem;

namespace {

const fs::path kContent = test::source() / "content";
const fs::path kHosts = test::source() / "art/pictures/hosts/hosts.tsv";

// A content folder with one pack of our own and the shared tables of the game.
class OwnPack {
public:
    explicit OwnPack(const std::string& levels, const std::string& random = "") {
        fs::copy(kContent / "shared", folder_.path() / "shared");
        fs::create_directory(folder_.path() / "grade2");
        std::ofstream(folder_.path() / "grade2/levels.txt") << levels;
        if (!random.empty()) std::ofstream(folder_.path() / "grade2/random.txt") << random;
    }

    std::vector<std::string> mistakes() const {
        try {
            loadPack(folder_.path(), PackId::Second);
        } catch (const ContentError& error) {
            return error.mistakes();
        }
        return {};
    }

private:
    test::TemporaryFolder folder_;
};

std::string levelWith(const std::string& games) {
    return "world 1\n  ground playMeadow\n  walks meadowHop\n"
           "level 1: Try It\n  host Chip\n  says Go!\n" +
           games;
}

}  // namespace

TEST_CASE("the second grade has its levels, its ring and enough surprises") {
    const PackContent pack = loadPack(kContent, PackId::Second);
    CHECK(pack.numFixedLevels() == 36);
    CHECK(pack.repeatedLevelsNum() == 14);
    CHECK(pack.randomLevelDetails.size() == 19);
    CHECK(pack.level(1).character == "Ralphie");
    CHECK(pack.level(1).levelIntroVO == "letsWarmUpWithSomeNumbers");
    CHECK(pack.level(37).selectScreenNameVO == "kicheko");

    for (int level = 1; level <= pack.numFixedLevels(); ++level) {
        INFO("level ", level);
        CHECK(pack.numWaypoints(level) == 6);
        std::set<std::string> types;
        for (const GameEntry& game : pack.gamesOf(level))
            types.insert(std::string(wordOf(game.gameType))
                             .append(game.questions ? wordOf(game.questions->questionType1) : ""));
        CHECK(types.size() >= 3);
    }
    std::set<std::string> hosts;
    for (int level = 1; level <= pack.numFixedLevels(); ++level)
        hosts.insert(pack.level(level).character);
    CHECK_MESSAGE(hosts.size() == 36, "every level of the map has a host of its own");
}

TEST_CASE("every level finds its host, its ground, and a walk with a stop for each of its steps") {
    Mistakes mistakes;
    checkPack(loadPack(kContent, PackId::Second), loadLevelDetails(kContent),
              loadCharacters(kHosts), mistakes);
    CHECK(mistakes.found() == std::vector<std::string>{});
}

TEST_CASE("a pack loads before a child can notice") {
    using Clock = std::chrono::steady_clock;
    auto best = Clock::duration::max();
    for (int i = 0; i < 5; ++i) {
        const auto start = Clock::now();
        loadPack(kContent, PackId::Second);
        best = std::min(best, Clock::now() - start);
    }
    CHECK(best < std::chrono::milliseconds(50));
}

TEST_CASE("a mistake in a level is told with its file, line, game and reason") {
    struct Case {
        std::string games;
        std::string mistake;
    };
    const std::vector<Case> cases{
        {"  grid 1-10 /10\n  grid 1-9 /10\n",
         "grade2/levels.txt:8 level1/game2: 10 numbers in steps of 1 don't fit in 1..9"},
        {"  grid 1-10 /10\n  gird 1-9 /10\n",
         "grade2/levels.txt:8 level1/game2: there is no game \"gird\""},
        {"  count 1-5\n",
         "grade2/levels.txt:7 level1/game1: it needs a number of cards, such as /4"},
        {"  count 9-5 /3\n", "grade2/levels.txt:7 level1/game1: the range ends before it starts"},
        {"  count 1-5 /3 cards.size=2\n",
         "grade2/levels.txt:7 level1/game1: no game has a field \"cards.size\""},
        {"  count 1-5 /3 cards.scale=big\n",
         "grade2/levels.txt:7 level1/game1: \"big\" cannot be the value of cards.scale"},
        {"  bubbles 1-5 /3\n",
         "grade2/levels.txt:7 level1/game1: this pack has no bubbleCounting games"},
        {"  count 7-9 /5\n",
         "grade2/levels.txt:7 level1/game1: 5 answer cards, but only 3 numbers in 7..9"},
        {"  cards a+b=c 3-10\n", "grade2/levels.txt:7 level1/game1: equations of cards start at 5"},
        {"  a+b=? 1-5 /3\n  sort 4-6 /3 twice\n  grid 1-9 /3\n",
         "grade2/level1/game1: sorting takes two games, the first with an odd number"},
        {"  a+b=? 1-5 /3\n  grid 1-9 /3 stays\n  a-b=? 1-5 /3 stays\n",
         "grade2/level1: needs two games that move the host"},
    };
    for (const Case& one : cases) {
        const auto mistakes = OwnPack(levelWith(one.games)).mistakes();
        REQUIRE_MESSAGE(!mistakes.empty(), one.mistake);
        CHECK(mistakes.front() == one.mistake);
    }
}

TEST_CASE("a random level must find every game that it could draw") {
    const std::string level = levelWith("  grid 1-9 /3\n  grid 1-9 /5\n");
    const std::string pool = "pool few\n  a+b=? 3-9 /3\n  a-b=? 3-9 /3\n";
    const std::string two = "random 1: Two\n  level 1\n  groups 1 1\n";
    CHECK(OwnPack(level, pool + two + "  games few 1-2\n").mistakes().empty());
    CHECK(OwnPack(level, pool + two + "  games few 2-3\n").mistakes() ==
          std::vector<std::string>{"grade2/random1/game2: \"few\" has no game 3"});
    CHECK(OwnPack(level, pool + two + "  games none 1-2\n").mistakes().front() ==
          "grade2/random1: there is no pool \"none\"");
    CHECK(OwnPack(level, pool + "random 1: Two\n  level 7\n  groups 1 1\n  games few 1-2\n")
              .mistakes() == std::vector<std::string>{"grade2/random1: there is no level 7"});
}
