/*
 * Tests the reading and checking of packs, both on the real content and on small packs written to
 * a temporary folder. levelWith puts a fixed head before the games of a case. OwnPack stores the
 * text beside the real shared tables, loads it and gives back its mistakes, whether they were
 * thrown while reading or found by the check afterwards. Many expected texts hold line numbers, so
 * a change to the head of such a file moves the numbers in the cases that use it.
 */
#include "content/pack_loading.h"

#include <doctest/doctest.h>

#include <fstream>
#include <set>

#include "content/check.h"
#include "content/notation/level_lines.h"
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
    // The folder name has to be the one packFolder gives for PackId::Second, which load() asks
    // for.
    explicit OwnPack(const std::string& levels, const std::string& random = "") {
        fs::copy(kContent / "shared", folder_.path() / "shared");
        fs::create_directory(folder_.path() / "grade2");
        // The nameless stream closes at the end of the statement, so the text is in the file
        // before load() reads it.
        std::ofstream(folder_.path() / "grade2/levels.txt") << levels;
        if (!random.empty()) std::ofstream(folder_.path() / "grade2/random.txt") << random;
    }

    PackContent load() const { return loadPack(folder_.path(), PackId::Second); }
    std::vector<std::string> mistakes() const {
        try {
            // Static, so the tables are read once for all cases. They come from the real content,
            // not from the folder of this pack.
            static const LevelDetails details = loadLevelDetails(kContent);
            static const Characters hosts = loadCharacters(kHosts);
            Mistakes named;
            // load() throws when reading fails, and then the catch below answers; the wider check
            // runs on a pack that loaded.
            checkPack(load(), details, hosts, named);
            return named.found();
        } catch (const ContentError& error) {
            return error.mistakes();
        }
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
    CHECK(pack.numRingHosts() == 14);
    CHECK(pack.randomLevelDetails.size() == 19);
    CHECK(pack.level(1).character == "Ralphie");
    CHECK(pack.level(1).levelIntroVO == "letsWarmUpWithSomeNumbers");
    // Level 37 is the first host of the ring, since 36 fixed levels stand before it.
    CHECK(pack.level(37).selectScreenNameVO == "kicheko");

    for (int level = 1; level <= pack.numFixedLevels(); ++level) {
        INFO("level ", level);
        CHECK(pack.numWaypoints(level) == 6);
        std::set<std::string> types;
        // The kind of question is part of the type: two question games of different kinds count as
        // two.
        for (const GameEntry& game : pack.gamesOf(level))
            types.insert(std::string(wordOf(game.gameType))
                             .append(game.questions ? wordOf(game.questions->kind) : ""));
        CHECK(types.size() >= 3);
    }
    std::set<std::string> hosts;
    for (int level = 1; level <= pack.numFixedLevels(); ++level)
        hosts.insert(pack.level(level).character);
    // A set drops what comes twice, so 36 names for 36 levels mean that no host returns.
    CHECK_MESSAGE(hosts.size() == 36, "every level of the map has a host of its own");
}

TEST_CASE("memory games lie in all arrangements in turn, unless they name one") {
    const OwnPack own(
        levelWith("  memory pic=pic 1-9 /6\n  memory num=num 1-9 /8\n"
                  "  memory pic=pic 1-9 /6\n  show num=num 1-9 /6\n"
                  "  memory num=num 1-9 /6 matching.layout=8\n"
                  "  memory num=num 1-9 /6\n  memory num=num 1-9 /6\n"
                  "  memory num=num 1-9 /6\n"));
    const PackContent pack = own.load();
    std::vector<int> layouts;
    for (const GameEntry& game : pack.gamesOf(1)) layouts.push_back(game.matching->layout);
    // Memory games of 6 cards go through the layouts 5, 6, 7, 8 and start again at 5. The game
    // that names 8 takes no turn, nor does the "show" game, and 8 cards count by themselves. Lines
    // with the same text still get different layouts.
    CHECK(layouts == std::vector{5, 9, 6, 5, 8, 7, 8, 5});
}

TEST_CASE("every level finds its host, its ground, and a walk with a stop for each of its steps") {
    Mistakes mistakes;
    checkPack(loadPack(kContent, PackId::Second), loadLevelDetails(kContent),
              loadCharacters(kHosts), mistakes);
    CHECK(mistakes.found() == std::vector<std::string>{});
}

