/*
 * Reads recipe files into rows that remember their line number, which complain can put in front of
 * a message. An unreadable table throws, while contents gives an empty string for a file that it
 * cannot open.
 */
#include "table.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace sounds {

std::vector<Row> readTable(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::vector<Row> rows;
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        ++number;
        if (line.empty() || line.front() == '#') continue;
        Row row{number, {}};
        for (std::size_t from = 0;;) {
            const std::size_t tab = line.find('\t', from);
            // Without a further tab the length is huge and substr stops at the end of the line.
            // "a" and a tab give two fields, the second empty.
            row.fields.push_back(line.substr(from, tab - from));
            if (tab == std::string::npos) break;
            from = tab + 1;
        }
        rows.push_back(row);
    }
    return rows;
}

std::string contents(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

std::uint64_t hash(std::string_view text, std::uint64_t h) {
    // The cast gives bytes above 127 the same hash whether char is signed or not.
    for (const char c : text) h = (h ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    return h;
}

void complain(const std::filesystem::path& file, int line, const std::string& what) {
    throw std::runtime_error(file.string() + ":" + std::to_string(line) + ": " + what);
}

}  // namespace sounds
