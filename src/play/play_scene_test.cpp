/*
 * Plays whole levels in a headless world and checks what the play scene leaves behind: the outcome
 * it reports, the layers, the sky, the sound and the stored progress. Played holds the test game
 * and the scene; a test starts a level, passes time while it touches, presses keys or leaves, and
 * waits for closed(). Results puts games that end by themselves in place of real ones where only
 * their order and the outcome matter. Several tests start level after level on one scene, so that
 * leftovers of one would show in the next.
 */
#include "play/play_scene.h"

#include "app/title_background.h"
#include "engine/silent_audio.h"
#include "play/games/built_in_games.h"
#include "support/card_player.h"
#include "support/test_game.h"
#include "support/three_boxes.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <array>
#include <set>

using namespace ravoz;

namespace {

// A game that ends by itself, with the results that it is given in turn; then it is won.
struct Results {
    // Indexed by the number of games made so far, not by a game's place in the level, so a replay
    // takes the next entry: {PlayAgain, Won} makes the first game come twice.
    std::vector<GameResult> next;
    std::vector<const GameEntry*> played;

    // Every three-boxes factory is replaced, so the type of a game no longer matters. The
    // factories keep a pointer to this object, which must therefore stay where it is and outlive
    // the scene that uses them.
    GameFactories factories() {
        struct Ended : LevelGame {
            Ended(LevelStage& stage, GameResult result) : scope(stage.game.engine) {
                scope.after(1s, [&stage, result] { stage.finished(result); });
            }
            Scope scope;
        };
        GameFactories all = test::threeBoxes();
        for (auto& [type, factory] : all)
            factory = [this](LevelStage& stage) {
                const GameResult result =
                    played.size() < next.size() ? next[played.size()] : GameResult::Won;
                // The address of the record is kept, not a copy, so a test can tell the same entry
                // played again from another one like it.
                played.push_back(&stage.record);
                return std::make_unique<Ended>(stage, result);
            };
        return all;
    }
};

// A play scene under a map that has just covered the screen.
struct Played {
    explicit Played(GameFactories factories = test::threeBoxes(), HeadlessOptions options = {},
                    Version version = {})
        : t(std::move(options), std::move(version)) {
        // The scene is made only after a pack is chosen. A test that wants another pack chooses it
        // before start().
        t.game.packs.choose(PackId::Second);
        scene.emplace(t.game, std::move(factories));
    }
    void start(LevelStart level) {
        t.game.layers.bgWhite->alpha = 1;
        scene->startLevel(level);
    }
    void start(int level) {
        start({.place = {.number = level}, .level = level, .charLevel = level});
    }
    bool closed() { return !scene->playing(); }

    // To be called a little after the end, since balloons may still rise when closed() turns true.
    // It also wants an empty list of problems, so a test that provokes one can't use it.
    void checkCleared() {
        const DisplayLayers& layers = t.game.layers;
        for (const auto& layer : {layers.gameGround, layers.gamePathGroup, layers.cardGroup,
                                  layers.instructions, layers.aboveWhite, layers.balloonGroup}) {
            CAPTURE(layer->name);
            CHECK(layer->empty());
        }
        CHECK(layers.bgWhite->alpha == 0);
        CHECK(layers.bgWhiteTwo->alpha == 0);
        CHECK(layers.questionText->alpha == 0);
        CHECK_FALSE(t.game.menu.buttonsActive());
        CHECK(t.world->problems().empty());
    }

    // Declared before the scene, which is given its game, so that the scene is destroyed first.
    test::TestGame t;
    std::optional<PlayScene> scene;
};

}  // namespace

TEST_CASE("a level is introduced, played game by game and handed back to the map") {
    Played p;
    Audio& audio = p.t.world->audio();
    p.start(2);
    p.t.world.pass(300ms);
    CHECK(audio.busy(11));  // the introduction
    p.t.world.pass(1400ms);
    CHECK(p.t.game.layers.instructions->children().back()->alpha > 0.1);
    CHECK_FALSE(p.scene->currentGame());

    const int games = int(p.t.game.packs.content().gamesOf(2).size());
    double hostX = -1;
    for (int game = 1; game <= games; ++game) {
        CAPTURE(game);
        REQUIRE(p.t.world.passUntil([&] { return p.t.game.menu.buttonsActive(); }, 6s));
        CHECK(p.scene->curGame() == game);
        CHECK(p.t.game.layers.bgWhite->alpha == 0);
        const NodeRef host = p.t.world.find("gameIcon");
        REQUIRE(host);
        // The host must have moved right since the last game; -1 lets the first one pass from any
        // x of 0 or more.
        CHECK(host->x > hostX);
        hostX = host->x;
        p.t.world.touch({256, 230});
    }
    CHECK(p.t.screens.calls.empty());
    CHECK(p.t.world.passUntil([&] { return p.closed(); }, 15s));
    CHECK(p.t.screens.outcomes == std::vector{Outcome::Won});
    CHECK(p.t.world.find("Images/balloon.png"));  // they rise on over the map
    p.t.world.pass(2500ms);
    p.checkCleared();
}

