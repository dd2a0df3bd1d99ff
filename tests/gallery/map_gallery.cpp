// Writes pictures of the level map, to look at:
//   map-gallery FOLDER [WIDTH HEIGHT]
#include "map/level_map.h"
#include "support/test_game.h"

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string>

std::filesystem::path ravoz::test::assets() { return RAVOZ_ASSETS; }
std::filesystem::path ravoz::test::source() { return RAVOZ_SOURCE; }

using namespace ravoz;

namespace {

struct Visit {
    Visit(std::string folder, PixelSize size, int finished)
        : t({.screen = size, .drawing = true}),
          sky(t.game),
          map(t.game, sky),
          folder_(std::move(folder)) {
        t.game.packs.checkWhichRavozMathToLoadSave(true, "Second");
        for (int level = 1; level <= finished; ++level)
            t.game.packs.levels.complete({MapPlace::Kind::level, level});
        t.game.layers.bgTitle->alpha = 0;
        map.loadScrollMenu();
        t.world.pass(2s);
    }

    void shoot(const std::string& name) {
        const PixelSize size{
            int(t.world->stage().metrics().screen.w * t.world->stage().metrics().scale), 0};
        t.world.screenshot(folder_ + "/" + std::to_string(size.w) + "-" + name + ".png");
    }
    void tap(double x = 256, double y = 192) { t.world.touch({x, y}); }

    test::TestGame t;
    Sky sky;
    LevelMap map;

private:
    std::string folder_;
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cout << "map-gallery FOLDER [WIDTH HEIGHT]\n";
        return 1;
    }
    const std::string folder = arguments[1];
    std::filesystem::create_directories(folder);
    const PixelSize size = count > 3 ? PixelSize{std::atoi(arguments[2]), std::atoi(arguments[3])}
                                     : PixelSize{1024, 768};
    bool whole = true;
    const auto visit = [&](int finished, auto look) {
        Visit v(folder, size, finished);
        look(v);
        for (const std::string& problem : v.t.world->problems())
            std::cerr << problem << '\n', whole = false;
    };

    visit(4, [](Visit& v) {
        v.shoot("world1-awake");
        v.tap(500);
        v.t.world.pass(200ms);
        v.shoot("world1-between");
        v.t.world.pass(2s);
        v.shoot("world1-asleep");
        v.tap();
        v.t.world.pass(120ms);
        v.shoot("world1-waking");
        v.t.world.pass(2s);
        v.shoot("world1-woken");
        v.t.world.press({400, 200});
        v.t.world.drag({250, 210}, 300ms);
        v.shoot("world1-drawn");
        v.t.world.release();
        v.t.world.pass(2s);
        v.tap();
        v.t.world.pass(2s);
        v.tap();
        v.t.world.pass(150ms);
        v.shoot("level-starts");
    });
    visit(3, [](Visit& v) {
        v.tap();
        v.t.world.pass(3s);
        v.map.levelClosed(v.t.screens.entered.at(0), Outcome::Won);
        v.t.game.layers.bgWhite->alpha = 0;
        v.t.world.pass(1500ms);
        v.shoot("return-no-star");
        v.t.world.pass(250ms);
        v.shoot("return-star");
        v.t.world.pass(600ms);
        v.shoot("return-star-rests");
        v.t.world.pass(1000ms);
        v.shoot("return-asleep");
        v.t.world.pass(620ms);
        v.shoot("return-wakes");
    });
    visit(18, [](Visit& v) { v.shoot("world2"); });
    visit(27, [](Visit& v) {
        v.shoot("world3-awake");
        v.tap(500);
        v.t.world.pass(2s);
        v.shoot("world3-asleep");
    });
    visit(36, [](Visit& v) {
        for (const char* name : {"last", "last2", "promotion", "ring1", "ring2"}) {
            v.tap(500);
            v.t.world.pass(2s);
            v.shoot(std::string("end-") + name);
        }
    });
    return whole ? 0 : 1;
}
