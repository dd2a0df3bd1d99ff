#pragma once

#include "map/level_map.h"
#include "support/test_game.h"

#include <functional>
#include <utility>

namespace ravoz::test {

// A child on the map of a pack whose first levels it has finished:
//     MapVisit v({.finished = 4});
//     v.tap();             // the host in the middle
//     v.pass(1s);
struct MapVisit {
    struct Options {
        int finished = 0;
        PackId pack = PackId::Second;
        HeadlessOptions world{};
        Version version{};
        std::function<void(Game&)> before{};  // the map is built
        std::uint64_t seed = 7;
        std::filesystem::path content = source() / "content";
    };

    MapVisit() : MapVisit(Options{}) {}
    explicit MapVisit(Options options)
        : t(std::move(options.world), std::move(options.version), options.seed,
            std::move(options.content)),
          game(t.game),
          sky(t.game),
          map(t.game, sky) {
        game.packs.choose(options.pack);
        for (int level = 1; level <= options.finished; ++level) finish(level);
        if (options.before) options.before(game);
        game.layers.bgTitle->alpha = 0;
        map.open();
        pass(2s);
    }

    static MapPlace at(int level) { return {MapPlace::Kind::level, level}; }
    static MapPlace slot(int number) { return {MapPlace::Kind::ringSlot, number}; }

    void finish(int level) {
        game.packs.levels.wake(at(level));
        game.packs.levels.complete(at(level));
    }
    void pass(Millis time) { t.world.pass(time); }
    void tap(double x = 256, double y = 192) { t.world.touch({x, y}); }
    void swipe(double by) {
        t.world.press({256, 200});
        t.world.drag({256 + by, 210}, 150ms);
        t.world.release();
    }
    // The level that was entered last is over.
    void closeLevel(Outcome outcome) {
        game.layers.bgWhite->alpha = 0;  // the play scene's own sheets cover the map meanwhile
        map.levelClosed(t.screens.entered.back(), outcome);
    }

    const PackMap& shown() const { return *map.shown(); }
    int centre() const { return shown().shownItemIndex(); }
    bool usable() const { return game.menu.onMap() && game.menu.buttonsActive(); }
    std::size_t entered() const { return t.screens.entered.size(); }

    TestGame t;
    Game& game;
    Sky sky;
    LevelMap map;
};

}  // namespace ravoz::test
