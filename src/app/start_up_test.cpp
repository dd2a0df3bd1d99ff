/*
 * Drives the start-up through simulated time and checks the order in which it calls the screens,
 * with and without a mute switch that reports silence. Further cases cover the title's drifting
 * dots, the bird's place after a resize and the table of remote keys.
 */
#include "app/start_up.h"
#include "app/remote_keys.h"
#include "support/test_game.h"

#include <doctest/doctest.h>

using namespace ravoz;
using Calls = std::vector<std::string>;

TEST_CASE("the logo fades in over the music, everything is built, and the title comes") {
    test::TestGame t;
    StartUp start(t.game);
    start.init();
    CHECK(t.world->audio().busy(1));
    t.world.pass(1s);
    CHECK(t.game.layers.logoMain->alpha > 0.8);
    CHECK_FALSE(start.finished());
    // Now 1200 ms have passed, more than the logo's 1100 ms, so buildScreens has run.
    t.world.pass(200ms);
    CHECK(start.finished());
    // The fade-out begins about 1105 ms after init and takes 1100 ms, so it is over by 2300 ms.
    t.world.pass(1100ms);
    CHECK(t.game.layers.logoMain->alpha == 0);
    // With no mute switch to ask, the opening counts as the fade-out begins, ahead of the title.
    CHECK(t.screens.calls == Calls{"buildMenus", "countOpening", "title"});
    CHECK(t.game.savedData().startDate->hour == 0);
    CHECK(t.world->files().readDocument("savedData.txt"));
    CHECK(t.world->problems().empty());
}

TEST_CASE("music that is switched off runs silently from the start") {
    test::TestGame t;
    t.game.savedData().enableMusic = false;
    StartUp start(t.game);
    start.init();
    CHECK(t.world->audio().busy(1));
    CHECK(t.world->audio().volume(1) == 0);
}

TEST_CASE("a muted phone says so, and its opening counts when the message is closed") {
    // Answers inside the call to ask, so the alert is up as soon as the logo starts to leave.
    struct Muted : MuteSwitch {
        void ask(std::function<void(bool)> answer) override { answer(true); }
    } muted;
    test::TestGame t({.device = {.platform = "ios", .platformVersion = "14.0", .model = "iPhone"},
                      .services = {.muteSwitch = &muted}},
                     {.appStore = "iTunes"});
    StartUp start(t.game);
    start.init();
    t.world.pass(3s);
    // The title does not wait for the alert; only the count does.
    CHECK(t.screens.calls == Calls{"buildMenus", "title"});
    REQUIRE(t.world->alertShown());
    t.world.key("enter");
    CHECK(t.screens.calls.back() == "countOpening");

    // While appStart is true a resumed event is ignored, so it is cleared to let the check run
    // again.
    t.game.menu.appStart = false;
    t.world->system({SystemEvent::Type::resumed});
    t.world.pass(100ms);
    CHECK(t.world->alertShown());
}

TEST_CASE("the dots drift for ever without a gap") {
    test::TestGame t;
    StartUp start(t.game);
    const auto lowest = [&] {
        double y = 0;
        for (const auto& dot : start.dots.dots()) y = std::max(y, dot.y);
        // y grows downwards, so the largest one belongs to the lowest dot.
        return y;
    };
    for (int frame = 0; frame < 20000; ++frame) {
        start.dots.moveTitleDots();
        // 384 is the content height: some dot must still be below the bottom edge at each of the
        // 20 samples.
        if (frame % 1000 == 0) CHECK(lowest() > 384);
    }
}

TEST_CASE("the bird waits beside the screen, also when the window grows") {
    test::TestGame t;
    const Sky sky(t.game);
    // The sky exists before the resize, so the bird has to be moved for the wider screen.
    t.world->resize({1920, 1080});
    CHECK(t.game.layers.bgBirdGroup->x > t.game.screen().screenEdgeX + 20);
}

TEST_CASE("a remote's keys arrive under the game's names, others are left to the system") {
    struct Case {
        const char* platform;
        int code;
        const char* name;
    };
    // Code 82 stands here twice because its name depends on the platform, and 4 and 97 both mean
    // "back".
    for (const Case& c : {Case{"Android", 4, "back"}, Case{"Android", 97, "back"},
                          Case{"Android", 82, "menu"}, Case{"Win", 82, "mediaRewind"},
                          Case{"Mac OS X", 36, ""}, Case{"Android", 24, ""}, Case{"Win", 0, ""}}) {
        CAPTURE(c.code);
        CHECK(remoteKeyName(c.platform, c.code) == c.name);
    }
}
