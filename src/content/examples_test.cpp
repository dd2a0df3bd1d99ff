/*
 * Collects the examples in backticks from the files of the content and the indented blocks of its
 * README, and tries them against the real loading code. Trial holds a temporary copy of the
 * content: it writes an example into a pack's level files there, loads and checks that pack, and
 * returns the first mistake or an empty text. An example passes as soon as one reading of it
 * works: as words of the content, a file or name of the project, a choice of games, or part of a
 * level. Trials overwrite each other's files, so they have to run one after another.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <fstream>
#include <regex>

#include "content/check.h"
#include "content/notation/game_notation.h"
#include "content/pack_loading.h"
#include "content/tables/level_details.h"
#include "support/paths.h"
#include "support/temporary_folder.h"
#include "support/text_of.h"

// Whoever writes levels copies what the README and the comments of the content show. That stands in
// backticks, and in the README also in blocks of its own. Here all of it is loaded.

using namespace ravoz;
namespace fs = std::filesystem;

namespace {

const fs::path kContent = test::source() / "content";

// Ends inside level 1, so that lines with two blanks put behind it belong to that level. kRandom
// ends inside a random level in the same way.
const std::string kLevel =
    "world 1\n  ground playMeadow\n  walks meadowHop\n"
    "level 1: Try It\n  host Chip\n  says Go!\n";
const std::string kThree = "  grid 1-9 /3\n  grid 1-9 /3\n  grid 1-9 /3\n", kSix = kThree + kThree;
const std::string kRandom =
    "pool POOL\n" + kSix + kSix + "random 1: Try It\n  says Go!\n  level 1\n  games POOL 1-6\n";
// Lines in which an example may be a part, a setting or a value.
constexpr const char* kLines[]{"%",
                               "true% 4-20",
                               "count 1-5 /3 %",
                               "count 1-5 /3 %=1",
                               "next5 1-9 /3 %",
                               "memory num=num 1-9 /6 %",
                               "memory num=num 1-9 /6 matching.classic=%",
                               "slots a+b=c 5-10 %",
                               "slots shapes 1-4 /3 %",
                               "slots shapes 1-4 /3 puzzle.imageSet=%",
                               "slots digits 5-10 puzzle.imageSet=%",
                               "slots next 1-9 /4 puzzle.imageSet=%",
                               "slots order 1-9 /4 puzzle.imageSet=%"};

std::vector<std::string> matches(const std::string& text, const char* pattern) {
    const std::regex expression(pattern, std::regex::multiline);
    std::vector<std::string> found;
    for (std::sregex_iterator it(text.begin(), text.end(), expression), end; it != end; ++it)
        found.push_back((*it)[1]);
    return found;
}

std::vector<fs::path> filesOfContent() {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(kContent))
        if (entry.is_regular_file()) files.push_back(entry.path());
    return files;
}

std::vector<std::string> examplesIn(const fs::path& file) {
    std::string text = test::textOf(file);
    if (file.extension() != ".md") {
        std::string comments;
        // Comments are joined with nothing between, so an example that runs over two comment lines
        // is found as one; the blank behind the second # keeps its words apart.
        for (const std::string& comment : matches(text, "(?:^|[ \t])#(.*)$")) comments += comment;
        text = comments;
    }
    std::vector<std::string> examples = matches(text, "`([^`]+)`");
    for (std::string& example : examples)  // the game alone of `tools/play grade2 "basket 3-5"`
        if (example.starts_with("tools/play")) example = matches(example, "\"(.+)\"").front();
    return examples;
}

// "level 1: Warm Up!" with its lines, and so on.
std::vector<std::string> blocksIn(const fs::path& readme) {
    std::vector<std::string> blocks;
    for (const std::string& line : matches(test::textOf(readme), "^    (.+)$")) {
        // After the four blanks are cut, a line without further indentation begins a block, and
        // the indented ones below are added to it. The first line must therefore be such a
        // beginning, or back() would have no block.
        if (!line.starts_with(' ')) blocks.emplace_back();
        blocks.back() += line + '\n';
    }
    return blocks;
}

// A copy of the content, of which one pack at a time says something else.
class Trial {
public:
    Trial() {
        fs::copy(kContent, folder_.path(), fs::copy_options::recursive);
        for (const fs::path& file : filesOfContent())
            if (file.extension() == ".txt")
                for (const std::string& row : matches(test::textOf(file), "^[ \t]*([^ \t#\n].*)$"))
                    rows_.push_back(splitWords(row));
    }

    // Why no pack can have the block in the place of the one that begins alike, or "".
    std::string faultOf(const std::string& block) const {
        const std::string head = matches(block, "^([^ ]+(?: \\d+)?)").front();
        // Matches the head line and the lines below it that are empty or begin with a blank, thus
        // one whole block. The \b keeps "level 1" from matching "level 12".
        const std::regex alike("(^|\n)" + head + "\\b.*\n(( .*)?\n)*");
        std::string fault = "no pack has such a block";
        for (const PackId pack : kAllPacks) {
            const std::string levels = test::textOf(kContent / packFolder(pack) / "levels.txt"),
                              random = test::textOf(kContent / packFolder(pack) / "random.txt");
            const auto with = [&](const std::string& text) {
                return std::regex_replace(text, alike, "\n" + block + "\n",
                                          std::regex_constants::format_first_only);
            };
            // A pack without such a block is skipped. with() leaves a text unchanged where nothing
            // matches, so both files can go through it. If no pack accepts the block, the fault of
            // the last one tried is returned.
            if (!std::regex_search(levels + random, alike)) continue;
            fault = faultOf(pack, with(levels), with(random));
            if (fault.empty()) break;
        }
        return fault;
    }

    // What is written in the content is loaded with it. In an example "X" is any word.
    bool isWritten(const std::string& example) const {
        const auto isAny = [](const std::string& word) {
            return std::ranges::all_of(word,
                                       [](char c) { return (c >= 'A' && c <= 'Z') || c == '='; });
        };
        return std::ranges::any_of(rows_, [&](const std::vector<std::string>& row) {
            // The words of the example must stand next to each other in a row, in the same order:
            // "host X" is found in "host Chip".
            return !std::ranges::search(row, splitWords(example),
                                        [&](const auto& word, const auto& shown) {
                                            return word == shown || isAny(shown);
                                        })
                        .empty();
        });
    }

    // Whether some pack can have it as a line of a level or of a random level, or in one.
    bool loads(const std::string& example) const {
        const auto fill = [&](std::string line) {
            // For example, "+2" put into "slots a+b=c 5-10 %" gives the line "slots a+b=c 5-10
            // +2", indented by two blanks.
            return "  " + line.replace(line.find('%'), 1, example) + '\n';
        };
        return std::ranges::any_of(kAllPacks, [&](PackId pack) {
            return std::ranges::any_of(
                       kLines,
                       [&](const char* line) {
                           return faultOf(pack, kLevel + fill(line) + kThree, "").empty();
                       }) ||
                   faultOf(pack, kLevel + kSix, kRandom + fill("%")).empty();
        });
    }

    // Whether shared/games.txt can say by it which games a line is for.
    bool meansGames(const std::string& example) const {
        const fs::path looks = folder_.path() / "looks";
        fs::create_directories(looks / "shared");
        // The stream is a temporary, so the file is closed and complete before GameNotation reads
        // it.
        std::ofstream(looks / "shared/games.txt") << example << " cards.scale=1\n";
        Mistakes mistakes;
        const GameNotation notation(looks, PackId::Second, mistakes);
        return !mistakes.any();
    }

private:
    std::string faultOf(PackId pack, const std::string& levels, const std::string& random) const {
        // Static, because loads() calls this many times and these tables are the same for every
        // trial.
        static const LevelDetails details = loadLevelDetails(kContent);
        static const Characters hosts =
            loadCharacters(test::source() / "art/pictures/hosts/hosts.tsv");
        const fs::path folder = folder_.path() / packFolder(pack);
        std::ofstream(folder / "levels.txt") << levels;
        // A random.txt left by an earlier trial, or by the copy, would otherwise be loaded
        // together with the new levels.
        fs::remove(folder / "random.txt");
        if (!random.empty()) std::ofstream(folder / "random.txt") << random;
        try {
            Mistakes mistakes;
            checkPack(loadPack(folder_.path(), pack), details, hosts, mistakes);
            mistakes.throwIfAny();
            return "";
        } catch (const ContentError& error) {
            return error.mistakes().front();
        }
    }

    test::TemporaryFolder folder_;
    std::vector<std::vector<std::string>> rows_;
};

// "./run phone", "levels.txt".
fs::path fileOf(const std::string& example) {
    const std::string name = example.substr(0, example.find(' '));
    for (const fs::path& folder :
         {test::source(), kContent, kContent / "shared", kContent / "grade2"})
        if (fs::exists(folder / name)) return folder / name;
    return {};
}

// Also a name such as "largeCards", when it stands in a file that another example names.
bool isInProject(const std::string& example, const std::vector<std::string>& examples) {
    if (!fileOf(example).empty()) return true;
    // Only a word with a capital inside counts, since a plain one such as "meadow" could turn up
    // in a file by chance.
    return std::regex_match(example, std::regex("[a-z]+[A-Z]\\w+")) &&
           std::ranges::any_of(examples, [&](const std::string& other) {
               return test::textOf(fileOf(other)).contains(example);
           });
}

}  // namespace

TEST_CASE("what the README and the comments of the content show can be written like that") {
    const Trial trial;
    std::size_t found = 0;
    for (const fs::path& file : filesOfContent()) {
        const std::vector<std::string> examples = examplesIn(file);
        found += examples.size();
        for (const std::string& example : examples) {
            CAPTURE(file);
            CAPTURE(example);
            // The cheap lookups stand first; loads() may write and load fourteen trials for each
            // pack. doctest cannot take an || apart, hence the second parentheses.
            CHECK((trial.isWritten(example) || isInProject(example, examples) ||
                   (file.filename() == "games.txt" && trial.meansGames(example)) ||
                   trial.loads(example)));
        }
    }
    // Were a pattern to stop matching, the loop above would pass without checking anything.
    CHECK(found > 200);
    for (const std::string& block : blocksIn(kContent / "README.md")) {
        CAPTURE(block);
        CHECK(trial.faultOf(block) == "");
    }
    // Counterexamples: without them, a loads() that accepted everything would go unnoticed.
    for (const char* wrong : {"find#5-9", "wait", "games POOL any 0-12"}) {
        CAPTURE(wrong);
        CHECK_FALSE((trial.isWritten(wrong) || trial.loads(wrong)));
    }
}
