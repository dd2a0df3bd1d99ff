#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace sounds {

// The lines of a recipe file: fields between tabs, without empty lines and "#" comments.
struct Row {
    int line = 0;
    std::vector<std::string> fields;
    // Fields at the end of a line may be left out.
    std::string at(std::size_t i) const { return i < fields.size() ? fields[i] : std::string(); }
};

std::vector<Row> readTable(const std::filesystem::path& file);

// The bytes of a file that a recipe names.
std::string contents(const std::filesystem::path& file);

// FNV-1a: whether something has changed.
std::uint64_t hash(std::string_view text, std::uint64_t h = 0xcbf29ce484222325);

// "art/sounds/voices.tsv:12: ..." as an exception.
[[noreturn]] void complain(const std::filesystem::path& file, int line, const std::string& what);

}  // namespace sounds
