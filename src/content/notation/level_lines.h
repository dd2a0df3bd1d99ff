#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "content/content_file.h"
#include "content/notation/game_notation.h"
#include "content/random_level.h"
#include "content/tables/mini_game_tables.h"
#include "rules/image_sets.h"

namespace ravoz {

// What the files of levels, of random levels and of the calendar have in common.

// The name of the voice that speaks a sentence: its words run together. "What's next?" is spoken by
// "whatsNext".
std::string voiceFor(std::string_view sentence);

// The two texts of an introduction, written "First text / second text / its next line".
struct IntroTexts {
    std::string first, second;
    double spacing = 0;  // from the first text to the second
};
IntroTexts introTexts(std::string text);

// "2400" milliseconds for an introduction. 0 when that is no time for it.
std::chrono::milliseconds showTimeFrom(std::string_view text);

// "level 12: Party Time" is 12 and its title. Nothing when the line has another form.
std::optional<std::pair<int, std::string>> numberedTitle(const Line& line);

// Reads games, one or two a line, and tells what is wrong with them.
class GameLines {
public:
    GameLines(const std::filesystem::path& contentFolder, PackId pack, Mistakes& mistakes);

    // `owner` is what the games belong to, such as "level12".
    void read(const ContentFile& file, const Line& line, std::string_view owner,
              std::vector<GameEntry>& games);
    const MiniGameTables& miniGames() const { return miniGames_; }

private:
    struct Reading {
        std::vector<GameEntry> games;
        std::vector<std::string> reasons;
        bool takesTurns = false;  // a memory game that names no layout
    };
    const Reading& readingOf(const std::string& text);
    int nextLayout(int cards);

    GameNotation notation_;
    PackId pack_;
    Mistakes& mistakes_;
    ImageSets sets_;
    MiniGameTables miniGames_;
    bool tablesWhole_ = false;                 // else nothing can be dealt from them
    std::map<std::string, Reading> readings_;  // many lines come more than once
    std::map<int, std::size_t> memoryGames_;   // so far, by their number of cards
};

// "random 3: What Comes Next?" and the lines below it. `image` takes the picture of a calendar
// page.
RandomLevelEntry readRandomLevel(const ContentFile& file, const Line& line, int number,
                                 Mistakes& mistakes, std::string* image = nullptr);

// "pool trueOrFalse" and its games.
void readPool(const ContentFile& file, const Line& line, GameLines& games, RandomGamePools& pools,
              Mistakes& mistakes);

// "surprises" and the names of its pools, which may stand anywhere in the file.
std::vector<std::string> readSurprises(const ContentFile& file, const Line& line,
                                       Mistakes& mistakes);

}  // namespace ravoz
