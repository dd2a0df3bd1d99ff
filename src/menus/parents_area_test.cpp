/*
 * Plays the gate and the parents' options as a player would, on a game without a real screen or
 * clock. Nodes are touched by name, game time is passed by hand, and the outcome is read from the
 * menu state, the nodes that can be found, the opened links and the stored data. The usual path is
 * start, ask for the options, type at the gate, then wait for the new state. That state comes
 * before the pictures have finished moving, so many checks let some more time pass first.
 */
#include "menus/menus.h"

#include "support/menu_game.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

using namespace ravoz;
using test::MenuGame;

namespace {

// A missing node and one that isn't a Text both end as null in the cast, and so as an empty
// string.
std::string gateText(MenuGame& game) {
    const auto words = std::dynamic_pointer_cast<Text>(game.t.world.find("gateNumberWords"));
    return words ? words->text() : "";
}

// Starts from the title, where the button stands. It returns as soon as the state has changed,
// which ParentsPanel::open does first, so the panel may still be sliding.
void openPanel(MenuGame& game) {
    game.touch("openParentsMenu");
    game.typeAtGate(true);
    game.wait(ScreenState::parentsMenu);
}

}  // namespace

TEST_CASE("the parents' options stand behind three written digits") {
    MenuGame game;
    game.start();
    game.touch("openParentsMenu");
    CHECK(game.t.game.menu.currentState() == ScreenState::parentalGate);
    const std::string words = gateText(game);
    // A wrong answer has its own sound and leaves the gate standing. 800 ms later the same three
    // words are still there: no new digits have been drawn.
    game.typeAtGate(false);
    CHECK(game.heard(10) == "Audio/bwip.mp3");
    game.t.world.pass(800ms);
    CHECK(gateText(game) == words);
    CHECK(game.t.game.menu.currentState() == ScreenState::parentalGate);
    game.typeAtGate(true);
    CHECK(game.heard(10) == "Audio/xyloUp.mp3");
    game.wait(ScreenState::parentsMenu);
    // The state changes at once, the pictures go more slowly. After a second neither the title's
    // nodes nor the gate's way out may be found.
    game.t.world.pass(1s);
    for (const char* gone : {"play", "openParentsMenu", "promo", "presenter", "gateExit"})
        CHECK_FALSE(game.t.world.find(gone));

    // Going back fades the panel to alpha 0 and keeps its nodes, so the two checks for "musicOn"
    // and "back" rest on `find` passing over what can't be seen. Touching "play" then shows that
    // the title takes touches again.
    game.touch("back");
    game.wait(ScreenState::title);
    game.t.world.pass(1s);
    CHECK_FALSE(game.t.world.find("musicOn"));
    CHECK_FALSE(game.t.world.find("back"));
    game.touch("play");
    game.wait(ScreenState::select);
}

TEST_CASE("parents are told when nothing can be saved, also from a switch on") {
    // A folder that isn't empty takes the place of the file that saving writes first, so it can
    // neither be opened for writing nor simply removed. The test runs once with this obstacle from
    // the start and once without.
    for (const bool full : {false, true}) {
        const test::TemporaryFolder documents;
        const auto inTheWay = documents.path() / "savedData.txt.new";
        if (full) std::filesystem::create_directories(inTheWay / "full");
        MenuGame game({.documents = documents.path()});
        game.start();
        CHECK(game.t.world->files().written() != full);
        openPanel(game);
        game.t.world.pass(1s);
        CHECK(bool(game.t.world.find("unsaved")) == full);

        // Now the other way round, while the panel stays open: where saving failed it works again,
        // and where it worked it fails.
        full ? std::filesystem::remove_all(inTheWay)
             : std::filesystem::create_directories(inTheWay / "full");
        // Turning a switch saves the data, and with this attempt the game learns that things have
        // changed. The notice is set anew in each frame, so 100 ms are enough for it to come or
        // go.
        game.touch("musicOn");
        CHECK(game.t.world->files().written() == full);
        game.t.world.pass(100ms);
        CHECK(bool(game.t.world.find("unsaved")) != full);
    }
}

