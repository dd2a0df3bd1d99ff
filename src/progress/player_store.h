#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/device.h"
#include "engine/files.h"

namespace ravoz {

// Keeps the player's texts by name: as files in the documents folder or, on devices that keep
// none, in the cloud store.
//
// What can't be read now is not a new player. A file may be damaged, and the folder may be away for
// a while, on a stick or a server. So nothing is written over what has not been read: it is set
// aside, and read again as soon as that is possible; and who writes a text says how it joins one
// that has come back.
class PlayerStore {
public:
    // With a cloud store nothing is written to the documents folder.
    explicit PlayerStore(const Files& files, CloudStore* cloud = nullptr)
        : files_(files), cloud_(cloud) {}

    // Offers what was set aside and can be read after all, the oldest first; then the stored text
    // and, where `accept` cannot use that, the last good copy. False when it could use none.
    bool read(std::string_view name, const std::function<bool(const std::string&)>& accept) const;
    // Whether there has never been such a text, as far as can be seen now.
    bool isNew(std::string_view name) const;
    // Does not wait for the disk. Where the text cannot be stored, what was stored before stands,
    // and this is tried again.
    void write(std::string_view name, std::string text, Files::Join join = {}) const;

private:
    const Files& files_;
    CloudStore* cloud_;
};

}  // namespace ravoz
