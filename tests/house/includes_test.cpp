/*
 * Checks the includes between the folders of src against the table in its README. The table is
 * read first, each folder's permissions are then followed through the folders it names, and each
 * quoted include of a header or source file is looked up in the result.
 */
#include "support/paths.h"

#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <string>

namespace fs = std::filesystem;

namespace {

using Folders = std::set<std::string>;

// The table in src/README.md: each folder with the folders that it may include.
std::map<std::string, Folders> readTable() {
    std::map<std::string, Folders> table;
    std::ifstream readme(ravoz::test::source() / "src" / "README.md");
    const std::regex row(R"(\| `(\w+)` \|.*\| ([^|]*) \|)"), name("`(\\w+)`");
    for (std::string line; std::getline(readme, line);) {
        std::smatch match;
        if (!std::regex_match(line, match, row)) continue;
        // A copy with a name, because the iterator below points into it and needs it to live on.
        const std::string allowed = match[2];
        // Makes the entry even if the last cell names no folder, since withTheirs looks up every
        // folder with at(), which throws for an unknown one.
        Folders& folders = table[match[1]];
        for (std::sregex_iterator it(allowed.begin(), allowed.end(), name), end; it != end; ++it)
            folders.insert((*it)[1]);
    }
    return table;
}

// Permissions pass on: if a allows b and b allows c, then a gets a, b and c. The table must not
// run in a circle, or this would not end.
Folders withTheirs(const std::map<std::string, Folders>& table, const std::string& folder) {
    Folders all{folder};
    for (const std::string& next : table.at(folder)) all.merge(withTheirs(table, next));
    return all;
}

}  // namespace

TEST_CASE("a folder includes only what src/README.md allows it") {
    const auto table = readTable();
    // Stops here if the README is not found or its rows no longer fit the pattern.
    REQUIRE(table.size() > 5);
    const std::regex include(R"re(\s*#include "(\w+)/.*)re");
    for (const auto& entry : fs::recursive_directory_iterator(ravoz::test::source() / "src")) {
        const std::string ending = entry.path().extension();
        if (ending != ".h" && ending != ".cpp") continue;
        const std::string file = fs::relative(entry.path(), ravoz::test::source() / "src");
        const std::string folder = file.substr(0, file.find('/'));
        // Without a slash, find gives npos and substr the whole name, so a file directly in src is
        // its own folder.
        if (folder == file) continue;  // main.cpp may include all
        CAPTURE(file);
        REQUIRE(table.contains(folder));
        const Folders allowed = withTheirs(table, folder);
        const bool isTest = file.ends_with("_test.cpp");
        std::ifstream in(entry.path());
        for (std::string line; std::getline(in, line);) {
            std::smatch match;
            if (!std::regex_match(line, match, include)) continue;
            const std::string other = match[1];
            if (isTest && (other == "support" || other == "content")) continue;
            CAPTURE(line);
            CHECK(allowed.contains(other));
        }
    }
}
