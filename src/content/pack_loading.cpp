/*
 * Builds a PackContent from a pack's text files. loadPack lets LevelReader fill the levels and
 * their games first, then reads the random levels and pools if their file is there; loadHosts runs
 * the same reader without games. The reader keeps what the levels of a world have in common and
 * starts each row from a copy of it. Mistakes are collected in one list while reading goes on, and
 * thrown together at the end.
 */
#include "content/pack_loading.h"

#include <algorithm>

#include "content/check.h"
#include "content/notation/level_fields.h"
#include "content/notation/level_lines.h"

namespace ravoz {

namespace {

// Reads a pack's levels.txt: worlds, levels and the ring behind them. Without `games` it reads the
// hosts alone.
class LevelReader {
public:
    LevelReader(const ContentFile& file, GameLines* games, PackContent& pack, Mistakes& mistakes)
        : file_(file), games_(games), pack_(pack), mistakes_(mistakes) {
        // Holds from the first world on, since readWorld carries the music over.
        common_.music = "selectionOneMusic";
    }

    void read() {
        for (const Line& line : file_.lines()) {
            const std::string word = line.first();
            // Only a host of the ring has lines of its own.
            for (const Line& part : line.inside)
                if (word != "ring" || part.first() != "host") file_.endsHere(part, mistakes_);
            if (word == "world")
                readWorld(line);
            else if (word == "level" && behindRing_)
                mistakes_.add(file_.place(line), "the levels stand before the ring");
            else if (word == "level")
                readLevel(line);
            else if (word == "ring")
                readRing(line);
            else
                mistakes_.add(file_.place(line), "expected a world, a level or the ring");
        }
    }

private:
    void readWorld(const Line& line) {
        common_.world = wholeNumber(line.rest()).value_or(0);
        if (common_.world < 1 || common_.world > 3)
            mistakes_.add(file_.place(line), "the worlds are 1, 2 and 3");
        // Only the number and the music outlive the world before; its ground, introduction and
        // other settings are dropped. The places of the finds and the walk start at the world's
        // own line, in case no line gives them.
        common_ = {.world = common_.world, .music = common_.music};
        common_.written.finds = common_.written.walk = file_.place(line);
        walks_.clear();
        for (const Line& part : line.inside) {
            if (readSetting(part, common_)) continue;
            if (part.first() == "walks")
                walks_ = splitWords(part.rest());
            else
                mistakes_.add(file_.place(part), "a world has what its levels have in common");
        }
        if (common_.levelSetting.empty())
            mistakes_.add(file_.place(line), "a world needs its ground");
    }

    // A row as its world has it. The levels take the walks in turn.
    LevelEntry newRow() const {
        LevelEntry row = common_;
        // The turn goes by the levels of the whole pack, not of the world: with 5 walks, a world
        // that starts at level 13 begins with the third, as 12 % 5 is 2.
        if (!walks_.empty()) row.levelMoveStyle = walks_[pack_.levels.size() % walks_.size()];
        return row;
    }

    void notePlace(const Line& line, LevelEntry& row) const {
        const std::string word = line.first();
        if (word == "ground") row.written.ground = file_.place(line);
        if (word == "walk" || word == "walks") row.written.walk = file_.place(line);
        if (word == "collects") row.written.finds = file_.place(line);
    }

    // "host Pinkie", or "host Pinkie (PinkieV2)" for one with a figure of its own.
    void setHost(LevelEntry& row, const Line& line) const {
        const std::string text = line.rest();
        // "Pinkie (PinkieV2)" has 17 characters and open is 6, so the name is the first 6 and the
        // figure the 17 - 6 - 3 = 8 from position 8. Without brackets open is npos and both are
        // the whole text.
        const std::size_t open = text.ends_with(')') ? text.find(" (") : std::string::npos;
        row.selectScreenNameText = text.substr(0, open);
        row.selectScreenNameVO = voiceFor(row.selectScreenNameText);
        row.character =
            open == std::string::npos ? text : text.substr(open + 2, text.size() - open - 3);
        row.written.host = file_.place(line);
    }

    void setIntroduction(LevelEntry& row, const std::string& sentence) {
        IntroTexts texts = introTexts(sentence);
        row.levelIntroVO = voiceFor(sentence);
        row.levelIntroTextLine1 = std::move(texts.first);
        row.levelIntroTextLine2 = std::move(texts.second);
        row.levelIntroTextSpacing = texts.spacing;
    }

    // False when the line doesn't describe the level: then it is a game.
    bool readSetting(const Line& line, LevelEntry& row) {
        const std::string word = line.first(), rest = line.rest();
        // Noted before the word is tested: "walks" makes this return false, yet its place is kept
        // for the world.
        notePlace(line, row);
        if (word == "host")
            setHost(row, line);
        else if (word == "says")
            setIntroduction(row, rest);
        else if (word == "shows")
            row.levelIntroShowTime = showTimeFrom(rest);
        else if (word == "walk")
            row.levelMoveStyle = rest;
        else if (word == "ground")
            row.levelSetting = rest;
        else if (word == "collects")
            row.collectItems = rest;
        else if (word == "set")
            setFields(row, file_, line, mistakes_);
        else if (word == "mirrored")
            row.flipChar = true;
        else
            return false;
        return true;
    }

