#include "engine/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace ravoz {

// A browser that the game opens must not inherit the lock.
FolderLock::FolderLock(const std::filesystem::path& folder)
    : folder_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)),
      heldByAnother_(folder_ >= 0 && ::flock(folder_, LOCK_EX | LOCK_NB) != 0 &&
                     errno == EWOULDBLOCK) {}

FolderLock::~FolderLock() {
    if (folder_ >= 0) ::close(folder_);
}

}  // namespace ravoz
