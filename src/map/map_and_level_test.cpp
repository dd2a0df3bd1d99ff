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
    bool passUntil(const std::function<bool()>& condition) {
        return v.t.world.passUntil(condition, 3min);
    }

    MapVisit v;
    std::optional<PlayScene> scene;
};

}  // namespace

TEST_CASE("levels follow one another over the map until the child goes back") {
    Joined j;
    MapVisit& v = j.v;
    const DisplayLayers& layers = v.game.layers;
    v.tap();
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
    REQUIRE(j.passUntil([&] { return j.scene->curGame() == 2; }));
    v.pass(1400ms);
    j.scene->leave();
    v.pass(1300ms);
    CHECK(v.usable());
    CHECK(v.centre() == 6);
    CHECK_FALSE(v.game.packs.levels.completed(v.at(7)));
    v.pass(1min);
    CHECK_FALSE(j.scene->playing());
    CHECK(v.t.world->audio().volume(1) == 1);
}