TEST_CASE("a touch beside the gate's board leaves it, over the title and over the map") {
    struct Case {
        Vec2 fromMiddle;
        bool leaves;
    };
    // Seven points, tried over the title and over the map. The board doesn't lie evenly around the
    // middle: 145 to the left of it, at {111, 192}, a touch stays on the board, while 145 to the
    // right, at {401, 192}, it leaves.
    for (const bool map : {false, true})
        for (const Case& c : {Case{{-145, 0}, false}, Case{{145, 0}, true}, Case{{0, -125}, false},
                              Case{{160, -144}, true}, Case{{0, 25}, false}, Case{{0, 150}, true},
                              Case{{-220, 0}, true}}) {
            CAPTURE(map);
            CAPTURE(c.fromMiddle.x);
            CAPTURE(c.fromMiddle.y);
            MenuGame game;
            game.start();
            // The gate has to give back the state it was opened over, so this is entered before
            // the gate opens.
            const ScreenState before = map ? ScreenState::select : ScreenState::title;
            game.t.game.menu.enter(before);
            game.openParentalGate(map ? "selectableChar" : "parentsMenu");
            game.t.world.pass(100ms);
            game.t.world.touch(Vec2{256, 192} + c.fromMiddle);
            CHECK((game.t.game.menu.currentState() == before) == c.leaves);
            if (!c.leaves) continue;
            // The former state is back at once but its buttons are still closed, so the same hasty
            // finger can't press what lies behind the gate.
            CHECK_FALSE(game.t.game.menu.buttonsActive());
            game.wait(before);
            // Time enough for a late call to show itself: leaving may neither open a link nor go
            // to another screen.
            game.t.world.pass(2s);
            CHECK(game.opened.empty());
            CHECK(game.t.game.menu.currentState() == before);
        }
}

TEST_CASE("hasty fingers at the gate: one digit a touch, and none while it shakes") {
    MenuGame game;
    game.start();
    game.openParentalGate("parentsMenu");
    game.t.world.pass(100ms);
    const std::string words = gateText(game);
    // The touches run 1, 7, 7, 1, 7, 7 and so on with no pause from the test. The second condition
    // ends the loop if the gate should open, and then the checks below fail.
    for (int i = 0; i < 400 && game.t.game.menu.currentState() == ScreenState::parentalGate; ++i)
        game.touch(std::to_string(i % 3 == 0 ? 1 : 7));  // wrong, always
    CHECK(gateText(game) == words);
    // The last touches may have left one or two digits typed, so the first right answer can still
    // come out wrong. The loop waits until the buttons work again and answers anew, until the gate
    // opens or the buttons stay closed for a second.
    game.t.world.pass(1s);
    while (game.t.world.passUntil([&] { return game.t.game.menu.buttonsActive(); }, 1s) &&
           game.t.game.menu.currentState() == ScreenState::parentalGate) {
        game.typeAtGate(true);  // perhaps behind some digits that are there
        game.t.world.pass(1s);
    }
    CHECK(game.t.game.menu.currentState() == ScreenState::parentsMenu);
}

TEST_CASE("the digits of a keyboard open the gate too, typed as fast as one can") {
    MenuGame game;
    game.start();
    game.openParentalGate("parentsMenu");
    game.t.world.pass(1s);
    // The digits asked for go in as key presses, with no time passed by the test between them.
    for (const int digit : test::askedAtGate(game.t.world)) game.t.world.key(std::to_string(digit));
    game.wait(ScreenState::parentsMenu);
}

