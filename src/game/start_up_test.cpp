/*
 * Runs the whole game in a headless world, from its start to a screen or a report. One test opens
 * it as different stores and devices and presses play by key or touch, then looks at where the
 * saved data went. The other spoils one word in a copy of the content and expects the first
 * problem told to name the file and the mistake.
 */
#include <doctest/doctest.h>

#include "engine/testing/headless.h"
#include "game/ravoz_math.h"
#include "support/cloud.h"
#include "support/paths.h"
#include "support/temporary_folder.h"

using namespace ravoz;

TEST_CASE("the game opens and takes its player to the grades on every store's devices") {
    struct Case {
        const char *store, *platform, *model;
        const char* key = "";  // that plays; "": a finger does
        int code = 0;
    };
    for (const Case& c :
         {Case{"Google Play", "Android", "Pixel"},
          Case{"Google Play", "Android", "Nexus Player", "", 23},
          Case{"Amazon", "Android", "AFTM", "", 23}, Case{"Amazon", "Android", "KFTT"},
          Case{"Amazon FTV", "Android", "any", "", 23}, Case{"iTunes", "ios", "iPhone"},
          Case{"iTunes", "tvos", "Apple TV", "buttonA"}, Case{"Mac", "macos", "Mac"},
          Case{"Windows", "win32", "PC"}, Case{"Chrome", "Android", "Chromebook", "enter"},
          Case{"Ouya", "Android", "OUYA", "buttonA"}, Case{"Samsung", "Android", "SM"}}) {
        CAPTURE(c.store);
        CAPTURE(c.model);
        // Declared before the world, which holds its address, so that it is destroyed after it.
        test::Cloud cloud;
        Headless world({.device = {.platform = c.platform, .model = c.model},
                        .services = {.cloudStore = &cloud},
                        .resources = test::assets()});
        const RavozMath math(world.engine(), {.content = test::source() / "content",
                                              .version = {.appStore = c.store}});
        const MenuState& menu = math.game.menu;
        // REQUIRE ends the test here, since the press below counts on active buttons.
        REQUIRE(world.passUntil([&] { return menu.buttonsActive(); }, 5s));
        CHECK(menu.currentState() == ScreenState::title);
        // A code alone is enough for a key press: the Nexus Player has 23 and no key name. The
        // Pixel has neither and gets a touch.
        if (*c.key || c.code)
            world.key(c.key, c.code);
        else
            world.touch(world.placeOf("play"));
        CHECK(
            world.passUntil([&] { return menu.currentSelectState() == SelectState::grades; }, 1s));
        // With the two checks together, the saved data must lie in exactly one place: a file when
        // useSaveFiles is set, the cloud when it isn't.
        CHECK(cloud.texts.contains("savedData") == !math.game.flags.useSaveFiles);
        CHECK(world->files().hasDocument("savedData.txt") == math.game.flags.useSaveFiles);
        for (const std::string& problem : world->problems()) FAIL_CHECK(problem);
    }
}

TEST_CASE("an author who starts in a level reads what is wrong with its pack") {
    struct Case {
        std::string right, wrong, told, file = "grade2/levels.txt";
    };
    for (const Case& c :
         {Case{"touch 8-10", "toch 8-10", "level1/game1: there is no game \"toch\""},
          Case{"host Ralphie", "host Ralfie", "there is no host \"Ralfie\""},
          Case{"playMeadow", "meadow", "there is no ground \"meadow\""},
          Case{"strawberry2", "strawbery", "there is no picture \"Images/strawbery.png\"",
               "grade2/minigames.txt"},
          Case{"gulp", "glup", "there is no sound \"glup\"", "grade2/minigames.txt"},
          Case{"says egg", "says eg", "there is no sound \"eg\"", "shared/minigames.txt"},
          Case{"apple  ", "aple  ", "there is no sound \"aple\"", "shared/voices.txt"},
          Case{"blueOwl", "bleuOwl", "there is no picture \"Images/bleuOwl.png\"",
               "shared/pictures.txt"},
          Case{"findEgg", "findEeg", "there is no picture \"Images/UI/findEeg.png\"",
               "shared/finds.txt"}}) {
        // Each case spoils its own fresh copy, so mistakes don't add up and the source content
        // stays as it is.
        const test::TemporaryFolder content;
        std::filesystem::copy(test::source() / "content", content.path(),
                              std::filesystem::copy_options::recursive);
        const Files files(content.path(), content.path());
        std::string levels = files.readDocument(c.file).value();
        // Changes the first occurrence only. If the right word is no longer in the file, find()
        // gives npos and replace() throws, so an outdated case fails instead of testing nothing.
        levels.replace(levels.find(c.right), c.right.size(), c.wrong);
        files.writeDocument(c.file, levels);
        // Without the spoilt file on disk the game would read good content.
        REQUIRE(files.written());

        Headless world({.resources = test::assets()});
        // Starting in a level leads through skipToLevel(), which reports the mistakes of the
        // chosen pack.
        const RavozMath math(world.engine(),
                             {.content = content.path(),
                              .version = {.sceneSkip = 1, .ravozMathSkip = PackId::Second}});
        world.pass(4s);
        // Must hold before front() is called, which is undefined on an empty list.
        REQUIRE(!world->problems().empty());
        // Only the two ends are compared. In the first case the text starts with
        // "grade2/levels.txt:" and ends with the missing game "toch"; what stands between them is
        // free.
        CHECK(world->problems().front().starts_with(c.file + ":"));
        CHECK(world->problems().front().ends_with(c.told));
    }
}
