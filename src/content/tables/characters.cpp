/*
 * Reads a tab-separated table of hosts into a map by name. The first line that is neither empty
 * nor a remark names the columns, and later rows are read through those names, so the order of
 * columns is free. A row with faces gives a second entry. Mistakes in rows are gathered and thrown
 * together at the end, while a file that does not open is reported at once.
 */
#include "content/tables/characters.h"

#include "content/content_error.h"
#include "rules/words.h"

#include <fstream>
#include <sstream>
#include <vector>

namespace ravoz {

namespace {

constexpr double kMapWidth = 308, kMapHeight = 254, kMapRise = -20;

// Keeps empty fields between tabs but yields none after a final tab, so a row can come out shorter
// than the header.
std::vector<std::string> split(const std::string& line) {
    std::vector<std::string> fields;
    std::istringstream in(line);
    for (std::string field; std::getline(in, field, '\t');) fields.push_back(field);
    return fields;
}

// Stops at the first text that is not a number: "-" gives an empty list, which the caller's count
// check then reports.
std::vector<double> numbers(const std::string& text) {
    std::istringstream in(text);
    std::vector<double> values;
    for (double value = 0; in >> value;) values.push_back(value);
    return values;
}

}  // namespace

Characters loadCharacters(const std::filesystem::path& table) {
    std::ifstream file(table);
    if (!file) throw ContentError({table.filename().string() + ": cannot be read"});
    std::map<std::string, std::size_t> column;
    std::vector<std::string> mistakes;
    Characters characters;
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line.starts_with('#')) continue;
        const std::vector<std::string> fields = split(line);
        if (column.empty()) {
            for (std::size_t i = 0; i < fields.size(); ++i) column[fields[i]] = i;
            continue;
        }
        const auto field = [&](const char* name) -> std::string {
            const auto it = column.find(name);
            // A missing column and a row that ends too early both read as "-", the table's word
            // for nothing.
            return it == column.end() || it->second >= fields.size() ? "-" : fields[it->second];
        };
        const auto lids = numbers(field("lids")), letters = numbers(field("letters")),
                   size = numbers(field("size"));
        if (lids.size() != 4 || letters.size() != 2 || size.size() != 2) {
            mistakes.push_back(table.filename().string() + ": " + field("key") +
                               ": needs 4 numbers of lids, 2 of letters and 2 of size");
            // The code below indexes these lists, so the row must not go on.
            continue;
        }
        CharacterEntry host;
        host.character = {"Images/UI/selection" + field("map") + ".png", kMapWidth, kMapHeight, 0,
                          kMapRise};
        host.eyelids = {"eyelids" + field("map"), lids[0], lids[1], lids[2], lids[3]};
        host.zOffset = {letters[0], letters[1]};
        host.icon.image = "worldIcon" + field("path");
        host.icon.width = size[0];
        host.icon.height = size[1];
        host.icon.shadowOffsetY = size[1] / 2 - 2;  // under its feet
        // Of two rows with the same name the first is kept.
        characters.emplace(field("name"), host);
        // The same host with a face that moves, for the paths of the youngest and for the chooser.
        if (const std::string faces = field("faces"); faces != "-") {
            // The map already holds its own copy of `host`, so these changes reach only the "V2"
            // entry.
            host.icon.image = "worldIcon" + faces;
            host.hasFaces = true;
            if (field("glad") != "-") host.correctSound = field("glad");
            const auto landsIn = fromWord<Landing>(field("lands"));
            const auto gait = fromWord<Gait>(field("gait"));
            if (!landsIn || !gait)
                mistakes.push_back(table.filename().string() + ": " + field("key") +
                                   ": lands or walks in a way that is not known");
            // The fallback only lets later rows be checked; the noted mistake makes the function
            // throw in the end.
            host.landsIn = landsIn.value_or(Landing::dust);
            host.gait = gait.value_or(Gait::plain);
            characters.emplace(field("name") + "V2", host);
        }
    }
    // The loop ends on a read error as it does at the end of the file; only `bad()` tells them
    // apart.
    if (file.bad()) mistakes.push_back(table.filename().string() + ": cannot be read");
    if (!mistakes.empty()) throw ContentError(mistakes);
    return characters;
}

}  // namespace ravoz
