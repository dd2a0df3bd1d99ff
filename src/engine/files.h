#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ravoz {

// The two folders that the game knows: what it ships with, and what it keeps for the player.
// Names are plain relative paths; one that would leave its folder is refused.
class Files {
public:
    // Puts a new text together with what stands on the disk. It runs beside the game.
    using Join = std::function<std::string(const std::string& stored, const std::string& fresh)>;

    Files(std::filesystem::path resources, std::filesystem::path documents);

    std::optional<std::string> readResource(std::string_view name) const;
    bool hasResource(std::string_view name) const;
    std::optional<std::string> readDocument(std::string_view name) const;

    // Writes the whole text to a new file and puts it in the place of the old one, which stays as
    // the last good copy (`readBackup`). A disk may take longer than a frame, so that is done
    // beside the game, one document after the other. Whatever is asked about a document waits for
    // it, and so does the end of this object.
    //
    // With `join` a text that has come to the disk unseen is not lost: the player's folder may have
    // been away, on a stick or a server. What stands there and can't be read now is set aside.
    //
    // Where the disk is full or may not be written to, the old file stands, and the new text is
    // kept here: it is what `readDocument` answers, and every later write tries it again, as do
    // `writeAgain` and the end.
    void writeDocument(std::string_view name, std::string text, Join join = {}) const;
    // Tries what could not be written, unless a write is still at work. Does not wait.
    void writeAgain() const;
    // Waits until all is on the disk. False when the last write failed.
    bool written() const;
    // Some text is not on the disk, and the last try to bring it there failed. Does not wait.
    bool keepsUnwritten() const;
    std::optional<std::string> readBackup(std::string_view name) const;
    // Keeps a file that cannot be used under another name, so that nothing overwrites it.
    void setAside(std::string_view name) const;
    // What has been set aside and can be read, the oldest first.
    std::vector<std::string> readAside(std::string_view name) const;
    bool hasDocument(std::string_view name) const;
    // Whether there has never been such a document. Where the folder is away, or can't be looked
    // into, nobody knows.
    bool isNew(std::string_view name) const;

    std::filesystem::path resource(std::string_view name) const;
    std::filesystem::path document(std::string_view name) const;

private:
    std::filesystem::path writtenDocument(std::string_view name) const;
    std::filesystem::path resources_, documents_;
    struct Writer;
    std::shared_ptr<Writer> writer_;
};

}  // namespace ravoz
