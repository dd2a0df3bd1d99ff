#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/device.h"
#include "engine/files.h"

namespace ravoz {

// Keeps the player's texts by name: as files in the documents folder or, on devices that keep
// none, in the cloud store. A text is never lost to a failed write or to a file that cannot be
// read: the last good copy is read in its place, and what cannot be read is set aside.
class PlayerStore {
public:
    // With a cloud store nothing is written to the documents folder.
    explicit PlayerStore(const Files& files, CloudStore* cloud = nullptr)
        : files_(files), cloud_(cloud) {}

    // Offers the stored text to `accept`, then the last good copy, until one is accepted.
    // False when there is none.
    bool read(std::string_view name, const std::function<bool(const std::string&)>& accept) const;
    // Does not wait for the disk. Where the text cannot be stored, what was stored before stands.
    void write(std::string_view name, const std::string& text) const;

private:
    const Files& files_;
    CloudStore* cloud_;
};

}  // namespace ravoz