TEST_CASE("the youngest are greeted on their ground, and their host lives through the level") {
    GameFactories factories;
    addBuiltInGames(factories);
    Played p(factories);
    Headless& world = p.t.world;
    auto& audio = dynamic_cast<SilentAudio&>(world->audio());
    audio.keepHeard = true;
    p.t.game.packs.choose(PackId::PreK);
    p.start(32);  // Paco: a pattern, a question, pairs, and two more patterns
    world.pass(1s);
    CHECK(p.t.game.layers.bgWhite->alpha == 0);
    CHECK(world.find("Images/UI/speechBubble.png"));

    std::set<int> changedFace;
    bool starShown = false;
    Scope scope(p.t.game.engine);
    // Looked at in each frame, because a face or a star may be there only for a short time and be
    // gone between two looks.
    scope.eachFrame([&] {
        starShown |= bool(world.find("Images/UI/worldStar.png"));
        if (world.find("Images/UI/worldIcon40BigSmile.png") ||
            world.find("Images/UI/worldIcon40OpenMouth.png"))
            changedFace.insert(p.scene->curGame());
    });
    test::CardPlayer player(p.t, [&] { return p.scene->currentGame(); });
    REQUIRE(player.playUntil([&] { return p.closed(); }, 1000));
    // Only the second game, the question, changes the host's face; the patterns and the pairs
    // leave it alone.
    CHECK(changedFace == std::set{2});
    CHECK_FALSE(starShown);
    const auto glad = [](const SilentAudio::Heard& clip) {
        return clip.file == "Audio/llamaSong.mp3" && !clip.cut;
    };
    CHECK(std::ranges::count_if(audio.heard(), glad) == 5);  // at the last win too
    world.pass(2s);
    p.checkCleared();
}

TEST_CASE("Back leaves a level at any moment of a game, and nothing of it comes later") {
    Played p;
    std::size_t left = 0;
    // From 100 ms in steps of 331 ms up to 10692 ms, 33 moments in all. As time passes in steps of
    // 100 ms below, the actual moment is rounded up: 431 ms becomes 500 ms.
    for (Millis moment{100}; moment < 11s; moment += 331ms) {
        CAPTURE(moment.count());
        p.start(1);
        for (Millis passed{0}; passed < moment; passed += 100ms) {
            p.t.world.pass(100ms);
            if (p.t.game.menu.buttonsActive()) p.t.world.touch({256, 230});
        }
        p.scene->leave();
        if (!p.closed()) {  // between two games, or while the level is introduced
            // One leave() may have no effect at such a moment, so it is asked again at every look
            // until the level closes.
            REQUIRE(p.t.world.passUntil([&] { return p.scene->leave(), p.closed(); }, 7s));
        }
        ++left;
        p.t.world.pass(2s);
        p.checkCleared();
        CHECK(p.t.screens.outcomes == std::vector(left, Outcome::Left));
        CHECK(p.t.game.menu.currentState() == ScreenState::select);
        CHECK(p.t.world->audio().busy(1));
        CHECK_FALSE(p.t.world->audio().busy(2));
        CHECK_FALSE(p.t.world->audio().busy(11));
    }
}

TEST_CASE("a level ends whatever its games report") {
    using enum GameResult;
    struct Case {
        const char* what;
        std::vector<GameResult> results;
        // How many games are made, replays included. Level 1 has six; in the fourth case the first
        // is made once, the second three times and the other four once: 1 + 3 + 4 = 8.
        std::size_t played;
    };
    for (const Case& c :
         {Case{"all won", {}, 6},
          Case{"the last one only teaches", {Won, Won, Won, Won, Won, TaughtOnly}, 6},
          Case{"every one only teaches", std::vector(6, TaughtOnly), 6},
          Case{"one is played again, twice", {Won, PlayAgain, PlayAgain}, 8},
          Case{"the last one is played again", {Won, Won, Won, Won, Won, PlayAgain}, 7}}) {
        CAPTURE(c.what);
        Results results{c.results, {}};
        Played p(results.factories());
        p.start(1);
        CHECK(p.t.world.passUntil([&] { return p.closed(); }, 60s));
        CHECK(results.played.size() == c.played);
        CHECK(p.t.screens.outcomes == std::vector{Outcome::Won});
    }
}

