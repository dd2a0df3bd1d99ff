#include "play/games/built_in_games.h"

#include "support/card_player.h"
#include "support/played_game.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <ctime>
#include <set>
#include <string>

using namespace ravoz;

namespace {

GameFactories cardGames() {
    GameFactories factories;
    addBuiltInGames(factories);
    return factories;
}

std::string nameOf(const GameEntry& game) {
    std::string name = game.gameType + ", " + game.cards.category + " " +
                       std::to_string(game.cards.startRange) + "-" +
                       std::to_string(game.cards.endRange);
    if (game.questions)
        name += ": " + game.questions->questionType1 + ", " + game.questions->questionType2;
    return name;
}

// Every game of cards that the second grade ships, in its levels and in the pools of random levels.
std::vector<GameEntry> shippedGames(Game& game) {
    game.packs.checkWhichRavozMathToLoadSave(true, "Second");
    const PackContent& content = game.packs.content();
    const GameFactories factories = cardGames();
    std::vector<GameEntry> all;
    const auto take = [&](const std::vector<GameEntry>& games) {
        for (const GameEntry& one : games)
            if (factories.contains(one.gameType)) all.push_back(one);
    };
    for (const auto& level : content.gameDetails) take(level);
    for (const auto& [name, pool] : content.randomGameDetails) take(pool);
    return all;
}

// One of each kind, for what doesn't hang on numbers.
std::vector<GameEntry> oneOfEachKind(Game& game) {
    std::vector<GameEntry> kinds;
    std::set<std::string> seen;
    for (GameEntry& one : shippedGames(game)) {
        std::string kind = one.gameType;
        if (one.matching) kind += one.matching->mode;
        if (one.sequence) kind += one.cards.category;
        if (one.questions) kind += one.questions->questionType1;
        if (seen.insert(kind).second) kinds.push_back(std::move(one));
    }
    return kinds;
}

}  // namespace

TEST_CASE(
    "every card game of the second grade is won by a child who tries one card after another") {
    test::TestGame t;
    const auto games = shippedGames(t.game);
    REQUIRE(games.size() > 150);
    for (const GameEntry& game : games) {
        CAPTURE(nameOf(game));
        {
            test::PlayedGame played(t, cardGames(), game);
            test::CardPlayer player(t, [&] { return &played.round.play(); });
            REQUIRE(player.playUntil([&] { return played.result.has_value(); }));
            CHECK(played.result == GameResult::Won);
            t.world.pass(300ms);
        }
        CHECK(t.game.layers.cardGroup->empty());
        CHECK(t.game.layers.equationGroup->empty());
    }
    CHECK(t.world->problems().empty());
    for (const std::string& problem : t.world->problems()) MESSAGE(problem);
}

TEST_CASE("a child who taps wildly, with two fingers and at any moment, breaks no game") {
    test::TestGame t;
    Rng& rng = t.game.rng;
    for (const GameEntry& game : oneOfEachKind(t.game))
        for (int round = 0; round < 6; ++round) {
            CAPTURE(nameOf(game));
            CAPTURE(round);
            test::PlayedGame played(t, cardGames(), game);
            test::CardPlayer player(t, [&] { return &played.round.play(); });
            for (int tap = 0; tap < 60; ++tap) {
                const auto cards = player.open();
                const Vec2 anywhere{rng.real(0, 512), rng.real(0, 384)};
                const int finger = rng.between(0, 1);
                t.world.press(cards.empty() || rng.oneIn(5) ? anywhere : rng.pick(cards), finger);
                t.world.pass(Millis(rng.between(0, 120)));
                t.world.release(finger);
            }
            if (round == 5) break;  // left in the middle of everything
            CHECK(player.playUntil([&] { return played.result.has_value(); }));
            t.world.pass(1s);
        }
    CHECK(t.world->problems().empty());
}

