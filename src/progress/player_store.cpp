#include "progress/player_store.h"

namespace ravoz {

namespace {

constexpr std::string_view kFileEnding = ".txt";

// The cloud store knows a text by its file's name without the ending.
std::string cloudKey(std::string_view name) {
    if (name.ends_with(kFileEnding)) name.remove_suffix(kFileEnding.size());
    return std::string(name);
}

}  // namespace

bool PlayerStore::read(std::string_view name,
                       const std::function<bool(const std::string&)>& accept) const {
    if (cloud_) {
        const std::string key = cloudKey(name);
        const auto text = cloud_->read(key);
        if (!text) return false;
        if (accept(*text)) return true;
        cloud_->write(key + "Unreadable", *text);
        return false;
    }
    const auto newest = files_.readDocument(name);
    if (newest && accept(*newest)) return true;
    // Also when the file has vanished: it may have been lost between two runs.
    const auto lastGood = files_.readBackup(name);
    files_.setAside(name);
    return lastGood && accept(*lastGood);
}

void PlayerStore::write(std::string_view name, const std::string& text) const {
    if (cloud_)
        cloud_->write(cloudKey(name), text);
    else
        files_.writeDocument(name, text);
}

}  // namespace ravoz