TEST_CASE("the switches change what they say at once, and for good") {
    struct Row {
        const char* name;
        bool SavedData::*enabled;
    };
    MenuGame game;
    game.start();
    openPanel(game);
    SavedData& data = game.t.game.savedData();
    for (const Row& row :
         {Row{"music", &SavedData::enableMusic}, Row{"promo", &SavedData::enablePromo},
          Row{"sound", &SavedData::enableSounds}}) {
        CAPTURE(row.name);
        const std::string name = row.name;
        // The name touched is that of the present state: for `false` the test touches "musicOn",
        // after which "musicOff" is found. The last round leaves the switch off, which the checks
        // after the loop need.
        for (const bool on : {false, true, false}) {
            game.touch(name + (on ? "Off" : "On"));
            CHECK(data.*row.enabled == on);
            CHECK(bool(game.t.world.find(name + "On")) == on);
            CHECK(bool(game.t.world.find(name + "Off")) == !on);
            // Checked for the other switches too. Music ends its own rounds off, so the volume has
            // to stay 0 while promotions and sounds are turned.
            CHECK(game.t.world->audio().volume(1) == (data.enableMusic ? 1 : 0));
            // A second SaveData reads the store afresh, so this sees what was written and not what
            // the game holds in memory.
            SaveData stored(game.t.game.store, "{}");
            stored.load();
            CHECK(stored.savedData.*row.enabled == on);
        }
    }
    game.touch("back");
    game.wait(ScreenState::title);
    game.t.world.pass(1s);
    CHECK_FALSE(game.t.world.find("promo"));
    CHECK(game.heard(7) == "Audio/hiWelcomeToRavozMathGames.mp3");  // before sounds went off
}

TEST_CASE("each edition offers parents what it has") {
    struct Case {
        Version version;
        bool promotions, rate, privacy;
    };
    // The Windows row keeps the promotions switch yet has neither link, because the panel asks two
    // different flags: one for the switch, one for the links.
    for (const Case& c :
         {Case{{}, true, true, true}, Case{{.appStore = "Samsung"}, true, false, true},
          Case{{.appStore = "Windows"}, true, false, false},
          Case{{.bundleID = kPromoFreeBundle}, false, false, false}}) {
        CAPTURE(c.version.appStore);
        MenuGame game({}, c.version);
        game.start();
        openPanel(game);
        CHECK(bool(game.t.world.find("musicOn")));
        CHECK(bool(game.t.world.find("promoOn")) == c.promotions);
        CHECK(bool(game.t.world.find("rateApp")) == c.rate);
        CHECK(bool(game.t.world.find("privacyPolicy")) == c.privacy);
        if (c.rate) game.touch("rateApp");
        if (c.privacy) game.touch("privacyPolicy");
        // The two bools add up to the number of links expected, for Samsung 0 + 1 = 1. The privacy
        // policy is touched last, so it must be the last one opened.
        CHECK(game.opened.size() == std::size_t(c.rate + c.privacy));
        if (c.privacy) CHECK(game.opened.back() == "https://ravoz.example/privacy");
    }
}

TEST_CASE("behind the gate a promotion opens its link, and the screen is as it was") {
    struct Case {
        const char* store;
        PackId pack;
        const char *scene, *link;
    };
    // The same pack leads to another link in each store, and for Samsung to none: the gate opens
    // there, and the map comes back with nothing opened. The last row goes through the title's
    // promotion instead.
    for (const Case& c :
         {Case{"Google Play", PackId::Second, "selectableChar",
               "https://ravoz.example/google-play/logic"},
          Case{"Amazon", PackId::Second, "selectableChar", "https://ravoz.example/amazon/logic"},
          Case{"iTunes", PackId::Second, "selectableChar",
               "https://ravoz.example/logic&uo=4&at=ravozm"},
          Case{"Samsung", PackId::Second, "selectableChar", ""},
          Case{"iTunes", {}, "promo", "promo"}}) {
        CAPTURE(c.store);
        CAPTURE(c.scene);
        MenuGame game({}, {.appStore = c.store});
        game.start();
        const bool title = std::string(c.scene) == "promo";
        if (title) {
            game.t.world.pass(1s);
            game.touch("promo");
        } else {
            game.t.game.packs.choose(c.pack);
            game.t.game.menu.enter(ScreenState::select);
            game.openParentalGate(c.scene);
            game.t.world.pass(100ms);
        }
        game.typeAtGate(true);
        game.wait(title ? ScreenState::title : ScreenState::select);
        // The title picks its promotion by chance, so the link expected is asked of the promotion
        // itself and the one in the row isn't used.
        const std::string link = title ? game.menus->titleScreen.promotion.promoLink() : c.link;
        CHECK(game.opened == (link.empty() ? std::vector<std::string>{} : std::vector{link}));
        if (title) CHECK(game.t.world.find("promo"));
    }
}
