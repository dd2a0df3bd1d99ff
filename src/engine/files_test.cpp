#include "engine/files.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("a document is replaced whole, and the last one stays") {
    test::TemporaryFolder folder;
    const Files files(folder.path(), folder.path() / "player");
    CHECK_FALSE(files.readDocument("save.txt"));
    CHECK(files.writeDocument("save.txt", "one"));
    CHECK(files.writeDocument("save.txt", "two"));
    CHECK(files.readDocument("save.txt") == "two");
    CHECK(files.readBackup("save.txt") == "one");
    files.setAside("save.txt");
    CHECK_FALSE(files.readDocument("save.txt"));
    CHECK(files.readBackup("save.txt") == "one");
}

TEST_CASE("a write that fails leaves the old document as it was") {
    test::TemporaryFolder folder;
    const Files files(folder.path(), folder.path());
    CHECK(files.writeDocument("save.txt", "one"));
    std::filesystem::create_directory(folder.path() /
                                      "save.txt.new");  // nothing can be written here
    CHECK_FALSE(files.writeDocument("save.txt", "two"));
    CHECK(files.readDocument("save.txt") == "one");
}

TEST_CASE("names cannot leave their folder") {
    test::TemporaryFolder folder;
    const Files files(folder.path() / "a", folder.path() / "b");
    for (const char* name : {"../x", "/etc/passwd", "c/../../x", ""}) {
        CAPTURE(name);
        CHECK(files.document(name).empty());
        CHECK_FALSE(files.writeDocument(name, "x"));
    }
}
