#include "content/notation/level_lines.h"

#include <algorithm>
#include <cctype>

#include "content/check.h"

namespace ravoz {

namespace {

// "trueOrFalse 7-12": one game after the other. "factsTo10 pairs": the first game is one of the
// first two, the second one of the next two, and so on. "surprise 1-6": another pool for each game.
bool chooseGames(RandomLevelEntry& level, const std::vector<std::string>& words) {
    if (words.size() != 2) return false;
    if (words[0] != "surprise") level.category = words[0];
    const int numGames = level.numGames();
    if (words[1] == "pairs") {
        for (int game = 1; game <= numGames; ++game)
            level.games.push_back({"", ChooseRandom::range(2 * game - 1, 2 * game)});
        level.chooseRandom = ChooseRandom::range(1, 2 * numGames);
        return true;
    }
    const std::string_view range = words[1];
    const auto dash = range.find('-');
    if (dash == std::string_view::npos) return false;
    const auto low = wholeNumber(range.substr(0, dash)), high = wholeNumber(range.substr(dash + 1));
    if (!low || !high || *high - *low + 1 != numGames) return false;
    for (int index = *low; index <= *high; ++index)
        level.games.push_back({"", ChooseRandom::range(index, index)});
    level.chooseRandom = ChooseRandom::range(*low, *high);
    return true;
}

}  // namespace

std::string voiceFor(std::string_view sentence) {
    std::string name;
    bool wordStarts = false;
    for (const unsigned char c : sentence) {
        if (std::isalnum(c)) {
            name += static_cast<char>(name.empty() ? std::tolower(c)
                                      : wordStarts ? std::toupper(c)
                                                   : c);
            wordStarts = false;
        } else if (c != '\'') {
            wordStarts = true;
        }
    }
    return name;
}

IntroTexts introTexts(std::string text) {
    const auto slash = text.find(" / ");
    if (slash == std::string::npos) return {text, "", 0};
    std::string second = text.substr(slash + 3);
    // The texts are placed by their middles, so a text of two lines stands lower.
    double spacing = 31;
    for (std::size_t at; (at = second.find(" / ")) != std::string::npos; spacing += 13)
        second.replace(at, 3, "\n");
    return {text.substr(0, slash), second, spacing};
}

std::optional<std::pair<int, std::string>> numberedTitle(const Line& line) {
    const std::string rest = line.rest();
    const auto colon = rest.find(": ");
    if (colon == std::string::npos) return {};
    const auto number = wholeNumber(std::string_view(rest).substr(0, colon));
    if (!number) return {};
    return std::pair{*number, rest.substr(colon + 2)};
}

void GameLines::read(const ContentFile& file, const Line& line, std::string_view owner,
                     std::vector<GameEntry>& games) const {
    std::vector<std::string> reasons;
    const std::vector<GameEntry> read = notation_.read(line.text, reasons);
    if (!read.empty()) reasons = mistakesOf(read.front(), pack_);
    const std::string place =
        file.place(line, std::string(owner) + "/game" + std::to_string(games.size() + 1));
    for (const std::string& reason : reasons) mistakes_.add(place, reason);
    games.insert(games.end(), read.begin(), read.end());
}

RandomLevelEntry readRandomLevel(const ContentFile& file, const Line& line, int number,
                                 Mistakes& mistakes, std::string* image) {
    RandomLevelEntry level;
    level.waypointSkip.assign(6, 1);
    if (const auto title = numberedTitle(line); title && title->first == number)
        level.text = title->second;
    else
        mistakes.add(file.place(line),
                     "expected \"" + line.first() + " " + std::to_string(number) + ": Its title\"");
    std::vector<std::string> games;
    for (const Line& part : line.inside) {
        const std::string word = part.first(), rest = part.rest();
        if (word == "level") {
            level.character = wholeNumber(rest).value_or(0);
        } else if (word == "says") {
            const IntroTexts texts = introTexts(rest);
            level.voID = voiceFor(rest);
            level.line1 = texts.first;
            level.line3 = texts.second;
            level.spacing = texts.spacing / 2;  // here it counts twice
        } else if (word == "shows") {
            level.showTime = std::chrono::milliseconds(wholeNumber(rest).value_or(0));
        } else if (word == "groups") {
            level.waypointSkip.clear();
            for (const std::string& group : splitWords(rest))
                level.waypointSkip.push_back(wholeNumber(group).value_or(0));
        } else if (word == "games") {
            games = splitWords(rest);
        } else if (word == "page" && image) {
            *image = rest;
        } else {
            mistakes.add(file.place(part), "a random level has no \"" + word + "\"");
        }
    }
    if (!chooseGames(level, games))
        mistakes.add(file.place(line),
                     "say its " + std::to_string(level.numGames()) +
                         " games, such as \"games POOL 1-6\" or \"games POOL pairs\"");
    return level;
}

void readPool(const ContentFile& file, const Line& line, const GameLines& games,
              RandomGamePools& pools, Mistakes& mistakes) {
    RandomGamePool& pool = pools[line.rest()];
    if (!pool.empty()) mistakes.add(file.place(line), "there are two pools of this name");
    for (const Line& game : line.inside) games.read(file, game, line.rest(), pool);
}

}  // namespace ravoz
