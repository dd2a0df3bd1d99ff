// Goes through the title, the grade chooser and the parents' area, and writes pictures of their
// telling moments at several sizes of the screen:
//   menus-gallery FOLDER
#include "support/menu_game.h"

#include <cstdio>
#include <filesystem>
#include <string>

std::filesystem::path ravoz::test::assets() { return RAVOZ_ASSETS; }
std::filesystem::path ravoz::test::source() { return RAVOZ_SOURCE; }

using namespace ravoz;

namespace {

struct Album {
    Album(const std::filesystem::path& folder, PixelSize screen, Device device = {},
          Version version = {})
        : name((folder / (std::to_string(screen.w) + (device.model.empty() ? "" : "-tv") + "-"))
                   .string()),
          game({.device = std::move(device), .screen = screen, .drawing = true},
               std::move(version)) {}

    void shoot(const char* moment) {
        game.t.world.screenshot(name + std::to_string(++count) + "-" + moment + ".png");
    }
    void after(Millis time, const char* moment) {
        game.t.world.pass(time);
        shoot(moment);
    }

    std::string name;
    int count = 10;
    test::MenuGame game;
};

void touchScreen(const std::filesystem::path& folder, PixelSize screen) {
    Album album(folder, screen);
    test::MenuGame& game = album.game;
    game.startUp.init();
    album.after(1s, "logo");
    game.t.world.passUntil([&] { return game.t.game.menu.playingTitleStart; }, 10s);
    album.after(1150ms, "title-entering");
    album.after(250ms, "title-entering");
    game.wait("title");
    album.after(700ms, "title");
    album.after(3s, "title-later");

    game.touch("openParentsMenu");
    album.after(1200ms, "gate");
    game.typeAtGate(false);
    album.shoot("gate-wrong");
    game.t.world.pass(1s);
    game.typeAtGate(true);
    album.after(700ms, "panel-entering");
    album.after(1500ms, "panel");
    game.touch("soundOn");
    album.after(100ms, "panel-switched");
    game.touch("back");
    album.after(500ms, "title-again");
    game.wait("title");

    game.t.world.touch(game.menus->titleScreen.playArrow->position());
    album.after(900ms, "chooser-entering");
    album.after(1s, "chooser");
    for (int figure = 0; figure < 4; ++figure) {
        game.t.world.passUntil([&] { return game.t.world.find("gameIcon") != nullptr; }, 9s);
        album.after(500ms, "chooser-figure-in");
        album.after(150ms, "chooser-figure-in");
        album.after(1500ms, "chooser-figure");
        game.t.world.pass(6s);
    }
    game.touch("Second");
    album.after(250ms, "chosen");
    for (const std::string& problem : game.t.world->problems()) std::puts(problem.c_str());
}

void television(const std::filesystem::path& folder) {
    Album album(folder, {1366, 768}, {.model = "Nexus Player"});
    test::MenuGame& game = album.game;
    game.start();
    album.after(700ms, "title");
    game.t.world.key("select", 23);
    album.after(3s, "chooser");
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 2) return std::puts("menus-gallery FOLDER"), 1;
    std::filesystem::create_directories(argv[1]);
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1366, 768}, PixelSize{800, 480}})
        touchScreen(argv[1], screen);
    television(argv[1]);
}
