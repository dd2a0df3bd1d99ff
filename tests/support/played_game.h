#pragma once

#include "content/notation/game_notation.h"
#include "content/pack_content.h"
#include "play/level_stage.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

#include <map>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace ravoz::test {

// One game alone on the screen, written as in the content files:
//     TestGame t;
//     PlayedGame played(t, factories, "a+b=? 5-12 /4");
//     t.world.pass(2s);
// It goes on until this ends; `result` tells how it was finished.
struct PlayedGame {
    PlayedGame(TestGame& t, const GameFactories& factories, std::string_view notation,
               PackId pack = PackId::Second)
        : PlayedGame(t, factories, read(notation, pack), pack) {}

    PlayedGame(TestGame& t, const GameFactories& factories, GameEntry entry,
               PackId pack = PackId::Second)
        : record(std::move(entry)),
          level(contentOf(pack).tables, t.game.rng),
          effects(t.game, t.game.run),
          stage(t.game,
                {.record = record,
                 .traits = packTraits(pack),
                 .run = run,
                 .level = level,
                 .effects = effects,
                 .answered = [this, &t] { answered = t.world->now(); }},
                [this](GameResult how) { result = how; }) {
        t.game.menu.enter(ScreenState::game);
        t.game.layers.bgTitle->alpha = 0;
        run.startLevel(packTraits(pack));
        const Dealt<void> started = stage.start(factories);
        REQUIRE_MESSAGE(started.has_value(), started.error().why);
    }

    GameEntry record;
    RunMemory run;
    LevelMemory level;
    Effects effects;
    std::optional<Millis> answered;  // when the last right answer was judged
    std::optional<GameResult> result;
    LevelStage stage;

private:
    // What the shipped content says to the games of a pack.
    struct Content {
        explicit Content(PackId pack)
            : notation(source() / "content", pack, mistakes),
              tables(readMiniGameTables(source() / "content", packFolder(pack), mistakes)) {}
        Mistakes mistakes;
        GameNotation notation;
        MiniGameTables tables;
    };
    static const Content& contentOf(PackId pack) {
        static std::map<PackId, const Content> read;
        return read.try_emplace(pack, pack).first->second;
    }
    static GameEntry read(std::string_view notation, PackId pack) {
        std::vector<std::string> reasons;
        auto games = contentOf(pack).notation.read(notation, reasons);
        REQUIRE_MESSAGE(reasons.empty(), reasons.front());
        REQUIRE(!games.empty());
        return games.front();
    }
};

}  // namespace ravoz::test