TEST_CASE("remotes and controllers play every kind of game to its end") {
    struct Played {
        const char *model, *store;
    };
    for (const Played& on : {Played{"AFTT", "Amazon"}, Played{"Chromebook", "Chrome"}}) {
        CAPTURE(on.store);
        test::TestGame t({.device = {.model = on.model}}, {.appStore = on.store});
        REQUIRE(t.game.flags.hasCursor());
        const auto press = [&](const char* key) {
            if (t.game.flags.isController) return t.world.key(key);
            t.world->post("onFTVKey", KeyEvent{.keyName = key});
        };
        for (const GameEntry& game : oneOfEachKind(t.game)) {
            CAPTURE(nameOf(game));
            test::PlayedGame played(t, cardGames(), game);
            for (int i = 0; i < 3000 && !played.result; ++i) {
                press(t.game.rng.oneIn(3) ? "select" : t.game.rng.oneIn(4) ? "down" : "right");
                t.world.pass(120ms);
            }
            CHECK(played.result == GameResult::Won);
            t.world.pass(1s);
        }
    }
}

TEST_CASE("cards lie apart, and off the question, the path and the buttons") {
    for (const PixelSize screen : {PixelSize{1024, 768}, PixelSize{1366, 768}}) {
        test::TestGame t({.screen = screen});
        const auto& layers = t.game.layers;
        for (const GameEntry& game : shippedGames(t.game)) {
            CAPTURE(nameOf(game));
            test::PlayedGame played(t, cardGames(), game);
            t.world.pass(800ms);
            std::vector<Rect> taken{layers.backButton->stageBounds(),
                                    layers.instructionsReplayButton->stageBounds()};
            for (const auto& line : {layers.questionText, layers.questionTextTwo}) {
                if (line->text().empty()) continue;
                const Rect box = line->stageBounds();
                const Rect letters{box.x, box.y + 6, box.w, box.h - 12};
                for (const Rect& other : taken) CHECK_FALSE(letters.overlaps(other));
                taken.push_back(letters);
            }
            for (const CursorItem& item : played.round.play().cursorField().items) {
                const Rect card = item.node->stageBounds();
                const Rect inner{card.x + 1, card.y + 1, card.w - 2, card.h - 2};
                CHECK(card.x > 8);
                CHECK(card.right() < 504);
                CHECK(card.bottom() < 286);  // where the hosts' ears begin
                for (const Rect& other : taken) CHECK_FALSE(inner.overlaps(other));
                taken.push_back(card);
            }
        }
    }
}

TEST_CASE("two questions in a row are about the same things, which stay on the screen") {
    test::TestGame t;
    const auto games = shippedGames(t.game);
    const auto sort = std::ranges::find_if(games, [](const GameEntry& game) {
        return game.questions && game.questions->questionType1 == "How many are";
    });
    REQUIRE(sort != games.end());
    RunMemory run;
    LevelMemory level({}, t.game.rng);
    Effects effects(t.game, t.game.run);
    const auto& board = t.game.layers.equationGroup->children();
    std::vector<NodeRef> shown;
    t.game.menu.currentState = "game";

    for (const bool first : {true, false}) {
        CAPTURE(first);
        std::optional<GameResult> result;
        GameRound round(t.game,
                        {.record = *sort,
                         .traits = packTraits(PackId::Second),
                         .run = run,
                         .level = level,
                         .effects = effects,
                         .next = first ? &*sort : nullptr},
                        [&](GameResult how) { result = how; });
        REQUIRE(round.start(cardGames()));
        t.world.pass(1s);
        if (first) shown = board;
        CHECK(board == shown);
        test::CardPlayer player(t, [&] { return &round.play(); });
        REQUIRE(player.playUntil([&] { return result.has_value(); }));
        t.world.pass(1s);
        CHECK(shown.back()->alpha == (first ? 1 : 0));
    }
    CHECK(board.empty());
}

TEST_CASE("a game is dealt and laid out within a frame or two") {
    test::TestGame t;
    double slowest = 0;
    GameFactories factories = cardGames();
    for (auto& [type, make] : factories)
        make = [&slowest, make](LevelStage& stage) {
            const std::clock_t start = std::clock();
            auto made = make(stage);
            slowest = std::max(slowest, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
            return made;
        };
    for (const GameEntry& game : oneOfEachKind(t.game)) {
        test::PlayedGame played(t, factories, game);
        t.world.pass(100ms);
    }
    MESSAGE("the slowest took " << slowest << " ms");
    CHECK(slowest < 2 * kFrame.count());
}