    void add(const Line& line, LevelEntry row) {
        if (row.character.empty()) mistakes_.add(file_.place(line), "has no host");
        // With no walk from the world or the level, the host's shown name is taken, not the
        // figure's: Pinkie, not PinkieV2.
        if (row.levelMoveStyle.empty()) row.levelMoveStyle = row.selectScreenNameText;
        // loadHosts passes no games, and then no introduction is asked for either.
        if (games_ && row.levelIntroTextLine1.empty())
            mistakes_.add(file_.place(line), "says nothing at its start");
        if (row.levelIntroShowTime.count() <= 0)
            mistakes_.add(file_.place(line), "say how many milliseconds it shows");
        pack_.levels.push_back(std::move(row));
    }

    void readLevel(const Line& line) {
        // A level with mistakes is added too, so the numbers of the ones behind it stay right.
        const int number = static_cast<int>(pack_.levels.size()) + 1;
        const std::string name = "level" + std::to_string(number);
        LevelEntry row = newRow();
        row.written.level = file_.place(line, name);
        if (const auto title = numberedTitle(line); title && title->first == number)
            row.selectScreenSubtitleText = title->second;
        else
            mistakes_.add(file_.place(line),
                          "expected \"level " + std::to_string(number) + ": Its title\"");
        std::vector<GameEntry> games;
        for (const Line& part : line.inside)
            if (!readSetting(part, row) && games_) games_->read(file_, part, name, games);
        // Host, introduction and walk may stand on any line of the level, so the row is checked
        // after all of them.
        add(line, std::move(row));
        // Grows with the fixed levels alone. The ring adds rows without games, and numRingHosts is
        // the difference of the two lists.
        if (games_) pack_.gameDetails.push_back(std::move(games));
    }

    // The hosts behind the last level. What they play, the random levels tell.
    void readRing(const Line& line) {
        LevelEntry common = common_;
        common.selectScreenSubtitleText = line.rest();
        // Hosts wait until the whole ring is read, so an introduction below them holds for them
        // too.
        std::vector<const Line*> hosts;
        behindRing_ = true;
        for (const Line& part : line.inside) {
            if (part.first() == "host")
                hosts.push_back(&part);
            else if (!readSetting(part, common))
                mistakes_.add(file_.place(part),
                              "the ring has hosts, and one introduction for all");
        }
        for (const Line* host : hosts) {
            LevelEntry row = common;
            // add makes the list longer, so each host gets the next walk in turn. Its own lines
            // are read afterwards and can replace it.
            row.levelMoveStyle = newRow().levelMoveStyle;
            setHost(row, *host);
            for (const Line& own : host->inside)
                if (own.first() == "host")
                    file_.misplaced(own, *host, mistakes_);
                else if (!readSetting(own, row))
                    mistakes_.add(file_.place(own), "a host of the ring has no games of its own");
            add(line, std::move(row));
        }
    }

    // Both callers pass a temporary ContentFile, which ends with the statement, so read() has to
    // run in the same one that makes the reader.
    const ContentFile& file_;
    GameLines* games_;
    PackContent& pack_;
    Mistakes& mistakes_;
    LevelEntry common_;  // what the next levels have in common
    std::vector<std::string> walks_;
    bool behindRing_ = false;
};

void readRandomLevels(const ContentFile& file, GameLines& games, PackContent& pack,
                      Mistakes& mistakes) {
    for (const Line& line : file.lines()) {
        const std::string word = line.first();
        if (word == "random") {
            const int number = static_cast<int>(pack.randomLevelDetails.size()) + 1;
            pack.randomLevelDetails.push_back(readRandomLevel(file, line, number, mistakes));
        } else if (word == "pool") {
            readPool(file, line, games, pack.randomGameDetails, mistakes);
        } else if (word == "surprises") {
            pack.randomLevelOptions = readSurprises(file, line, mistakes);
        } else {
            mistakes.add(file.place(line), "expected a random level, a pool or the surprises");
        }
    }
}

std::string levelsFile(PackId id) { return std::string(packFolder(id)) + "/levels.txt"; }

}  // namespace

PackContent loadPack(const std::filesystem::path& contentFolder, PackId id) {
    Mistakes mistakes;
    PackContent pack;
    pack.id = id;
    GameLines games(contentFolder, id, mistakes);
    // Levels come before pools with the same GameLines, so what it keeps from the first file, such
    // as its count of memory games, goes on into the second.
    LevelReader(ContentFile(contentFolder, levelsFile(id), mistakes, 2), &games, pack, mistakes)
        .read();
    const std::string random = std::string(packFolder(id)) + "/random.txt";
    if (hasContentFile(contentFolder / random))
        readRandomLevels(ContentFile(contentFolder, random, mistakes, 1), games, pack, mistakes);
    pack.miniGames = games.miniGames();
    // A pack with mistakes may have gaps, so it is checked as a whole only when its lines were
    // read without one.
    if (!mistakes.any()) checkPack(pack, mistakes);
    mistakes.throwIfAny();
    return pack;
}

std::vector<LevelEntry> loadHosts(const std::filesystem::path& contentFolder, PackId id) {
    Mistakes mistakes;
    PackContent pack;
    LevelReader(ContentFile(contentFolder, levelsFile(id), mistakes), nullptr, pack, mistakes)
        .read();
    mistakes.throwIfAny();
    // A member of a local isn't moved on return by itself; without the move the list would be
    // copied.
    return std::move(pack.levels);
}

}  // namespace ravoz