TEST_CASE("a walk must lead over the level's ground, and a host that collects must be alive") {
    const LevelDetails details = loadLevelDetails(kContent);
    const Characters hosts = loadCharacters(kHosts);
    const PackContent preK = loadPack(kContent, PackId::PreK);
    struct Case {
        std::string LevelEntry::*field;
        std::string value, mistake;
    };
    for (const Case& one : {
             Case{&LevelEntry::levelMoveStyle, "beachHop",
                  "there is no walk \"beachHop\" on \"playMeadow\""},
             Case{&LevelEntry::levelMoveStyle, "shortHop",
                  "the walk \"shortHop\" doesn't say how the host moves"},
             Case{&LevelEntry::character, "Ralphie", "the host \"Ralphie\" has no face that moves"},
             Case{&LevelEntry::collectItems, "", "\"\" has too few things to collect"},
         }) {
        PackContent pack = preK;
        pack.levels.front().*one.field = one.value;
        Mistakes mistakes;
        checkPack(pack, details, hosts, mistakes);
        // front() on an empty list is undefined, so the test has to stop here when nothing was
        // found.
        REQUIRE_MESSAGE(mistakes.any(), one.mistake);
        CHECK(mistakes.found().front().ends_with(": " + one.mistake));
    }
}

TEST_CASE("a mistake in a level is told with its file, line, game and reason") {
    const std::string two = "  grid 1-9 /3\n  grid 1-9 /5\n";
    const std::string next = "level 2: Again\n  host Chip\n  says Go!\n";
    const std::string unknown = "\" mean? Write numbers like this: 5-12 /4";
    // A mistake in one line bears that line's number. One that concerns the level as a whole, such
    // as sorting or a show time, bears the level's line, 4 or 9.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"  grid 1-10 /10\n  grid 1-9 /10\n",
         "8 level1/game2: 10 cards in steps of 1 do not fit into 1..9"},
        {"  grid 1-10 /10\n  gird 1-9 /10\n", "8 level1/game2: there is no game \"gird\""},
        {"  grids 1-9 /3\n", "7 level1/game1: there is no game \"grids\""},
        {"  count 1-5\n", "7 level1/game1: it needs a number of cards, such as /4"},
        {"  count 9-5 /3\n", "7 level1/game1: the range ends before it starts"},
        {"  count 1-5 /3 cards.size=2\n", "7 level1/game1: no game has a field \"cards.size\""},
        {"  count 1-5 /3 cards.scale=big\n",
         "7 level1/game1: \"big\" cannot be the value of cards.scale"},
        {"  next5 1-9 /3 sequence.numItems=2000000000\n",
         "7 level1/game1: \"2000000000\" cannot be the value of sequence.numItems"},
        {"  count 1-5 /3 cards.scale=0\n",
         "7 level1/game1: cards.scale is at least 0.2, not \"0\""},
        {"  show sum=num 1-9 /4 matching.symbol=plus\n",
         "7 level1/game1: matching.symbol is one of \"+\", \"-\", \"x\", \"/\", "
         "\"random\", not \"plus\""},
        {"  count 1-5 /3 ducks\n", "7 level1/game1: what does \"ducks\" mean?"},
        {"  count 5–12 /3\n", "7 level1/game1: what does \"5–12" + unknown},
        {"  count 5 - 12 /3\n", "7 level1/game1: what does \"-" + unknown},
        {"  count 5-12/4\n", "7 level1/game1: what does \"5-12/4" + unknown},
        {"  count 1,000 /4\n", "7 level1/game1: what does \"1,000" + unknown},
        {"  a+b=? 1-5 /3\n  sort 4-6 /3 twice\n  grid 1-9 /3\n",
         "4 level1/game1: sorting takes two games, the first with an odd number"},
        {"  a+b=? 1-5 /3\n  grid 1-9 /3 stays\n", "4 level1: needs two games that move the host"},
        {two + next + two + "  grid 1-9 /4\n",
         "9 level2: the host takes 3 steps here, but 2 in the other levels"},
        {"  grid 1-9 /4\n grid 1-9 /4\n" + two, "8: \"grid\" is not indented like line 7"},
        {"  grid 1-9 /4\n   grid 1-9 /4\n" + two, "8: \"grid\" is not indented like line 7"},
        {"  grid 1-9 /4\n\tgrid 1-9 /4\n" + two, "8: \"grid\" is not indented like line 7"},
        {two + "  host Mr Ralphie\n", "9: there is no host \"Mr Ralphie\""},
        {two + "  set size=3\n", "9: such a level has no field \"size\""},
        {two + "  shows 2000000000\n", "4: say how many milliseconds it shows"},
        {two + "  ground moon\n", "9: there is no ground \"moon\""},
        {two + "ring More\n  says Go!\n  host Chip\n   host Ralphie\n",
         "12: \"host\" is not indented like line 11"},
        {two + "ring More\n  host Chip\n  says Go!\n" + next + two,
         "12: the levels stand before the ring"},
    };
    // Only the first mistake is compared; a case may cause others behind it.
    for (const auto& [games, mistake] : cases) {
        const auto mistakes = OwnPack(levelWith(games)).mistakes();
        REQUIRE_MESSAGE(!mistakes.empty(), mistake);
        CHECK(mistakes.front() == "grade2/levels.txt:" + mistake);
    }
    // A line that is refused counts all the same.
    const std::vector<std::string> all{"7 level1/game1: there is no game \"gird\"",
                                       "8 level1/game2: there is no game \"srot\"",
                                       "9 level1/game4: there is no game \"gird\""};
    // "twice" makes the unknown second line take the numbers 2 and 3, so the last one is game 4.
    const auto told =
        OwnPack(levelWith("  gird 1-9 /3\n  srot 4-6 /3 twice\n  gird 1-9 /4\n")).mistakes();
    REQUIRE(told.size() == all.size());
    for (std::size_t i = 0; i < all.size(); ++i) CHECK(told[i] == "grade2/levels.txt:" + all[i]);
    CHECK(OwnPack(levelWith(two + "  walk crawl\n"))
              .mistakes()
              .at(0)
              .starts_with("grade2/levels.txt:9: "));
}

