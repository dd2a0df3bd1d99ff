/*
 * Plays the title screen inside a whole simulated game. A case builds a MenuGame from its
 * settings, starts it, and then drives it with touches and simulated time. It checks the menu's
 * state, the sound heard, the saved data and the bounds of nodes on the stage. To leave the title
 * and come back, a case touches play, waits for select, touches back and waits for title; each
 * wait has to be over before the next step means anything.
 */
#include "menus/title_screen.h"

#include "app/day_records.h"
#include "support/menu_game.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <fstream>
#include <map>

using namespace ravoz;
using test::MenuGame;

namespace {

const std::string kWelcome = "Audio/hiWelcomeToRavozMathGames.mp3", kHi = "Audio/hi.mp3";

}  // namespace

TEST_CASE("the first opening greets with the game's name, later ones now and then") {
    test::TemporaryFolder documents;
    std::map<std::string, int> greetings;
    // The folder is made outside the loop, so the saved data go on from one game to the next:
    // appOpenNum is 1 in the first round and 31 in the last.
    for (std::uint64_t opening = 1; opening <= 31; ++opening) {
        MenuGame game({.documents = documents.path()}, {}, opening);
        game.start();
        CHECK(game.t.game.savedData().appOpenNum == int(opening));
        if (opening == 1)
            CHECK(game.heard(7) == kWelcome);
        else
            ++greetings[game.heard(7)];
        // Openings 1 to 3 also go to the selection and back. The way back brings kHi even in the
        // first opening, whose start brought kWelcome.
        if (opening > 3) continue;
        game.touch("play");
        game.wait(ScreenState::select);
        game.touch("back");
        game.wait(ScreenState::title);
        CHECK(game.heard(7) == kHi);
    }
    // Openings 2 to 31 make 30 greetings. At least 4 and 12 of them are fixed here, and up to 14
    // are left open. A greeting that was not heard at all is added by operator[] as 0 and fails
    // its check.
    CHECK(greetings[kWelcome] >= 4);
    CHECK(greetings[kHi] >= 12);
}

TEST_CASE("the title comes in once, and takes no touch before it greets") {
    MenuGame game;
    game.t.game.savedData().enableSounds = false;
    game.startUp.init();
    REQUIRE(game.t.world.passUntil([&] { return game.t.game.menu.playingTitleStart; }, 5s));
    // 29 rounds, each with one more title() and a touch while the title is still coming in. If
    // title() began anew, a second presenter would be found at the end.
    for (Millis passed{0}; passed < 1450ms; passed += 50ms) {
        game.menus->titleScreen.title();
        game.t.world.touch({360, 290});
        game.t.world.pass(50ms - 2 * kFrame);
        CHECK_FALSE(game.t.game.menu.buttonsActive());
    }
    game.t.world.pass(100ms);
    CHECK(game.at(ScreenState::title));
    // Sounds are off: the title has to reach its state although no greeting is heard.
    CHECK(game.heard(7) == "");
    CHECK(game.t.world.findAll("presenter").size() == 1);
}

TEST_CASE("coming back to the title after midnight counts the new day") {
    // A minute before midnight, early in a month: the 3rd becomes the 4th, so day + 1 holds
    // without a change of month.
    MenuGame game(
        {.startTime = fromLocalDate({.year = 2030, .month = 5, .day = 3, .hour = 23, .min = 59})});
    game.start();
    const LocalDate first = *game.t.game.savedData().currentDate;
    game.t.world.pass(1min);
    game.touch("play");
    game.wait(ScreenState::select);
    game.touch("back");
    game.wait(ScreenState::title);
    const LocalDate second = *game.t.game.savedData().currentDate;
    CHECK(second.day == first.day + 1);
    CHECK(game.t.game.savedData().days[dayKey(second)].opened);
}

TEST_CASE("desktop editions have a way out beside the button for parents") {
    for (const char* store : {"Mac", "Windows", "Chrome"}) {
        CAPTURE(store);
        MenuGame game({}, {.appStore = store});
        game.start();
        game.t.world.pass(1s);
        const NodeRef exit = game.t.world.find("exitGame"),
                      parents = game.t.world.find("openParentsMenu");
        REQUIRE(exit);
        CHECK(bool(parents) == (std::string(store) != "Chrome"));
        if (parents) CHECK(parents->stageBounds().right() < exit->stageBounds().x + 5);
        CHECK_FALSE(game.t.world.find("promo"));
        game.touch("exitGame");
        CHECK(game.t.world->quitting());
    }
}

TEST_CASE("a promotion stays in its corner, whatever its settings say") {
    struct Case {
        const char* place;
        bool shown;
    };
    // With x and y as the middle, the first case reaches 78 + 62 = 140 and 36 + 28 = 64, just the
    // limits checked below. The second is too large, the third far outside, and both have to be
    // brought into the corner. A negative size shows nothing.
    for (const Case& c : {
             Case{R"("width": 124, "height": 56, "x": 78, "y": 36)", true},
             Case{R"("width": 500, "height": 380, "x": 256, "y": 192)", true},
             Case{R"("width": 60, "height": 20, "x": -900, "y": 1e9)", true},
             Case{R"("width": -9, "height": -9, "x": 78, "y": 36)", false},
         }) {
        CAPTURE(c.place);
        const test::TemporaryFolder documents;
        // The stream is a temporary, so the file is closed at the end of this statement, before
        // the game is made.
        std::ofstream(documents.path() / "promokitSettings.txt")
            << R"({"Google Play": {"mainmenuPromo": [{"fileName": "promoLogic.png",)"
            << R"("path": "Images/UI/", )" << c.place << "}]}}";
        MenuGame game({.documents = documents.path()});
        game.start();
        game.t.world.pass(1s);
        const NodeRef promo = game.t.world.find("Images/UI/promoLogic.png");
        REQUIRE(bool(promo) == c.shown);
        if (promo) {
            const Rect place = promo->stageBounds(), safe = game.t.world->stage().metrics().safe;
            CHECK(place.x >= safe.x);
            CHECK(place.y >= safe.y);
            CHECK(place.right() <= safe.x + 140);
            CHECK(place.bottom() <= safe.y + 64);
        }
        game.touch("play");
        game.wait(ScreenState::select);
    }
}

TEST_CASE("everything is on the screen, whatever its shape, and after it has changed") {
    for (const PixelSize size :
         {PixelSize{1024, 768}, PixelSize{2400, 1080}, PixelSize{800, 480}}) {
        // Only 2400 by 1080 is wider than twice its height (2160) and gets a notch of 90 on both
        // sides.
        const int notch = size.w > 2 * size.h ? 90 : 0;
        CAPTURE(size.w);
        MenuGame game({.screen = {1366, 768}});
        game.start();
        game.t.world.pass(1s);
        game.t.world->resize(size, {.left = notch, .right = notch});
        // First what already stood there when the screen changed, then the same after leaving and
        // coming back.
        for (const bool later : {false, true}) {
            CAPTURE(later);
            if (later) {
                game.touch("play");
                game.wait(ScreenState::select);
                game.touch("back");
                game.wait(ScreenState::title);
            }
            game.t.world.pass(1s);
            const Rect safe = game.t.world->stage().metrics().safe;
            for (const char* name : {"titleGameLogo", "openParentsMenu", "promo"}) {
                CAPTURE(name);
                const NodeRef node = game.t.world.find(name);
                REQUIRE(node);
                const Rect place = node->stageBounds();
                CHECK(place.x >= safe.x - 1);
                CHECK(place.right() <= safe.right() + 1);
                CHECK(place.y >= safe.y);
            }
        }
    }
}
