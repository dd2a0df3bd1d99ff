/*
 * Locks one folder several times within a single process, which works because `flock` belongs to
 * the opened file and each `FolderLock` opens its own.
 */
#include "engine/folder_lock.h"

#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;

TEST_CASE("one game at a time has the player's folder") {
    const test::TemporaryFolder folder;
    {
        const FolderLock first(folder.path());
        CHECK_FALSE(first.heldByAnother());
        CHECK(FolderLock(folder.path()).heldByAnother());
        CHECK(FolderLock(folder.path()).heldByAnother());  // the second one's end frees nothing
    }
    // The file is still there, but closing it has ended the lock.
    CHECK_FALSE(FolderLock(folder.path()).heldByAnother());
    CHECK_FALSE(FolderLock(folder.path() / "not there").heldByAnother());
    const FolderLock nowhere("");
    CHECK_FALSE(FolderLock("").heldByAnother());
}
