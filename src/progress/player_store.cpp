#include "progress/player_store.h"

#include <utility>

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
    bool accepted = false;
    for (const std::string& text : files_.readAside(name)) accepted |= accept(text);
    const auto newest = files_.readDocument(name);
    if (newest && accept(*newest)) return true;
    // Also when the file has vanished: it may have been lost between two runs.
    const auto lastGood = files_.readBackup(name);
    files_.setAside(name);
    return (lastGood && accept(*lastGood)) || accepted;
}

bool PlayerStore::isNew(std::string_view name) const {
    return cloud_ ? !cloud_->read(cloudKey(name)) : files_.isNew(name);
}

void PlayerStore::write(std::string_view name, std::string text, Files::Join join) const {
    if (!cloud_) return files_.writeDocument(name, std::move(text), std::move(join));
    const std::string key = cloudKey(name);
    const auto stored = join ? cloud_->read(key) : std::nullopt;
    cloud_->write(key, stored ? join(*stored, text) : text);
}

}  // namespace ravoz
