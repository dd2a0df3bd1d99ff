#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace ravoz {

// The two folders that the game knows: what it ships with, and what it keeps for the player.
// Names are plain relative paths; one that would leave its folder is refused.
class Files {
public:
    Files(std::filesystem::path resources, std::filesystem::path documents);

    std::optional<std::string> readResource(std::string_view name) const;
    std::optional<std::string> readDocument(std::string_view name) const;

    // Writes the whole text to a new file and puts it in the place of the old one, which stays as
    // the last good copy (`readBackup`). False when anything failed; the old file then stands.
    bool writeDocument(std::string_view name, std::string_view text) const;
    std::optional<std::string> readBackup(std::string_view name) const;
    // Keeps a file that cannot be used under another name, so that nothing overwrites it.
    void setAside(std::string_view name) const;
    bool hasDocument(std::string_view name) const;

    std::filesystem::path resource(std::string_view name) const;
    std::filesystem::path document(std::string_view name) const;

private:
    std::filesystem::path resources_, documents_;
};

}  // namespace ravoz
