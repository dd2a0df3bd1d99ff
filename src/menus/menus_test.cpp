/*
 * Plays the menus together with the real map, while levels are merely recorded. One case walks the
 * whole way there and back, one taps at random to find a dead end, and one checks the habits of
 * the Apple TV. `WithMap` answers the calls that the menus and the map make to other screens.
 */
#include "menus/menus.h"

#include "map/level_map.h"
#include "support/cloud.h"
#include "support/menu_game.h"

#include <doctest/doctest.h>

using namespace ravoz;

namespace {

// With the real map behind the chooser; its levels are only written down.
struct WithMap : test::MenuGame {
    using MenuGame::MenuGame;
    // Made at the first visit, then kept and opened again, so later visits meet whatever an
    // earlier one left behind.
    std::optional<LevelMap> map;

    void buildMap() override {
        if (!map) map.emplace(t.game, *startUp.sky);
        map->open();
    }
    void leaveMap() override { map->leave(); }
    // No level runs, so this does the least that lets a player leave again: it shows the back
    // button and opens the buttons.
    void enterLevel(const LevelStart& start) override {
        ScreenLog::enterLevel(start);
        t.game.layers.backButton->alpha = 1;
        t.game.menu.makeButtonsActive();
    }
    void leaveLevel() override {
        t.game.menu.closeButtons();
        t.game.layers.bgWhite->alpha = 0;
        // Needs a level entered before, as it takes the last one recorded.
        map->levelClosed(entered.back(), Outcome::Left);
    }
    // True once the map also takes touches, not merely when its state is set.
    bool onMap() { return t.game.menu.onMap() && t.game.menu.buttonsActive(); }
};

}  // namespace

TEST_CASE("from the title to the map and all the way back, twice") {
    WithMap game;
    game.start();
    const DisplayLayers& layers = game.t.game.layers;
    // The second round finds what the first failed to put back, as the chooser and the map are the
    // same objects.
    for (int round = 0; round < 2; ++round) {
        game.touch("play");
        game.wait(ScreenState::select);
        game.touch("Second");
        REQUIRE(game.t.world.passUntil([&] { return game.onMap(); }, 4s));
        game.t.world.pass(1s);
        CHECK(layers.bgTitle->alpha == 0);
        CHECK(layers.titleDotsGroup->alpha == 0);
        CHECK(layers.mainContainer2->alpha == 0);
        CHECK(layers.backButton->alpha == 1);

        game.touch("back");
        CHECK_FALSE(game.onMap());
        game.wait(ScreenState::select);
        CHECK_FALSE(game.t.game.menu.onMap());
        game.t.world.pass(500ms);
        CHECK(layers.bgTitle->alpha == 1);
        CHECK(layers.mainContainer->alpha == 0);
        CHECK(layers.bgSunGroup->alpha == 0);
        game.touch("back");
        game.wait(ScreenState::title);
        game.t.world.pass(1s);
        CHECK(layers.backButton->alpha == 0);
    }
    CHECK(game.t.world->problems().empty());
}

TEST_CASE("wild taps with three fingers lead nowhere without a way on") {
    for (std::uint64_t seed = 1; seed <= 4; ++seed) {
        CAPTURE(seed);
        WithMap game({.screen = {1366, 768}}, {}, seed);
        game.startUp.init();
        Rng rng(seed);
        const Rect screen = game.t.world->stage().metrics().screen;
        Millis active{0};
        std::map<std::string, int> seen;
        const std::vector<std::string> buttons{"back", "openParentsMenu", "promo", "musicOn", "1",
                                               "7",    "gateExit"};
        for (int i = 0; i < 12000; ++i) {
            Vec2 place{rng.real(screen.x, screen.right()), rng.real(screen.y, screen.bottom())};
            const NodeRef button = game.t.world.find(rng.pick(buttons));
            // A button that is on the stage is aimed at about half the time; otherwise the random
            // place stands. Without this, small buttons would rarely be hit.
            if (button && rng.coin()) place = button->stageBounds().centre();
            const int finger = rng.between(0, 2);
            rng.coin() ? game.t.world.touch(place, finger) : game.t.world.press(place, finger);
            // About 300 of the 12000 steps let time pass, up to three seconds, so taps fall both
            // into the middle of slides and after them.
            if (rng.oneIn(40)) game.t.world.pass(Millis(rng.between(100, 3000)));
            if (game.t.game.menu.buttonsActive()) active = game.t.world->now();
            // The point of the test: buttons may close during a change of screen, but not for
            // eight seconds on end.
            REQUIRE(game.t.world->now() - active < 8s);
            ++seen[std::string(wordOf(game.t.game.menu.currentState()))];
        }
        // Guards the test itself, since taps that never got beyond the title would prove little.
        for (const char* state : {"title", "select", "parentalGate", "game"}) {
            CAPTURE(state);
            CHECK(seen[state] > 0);
        }
        CHECK(game.t.world->problems().empty());
    }
}

TEST_CASE("the Apple TV keeps nothing on its disk, and its menu key leaves the title") {
    test::Cloud cloud;
    test::MenuGame game({.device = {.model = "Apple TV"}, .services = {.cloudStore = &cloud}},
                        {.appStore = "iTunes"});
    game.start();
    CHECK_FALSE(game.t.world->files().hasDocument("promokitSettings.txt"));
    // The settings are there although no file holds them.
    CHECK_FALSE(game.kit.settings.links.privacyPolicy.empty());
    CHECK(game.t.world.find("titleBackButton"));
    game.t.world.key("select");
    game.wait(ScreenState::select);
    game.t.world.key("menu");
    game.wait(ScreenState::title);
    // On the chooser the menu key just goes back; the same key on the title then leaves the game.
    CHECK_FALSE(game.t.world->quitting());
    game.t.world.key("menu");
    CHECK(game.t.world->quitting());
}
