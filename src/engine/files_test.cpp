/*
 * Runs `Files` on temporary folders and looks at what is left after writes, failures and refused
 * names. Writes go on beside the caller, so a test calls `written` or lets the object end, and
 * both wait. To see the disk itself, a second `Files` is opened on the same folder, since the
 * first may answer with a text it only keeps in memory.
 */
#include "engine/files.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("a document is replaced whole, and the last one stays") {
    test::TemporaryFolder folder;
    const Files files(folder.path(), folder.path() / "player");
    CHECK_FALSE(files.readDocument("save.txt"));
    files.writeDocument("save.txt", "one");
    CHECK(files.written());
    // "one" is on the disk by now, so this write turns it into the backup. `setAside` below takes
    // only the document away.
    files.writeDocument("save.txt", "two");
    CHECK(files.written());
    CHECK(files.readDocument("save.txt") == "two");
    CHECK(files.readBackup("save.txt") == "one");
    files.setAside("save.txt");
    CHECK_FALSE(files.readDocument("save.txt"));
    CHECK(files.readBackup("save.txt") == "one");
}

TEST_CASE("a write that fails leaves the old document as it was") {
    test::TemporaryFolder folder;
    const Files files(folder.path(), folder.path());
    files.writeDocument("save.txt", "one");
    CHECK(files.written());
    std::filesystem::create_directory(folder.path() /
                                      "save.txt.new");  // nothing can be written here
    files.writeDocument("save.txt", "two");
    CHECK_FALSE(files.written());
    // `files` still keeps "two" and would answer with it; a fresh object sees the old file.
    CHECK(Files(folder.path(), folder.path()).readDocument("save.txt") == "one");
}

// The disk may be full for a while. What a child wins meanwhile used to be gone at the next look.
TEST_CASE("a text that cannot be written is remembered, and written as soon as there is room") {
    // In the first round the write of another document brings the kept text along; in the second
    // only the end of `files` can.
    for (const bool atTheEnd : {false, true}) {
        test::TemporaryFolder folder;
        const auto onDisk = [&](const char* name) {
            return Files(folder.path(), folder.path()).readDocument(name);
        };
        const std::filesystem::path obstacle = folder.path() / "levels.txt.new";
        {
            const Files files(folder.path(), folder.path());
            std::filesystem::create_directories(obstacle / "full");
            files.writeDocument("levels.txt", "won");
            CHECK_FALSE(files.written());
            CHECK(files.keepsUnwritten());
            CHECK(files.readDocument("levels.txt") == "won");
            CHECK_FALSE(onDisk("levels.txt"));
            std::filesystem::remove_all(obstacle);
            if (!atTheEnd) {
                files.writeDocument("settings.txt", "loud");
                CHECK(files.written());
                CHECK_FALSE(files.keepsUnwritten());
                CHECK(onDisk("levels.txt") == "won");
            }
        }
        CHECK(onDisk("levels.txt") == "won");
    }
}

TEST_CASE("documents reach the disk in their order, and before the game has ended") {
    test::TemporaryFolder folder;
    // Both rounds share one folder. The last text differs, or the first round's file could pass
    // for the second's.
    for (const bool readAtOnce : {true, false}) {
        const std::string last = readAtOnce ? "first game" : "second game";
        {
            const Files files(folder.path(), folder.path());
            files.writeDocument("save.txt", std::string(4 << 20, 'x'));  // takes a while
            // These queue up behind the long write; since `last` follows 20, the backup must end
            // as "20".
            for (int i = 1; i <= 20; ++i) files.writeDocument("save.txt", std::to_string(i));
            files.writeDocument("save.txt", last);
            if (readAtOnce) CHECK(files.readDocument("save.txt") == last);
        }
        const Files later(folder.path(), folder.path());
        CHECK(later.readDocument("save.txt") == last);
        CHECK(later.readBackup("save.txt") == "20");
    }
}

TEST_CASE("names cannot leave their folder") {
    test::TemporaryFolder folder;
    const Files files(folder.path() / "a", folder.path() / "b");
    // The third name goes down one folder and up two, so it leaves without beginning with dots.
    for (const char* name : {"../x", "/etc/passwd", "c/../../x", ""}) {
        CAPTURE(name);
        CHECK(files.document(name).empty());
        files.writeDocument(name, "x");
        CHECK_FALSE(files.written());
    }
}

TEST_CASE("a player without a folder leaves no files where the game was started") {
    // An empty folder joined with "save.txt" would be a relative path, which means the working
    // directory.
    const Files files(".", "");
    files.writeDocument("save.txt", "one");
    CHECK_FALSE(files.written());
    CHECK_FALSE(files.hasDocument("save.txt"));
}