TEST_CASE("a file loads as any editor saves it, or says why not") {
    const std::string plain = "# Ours\n" + levelWith("  grid 1-9 /3\n  grid 1-9 /5\n");
    // Gives the plain text with each `from` written as `to`, such as the line ends of another
    // system.
    const auto with = [&](char from, const std::string& to) {
        std::string text;
        for (const char c : plain) text += c == from ? to : std::string(1, c);
        return text;
    };
    // UTF-16 with its byte order mark: a zero byte follows each letter. The braces append both
    // characters, while a string literal would end at the zero.
    std::string wide = "\xFF\xFE";
    for (const char c : plain) wide += {c, '\0'};
    // The second part is the first mistake expected, and an empty one means that the file loads. A
    // UTF-8 mark at the start is accepted, while the lone byte E9 is no UTF-8. In the last case
    // the ground isn't indented, so it isn't part of the world.
    const std::vector<std::pair<std::string, std::string>> cases{
        {"\xEF\xBB\xBF" + plain, ""},
        {with('\n', "\r\n"), ""},
        {with('\n', "\r"), ""},
        {wide, "grade2/levels.txt: is no plain text: save it as UTF-8"},
        {"# Caf\xE9\n" + plain, "grade2/levels.txt: is no plain text: save it as UTF-8"},
        {"# Café\n" + plain, ""},
        {"", "grade2/levels.txt: has no levels"},
        {"world 1\nground playMeadow\n", "grade2/levels.txt:1: a world needs its ground"},
    };
    for (const auto& [text, mistake] : cases) {
        const auto mistakes = OwnPack(text).mistakes();
        CHECK((mistakes.empty() ? "" : mistakes.front()) == mistake);
    }
    // The curly apostrophe has to vanish like the straight one, or the voice would have another
    // name.
    CHECK(voiceFor("Let’s go!") == "letsGo");
}

