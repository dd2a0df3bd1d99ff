/*
 * Counts the games that move a level's host, and turns packs into folder names and back.
 */
#include "content/pack_content.h"

#include <algorithm>

namespace ravoz {

int PackContent::numWaypoints(int level) const {
    return static_cast<int>(std::ranges::count_if(gamesOf(level), &GameEntry::nextWaypoint));
}

std::string_view packFolder(PackId id) {
    switch (id) {
        case PackId::Starter: return "starter";
        case PackId::PreK: return "prek";
        case PackId::Kindergarten: return "kindergarten";
        case PackId::First: return "grade1";
        case PackId::Second: return "grade2";
    }
    return "";
}

// Compares the folder with what packFolder gives for each known pack, so the names are kept in one
// place; another folder gives nothing.
std::optional<PackId> packOfFolder(std::string_view folder) {
    const auto found = std::ranges::find(kAllPacks, folder, packFolder);
    return found == kAllPacks.end() ? std::nullopt : std::optional(*found);
}

}  // namespace ravoz
