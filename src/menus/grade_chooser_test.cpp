/*
 * Drives the grade chooser as a player would, with simulated touches, keys and passing time, and
 * checks screens, sounds and pictures. There is no real map here: what the menus ask of other
 * screens is written down in `game.calls`, and `chosen` reads from it whether a grade led on. The
 * cases cover touch, a broken levels file, remotes and controllers, the way back, and the visiting
 * animals.
 */
#include "menus/menus.h"

#include "support/menu_game.h"
#include "support/temporary_folder.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

using namespace ravoz;
using test::MenuGame;

namespace {

const Device kTvBox{.model = "Nexus Player"};
const Version kConsole{.appStore = "Ouya"};

// The keys of a TV box come as numbers, those of a controller by name.
struct Keys {
    MenuGame& game;
    void press(const std::string& name) {
        constexpr std::array codes{std::pair{"up", 19},     std::pair{"down", 20},
                                   std::pair{"left", 21},   std::pair{"right", 22},
                                   std::pair{"select", 23}, std::pair{"back", 4},
                                   std::pair{"menu", 82}};
        // A controller keeps code 0 and is known by name alone: "back" is sent with 4 on a TV box
        // and with 0 otherwise. A name outside the table gets 0 too.
        int code = 0;
        for (const auto& [key, number] : codes)
            if (name == key && game.t.game.flags.isFireTV) code = number;
        game.t.world.key(name, code);
    }
};

// Goes down through first children until it meets a picture, whose file then tells one animal from
// another. Each group on the way must have a child.
std::string firstPicture(const NodeRef& node) {
    if (const auto picture = std::dynamic_pointer_cast<Picture>(node)) return picture->file();
    return firstPicture(std::dynamic_pointer_cast<Group>(node)->children().front());
}

// Also while it turns somersaults.
bool looksRight(const NodeRef& figure) { return figure->parent()->onStage().a > 0; }

// Lets a second pass before it looks, so it also moves the game on. The count must be exactly one
// over the whole life of the game: a second "buildMap" fails as surely as none.
bool chosen(MenuGame& game, PackId pack = PackId::Second) {
    game.t.world.pass(1s);
    return std::ranges::count(game.calls, "buildMap") == 1 && game.t.game.packs.active() == pack;
}

}  // namespace

TEST_CASE("from the greeting to a grade by touch") {
    MenuGame game;
    game.start();
    Audio& audio = game.t.world->audio();
    CHECK(audio.busy(7));  // "Hi!"
    game.t.world.pass(2s);

    game.touch("play");
    CHECK_FALSE(game.t.game.menu.buttonsActive());
    // Leaving the title cuts the greeting off.
    CHECK_FALSE(audio.busy(7));
    game.wait(ScreenState::select);
    CHECK(audio.busy(11));  // "Choose a game"
    game.t.world.pass(500ms);
    CHECK_FALSE(game.t.world.find("presenter"));
    CHECK_FALSE(game.t.world.find("openParentsMenu"));

    game.touch("Second");
    // The second touch comes while the chooser is already leaving and must not ask for another
    // map; `chosen` would count two.
    game.touch("Second");
    CHECK(audio.busy(7));  // "Second grade"
    CHECK(chosen(game));
    CHECK(game.t.game.layers.bgTitle->alpha == 0);
}

TEST_CASE("a grade that does not load says why and sleeps, until its levels are mended") {
    const test::TemporaryFolder content;
    // The test spoils a levels file, so it works on a copy of the content.
    std::filesystem::copy(test::source() / "content", content.path(),
                          std::filesystem::copy_options::recursive);
    const auto levels = content.path() / "grade2/levels.txt";
    // One line with an unknown word at the end is enough to keep the whole grade from loading.
    std::ofstream(levels, std::ios::app) << "levle 37\n";
    MenuGame game({}, {}, 7, content.path());
    game.start();
    game.touch("play");
    game.wait(ScreenState::select);
    // The same picture is kept through the test, since falling asleep and waking change its file
    // and not the object.
    const auto button = std::dynamic_pointer_cast<Picture>(game.t.world.find("Second"));

    game.touch("Second");
    CHECK(game.t.world->alertShown());
    CHECK(game.t.world->problems().at(0).starts_with("grade2/levels.txt:"));
    CHECK(button->file().ends_with("Asleep.png"));
    game.touch("alert button OK");
    CHECK_FALSE(chosen(game));

    // Mended while the game runs: the next touch has to read the file again and not remember the
    // failure.
    std::filesystem::copy_file(test::source() / "content/grade2/levels.txt", levels,
                               std::filesystem::copy_options::overwrite_existing);
    game.touch("Second");
    CHECK_FALSE(button->file().ends_with("Asleep.png"));
    CHECK(chosen(game));
}

