// Saves what a child sees of the games of cards:
//
//   games-gallery FOLDER [WIDTH HEIGHT [PACK [LEVEL...]]]
//
// Every game of a pack's levels, the second grade's if none is named, in its place: when it has come
// in, and while the first two cards that are picked fall, fly or turn.
#include "play/games/built_in_games.h"
#include "play/play_scene.h"
#include "support/card_player.h"
#include "support/test_game.h"

#include <cstdio>
#include <filesystem>
#include <iostream>
#include <set>
#include <string>
#include <vector>

namespace ravoz::test {

std::filesystem::path assets() { return RAVOZ_ASSETS; }
std::filesystem::path source() { return RAVOZ_SOURCE; }

}  // namespace ravoz::test

using namespace ravoz;

namespace {

// A mini-game that is over at once: this tool looks at cards only.
class Skipped : public LevelGame {
public:
    explicit Skipped(LevelStage& stage) : scope_(stage.game.engine) {
        scope_.after(100ms, [&stage] { stage.finished(GameResult::Won); });
    }

private:
    Scope scope_;
};

struct Gallery {
    std::string folder;
    PixelSize screen{1024, 768};
    std::string pack = "Second";

    void all() {
        const PackId id = packFromKey(pack).value();
        const int levels = loadPack(test::source() / "content", id).numFixedLevels();
        for (int number = 1; number <= levels; ++number) level(number);
    }

    void level(int number) {
        HeadlessOptions options{.screen = screen, .drawing = true};
        test::TestGame t(std::move(options));
        Game& game = t.game;
        game.packs.checkWhichRavozMathToLoadSave(true, pack);
        const int world = game.packs.content().level(number).world;
        game.layers.bgTitle->alpha = 0;
        game.layers.bg->alpha = world == 1;
        game.layers.bgTwo->alpha = world == 2;
        game.layers.bgThree->alpha = world == 3;

        LevelStage* stage = nullptr;
        GameFactories factories;
        addBuiltInGames(factories);
        const std::set<std::string> cards = [&] {
            std::set<std::string> types;
            for (const auto& [type, make] : factories) types.insert(type);
            return types;
        }();
        for (const GameEntry& entry : game.packs.content().gamesOf(number))
            factories.try_emplace(entry.gameType,
                                  [](LevelStage& s) { return std::make_unique<Skipped>(s); });
        for (auto& [type, make] : factories)
            make = [make, &stage](LevelStage& s) {
                stage = &s;
                return make(s);
            };

        PlayScene scene(game, std::move(factories));
        scene.gameStartAnim1({.level = number, .charLevel = number}, false);
        test::CardPlayer player(t, [&] { return scene.currentGame(); });
        for (int at = 0; t.screens.outcomes.empty();) {
            if (!t.world.passUntil([&] { return scene.curGame() != at && stage; }, 10s)) break;
            at = scene.curGame();
            if (cards.contains(stage->record.gameType)) {
                const auto shoot = [&](const char* moment) {
                    char name[64];
                    std::snprintf(name, sizeof name, "/%02d-%d%s.png", number, at, moment);
                    t.world.screenshot(folder + name);
                };
                t.world.pass(1300ms);
                shoot("");
                // Two cards are picked: one may fall, fly to its place, or turn.
                for (const char* moment : {"-pick1", "-pick2"}) {
                    const auto open = player.open();
                    if (open.empty()) break;
                    t.world.touch(game.rng.pick(open));
                    t.world.pass(420ms);
                    shoot(moment);
                    t.world.pass(500ms);
                }
            }
            const auto over = [&] { return !stage || stage->over() || scene.curGame() != at; };
            if (stage->record.questions && stage->record.questions->questionType1 == "How many are")
                player.playUntil(over);
            if (!over() && cards.contains(stage->record.gameType)) stage->finished(GameResult::Won);
            t.world.passUntil(over, 2s);
            stage = nullptr;
            if (!t.world.passUntil([&] { return stage || !t.screens.outcomes.empty(); }, 20s))
                break;
        }
        for (const std::string& problem : t.world->problems())
            if (!problem.starts_with("missing sound")) std::cout << problem << "\n";
    }
};

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (arguments.empty()) return 2;
    Gallery gallery{arguments[0]};
    if (arguments.size() > 2) gallery.screen = {std::stoi(arguments[1]), std::stoi(arguments[2])};
    if (arguments.size() > 3) gallery.pack = arguments[3];
    std::filesystem::create_directories(gallery.folder);
    for (std::size_t i = 4; i < arguments.size(); ++i) gallery.level(std::stoi(arguments[i]));
    if (arguments.size() <= 4) gallery.all();
}
