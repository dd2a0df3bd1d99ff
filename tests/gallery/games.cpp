#include "gallery/chapters.h"

#include "content/pack_loading.h"
#include "support/game_kind.h"
#include "support/paths.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <set>
#include <string>

namespace ravoz::gallery {

namespace {

// Each look of a game, as part of a file name.
std::string lookOf(const GameEntry& record) {
    std::string look = test::kindOf(record);
    if (record.matching) look.append(" ").append(wordOf(record.matching->pairs));
    return fileWord(look);
}

bool offersSomething(LevelGame& game) {
    return std::ranges::any_of(game.cursorField().items, &CursorItem::available);
}

// From the map into the first level behind the last fixed one.
void toRing(Album& album, int fixedLevels) {
    album.toMap(fixedLevels);
    const PackMap& map = *album.math.map()->shown();
    const int ring = map.row.indexOf({MapPlace::Kind::ringSlot, fixedLevels + 1});
    album.pass(1500ms);
    for (int away = ring - map.shownItemIndex(); away > 0; --away) {
        album.way->stepOnMap(1);
        album.pass(2s);
    }
    album.shoot("ring-host");
    for (int knocks = 0; knocks < 3 && album.math.game.menu.onMap(); ++knocks) {
        album.way->takeHost();
        album.pass(2s);
    }
    album.after(1s, "ring-introduction");
    album.toNextGame();
    album.after(900ms, "ring-game");
}

}  // namespace

void games(Album::Options options) {
    options.chapter = packFolder(options.pack);
    const PackContent content = loadPack(test::source() / "content", options.pack);
    std::set<std::string> seen;
    int number = 0;

    const auto play = [&](Album& album) {
        for (; album.toNextGame(); album.winGame()) {
            const std::string look = lookOf(*album.math.play().currentRecord());
            if (!seen.insert(look).second) continue;
            // A mini-game may open with a show.
            album.passUntil([&] { return offersSomething(*album.math.play().currentGame()); }, 12s);
            album.after(900ms, look);
            if (album.pick(false)) album.after(350ms, look + "-wrong");
            album.toNextGame();
            if (album.pick(true)) album.after(350ms, look + "-right");
        }
    };
    if (content.numRingHosts() > 0) {
        Album album(options, number);
        toRing(album, content.numFixedLevels());
    }
    for (int level = 1; level <= content.numFixedLevels(); ++level) {
        const auto& records = content.gamesOf(level);
        const auto known = [&](const GameEntry& game) { return seen.contains(lookOf(game)); };
        if (std::ranges::all_of(records, known)) continue;
        options.version.ravozMathSkip = options.pack;
        options.version.sceneSkip = level;
        Album album(options, number);
        try {
            play(album);
        } catch (const std::exception& stuck) {
            std::printf("level %d: %s\n", level, stuck.what());
        }
    }
}

}  // namespace ravoz::gallery