TEST_CASE("a random level draws its games, and plays the same one again after a wrong answer") {
    using enum GameResult;
    Results results{{PlayAgain, Won, PlayAgain, PlayAgain}, {}};
    Played p(results.factories());
    const PackContent& content = p.t.game.packs.content();
    const int ring = content.numFixedLevels() + 1;
    p.start({.place = {MapPlace::Kind::ringSlot, 1},
             .level = content.randomLevel(5).character,
             .charLevel = ring,
             .randomLevel = 5});
    CHECK(p.t.world.passUntil([&] { return p.closed(); }, 90s));
    // Three wrong answers add three games to those of the level. They begin A A B B B, where the
    // second A and the third B are won, so entries 0 and 1 are one record, and entries 2 and 4
    // another.
    REQUIRE(results.played.size() == std::size_t(content.randomLevel(5).numGames()) + 3);
    CHECK(results.played[0] == results.played[1]);
    CHECK(results.played[2] == results.played[4]);
}

TEST_CASE(
    "what cannot be played is passed over and named; a level without anything else is not won") {
    GameFactories factories = test::threeBoxes();
    const auto refuse = [](LevelStage&) { return std::unexpected(Unplayable{"no cards"}); };
    for (const bool all : {false, true}) {
        // The first round refuses only equations, and the other games still make the level a win.
        // The second refuses every type.
        for (auto& [type, factory] : factories)
            if (all || type == GameType::equation) factory = refuse;
        Played p(factories);
        p.start(2);
        for (int i = 0; i < 400 && !p.closed(); ++i) {
            p.t.world.pass(100ms);
            p.t.world.touch({256, 230});
        }
        CHECK(p.t.screens.outcomes == std::vector{all ? Outcome::Left : Outcome::Won});
        REQUIRE_FALSE(p.t.world->problems().empty());
        CHECK(p.t.world->problems().front().ends_with("no cards"));
    }
}

TEST_CASE("a level counts from its last win on, also when the window closes in its celebration") {
    enum class Last { ends, goesOnToAFinale, cannotBeDealt };
    struct Finale : LevelGame {
        explicit Finale(LevelStage& stage) { stage.beginFinale(); }
    };
    for (const Last last : {Last::ends, Last::goesOnToAFinale, Last::cannotBeDealt}) {
        CAPTURE(last);
        Results results;
        GameFactories factories = results.factories();
        // Each factory is wrapped so that only the last game, the one without a next, behaves as
        // the case wants. `usual` holds a copy of the old factory, taken before the assignment; a
        // reference would make the wrapper call itself.
        for (auto& [type, factory] : factories)
            factory = [last,
                       usual = factory](LevelStage& stage) -> Dealt<std::unique_ptr<LevelGame>> {
                if (stage.next || last == Last::ends) return usual(stage);
                if (last == Last::goesOnToAFinale) return std::make_unique<Finale>(stage);
                return std::unexpected(Unplayable{"no cards"});
            };
        Played p(factories);
        // Reads the stored file anew at each call, so it shows what a closed window would leave,
        // not what the game holds in memory.
        const auto onTheDisk = [&] {
            const auto text = p.t.world->files().readDocument("levelDataRavozSecondGradeMath.txt");
            const LevelProgress stored = LevelProgress::fromJson(text.value()).value();
            return stored.completed({.number = 2}) && stored.awake({.number = 3});
        };
        p.start(2);
        const auto games = std::ssize(p.t.game.packs.content().gamesOf(2));
        // Stops as soon as the count reaches the last game, when nothing may be stored yet. The
        // 2500 ms that follow cover the one second that a game of Results takes to end.
        REQUIRE(p.t.world.passUntil([&] { return p.scene->curGame() == games; }, 60s));
        CHECK_FALSE(onTheDisk());
        p.t.world.pass(2500ms);
        CHECK_FALSE(p.closed());
        CHECK(onTheDisk());
        CHECK_FALSE(p.t.game.packs.levels.completed({.number = 2}));  // its star is still to pop
        // A finale is still part of the last game, so balloons and the end of the music are not
        // looked for.
        if (last == Last::goesOnToAFinale) continue;
        CHECK_FALSE(p.t.game.layers.balloonGroup->empty());
        CHECK_FALSE(p.t.world->audio().busy(channel::kLevelMusic));
    }
}

TEST_CASE("wild taps with three fingers finish a level like any others") {
    Played p;
    Rng rng(3);
    for (int level = 1; level <= 4; ++level) {
        p.start(level);
        for (int i = 0; i < 3000 && !p.closed(); ++i)
            p.t.world.touch({double(rng.between(0, 511)), double(rng.between(60, 383))},
                            rng.between(0, 2));
        CHECK(p.closed());
        p.t.world.pass(2s);
        p.checkCleared();
    }
    CHECK(p.t.screens.outcomes == std::vector(4, Outcome::Won));
}

