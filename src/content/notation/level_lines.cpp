/*
 * Reads what content files say about levels, pools and their games. GameLines reads a game line
 * once per text, tries the game out and gives memory games their layouts in turn. readPool fills
 * pools through it, while readRandomLevel gathers the parts of a random level and only then
 * settles which games are drawn. Slips go to `mistakes` and reading goes on, so one run can report
 * several.
 */
#include "content/notation/level_lines.h"

#include <algorithm>
#include <cctype>
#include <ranges>

#include "content/check.h"
#include "content/notation/game_parts.h"
#include "content/notation/level_fields.h"
#include "content/pack_content.h"
#include "content/tables/shared_tables.h"
#include "content/trial.h"
#include "rules/matching/match_layout.h"
#include "rules/traits.h"

namespace ravoz {

namespace {

constexpr int kMostInGroup = 10, kLongestPool = 1000;
constexpr std::chrono::seconds kLongestShown{60};
constexpr std::string_view kCurlyApostrophe = "’";

// "groups 2 2 2": the host steps after every second game.
bool groupGames(RandomLevelEntry& level, const std::vector<std::string>& words) {
    std::vector<int> groups;
    // What is no number becomes 0 and is refused by the test for less than 1.
    for (const std::string& word : words) groups.push_back(wholeNumber(word).value_or(0));
    // The size is tested first, as min and max of an empty list are undefined.
    if (groups.size() < 2 || std::ranges::min(groups) < 1 ||
        std::ranges::max(groups) > kMostInGroup)
        return false;
    level.waypointSkip = std::move(groups);
    return true;
}

// "7-12", or "1,3,4".
std::optional<ChooseRandom> choiceFrom(std::string_view text) {
    // One "-" anywhere makes it a range: "1-3,5" is cut into "1" and "3,5", and the second is no
    // number, so it is refused.
    const bool isRange = text.contains('-');
    std::vector<int> numbers;
    for (const auto one : std::views::split(text, isRange ? '-' : ','))
        numbers.push_back(wholeNumber({one.begin(), one.end()}).value_or(0));
    if (numbers.empty() || std::ranges::min(numbers) < 1 ||
        std::ranges::max(numbers) > kLongestPool)
        return {};
    if (!isRange) return numbers;
    // "12-7" is refused rather than turned round.
    if (numbers.size() != 2 || numbers[0] > numbers[1]) return {};
    return numbersIn({numbers[0], numbers[1]});
}

// "trueOrFalse 7-12": one game after the other. "factsTo10 pairs": the first game is one of the
// first two, the second one of the next two, and so on. "factsTo10 any 1-12": each is any of them.
// "surprise 1-6": another pool for each game.
bool chooseGames(RandomLevelEntry& level, const std::vector<std::string>& words) {
    const bool any = words.size() == 3 && words[1] == "any";
    if (words.size() != 2 && !any) return false;
    // "surprise" is no pool's name here, so the category stays as it was.
    if (words[0] != "surprise") level.category = words[0];
    const int numGames = level.numGames();
    const bool pairs = !any && words[1] == "pairs";
    // With pairs, six games need the numbers 1 to 12, and game 3 is given 5 and 6.
    const auto choice = pairs ? numbersIn({1, 2 * numGames}) : choiceFrom(words.back());
    // One after the other needs exactly one number per game: "7-12" suits a level of six games,
    // "7-11" doesn't.
    if (!choice || (!any && !pairs && std::ssize(*choice) != numGames)) return false;
    level.chooseRandom = *choice;
    level.games.resize(std::size_t(numGames));
    // With "any" the games get no numbers of their own, and the level's choice alone holds.
    for (int game = 1; game <= numGames && !any; ++game)
        level.games[std::size_t(game) - 1].chooseRandom =
            pairs ? ChooseRandom{2 * game - 1, 2 * game}
                  : ChooseRandom{(*choice)[std::size_t(game) - 1]};
    return true;
}

// "game 3 factsTo10 15-18": this one is drawn from a pool and from numbers of its own.
bool chooseGame(RandomLevelEntry& level, const std::vector<std::string>& words) {
    if (words.size() != 4) return false;
    const int game = wholeNumber(words[1]).value_or(0);
    const auto choice = choiceFrom(words[3]);
    if (!choice || game < 1 || game > std::ssize(level.games)) return false;
    level.games[std::size_t(game) - 1] = {words[2], choice};
    return true;
}

// Whether a matching game's line says itself how its cards lie.
bool placesCards(std::string_view text) {
    return std::ranges::any_of(quotedWords(text), [](const std::string& word) {
        const auto field = assignment(word);
        return field && (field->first == "matching.layout" || field->first.starts_with("cards."));
    });
}

}  // namespace

// Makes one name of a sentence: "How many ducks?" becomes "howManyDucks". Apostrophes vanish
// without starting a word, so "Let's go" becomes "letsGo"; any other mark or blank makes the next
// letter a capital.
std::string voiceFor(std::string_view sentence) {
    std::string name;
    bool wordStarts = false;
    for (; !sentence.empty(); sentence.remove_prefix(1)) {
        const auto c = static_cast<unsigned char>(sentence.front());
        if (sentence.starts_with(kCurlyApostrophe)) {
            // Drops all but the last byte of the sign, which the loop then removes. Otherwise its
            // bytes would count as marks and "Let’s" would become "letS".
            sentence.remove_prefix(kCurlyApostrophe.size() - 1);
        } else if (std::isalnum(c)) {
            // The empty name is tested first, so the first letter is small even after an opening
            // mark.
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
    // "A / B / C" gives "A" and "B\nC" with a spacing of 31 + 13 = 44; each further break adds 13.
    for (std::size_t at; (at = second.find(" / ")) != std::string::npos; spacing += 13)
        second.replace(at, 3, "\n");
    return {text.substr(0, slash), second, spacing};
}

std::chrono::milliseconds showTimeFrom(std::string_view text) {
    // 0 stands for a text that is no number and for a time over the limit: 60000 passes, 60001
    // becomes 0. Callers take it as a mistake.
    const auto time = std::chrono::milliseconds(wholeNumber(text).value_or(0));
    return time <= kLongestShown ? time : std::chrono::milliseconds(0);
}

std::optional<std::pair<int, std::string>> numberedTitle(const Line& line) {
    const std::string rest = line.rest();
    // Only the first ": " divides, so a title may hold another.
    const auto colon = rest.find(": ");
    if (colon == std::string::npos) return {};
    const auto number = wholeNumber(std::string_view(rest).substr(0, colon));
    if (!number) return {};
    return std::pair{*number, rest.substr(colon + 2)};
}

GameLines::GameLines(const std::filesystem::path& contentFolder, PackId pack, Mistakes& mistakes)
    : notation_(contentFolder, pack, mistakes), pack_(pack), mistakes_(mistakes) {
    readImageSets(contentFolder, sets_, mistakes);
    miniGames_ = readMiniGameTables(contentFolder, packFolder(pack), mistakes);
    // `mistakes` is shared, so a slip told before this constructor ran also keeps games from being
    // tried out.
    tablesWhole_ = !mistakes.any();
}

const GameLines::Reading& GameLines::readingOf(const std::string& text) {
    // The same text is read and tried only once; later lines with it get the kept reading, reasons
    // included.
    const auto [known, isNew] = readings_.try_emplace(text);
    Reading& reading = known->second;
    if (!isNew) return reading;
    reading.games = notation_.read(text, reading.reasons);
    if (reading.games.empty()) {  // they count all the same, so that others keep their numbers
        std::vector<std::string> told;
        // Takes the line apart again just to learn of "twice". Its reasons are dropped, as
        // `reading` already has them.
        reading.games.resize(takeApart(text, told).twice ? 2 : 1);
        return reading;
    }
    const GameEntry& game = reading.games.front();
    // Only cards that lie face down take turns, and only when the line doesn't place them itself.
    reading.takesTurns = game.matching && !game.matching->faceUp && !placesCards(text);
    if (tablesWhole_)
        if (const auto tried = tryOut(game, pack_, sets_, miniGames_); !tried)
            reading.reasons.push_back(tried.error().why);
    return reading;
}

int GameLines::nextLayout(int cards) {
    const std::vector<int> layouts = matchLayoutsOf(cards);
    // Each number of cards has its own count, and the remainder starts over after the last layout.
    // A new memory game therefore shifts the layouts of later ones with as many cards. There must
    // be at least one layout, or the remainder is undefined.
    return layouts[memoryGames_[cards]++ % layouts.size()];
}

void GameLines::read(const ContentFile& file, const Line& line, std::string_view owner,
                     std::vector<GameEntry>& games) {
    const Reading& reading = readingOf(line.text);
    // Numbers the game by those already in the list, so this has to come before they are added.
    const std::string place =
        file.place(line, std::string(owner) + "/game" + std::to_string(games.size() + 1));
    for (const std::string& reason : reading.reasons) mistakes_.add(place, reason);
    // Works on copies, so the layout given here doesn't get into the kept reading, and the two
    // games of a "twice" line can lie differently.
    for (GameEntry game : reading.games) {
        if (reading.takesTurns)
            layMatchCards(game, nextLayout(matchCardCount(game.matching->layout)),
                          packTraits(pack_).cards);
        games.push_back(std::move(game));
    }
}

RandomLevelEntry readRandomLevel(const ContentFile& file, const Line& line, int number,
                                 Mistakes& mistakes, std::string* image) {
    RandomLevelEntry level;
    // Six groups of one game each, unless a "groups" line replaces them.
    level.waypointSkip.assign(6, 1);
    // Both places start at the level's own line, so a level without a "games" line still has
    // somewhere to report it.
    level.written = {file.place(line), file.place(line)};
    if (const auto title = numberedTitle(line); title && title->first == number)
        level.text = title->second;
    else
        mistakes.add(file.place(line),
                     "expected \"" + line.first() + " " + std::to_string(number) + ": Its title\"");
    std::vector<std::string> games;
    std::vector<const Line*> ownGames;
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
            level.showTime = showTimeFrom(rest);
            if (level.showTime->count() == 0)
                mistakes.add(file.place(part), "say how many milliseconds it shows");
        } else if (word == "groups") {
            if (!groupGames(level, splitWords(rest)))
                mistakes.add(file.place(part), "say two or more groups of 1 to " +
                                                   std::to_string(kMostInGroup) + " games");
        } else if (word == "games") {
            games = splitWords(rest);
            level.written.games = file.place(part);
        } else if (word == "game") {
            // Kept until the end, because these replace entries that chooseGames makes; so a
            // "game" line may stand before "games".
            ownGames.push_back(&part);
        } else if (word == "set") {
            setFields(level, file, part, mistakes);
        } else if (word == "page" && image) {
            *image = rest;
        } else {
            mistakes.add(file.place(part), "a random level has no \"" + word + "\"");
        }
    }
    // Without a "games" line the list is empty, which chooseGames refuses as well.
    if (!chooseGames(level, games))
        mistakes.add(level.written.games,
                     "say its " + std::to_string(level.numGames()) +
                         " games, such as \"games POOL 1-6\" or \"games POOL pairs\"");
    for (const Line* own : ownGames)
        if (!chooseGame(level, own->words()))
            mistakes.add(file.place(*own), "say which game is drawn from what: game 3 POOL 7-9");
    return level;
}

void readPool(const ContentFile& file, const Line& line, GameLines& games, RandomGamePools& pools,
              Mistakes& mistakes) {
    RandomGamePool& pool = pools[line.rest()];
    // Told but not stopped: the games of the second pool are added to the first.
    if (!pool.empty()) mistakes.add(file.place(line), "there are two pools of this name");
    for (const Line& game : line.inside) {
        games.read(file, game, line.rest(), pool);
        // back() relies on GameLines::read adding at least one game, which it does even for a line
        // that cannot be read.
        if (!canBeDrawn(pool.back()))
            mistakes.add(file.place(game, line.rest()), "such a game cannot be drawn");
    }
}

std::vector<std::string> readSurprises(const ContentFile& file, const Line& line,
                                       Mistakes& mistakes) {
    std::vector<std::string> names = file.entries(line, mistakes);
    for (const std::string& name : names)
        if (std::ranges::none_of(file.lines(), [&](const Line& other) {
                return other.first() == "pool" && other.rest() == name;
            }))
            mistakes.add(file.place(line), "there is no pool \"" + name + "\"");
    return names;
}

}  // namespace ravoz
