// Saves pictures of the game, to look at. It plays by itself, in virtual time.
#include "gallery/chapters.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <functional>
#include <string>
#include <vector>

using namespace ravoz;

namespace {

constexpr const char* kUsage =
    "pictures FOLDER            saves every screen and every kind of game, at 4:3, 3:2 and 16:9\n"
    "pictures FOLDER screens    only the screens\n"
    "pictures FOLDER games [PACK]  only the games, of all packs or of one\n"
    "pictures FOLDER minigames [PACK LINE [remote]]  mini-games by day and night, or any one game\n"
    "pictures FOLDER films      how each screen comes, as sheets of ten frames a second\n"
    "pictures FOLDER motions [NAME]  trails, ways to move and the celebration, one by one\n"
    "pictures FOLDER walks [NAME]  the living hosts of the youngest, from find to find\n";

// Each screen and chapter has a process of its own: they work side by side.
bool inProcesses(const std::vector<std::function<void()>>& works) {
    for (const auto& work : works)
        if (fork() == 0) {
            try {
                work();
            } catch (const std::exception& stuck) {
                std::puts(stuck.what());
                std::exit(1);
            }
            std::exit(0);
        }
    bool well = true;
    for (int state = 0; wait(&state) > 0;) well &= state == 0;
    return well;
}

}  // namespace

int main(int argc, char** argv) {
    const std::string folder = argc > 1 ? argv[1] : "", what = argc > 2 ? argv[2] : "";
    const bool all = what.empty(), known = all || what == "screens" || what == "games" ||
                                           what == "minigames" || what == "films" ||
                                           what == "motions" || what == "walks";
    if (folder.empty() || folder.starts_with('-') || !known) return std::fputs(kUsage, stderr), 2;
    std::filesystem::create_directories(folder);

    std::vector<std::function<void()>> works;
    for (const gallery::Screen& screen : gallery::kScreens) {
        gallery::Album::Options options{
            .folder = folder, .screen = &screen, .film = what == "films"};
        if (all || what == "screens" || what == "films")
            works.push_back([options] { gallery::screens(options); });
        if (all || (what == "minigames" && argc < 5))
            works.push_back([options] { gallery::miniGames(options); });
        for (const PackId pack : kAllPacks)
            if (what == "minigames" && argc >= 5 && packFolder(pack) == argv[3]) {
                options.pack = pack;
                options.played = argc > 5 ? test::Played::byRemote : test::Played::byTouch;
                options.version = test::editionOf(options.played);
                works.push_back([=] { gallery::miniGame(options, argv[4]); });
            }
        if (!all && what != "games") continue;
        for (const PackId pack : kAllPacks)
            if (argc < 4 || packFolder(pack) == argv[3]) {
                options.pack = pack;
                works.push_back([options] { gallery::games(options); });
            }
    }
    if (what == "motions")
        works.push_back([&] { gallery::motions(folder, argc > 3 ? argv[3] : ""); });
    if (what == "walks") works.push_back([&] { gallery::walks(folder, argc > 3 ? argv[3] : ""); });
    return inProcesses(works) ? 0 : 1;
}
