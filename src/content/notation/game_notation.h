#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "content/content_file.h"
#include "rules/game_entry.h"
#include "rules/pack_id.h"

namespace ravoz {

// Reads games from their short notation, such as "a+b=? 5-12 /4" or "memory sum=num 4-15 /6", which
// content/README.md explains. What a line doesn't say comes from content/shared/games.txt, the one
// table of how games look.
class GameNotation {
public:
    GameNotation(const std::filesystem::path& contentFolder, PackId pack, Mistakes& mistakes);

    // Usually one game; two for a line that says "twice". What is wrong with it goes into
    // `reasons`.
    std::vector<GameEntry> read(std::string_view text, std::vector<std::string>& reasons) const;

private:
    struct Look {
        std::vector<std::vector<std::string>> fits;  // a game must have one word of each
        std::vector<std::pair<std::string, std::string>> fields;
    };

    PackId pack_;
    std::vector<Look> looks_;
};

}  // namespace ravoz