TEST_CASE("a file that the disk doesn't give back is told by its name") {
    const test::TemporaryFolder folder;
    fs::copy(kContent, folder.path(), fs::copy_options::recursive);
    fs::copy(kHosts, folder.path());
    for (const char* name :
         {"hosts.tsv", "grade2/levels.txt", "grade2/random.txt", "grade2/minigames.txt",
          "shared/games.txt", "shared/minigames.txt", "shared/pictures.txt", "shared/layouts.txt",
          "shared/stories.txt", "shared/grounds.txt", "shared/finds.txt", "shared/voices.txt"}) {
        const fs::path file = folder.path() / name, aside = folder.path() / "aside";
        // Each pass breaks a single file and puts it back at the end, so the message can be traced
        // to it.
        fs::rename(file, aside);
        fs::create_symlink("/proc/self/mem", file);  // reading it fails like a broken disk
        std::vector<std::string> mistakes;
        try {
            // The loaders read different files; the first one that meets the broken file throws
            // and skips the rest.
            loadPack(folder.path(), PackId::Second);
            loadLevelDetails(folder.path());
            loadCharacters(folder.path() / "hosts.tsv");
        } catch (const ContentError& error) {
            mistakes = error.mistakes();
        }
        REQUIRE_MESSAGE(!mistakes.empty(), name);
        CHECK(mistakes.front() == std::string(name) + ": cannot be read");
        // The rename replaces the link itself, so it needs no removal first.
        fs::rename(aside, file);
    }
}

TEST_CASE("a random level must find every game that it could draw") {
    const std::string level = levelWith("  grid 1-9 /3\n  grid 1-9 /5\n");
    const std::string start =
        "pool few\n  a+b=? 3-9 /3\n  a-b=? 3-9 /3\nrandom 1: Two\n  level 1\n  groups 1 1\n";
    // Shows that the start is right by itself, so the mistakes below come from the lines a case
    // adds.
    CHECK(OwnPack(level, start + "  games few 1-2\n").mistakes().empty());
    const std::vector<std::pair<std::string, std::string>> cases{
        {"  games few 2-3\n", "7: \"few\" has no game 3"},
        {"  games few 0-1\n",
         "7: say its 2 games, such as \"games POOL 1-6\" or \"games POOL pairs\""},
        {"  games none 1-2\n", "7: there is no pool \"none\""},
        {"  games surprise 1-2\n", "7: there are no surprises to draw from"},
        {"  games few 1-2\nsurprises few none\n", "8: there is no pool \"none\""},
        {"  groups 2000000000 2\n  games few pairs\n",
         "7: say two or more groups of 1 to 10 games"},
        {"  games few 1-2\n  game 2 few 1,3\n", "7: \"few\" has no game 3"},
        {"  games few 1-2\n  game 3 few 1\n",
         "8: say which game is drawn from what: game 3 POOL 7-9"},
        {"  games few 1-2\n  level 7\n", "4: there is no level 7"},
        {"  games few 1-2\npool odd\n  sort 4-6 /3 twice\n", "9 odd: such a game cannot be drawn"},
    };
    // The whole list is compared, so each case must cause this one mistake and no other.
    for (const auto& [lines, mistake] : cases)
        CHECK(OwnPack(level, start + lines).mistakes() ==
              std::vector{"grade2/random.txt:" + mistake});
}

TEST_CASE("a level can place its texts, and a random level draw each game in its own way") {
    // The groups 2 and 1 make three games. Game 2 has a line of its own, which stands before the
    // one for all and still holds; games 1 and 3 draw from few, of which the numbers 1 and 3 are
    // named.
    const PackContent pack =
        OwnPack(
            levelWith("  set selectScreenNameTextYOffset=-4\n  grid 1-9 /3\n  grid 1-9 /5\n"),
            "pool few\n  a+b=? 3-9 /3\n  a-b=? 3-9 /3\n  a+?=c 3-9 /3\npool one\n  count 1-5 /3\n"
            "random 1: Two\n  level 1\n  groups 2 1\n  game 2 one 1\n  games few any 1,3\n"
            "  set scale=18\n")
            .load();
    CHECK(pack.level(1).selectScreenNameTextYOffset == -4);
    const RandomLevelEntry& level = pack.randomLevel(1);
    CHECK(level.scale == 18);
    CHECK(level.choiceOf(1) == std::vector{1, 3});
    CHECK(level.poolsOf(2, {}) == std::vector<std::string>{"one"});
    CHECK(level.poolsOf(3, {}) == std::vector<std::string>{"few"});
}
