/*
 * Joins the map to a real play scene and checks the crossings between them. Joined takes the place
 * of the screens, logs each crossing and passes it on: enterLevel goes to the scene, levelClosed
 * to the map. Its games win by themselves after a second, so a test taps once, lets time pass and
 * watches the chain of levels.
 */
#include "engine/silent_audio.h"
#include "play/play_scene.h"
#include "support/map_visit.h"
#include "support/three_boxes.h"

#include <doctest/doctest.h>

#include <optional>

using namespace ravoz;
using test::MapVisit;

namespace {

// The map and the play scene, joined as in the game. Every game of a level wins itself.
struct Joined : test::ScreenLog {
    Joined() : v({.finished = 3}) {
        GameFactories factories = test::threeBoxes();
        for (auto& [type, factory] : factories)
            factory = [](LevelStage& stage) {
                struct Won : LevelGame {
                    explicit Won(LevelStage& s) : scope(s.game.engine) {
                        scope.after(1s, [&s] { s.finished(GameResult::Won); });
                    }
                    Scope scope;
                };
                return std::make_unique<Won>(stage);
            };
        // The scene needs the game inside v, so it is made only here. The screens are redirected
        // last, when there is a scene to pass calls on to.
        scene.emplace(v.game, std::move(factories));
        v.game.screens = this;
    }
    void enterLevel(const LevelStart& start) override {
        ScreenLog::enterLevel(start);
        scene->startLevel(start);
    }
    void levelClosed(const LevelStart& start, Outcome outcome) override {
        ScreenLog::levelClosed(start, outcome);
        v.map.levelClosed(start, outcome);
    }
    bool countsBalloons() const override { return scene->countsBalloons(); }
    bool passUntil(const std::function<bool()>& condition) {
        return v.t.world.passUntil(condition, 3min);
    }

    // v is declared before scene, so the scene is destroyed first, while the game it uses still
    // exists.
    MapVisit v;
    std::optional<PlayScene> scene;
};

}  // namespace

TEST_CASE("levels follow one another over the map until the child goes back") {
    Joined j;
    MapVisit& v = j.v;
    const DisplayLayers& layers = v.game.layers;
    v.tap();
    // Only level 4 is started by a tap; 5 and 6 must follow by themselves.
    for (int level = 4; level <= 6; ++level) {
        CAPTURE(level);
        REQUIRE(j.passUntil([&] { return j.scene->playing(); }));
        CHECK(j.entered.back().level == level);
        CHECK(layers.mainContainer->alpha == 0);
        REQUIRE(j.passUntil([&] { return !j.scene->playing(); }));
        CHECK(v.game.packs.levels.completed(v.at(level)));
        v.pass(2s);
        CHECK(layers.mainContainer->alpha == 1);
        CHECK(layers.bgWhite->alpha == 0);
        CHECK(layers.bgWhiteTwo->alpha == 0);
        CHECK(layers.backButton->alpha == 0);  // the map goes on by itself
        CHECK(layers.bgCloudsOneGroup->alpha == 1);
        CHECK(v.centre() == level - 1);
    }
    // Level 7 has begun by itself too, but is left before its end. It is therefore not saved as
    // won, and the map stays at index 6 for a free choice.
    REQUIRE(j.passUntil([&] { return j.scene->curGame() == 2; }));
    v.pass(1400ms);
    j.scene->leave();
    v.pass(1300ms);
    CHECK(v.usable());
    CHECK(v.centre() == 6);
    CHECK_FALSE(v.game.packs.levels.completed(v.at(7)));
    // A whole minute without a new level shows that leaving has broken the chain.
    v.pass(1min);
    CHECK_FALSE(j.scene->playing());
    CHECK(v.t.world->audio().volume(1) == 1);
}

TEST_CASE("all popped balloons are counted before the next host says its name") {
    for (const Millis pause : {80ms, 180ms, 250ms}) {
        CAPTURE(pause.count());
        Joined j;
        Headless& world = j.v.t.world;
        auto& audio = dynamic_cast<SilentAudio&>(world->audio());
        audio.keepHeard = true;
        j.v.tap();
        REQUIRE(j.passUntil([&] { return world.find("Images/balloon.png") != nullptr; }));
        int pops = 0, numbers = 0, names = 0;
        // The second entry is the next level, which ends the popping. Each round touches at most
        // one balloon, fully visible and above 380, and then waits for the pause under test.
        while (j.entered.size() == 1) {
            for (const NodeRef& balloon : world.findAll("Images/balloon.png"))
                if (balloon->alpha == 1 && balloon->y < 380) {
                    world.touch(balloon->toStage());
                    ++pops;
                    break;
                }
            world.pass(pause);
        }
        for (const SilentAudio::Heard& clip : audio.heard()) {
            const bool number = clip.channel == 24 || clip.channel == 25;
            const bool name = clip.channel == 9 || clip.channel == 10;
            if (!number && !name) continue;
            CAPTURE(clip.file);
            CHECK_FALSE(clip.cut);
            numbers += number;
            names += name;
        }
        // Guards against a run that passes because hardly a balloon was hit.
        CHECK(pops > 9);
        CHECK(numbers == pops);
        CHECK(names > 0);
    }
}
