#pragma once

#include <filesystem>

namespace ravoz {

// Keeps a second copy of the game out of the player's folder, where the two would write over each
// other's progress. The lock is on a file that is open for writing, as network folders want it, and
// ends with the program however that ends; the file itself stays. No folder, or one that
// cannot be locked, keeps nobody out.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool heldByAnother() const { return heldByAnother_; }

private:
    int file_;
    bool heldByAnother_;
};

}  // namespace ravoz
