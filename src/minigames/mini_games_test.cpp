/*
 * Plays the records of all packs, from their levels and their random pools, on three screens, and
 * checks that neither the grips of the moves nor the items of the hand lie on a button. Records of
 * the puzzle type or without a factory are passed over.
 */
#include "minigames/mini_games.h"

#include "support/buttons.h"
#include "support/mini_game_table.h"

#include <doctest/doctest.h>

#include <vector>

using namespace ravoz;

// Jigsaws are masked pictures, and have a test of their own.
TEST_CASE("what is touched in a mini-game lies off the buttons, on every shape of screen") {
    for (const PixelSize screen :
         {PixelSize{1024, 768}, PixelSize{1152, 768}, PixelSize{1920, 1080}}) {
        CAPTURE(screen.w);
        test::TestGame t({.screen = screen});
        const GameFactories factories = test::miniGames();
        const auto play = [&](const GameEntry& record, PackId pack) {
            if (!factories.contains(record.gameType) || record.gameType == GameType::puzzle) return;
            CAPTURE(packFolder(pack));
            CAPTURE(wordOf(record.gameType));
            test::PlayedGame played(t, factories, record, pack);
            LevelGame& game = played.stage.play();
            t.world.pass(4s);
            // A game without moves lets this second wait run out; then only the cursor field gives
            // things to check.
            t.world.passUntil([&] { return !game.moves().empty(); }, 4s);
            std::vector<NodeRef> touched;
            for (const Move& move : game.moves()) touched.push_back(move.grip);
            for (const CursorItem& item : game.cursorField().items) touched.push_back(item.node);
            // An empty list would pass the loop below without testing anything.
            CHECK(!touched.empty());
            for (const NodeRef& thing : touched) {
                const Rect box = thing->stageBounds();  // its corners are clear
                // Only the middle 80 percent is tested: for a box 100 wide from x = 50, that is 60
                // to 140.
                CHECK_FALSE(test::onButton(t.game.layers, {box.x + box.w / 10, box.y + box.h / 10,
                                                           0.8 * box.w, 0.8 * box.h}));
            }
        };
        for (const PackId pack : kAllPacks) {
            t.game.packs.choose(pack);
            const PackContent& content = t.game.packs.content();
            for (const auto& level : content.gameDetails)
                for (const GameEntry& record : level) play(record, pack);
            for (const auto& [name, pool] : content.randomGameDetails)
                for (const GameEntry& record : pool) play(record, pack);
        }
    }
}
