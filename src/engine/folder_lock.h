#pragma once

#include <filesystem>

namespace ravoz {

// Keeps a second copy of the game out of the player's folder, where the two would write over each
// other's progress. The system holds the lock and no file does, so it ends with the program however
// that ends. A folder that cannot be locked keeps nobody out.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool heldByAnother() const { return heldByAnother_; }

private:
    int folder_;
    bool heldByAnother_;
};

}  // namespace ravoz