TEST_CASE("the sky is as the map left it, whatever the level needed") {
    Played p;
    DisplayLayers& layers = p.t.game.layers;
    // Set by hand before the level starts, so that a scene which went back to fixed values, not to
    // those it found, would fail below.
    layers.bgSunGroup->place({40, 100});
    layers.bgCloudsOneGroup->alpha = 0.5;
    p.start(22);
    CHECK(layers.bgLighter->alpha == 1);
    CHECK(layers.bg->alpha == 0);
    CHECK(layers.bgSunGroup->x > 400);
    REQUIRE(p.t.world.passUntil([&] { return p.t.game.menu.buttonsActive(); }, 6s));
    p.scene->leave();
    // No time passes after leave(): all of this has to be put back at once.
    CHECK(layers.bgSunGroup->position() == Vec2{40, 100});
    CHECK(layers.bgCloudsOneGroup->alpha == 0.5);
    CHECK(layers.bg->alpha == 1);
    CHECK(layers.bgLighter->alpha == 0);
}

TEST_CASE("the question stands out: dark or with a dark rim by day, light by night") {
    struct Row {
        PackId pack;
        int level;
        bool night;
    };
    // Weighs the three parts into one brightness from 0 to 1. Kindergarten's cream gives about
    // 0.99, the second grade's blue (5, 78, 124) about 0.24.
    const auto light = [](Colour c) { return 0.3 * c.r + 0.6 * c.g + 0.1 * c.b > 0.5; };
    for (const Row& row : {Row{PackId::Kindergarten, 2, false},
                           {PackId::Kindergarten, 15, false},
                           {PackId::Kindergarten, 28, true},
                           {PackId::Second, 1, false},
                           {PackId::Second, 25, true}}) {
        CAPTURE(row.level);
        Played p;
        p.t.game.packs.choose(row.pack);
        p.start(row.level);
        REQUIRE(p.t.world.passUntil([&] { return p.scene->currentGame() != nullptr; }, 10s));
        for (const auto& line : {p.t.game.layers.questionText, p.t.game.layers.questionTextTwo}) {
            const bool rimmed = line->rim.width >= 2 && !light(line->rim.colour);
            // By night the tint itself must be light, and a rim doesn't help. By day light letters
            // pass only through a dark rim, which Kindergarten's traits make 2.2 wide.
            CHECK(row.night ? light(line->tint) : !light(line->tint) || rimmed);
        }
    }
}

TEST_CASE("a bird that flew by when a level began does not hang in the sky afterwards") {
    Played p;
    const Sky sky(p.t.game);
    const Group& bird = *p.t.game.layers.bgBirdGroup;
    // The bird has to be on its way when the level begins, or the check at the end could pass
    // without proving anything.
    REQUIRE(p.t.world.passUntil([&] { return bird.x < 300; }, 25s));
    p.start(2);
    REQUIRE(p.t.world.passUntil([&] { return p.t.game.menu.buttonsActive(); }, 6s));
    p.scene->leave();
    CHECK(bird.x > 512);
}

TEST_CASE("every level of the second grade can be played to its end") {
    GameFactories factories = test::threeBoxes();  // in place of the mini-games
    addBuiltInGames(factories);
    Played p(factories);
    test::CardPlayer player(p.t, [&] { return p.scene->currentGame(); });
    const int levels = p.t.game.packs.content().numFixedLevels();
    for (int level = 1; level <= levels; ++level) {
        CAPTURE(level);
        p.start(level);
        const bool won = player.playUntil([&] { return p.closed(); }, 2000);
        CAPTURE(p.scene->curGame());
        REQUIRE(won);
        p.t.world.pass(2s);
        p.checkCleared();
    }
    CHECK(p.t.screens.outcomes == std::vector(std::size_t(levels), Outcome::Won));
}

TEST_CASE("a remote or a controller alone plays level after level") {
    GameFactories factories = test::threeBoxes();
    addBuiltInGames(factories);
    for (const char* store : {"Amazon FTV", "Ouya"}) {
        CAPTURE(store);
        Played p(factories, {}, {.appStore = store});
        const auto key = [&](const char* name) {
            if (p.t.game.flags.isFireTV)
                p.t.world->remoteKey(KeyEvent{.keyName = name});
            else
                p.t.world.key(name);
        };
        Rng rng(11);
        for (int level = 1; level <= 6; ++level) {
            CAPTURE(level);
            p.start(level);
            // "select" stands twice, so about one press in three is a choice and the rest wander.
            constexpr std::array keys{"left", "right", "up", "down", "select", "select"};
            for (int i = 0; i < 9000 && !p.closed(); ++i) {
                key(rng.pick(keys));
                p.t.world.pass(150ms);
            }
            CAPTURE(p.scene->curGame());
            REQUIRE(p.closed());
            p.t.world.pass(2s);
            p.checkCleared();
        }
    }
}
