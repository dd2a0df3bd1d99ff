/*
 * Checks that levels, pools and scenery fit together, and adds a sentence to `mistakes` for what
 * doesn't; the content itself stays as it is, and throwing is left to the caller. One `checkPack`
 * looks at the games: the fixed levels, the draws of the random ones and the length of the paths.
 * The other holds each row against the hosts, grounds and walks that it names. `checkDraws` gets
 * its pools and surprises passed in, so that the calendar's challenges can use it too.
 */
#include "content/check.h"

#include <algorithm>
#include <map>
#include <string_view>
#include <utility>

namespace ravoz {

namespace {

bool isSort(const GameEntry& game) {
    return game.questions && game.questions->kind == QuestionKind::HowManyAre;
}

// A wrong answer lengthens these games by a turn, so they can neither end a level nor be drawn.
bool isFind(const GameEntry& game) { return game.gameType == GameType::touchTheNumber; }

// Games pair up as 1 and 2, 3 and 4. Sorting in games 2 and 3 is told twice, at game1 and game3,
// since it fills neither pair; in a last game without a partner it is told as well.
void checkLevel(const PackContent& pack, int number, Mistakes& mistakes) {
    const std::vector<GameEntry>& games = pack.gamesOf(number);
    const std::string& place = pack.level(number).written.level;
    // Leaves at once, since the checks below look at the last game and need one to exist.
    if (pack.numWaypoints(number) < 2)
        return mistakes.add(place, "needs two games that move the host");
    if (!games.back().nextWaypoint)
        mistakes.add(place, "ends before its last game, which doesn't move the host");
    if (isFind(games.back())) mistakes.add(place, "cannot end with a number to find");
    // Two such games share one board; the first has an odd number.
    for (std::size_t i = 0; i < games.size(); i += 2)
        if (isSort(games[i]) != (i + 1 < games.size() && isSort(games[i + 1])))
            mistakes.add(place + "/game" + std::to_string(i + 1),
                         "sorting takes two games, the first with an odd number");
}

// All paths of a pack are equally long. The length that most of its levels have is the meant one.
void checkSteps(const PackContent& pack, Mistakes& mistakes) {
    std::vector<std::pair<std::string_view, int>> levels;
    for (int number = 1; number <= pack.numFixedLevels(); ++number)
        levels.emplace_back(pack.level(number).written.level, pack.numWaypoints(number));
    for (const RandomLevelEntry& level : pack.randomLevelDetails)
        levels.emplace_back(level.written.level, level.numWaypoints());
    // Paths of 5, 6, 6 and 5 steps make 6 the usual length, since a tie keeps the one that reached
    // the count first. The two levels with 5 are then told.
    std::map<int, int> often;
    int usual = 0;
    for (const auto& [place, steps] : levels)
        if (++often[steps] > often[usual]) usual = steps;
    for (const auto& [place, steps] : levels)
        if (steps != usual)
            mistakes.add(place, "the host takes " + std::to_string(steps) + " steps here, but " +
                                    std::to_string(usual) + " in the other levels");
}

}  // namespace

// Sorting is left out because it needs a partner beside it on the same board.
bool canBeDrawn(const GameEntry& game) { return !isFind(game) && !isSort(game); }

void checkDraws(const RandomLevelEntry& level, const RandomGamePools& pools,
                const std::vector<std::string>& surprises, Mistakes& mistakes) {
    const std::string& place = level.written.games;
    for (int game = 1; game <= level.numGames(); ++game) {
        const std::vector<std::string> names = level.poolsOf(game, surprises);
        // Without names the loop below does nothing, so this is the only mistake told for the
        // game.
        if (names.empty()) mistakes.add(place, "there are no surprises to draw from");
        // The highest number stands for the others: a pool's games are counted from 1, so one that
        // has it has them all. A highest of 5 fails in a pool of 4. `choiceOf` must not be empty,
        // as `max` needs a value.
        const int highest = std::ranges::max(level.choiceOf(game));
        for (const std::string& name : names) {
            const auto pool = pools.find(name);
            if (pool == pools.end())
                mistakes.add(place, "there is no pool \"" + name + "\"");
            else if (highest > std::ssize(pool->second))
                mistakes.add(place, "\"" + name + "\" has no game " + std::to_string(highest));
        }
    }
}

void checkPack(const PackContent& pack, Mistakes& mistakes) {
    const std::string file = std::string(packFolder(pack.id)) + "/levels.txt";
    if (pack.numFixedLevels() == 0) return mistakes.add(file, "has no levels");
    if (pack.numFixedLevels() > 99) mistakes.add(file, "has more than 99 levels");
    if (pack.numRingHosts() > 0 && pack.randomLevelDetails.empty())
        mistakes.add(file, "has a ring, but there are no random levels");
    for (int level = 1; level <= pack.numFixedLevels(); ++level) checkLevel(pack, level, mistakes);
    for (const RandomLevelEntry& level : pack.randomLevelDetails) {
        // A random level borrows one of the fixed levels; the rows after them don't count.
        if (level.character < 1 || level.character > pack.numFixedLevels())
            mistakes.add(level.written.level,
                         "there is no level " + std::to_string(level.character));
        checkDraws(level, pack.randomGameDetails, pack.randomLevelOptions, mistakes);
    }
    // Lengths are compared only when nothing else is wrong, since a broken level could shift the
    // usual length and blame the others. Mistakes that were added before this call count here too.
    if (!mistakes.any()) checkSteps(pack, mistakes);
}

void checkPack(const PackContent& pack, const LevelDetails& details, const Characters& hosts,
               Mistakes& mistakes) {
    int longestRandom = 0;
    for (const RandomLevelEntry& level : pack.randomLevelDetails)
        longestRandom = std::max(longestRandom, level.numWaypoints());
    for (int number = 1; number <= static_cast<int>(pack.levels.size()); ++number) {
        const LevelEntry& row = pack.level(number);
        if (!hosts.contains(row.character))
            mistakes.add(row.written.host, "there is no host \"" + row.character + "\"");
        if (!details.backgroundOptions.contains(row.levelSetting))
            mistakes.add(row.written.ground, "there is no ground \"" + row.levelSetting + "\"");
        const auto* walk = details.walkOf(row);
        // A row after the fixed levels has no path of its own, so its walk must be long enough for
        // the longest random level. With 12 fixed levels and random ones of 5 and 7 steps, row 13
        // needs 7 stops.
        const int steps =
            number <= pack.numFixedLevels() ? pack.numWaypoints(number) : longestRandom;
        if (!walk)
            mistakes.add(row.written.walk, "there is no walk \"" + row.levelMoveStyle + "\" on \"" +
                                               row.levelSetting + "\"");
        else if (static_cast<int>(walk->size()) < steps)
            mistakes.add(row.written.walk, "the walk \"" + row.levelMoveStyle + "\" has only " +
                                               std::to_string(walk->size()) + " stops");
        // A host that collects things, has a face or walks in its own way is alive: it needs all
        // three.
        const auto host = hosts.find(row.character);
        const bool faces = host != hosts.end() && host->second.hasFaces;
        if (row.collectItems.empty() && !faces && !details.moveOptions.contains(row.levelMoveStyle))
            continue;
        // An unknown host has been told above, and isn't told again for its face.
        if (host != hosts.end() && !faces)
            mistakes.add(row.written.host,
                         "the host \"" + row.character + "\" has no face that moves");
        // One move lies between two stops, so 7 steps need 6 moves. The sizes are cast because
        // `steps` is 0 for such a row when there are no random levels: compared with an unsigned
        // size, the -1 would become a huge number.
        const auto moves = details.moveOptions.find(row.levelMoveStyle);
        if (moves == details.moveOptions.end() ||
            static_cast<int>(moves->second.size()) < steps - 1)
            mistakes.add(row.written.walk,
                         "the walk \"" + row.levelMoveStyle + "\" doesn't say how the host moves");
        // Also reached with an empty `collectItems`, when the host's face or its walk has marked
        // the row as alive. As with the moves, one thing fewer than the steps is enough.
        const auto finds = details.collectItemOptions.find(row.collectItems);
        if (finds == details.collectItemOptions.end() ||
            static_cast<int>(finds->second.size()) < steps - 1)
            mistakes.add(row.written.finds,
                         "\"" + row.collectItems + "\" has too few things to collect");
    }
}

}  // namespace ravoz