TEST_CASE("remotes and controllers pick a grade with their arrows and the select key") {
    // The first round plays a TV box, the second a controller.
    for (const bool tv : {true, false}) {
        CAPTURE(tv);
        MenuGame game({.device = tv ? kTvBox : Device{}}, tv ? Version{} : kConsole);
        Keys keys{game};
        game.start();
        CHECK_FALSE(game.t.world.find("openParentsMenu"));
        CHECK_FALSE(game.t.world.find("promo"));
        keys.press("menu");
        // On the TV box "menu" has already left the title. On the controller it did nothing, so
        // "back" has to do it.
        CHECK(game.at(ScreenState::title) == !tv);  // a controller's menu key is the system's
        if (!tv) keys.press("back");                // all others mean: let's play
        game.wait(ScreenState::select);
        game.t.world.pass(500ms);
        const NodeRef hand = game.t.world.find("cursor");
        REQUIRE(hand);
        std::set<PackId> visited;
        // The empty entry presses nothing and notes where the hand starts. From PreK, a hand that
        // stopped at the edges would stand on PreK, PreK, PreK, Kindergarten and Second, three
        // grades in all. Four are reached because the arrows lead round the edges.
        for (const char* arrow : {"", "left", "up", "right", "down"}) {
            if (*arrow) keys.press(arrow);
            for (const auto& button : game.menus->chooser.buttons()) {
                if (button.picture->stageBounds().contains(hand->position()))
                    visited.insert(button.pack);
            }
        }
        CHECK(visited.size() == 4);
        keys.press("back");
        game.wait(ScreenState::title);
        // The hand belongs to one visit and goes with it; the next visit below makes a new one.
        CHECK_FALSE(game.t.world.find("cursor"));
        keys.press("select");
        game.wait(ScreenState::select);
        keys.press("select");
        CHECK(chosen(game, PackId::PreK));  // the hand starts on the youngest
    }
}

TEST_CASE("back leads from every screen to the one before it") {
    MenuGame game;
    game.start();
    game.touch("play");
    game.wait(ScreenState::select);
    CHECK(game.t.game.menu.showRateInline);
    game.touch("back");
    // By now the state is the title's, where back does nothing.
    game.touch("back");  // once is enough
    CHECK(game.t.game.menu.currentState() == ScreenState::title);
    CHECK_FALSE(game.t.game.menu.showRateInline);
    game.wait(ScreenState::title);

    game.t.world.pass(1s);
    // There is no map or level here, so the test sets by hand what they would: the back button,
    // which faded out with the chooser, and the states.
    game.t.game.layers.backButton->alpha = 1;
    game.t.game.menu.enter(ScreenState::select);
    game.t.game.menu.enter(SelectState::select);
    game.touch("back");
    game.t.game.menu.enter(ScreenState::game);
    game.touch("back");
    // The whole list is compared, so the two earlier touches on the way to the title must not have
    // added a call.
    CHECK(game.calls == std::vector<std::string>{"leaveMap", "leaveLevel"});

    game.t.game.menu.makeButtonsActive();
    game.showChooser();  // as the map does
    game.wait(ScreenState::select);
    CHECK_FALSE(game.t.game.menu.onMap());
    CHECK(game.t.game.layers.bgTitle->alpha == 1);
    // The container had been slid 2000 to the side and must be back in its place.
    CHECK(game.t.game.layers.mainContainer2->x == 0);
}

TEST_CASE("animals visit the chooser one at a time, never one twice in a row") {
    MenuGame game;
    game.start();
    game.touch("play");
    game.wait(ScreenState::select);
    const ScreenLayout screen = game.t.game.screen();
    std::string last;
    std::set<std::string> all;
    std::set<bool> sides;
    // Twenty visits give all three animals and both sides the chance to turn up, which is checked
    // after the loop.
    for (int visit = 0; visit < 20; ++visit) {
        REQUIRE(game.t.world.passUntil([&] { return bool(game.t.world.find("gameIcon")); }, 9s));
        const NodeRef figure = game.t.world.find("gameIcon");
        const std::string who = firstPicture(figure);
        CHECK(who != last);
        last = who;
        all.insert(who);
        const bool left = figure->toStage().x < screen.halfW;
        sides.insert(left);
        game.t.world.pass(1s);
        CHECK(game.t.world.findAll("gameIcon").size() == 1);
        CHECK(std::abs(figure->toStage().x - (left ? screen.screenOriginX : screen.screenEdgeX)) <
              60);
        // Whoever comes from the left looks right and the other way round, so each faces into the
        // screen.
        CHECK(looksRight(figure) == left);
        REQUIRE(game.t.world.passUntil([&] { return !figure->isOnStage(); }, 6s));
    }
    CHECK(all.size() == 3);
    CHECK(sides.size() == 2);
}

// It used to be taken away twice when it was already on its way out.
TEST_CASE("whoever is visiting walks out when the chooser goes, at any moment") {
    // Steps of 217 ms give 31 moments from 2400 to 8910, spread over the coming, the stay and the
    // going of a figure.
    for (Millis moment{2400}; moment < 9s; moment += 217ms) {
        CAPTURE(moment.count());
        MenuGame game;
        game.start();
        game.touch("play");
        game.wait(ScreenState::select);
        game.t.world.pass(moment);
        const NodeRef figure = game.t.world.find("gameIcon");
        const bool right = figure && looksRight(figure);
        // The line is at 7600 ms. The moment 7391 still counts as staying, 7608 as leaving.
        const bool leaving = figure && moment > 1900ms + 5700ms;
        game.touch("Second");
        game.t.world.pass(100ms);
        // A figure that was staying must have turned round to walk out; one already leaving must
        // keep its direction.
        if (figure && figure->isOnStage()) CHECK((looksRight(figure) == right) == leaving);
        game.t.world.pass(1s);
        CHECK_FALSE(game.t.world.find("gameIcon"));
        // Long enough for a next visitor, who must not come once the chooser is gone.
        game.t.world.pass(9s);
        CHECK_FALSE(game.t.world.find("gameIcon"));
    }
}
